/*
 * Keeps the list of enabled players and advances them once a frame in the animation phase. Each
 * player enters the list in Enabled and leaves it in Disabled, so a derived class that overrides
 * these has to call them. The rig is made on first use and kept while the player lives.
 */
#include "engine/animation/animation_player.h"

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/rig.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace engine {

namespace {

std::vector<AnimationPlayer*>& EnabledPlayers()
{
    // Never deleted, so that players which end while the program shuts down still find the list.
    static auto& players = *new std::vector<AnimationPlayer*>;
    return players;
}

}   // namespace

AnimationPlayer::AnimationPlayer() = default;
AnimationPlayer::~AnimationPlayer() = default;

Rig& AnimationPlayer::GetRig()
{
    if (!m_rig)
        m_rig = std::make_unique<Rig>(Transform());
    return *m_rig;
}

void AnimationPlayer::Rebind()
{
    if (m_rig)
        m_rig->Unbind();
}

void AnimationPlayer::Enabled()
{
    m_index = EnabledPlayers().size();
    EnabledPlayers().push_back(this);
    Rebind();
}

void AnimationPlayer::Disabled()
{
    std::vector<AnimationPlayer*>& all = EnabledPlayers();
    // The last player takes the freed place, and its index must follow it. When A leaves A, B, C,
    // the list becomes C, B. If this player is the last itself, it is simply removed.
    all.back()->m_index = m_index;
    all[m_index] = all.back();
    all.pop_back();
}

void AnimationPlayer::AdvanceAll()
{
    // By handle: the receiver of an event may switch or end any of them.
    static std::vector<Handle<AnimationPlayer>> players;
    // A copy, since the list may change during the loop. Players enabled meanwhile wait for the
    // next frame.
    players.assign(EnabledPlayers().begin(), EnabledPlayers().end());
    for (const Handle<AnimationPlayer>& player : players) {
        if (player && player->IsActiveAndEnabled())
            RunLogged([&] { player->Advance(Time::Delta()); });
    }
}

void DescribeAnimation(Registry& registry)
{
    registry.Class<ClipCurve>().Class<ClipEvent>().Class<AnimationClip>();
    registry.Class<AnimationPlayer>().Class<AnimationState>().Class<Animation>();
    registry.Class<AnimatorState>().Class<AnimatorLayer>().Class<RuntimeAnimatorController>();
    registry.Class<AnimatorController>().Class<AnimatorOverrideController>();
    registry.Class<AnimatorStateInfo>().Class<Animator>().Class<ClipPlayer>();

    Frame::On(Phase::Animation, AnimationPlayer::AdvanceAll);
}

}   // namespace engine
