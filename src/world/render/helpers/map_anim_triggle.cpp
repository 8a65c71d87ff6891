/*
 * Watches the player's horizontal distance at intervals and plays the targets' animations when it
 * is small enough. Update is in one of two phases: checking, or cooling after a play, when Cool
 * hides or destroys the targets. `lastTime` serves both, as the time of the last check and, since
 * a play follows directly on a check, as the start of the cooling.
 */
#include "world/render/helpers/map_anim_triggle.h"

#include "engine/animation/animator.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

namespace world {

void MapAnimTriggle::Describe(ClassRecord<MapAnimTriggle>& c)
{
    c.Field("deltTime", &MapAnimTriggle::deltTime);
    c.Field("coolingDeltTime", &MapAnimTriggle::coolingDeltTime);
    c.Field("isPlayOnce", &MapAnimTriggle::isPlayOnce);
    c.Field("playerTrans", &MapAnimTriggle::playerTrans);
    c.Field("targetGameobjects", &MapAnimTriggle::targetGameobjects);
    c.Field("radius", &MapAnimTriggle::radius);
    c.Method("SetPlayerTrans", &MapAnimTriggle::SetPlayerTrans);
}

void MapAnimTriggle::Start()
{
    lastTime = Time::Now();
    // Written as a negation so that NaN gets the default too.
    if (!(deltTime > 0))
        deltTime = 0.1f;
    centerPosX = Transform().Position().x;
    centerPosZ = Transform().Position().z;
}

void MapAnimTriggle::Update(float)
{
    // The search by name runs only while no player is known, and again once that one is gone.
    if (GameObject* host = playerTrans ? nullptr : Scene::Find("HostPlayer"))
        playerTrans = &host->Transform();
    if (!playerTrans || targetGameobjects.empty())
        return;

    const float elapsed = Time::Now() - lastTime;
    if (isCooling)
        return Cool(elapsed);
    if (elapsed < deltTime)
        return;
    lastTime = Time::Now();
    if (IsPlayerNear())
        PlayTargets();
}

bool MapAnimTriggle::IsPlayerNear() const
{
    const float x = playerTrans->Position().x - centerPosX, z = playerTrans->Position().z - centerPosZ;
    // Compares squares, without a root: at radius 3, offsets of 2 and 2 give 8 against 9, which is
    // near.
    return x * x + z * z <= radius * radius;
}

// The loops run over copies: switching or destroying an object may call scripts.

void MapAnimTriggle::PlayTargets()
{
    isAnimFinish = false;
    isCooling = true;
    for (const Handle<GameObject>& target : std::vector(targetGameobjects)) {
        // Activated before its animator is enabled and played.
        if (target)
            target->SetActive(true);
        if (auto* animator = target ? target->Get<Animator>() : nullptr) {
            animator->SetEnabled(true);
            animator->Play(0);
            // Read after Play, so that it belongs to the state now playing. Targets without an
            // animator leave the value as it was.
            invalidTime = animator->CurrentState().length;
        }
    }
}

void MapAnimTriggle::Cool(float elapsed)
{
    if (isPlayOnce) {
        if (elapsed < invalidTime)
            return;
        // Taken before the loop, because destroying a target may destroy this object as well;
        // after the loop only the local handle is used.
        const Handle<GameObject> own = &Object();
        for (const Handle<GameObject>& target : std::vector(targetGameobjects))
            DestroyNow(target.Get());
        // Must stay last, as no member may be touched after it.
        DestroyNow(own.Get());
    } else if (elapsed >= coolingDeltTime) {
        // Tested before the hiding: with 10 s of cooling, a 4 s animation is hidden at 4 s, while
        // one of 12 s is still showing when the checks resume.
        isCooling = false;
        lastTime = Time::Now();
    } else if (!isAnimFinish && elapsed >= invalidTime) {
        isAnimFinish = true;
        for (const Handle<GameObject>& target : std::vector(targetGameobjects)) {
            if (target)
                target->SetActive(false);
        }
    }
}

}   // namespace world
