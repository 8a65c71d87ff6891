#pragma once

#include "engine/assets/template.h"

namespace entities {

using namespace engine;

/// On a model with feet: shows an effect, such as dust, where its clips say that a foot touches the ground. The effects
/// are used again.
class AnimationFootTouchGroundHandler final : public Component
{
public:
    static void Describe(ClassRecord<AnimationFootTouchGroundHandler>& c);

    /// The method of the clips' events. Nothing while it is switched off, or for a foot without a bind point.
    void OnFootTouchGround(int footId);
    /// Off at first; a ULBodySepComponent switches it on for run animations.
    void SwitchEnable(bool enable) { m_bEnable = enable; }
    /// Destroys all its effects.
    void Clear();

    StoredObject fx;
    float duration = 0;                       // seconds that an effect stays out, and up to one more
    std::vector<Handle<GameObject>> bpList;   // by foot id, from 0

private:
    struct ShownEffect
    {
        Handle<GameObject> object;
        float endTime;   // game time
    };

    void Start() override { FxRoot(); }
    void Update(float dt) override;
    void Destroyed() override { Clear(); }
    GameObject& FxRoot();
    GameObject& TakeEffect();

    bool m_bEnable = false;
    Handle<GameObject> m_stFxRoot;
    std::vector<Handle<GameObject>> m_stPool;   // idle
    std::vector<ShownEffect> m_shown;
    float m_fLastUpdateTime = 0;
};

}   // namespace entities
