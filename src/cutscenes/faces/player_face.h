#pragma once

#include "effects/materials/player_material_animation.h"

// A face is two renderers, of the eyes and the mouth, that each show one tile of a sheet.
namespace cutscenes {

using namespace engine;

/// Blinks until it is stopped.
class PlayerWink final : public effects::PlayerMaterialAnimation
{
public:
    static void Describe(ClassRecord<PlayerWink>& c) { c.Parent<PlayerMaterialAnimation>(); }

    std::string GetRenderKeyword() const override { return "eye"; }
    void InitData() override;
};

/// Moves the mouth for as long as its `duration` says, which is 0 at first.
class PlayerSpeak final : public effects::PlayerMaterialAnimation
{
public:
    static void Describe(ClassRecord<PlayerSpeak>& c) { c.Parent<PlayerMaterialAnimation>(); }

    std::string GetRenderKeyword() const override { return "mouth"; }
    void InitData() override;
};

/// A face preset: tiles that are held still.
struct PlayerFaceData
{
    static void Describe(ClassRecord<PlayerFaceData>& c);

    bool controlEyes = true;
    int eyes = 0;
    bool controlMouth = true;
    int mouth = 0;
};

/// A model without the renderer of the eyes, or of the mouth, is left alone there.
class PlayerFace
{
public:
    static void Describe(ClassRecord<PlayerFace>& c);

    /// Leaves it to the scripts' global "MakeFace", if they have one; without scripts, reads the preset's file.
    static void MakeFace(GameObject* obj, const std::string& faceConfigFile);
    static void MakeFace(GameObject* obj, const PlayerFaceData& faceData);
    /// Lets eyes and mouth run again.
    static void MakeFaceNormal(GameObject* obj);

    /// The model's PlayerWink or PlayerSpeak, which is added when it is missing. Null without its renderer.
    template <class T>
    static effects::PlayerMaterialAnimation* AnimationOf(GameObject& obj)
    {
        return effects::PlayerMaterialAnimation::AddMatAnimation(obj, ClassOf<T>().Name());
    }
    // Both do nothing for null.
    static void Hold(effects::PlayerMaterialAnimation* animation, float tile);
    static void Release(effects::PlayerMaterialAnimation* animation);
};

}   // namespace cutscenes
