#pragma once

#include "engine/core/scene/game_object.h"

namespace world {

using namespace engine;

/// Activates animated scenery and plays it when the host comes near. After the animation the scenery is hidden until the
/// next time; or, with `isPlayOnce`, destroyed together with this object.
class MapAnimTriggle final : public Component
{
public:
    static void Describe(ClassRecord<MapAnimTriggle>& c);

    /// In place of the object named "HostPlayer".
    void SetPlayerTrans(engine::Transform* player) { playerTrans = player; }

    float deltTime = 0.1f;        // seconds between two distance checks
    float coolingDeltTime = 10;   // seconds from a play until the checks go on
    bool isPlayOnce = false;
    Handle<engine::Transform> playerTrans;
    std::vector<Handle<GameObject>> targetGameobjects;   // with animators; the last one's length counts
    float radius = 3;                                    // horizontal, around where the object stood at its start

private:
    void Start() override;
    void Update(float dt) override;
    bool IsPlayerNear() const;
    void PlayTargets();
    void Cool(float elapsed);

    float lastTime = -1;   // game time of the last check
    float centerPosX = 0;
    float centerPosZ = 0;
    bool isCooling = false;
    float invalidTime = 10000;   // seconds that the animation lasts
    bool isAnimFinish = false;
};

}   // namespace world
