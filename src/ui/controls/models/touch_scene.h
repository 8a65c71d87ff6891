#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"

#include <map>

namespace skills {
class PlayerEntity;
}

// Components of developers' test scenes. What they miss is an error at its first use.
namespace ui {

using namespace engine;

/// Tries out which skill act a model plays when a part of its body is clicked. Its folders lie in AppFolders' `data`.
class TouchScene final : public Component
{
public:
    static void Describe(ClassRecord<TouchScene>& c);

    using PartActs = std::map<std::string, std::string>;   // from a part's name to an act's, "" for none

    Handle<engine::Transform> PlayerParent;
    Handle<engine::Camera> Camera;   // for clicks, which hit the layer UI_Forever
    int PlayerIndex = -1;
    std::string PlayerName;

    std::vector<std::string> Players;   // the models in "arts/avatar/prefab"
    std::vector<std::string> Acts;      // those in "SkillConfig" whose names contain `PlayerName`
    std::vector<DictionaryEntry<std::string, int>> ActSelects;   // each part with its act's place in `Acts`, or -1

    /// Of the parts that the present model has colliders for.
    const PartActs& TouchAction() const { return *m_touchAction; }
    /// Throws for a part that the model hasn't.
    void SetTouchAction(const std::string& part, const std::string& act);

    /// Replaces the preview actor by the model `PlayerName`, with the acts that this was given before.
    void LoadPlayer();
    void RefreshActs();
    // Assignments last as long as the component: there is no spreadsheet to keep them in.
    void LoadSheet() {}
    void SaveSheet() {}

private:
    struct TouchData
    {
        int Id = 0;
        std::string Prefab;
        std::shared_ptr<PartActs> TouchAction;
    };

    void Created() override;
    void Destroyed() override;
    void Update(float dt) override;

    void RestoreTouchAction();
    void PlayActAt(Vector2 screenPoint);

    std::shared_ptr<PartActs> m_touchAction = std::make_shared<PartActs>();   // shared with the model's TouchData
    std::shared_ptr<skills::PlayerEntity> m_player;
    std::map<std::string, TouchData> m_touchDatas;   // by model
};

/// At its start, shows a render texture in the toolkit's character panel.
class RTT final : public Component
{
public:
    static void Describe(ClassRecord<RTT>& c);

    AssetRef<RenderTexture> pic;

private:
    void Start() override;
};

}   // namespace ui
