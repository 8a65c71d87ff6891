#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/core/scene/game_object.h"
#include "engine/timeline/timeline.h"

// The game's own kinds of timeline clip.
namespace cutscenes {

using namespace engine;

/// At its start, plays an animation on a character, outside its animator's controller. The animation outlasts the
/// timeline, see ClipPlayer.
class PlayCGAnim final : public PlayableAsset
{
public:
    static void Describe(ClassRecord<PlayCGAnim>& c);

    std::unique_ptr<TimelineBehaviour> CreatePlayable(GameObject& owner) override;
    /// Takes the object's name as `player_name`; always returns true.
    bool OnPlayerChange(GameObject* obj);

    AssetRef<AnimationClip> anim_clip;
    std::string player_name;   // of the director's object, or one below it

private:
    Handle<GameObject> player;   // as a tool has chosen it
};

/// Slow motion: blends the time scale over the clip, and leaves it there.
class BulletTimePlayable final : public PlayableAsset
{
public:
    static void Describe(ClassRecord<BulletTimePlayable>& c);

    std::unique_ptr<TimelineBehaviour> CreatePlayable(GameObject& owner) override;

    float BulletTimeTimeScale = 0;   // at the clip's end; 0 stops the game, and the timeline with it
};

}   // namespace cutscenes
