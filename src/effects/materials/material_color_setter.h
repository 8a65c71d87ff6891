#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/shaders/material.h"

namespace effects {

using namespace engine;

/// The content of a preset file: {"Colors": [{"r": 1, "g": 0, "b": 0, "a": 1}]}.
struct MonsterColorData
{
    static void Describe(ClassRecord<MonsterColorData>& c);

    std::vector<Color> Colors;
};

/// For authoring: recolours a model from a list of presets, which is kept in a file of the model's name. When it is
/// created, it gives each skinned renderer whose material has `m_property` a copy of that material.
class MaterialColorSetter final : public Component
{
public:
    static void Describe(ClassRecord<MaterialColorSetter>& c);

    /// From 0. Throws std::out_of_range.
    void ChangeColor(int index);
    std::string GetFullPath() const;
    /// Nothing happens without the file. A garbled one throws, and the list stays.
    void LoadConfig();
    void SaveConfig() const;

    MonsterColorData ColorData;
    std::string m_property = "_ColorR";

private:
    void Created() override;

    std::vector<AssetRef<Material>> m_materials;
};

}   // namespace effects
