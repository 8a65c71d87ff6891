#pragma once

#include "engine/core/scene/component.h"

#include <map>
#include <string>
#include <vector>

// Data that content carries for the tools that export it.
namespace resources {

using namespace engine;

struct TextureSizeData
{
    static void Describe(ClassRecord<TextureSizeData>& c);

    int resId = 0;
    Vector2 size;   // pixels
};

/// The sizes of textures by resource id.
class TextureSizeExportData final : public Asset
{
public:
    static void Describe(ClassRecord<TextureSizeExportData>& c);

    std::map<int, TextureSizeData> datas;
    /// How `datas` is stored: the JSON text of each entry, by ascending id. Of two for one id the later one counts.
    std::vector<std::string> jsonStrList;
};

/// Marks a scene object with the bundle that it comes from.
class PrefabABPath final : public Component
{
public:
    static void Describe(ClassRecord<PrefabABPath>& c) { c.Field("AssertBundlePath", &PrefabABPath::AssertBundlePath); }

    std::string AssertBundlePath;
};

}   // namespace resources
