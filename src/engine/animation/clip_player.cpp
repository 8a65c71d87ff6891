/*
 * Shows one clip on an animator by passing it the game time since the start on each update, and
 * takes it off when disabled.
 */
#include "engine/animation/clip_player.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"

namespace engine {

ClipPlayer& ClipPlayer::Play(Animator& animator, AssetRef<AnimationClip> clip)
{
    ClipPlayer& player = animator.Object().GetOrAdd<ClipPlayer>();
    player.SetEnabled(true);
    player.m_animator = &animator;
    player.m_clip = std::move(clip);
    player.m_startTime = Time::Now();
    animator.ShowClip(player.m_clip, 0);
    return player;
}

void ClipPlayer::Update(float)
{
    if (m_animator && m_clip)
        m_animator->ShowClip(m_clip, Time::Now() - m_startTime);
}

void ClipPlayer::Disabled()
{
    // Emptying m_clip in the same step makes a second call do nothing.
    if (std::exchange(m_clip, nullptr) && m_animator)
        m_animator->ShowClip(nullptr, 0);
}

}   // namespace engine
