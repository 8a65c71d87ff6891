/*
 * Recolours the skinned renderers of a model from a list of colours kept as JSON. `Created`
 * collects the materials once, `ChangeColor` writes one colour to all of them, and `LoadConfig`
 * and `SaveConfig` exchange `ColorData` with the file that `GetFullPath` names. Loading changes
 * only the list: the model keeps its look until `ChangeColor` is called.
 */
#include "effects/materials/material_color_setter.h"

#include "engine/assets/json.h"
#include "engine/core/scene/game_object.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"

namespace effects {

namespace {

constexpr const char* presetFolder = "/arts/avatar/color_config/";

}   // namespace

void MonsterColorData::Describe(ClassRecord<MonsterColorData>& c)
{
    c.Value().Constructor<>();
    c.Field("Colors", &MonsterColorData::Colors);
}

void MaterialColorSetter::Describe(ClassRecord<MaterialColorSetter>& c)
{
    c.Field("ColorData", &MaterialColorSetter::ColorData);
    c.Field("m_property", &MaterialColorSetter::m_property);
    c.Method("ChangeColor", &MaterialColorSetter::ChangeColor);
    c.Method("GetFullPath", &MaterialColorSetter::GetFullPath);
    c.Method("LoadConfig", &MaterialColorSetter::LoadConfig);
    c.Method("SaveConfig", &MaterialColorSetter::SaveConfig);
}

void MaterialColorSetter::Created()
{
    // Drops colours that were set before creation; the list fills again through `LoadConfig` or by
    // assignment.
    ColorData = {};
    for (SkinnedMeshRenderer* renderer : Object().GetAllInChildren<SkinnedMeshRenderer>()) {
        // As the renderer's own copy, so that a later flash doesn't replace it with yet another.
        if (renderer->SharedMaterial() && renderer->SharedMaterial()->HasProperty(m_property))
            m_materials.emplace_back(renderer->OwnMaterial());
    }
}

void MaterialColorSetter::ChangeColor(int index)
{
    const std::vector<Color>& colors = ColorData.Colors;
    // `std::ssize` is signed, so the comparison with an int holds for negative numbers, too. With
    // an empty list even 0 throws.
    if (index < 0 || index >= std::ssize(colors)) {
        throw std::out_of_range("ChangeColor: an index below " + std::to_string(colors.size()) + " expected, found " +
                                std::to_string(index));
    }
    for (const AssetRef<Material>& material : m_materials) {
        if (material)
            material->SetColor(m_property, colors[static_cast<std::size_t>(index)]);
    }
}

std::string MaterialColorSetter::GetFullPath() const
{
    // The object's name becomes the file's name, "wolf" giving "wolf.json", so a slash in it would
    // lead to another folder.
    const std::string& name = Object().Name();
    if (name.find_first_of("/\\") != std::string::npos)
        throw std::invalid_argument("colour presets: a model's name without a folder expected, found " + name);
    return AppFolders::Instance().data + presetFolder + name + ".json";
}

void MaterialColorSetter::LoadConfig()
{
    if (const std::string path = GetFullPath(); File::Exists(path))
        ColorData = RecordFromJson<MonsterColorData>(File::ReadAll(path));
}

void MaterialColorSetter::SaveConfig() const
{
    // Fetched first, so that an unsuitable name throws before a folder is created.
    const std::string path = GetFullPath();
    std::string text = "{\n  \"Colors\": [";
    const char* separator = "\n    ";
    // The first colour gets only a line break, each later one a comma before it. An empty list
    // still gives valid JSON.
    for (Color color : ColorData.Colors)
        text += std::exchange(separator, ",\n    ") + RecordToJson(color);
    Folder::Create(AppFolders::Instance().data + presetFolder);
    File::Write(path, text + "\n  ]\n}\n");
}

}   // namespace effects
