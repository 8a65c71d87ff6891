#include "ui/widgets/animation/ec_play_tween.h"

#include "effects/pool/fx_instance.h"
#include "effects/pool/fx_one.h"

namespace ui {

void ECPlayTween::Describe(ClassRecord<ECPlayTween>& c)
{
    c.Method("Play", &ECPlayTween::Play);
}

void ECPlayTween::Created()
{
    const std::vector<UITweener*> found = Object().GetAllInChildren<UITweener>();
    m_tweeners.assign(found.begin(), found.end());
    for (const Handle<UITweener>& tweener : m_tweeners) {
        if (tweener)
            tweener->SetEnabled(false);
    }
}

void ECPlayTween::Enabled()
{
    if (m_hasStarted)
        PlayWithEffect();
}

void ECPlayTween::Start()
{
    m_hasStarted = true;
    PlayWithEffect();
}

void ECPlayTween::PlayWithEffect()
{
    // Looked up each time: the pool gives an instance to one effect after another.
    auto* effect = static_cast<effects::FxOne*>(Object().GetInParents(ClassOf<effects::FxOne>()));
    // The one on an instance's root never plays.
    if (const auto* instance = effect ? effect->Object().Get<effects::FxInstance>() : nullptr)
        effect = instance->handle.Get();
    if (effect)
        Play(effect->Duration());
}

void ECPlayTween::Play(float duration)
{
    for (const Handle<UITweener>& tweener : m_tweeners) {
        if (!tweener)
            continue;
        tweener->duration = duration;
        tweener->PlayForward();   // first: the beginning is that of the present direction
        tweener->ResetToBeginning();
    }
}

}   // namespace ui
