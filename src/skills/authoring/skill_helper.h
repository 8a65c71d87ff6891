#pragma once

#include "engine/assets/resources.h"
#include "engine/core/scene/game_object.h"
#include "skills/authoring/skill_act_data.h"

namespace skills {

class PlayerEntity;
class SkillActComponent;

/// Files, assets and factories of timelines.
struct SkillHelper
{
    static void Describe(ClassRecord<SkillHelper>& c);

    /// The folder "SkillConfig" beside the program.
    static const std::string& ActFilePath();
    static std::string GetDefaultPath(const std::string& name);

    /// Null for a file that is missing or empty. Throws what SkillActEntityData::Parse throws.
    static std::shared_ptr<SkillActEntityData> LoadFile(const std::string& path);
    static std::shared_ptr<SkillActEntityData> LoadFileFormDefaultPath(const std::string& name);
    /// Without a byte order mark. A missing file is logged, and reads as empty.
    static std::string LoadFileText(const std::string& path);
    static void CreateFile(const std::string& path, std::string_view text);
    /// Creates the folder, too.
    static void CreateFileToDefaultPath(const std::string& name, std::string_view text);
    static void DeleteFile(const std::string& path);

    // Null for a kind that acts/act_kinds.cpp doesn't list.
    static SkillActRecord CreateSkillActDataFromJson(SkillActType type, std::string_view json);
    static std::shared_ptr<SkillActComponent> CreateSkillActComponent(const SkillActRecord& record,
                                                                      const std::shared_ptr<PlayerEntity>& actor);
    /// On a record with the kind's defaults.
    static std::shared_ptr<SkillActComponent> CreateNewSkillActComponent(SkillActType type,
                                                                         const std::shared_ptr<PlayerEntity>& actor);

    /// A template, clip or material among the built-in resources in "skill_assets"; none when it is missing or of another
    /// class.
    template <class T>
    static AssetRef<T> Load(const std::string& name)
    {
        return name.empty() ? nullptr : Resources::Load<T>("skill_assets/" + name);
    }
    /// The name of a template's variant for the effect level 1.
    static std::string GetLowEfeectName(const std::string& name) { return name + "_l"; }

    /// The first one on `object` or an active object below it that has this name.
    template <class T>
    static T* GetComponentInChildren(const GameObject& object, std::string_view name)
    {
        for (T* component : object.GetAllInChildren<T>()) {
            if (component->Object().Name() == name)
                return component;
        }
        return nullptr;
    }

    /// A copy of a plain object by its class record, and of those in its fields. A list is new, its elements are the same.
    /// None for an object that can't be made without arguments. Other values are returned as they are.
    static Value DeepCopy(const Value& value);
};

}   // namespace skills
