/*
 * Tweens that turn one running factor into numbers of materials or of a blur component. The two
 * `Begin` functions here share a helper that sets both ends and adds the finish handler; a
 * duration that isn't above 0 is sampled at its end instead of run. The hurt tween writes to a
 * list of materials that it gathers when first needed, while the blur tween writes through a
 * handle that `PlayBlur` has to fill first. The vignette tween only fixes how it swings.
 */
#include "effects/materials/effect_tweens.h"

#include "engine/render/renderer.h"

namespace effects {

namespace {

template <class T>
T& BeginBetween(GameObject& go, float duration, float from, float to)
{
    T& tween = UITweener::Begin<T>(go, duration);
    tween.from = from;
    tween.to = to;
    tween.AddOnFinished({tween, &T::OnTweenFinish});
    return tween;
}

void JumpToEnd(UITweener& tween)
{
    // Factor 1 is the far end, so `to` is applied before the tween is switched off.
    tween.Sample(1, true);
    tween.SetEnabled(false);
}

}   // namespace

void ECTweenBeHurtEffect::Describe(ClassRecord<ECTweenBeHurtEffect>& c)
{
    using Self = ECTweenBeHurtEffect;
    DescribeEnds(c);
    DescribeValue(c);
    c.Field("propertyName", &Self::propertyName);
    c.Computed(
        "mHurtMatList", [](Self& self) { return self.mHurtMatList; },
        [](Self& self, std::vector<AssetRef<Material>> list) { self.mHurtMatList = std::move(list); });
    c.Property("HurtMatList", &Self::HurtMatList);
    c.Method("OnTweenFinish", &Self::OnTweenFinish);
    c.Static("Begin", &Self::Begin);
}

ECTweenBeHurtEffect* ECTweenBeHurtEffect::Begin(GameObject& go, float duration, float from, float to)
{
    auto& tween = BeginBetween<ECTweenBeHurtEffect>(go, duration, from, to);
    // The negated test also catches a NaN duration, which `duration <= 0` would let through.
    if (!(duration > 0))
        JumpToEnd(tween);
    return &tween;
}

const std::vector<AssetRef<Material>>& ECTweenBeHurtEffect::HurtMatList()
{
    // The list is kept once it has entries, so renderers added later are missed until it is
    // emptied, which the described "mHurtMatList" allows. While nothing is found, each call
    // searches the children again.
    if (mHurtMatList.empty()) {
        for (Renderer* renderer : Object().GetAllInChildren<Renderer>()) {
            if (Material* material = renderer->OwnMaterial())
                mHurtMatList.emplace_back(material);
        }
    }
    return mHurtMatList;
}

float ECTweenBeHurtEffect::CurrentValue()
{
    const std::vector<AssetRef<Material>>& all = HurtMatList();
    const Material* material = all.empty() ? nullptr : all[all.size() > 1 ? 1 : 0].Get();
    return material && material->HasProperty(propertyName) ? material->GetFloat(propertyName) : 0;
}

void ECTweenBeHurtEffect::SetValue(const float& value)
{
    const ShaderName name = propertyName;
    for (const AssetRef<Material>& material : HurtMatList()) {
        // Entries can be null, because the list can be assigned from outside, and not every
        // material has to know the property.
        if (material && material->HasProperty(name))
            material->SetFloat(name, value);
    }
}

// The member pointer is a template argument and so a constant, which lets both lambdas use it
// without a capture.
template <ECTweenBlurEffect::BlurValue value>
void ECTweenBlurEffect::DescribeBlurValue(ClassRecord<ECTweenBlurEffect>& c, const std::string& name)
{
    c.Computed(
        name, [](ECTweenBlurEffect& self) { return self.Read(value); },
        [](ECTweenBlurEffect& self, float number) { self.Write(value, number); });
}

void ECTweenBlurEffect::Describe(ClassRecord<ECTweenBlurEffect>& c)
{
    using Self = ECTweenBlurEffect;
    DescribeEnds(c);
    DescribeValue(c);
    // These three reach the live numbers of the blur, not the ends of the tween; they read 0 and
    // ignore writes while there is no blur component.
    DescribeBlurValue<&ImageEffectWiggleBlur::WiggleSpeed>(c, "value_2");
    DescribeBlurValue<&ImageEffectWiggleBlur::WiggleFrequency>(c, "value_3");
    DescribeBlurValue<&ImageEffectWiggleBlur::WiggleAmplitude>(c, "value_4");
    c.Field("WiggleSpeed_from", &Self::WiggleSpeed_from);
    c.Field("WiggleSpeed_to", &Self::WiggleSpeed_to);
    c.Field("WiggleFrequency_from", &Self::WiggleFrequency_from);
    c.Field("WiggleFrequency_to", &Self::WiggleFrequency_to);
    c.Field("WiggleAmplitude_from", &Self::WiggleAmplitude_from);
    c.Field("WiggleAmplitude_to", &Self::WiggleAmplitude_to);
    c.Method("OnTweenFinish", &Self::OnTweenFinish);
    c.Static("Begin", &Self::Begin);
}

ECTweenBlurEffect* ECTweenBlurEffect::Begin(GameObject& go, float duration, float from, float to)
{
    auto& tween = BeginBetween<ECTweenBlurEffect>(go, duration, from, to);
    // Has to come before the jump: it fills `mEffectBlurCom`, without which `Write` drops its
    // numbers and the unchecked access below would fail.
    tween.PlayBlur();
    if (!(duration > 0)) {
        JumpToEnd(tween);
        tween.mEffectBlurCom->SetEnabled(false);
    }
    return &tween;
}

void ECTweenBlurEffect::Enabled()
{
    UITweener::Enabled();
    // Comes before the reset, so that the handle is filled for whatever the reset writes.
    PlayBlur();
    ResetToBeginning();
}

void ECTweenBlurEffect::OnStart()
{
    PlayBlur();
    AddOnFinished({*this, &ECTweenBlurEffect::OnTweenFinish});
}

void ECTweenBlurEffect::OnUpdate(float factor, bool isFinished)
{
    ValueTween::OnUpdate(factor, isFinished);
    // A linear mix: at factor 0.5 the default frequency is 0.5 * 0 + 15.74 * 0.5 = 7.87. The
    // factor isn't clamped here.
    auto between = [&](float start, float end) { return (1 - factor) * start + end * factor; };
    Write(&ImageEffectWiggleBlur::WiggleSpeed, between(WiggleSpeed_from, WiggleSpeed_to));
    Write(&ImageEffectWiggleBlur::WiggleFrequency, between(WiggleFrequency_from, WiggleFrequency_to));
    Write(&ImageEffectWiggleBlur::WiggleAmplitude, between(WiggleAmplitude_from, WiggleAmplitude_to));
}

void ECTweenBlurEffect::OnTweenFinish()
{
    if (mEffectBlurCom)
        mEffectBlurCom->SetEnabled(false);
    ResetToBeginning();
}

void ECTweenBlurEffect::Write(BlurValue value, float number)
{
    if (mEffectBlurCom)
        (*mEffectBlurCom).*value = number;
}

void ECTweenBlurEffect::PlayBlur()
{
    // Runs from `Begin`, `Enabled` and `OnStart`, so it takes the component that is there and adds
    // one only when it is absent.
    mEffectBlurCom = &Object().GetOrAdd<ImageEffectWiggleBlur>();
    mEffectBlurCom->Play();
}

void ECTweenFastVignette::Describe(ClassRecord<ECTweenFastVignette>& c)
{
    c.Parent<UITweener>();
    c.Field("m_color", &ECTweenFastVignette::m_color);
    c.Field("m_sharpness", &ECTweenFastVignette::m_sharpness);
    c.Field("m_formDarkness", &ECTweenFastVignette::m_formDarkness);
    c.Field("m_toDarkness", &ECTweenFastVignette::m_toDarkness);
    c.Method("Stop", &ECTweenFastVignette::Stop);
    c.Static("Begin", &ECTweenFastVignette::Begin);
}

void ECTweenFastVignette::OnStart()
{
    // Set at the start, so a method or style chosen before then is overwritten.
    method = Method::EaseInOut;
    style = Style::PingPong;
}

}   // namespace effects
