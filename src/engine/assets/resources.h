#pragma once

#include "engine/core/asset.h"
#include "engine/core/classes/class_info.h"

#include <string>
#include <string_view>

namespace engine {

class Bundle;

/// The built-in resources: assets in a folder of files, there before any package is open.
///
/// A path is that of a file below the folder, without regard to case, and the file's ending may be left out:
/// "launcher/stringtable" finds launcher/StringTable.xml. A file that is no bundle is a TextAsset with its bytes.
class Resources
{
public:
    /// Until it is set: the folder "resources" beside the program.
    static void SetFolder(const std::string& folder);

    /// None when there is no such file, or it is an asset of another class.
    static AssetRef<Asset> Load(std::string_view path);
    template <class T>
    static AssetRef<T> Load(std::string_view path)
    {
        AssetRef<Asset> asset = Load(path);
        return asset && asset->Class().IsA(ClassOf<T>()) ? static_cast<T*>(asset.Get()) : nullptr;
    }

    /// Of the file, for what reads it in its own way; empty when there is none.
    static std::string PathOf(std::string_view path);

    /// The bundle at the path, for references to its assets; null when there is none.
    static Bundle* FindBundle(std::string_view path);
};

}   // namespace engine
