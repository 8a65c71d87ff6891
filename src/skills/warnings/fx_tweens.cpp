/*
 * Lets tweens drive a material's colour or tiling, a projector's size or a renderer's alpha, and
 * shows a projector for a set time. The value tweens here read and write their value through a
 * cached target, and fall back to a neutral value, or do nothing, when it is missing. The colour
 * tween and the warning area blend their values in OnUpdate. FXTweenControl stands apart: each
 * frame it compares the clock with its start and switches the projector on or off.
 */
#include "skills/warnings/fx_tweens.h"

#include "engine/core/frame.h"
#include "engine/render/renderer.h"

namespace skills {

namespace {

ShaderName TiledTexture()
{
    static const ShaderName name = "_MainTex";
    return name;
}

}   // namespace

void FXTweenColor::Describe(ClassRecord<FXTweenColor>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeValue(c, "color");
    DescribeBegin(c);
}

Color FXTweenColor::CurrentValue()
{
    return CachedMaterial() ? mCachedMat->MainColor() : Color::White();
}

void FXTweenColor::SetValue(const Color& color)
{
    if (CachedMaterial())
        mCachedMat->SetMainColor(color);
}

void FXTweenColor::OnUpdate(float factor, bool)
{
    // Both ends pass through Color32 before the blend, so rounding touches the ends and not the
    // steps between them.
    SetValue(Lerp(ToColor(ToColor32(from)), ToColor(ToColor32(to)), factor));
}

void FXTweenTilesScale::Describe(ClassRecord<FXTweenTilesScale>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeBegin(c);
    c.Method("SetMatToNull", [](FXTweenTilesScale& self) { self.SetMatToNull(); });
}

Vector2 FXTweenTilesScale::CurrentValue()
{
    return CachedMaterial() ? mCachedMat->GetTextureScale(TiledTexture()) : Vector2{1, 1};
}

void FXTweenTilesScale::SetValue(const Vector2& tiling)
{
    if (CachedMaterial())
        mCachedMat->SetTextureScale(TiledTexture(), tiling);
}

void FXTweenScale::Describe(ClassRecord<FXTweenScale>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeValue(c, "scale");
    c.Static("Begin", &FXTweenScale::Begin);
    c.Property("cachedTransform", [](FXTweenScale& self) { return &self.Transform(); });
    c.Property("CachedProjector", &FXTweenScale::CachedProjector);
}

FXTweenScale* FXTweenScale::Begin(GameObject& go, float duration, float scale)
{
    return &BeginTo<FXTweenScale>(go, duration, scale);
}

Projector* FXTweenScale::CachedProjector()
{
    // Searched again at each call until one is found, then kept.
    if (!mProjector)
        mProjector = Object().GetInChildren<Projector>(true);
    return mProjector.Get();
}

float FXTweenScale::CurrentValue()
{
    return CachedProjector() ? mProjector->orthographicSize : 0;
}

void FXTweenScale::SetValue(const float& size)
{
    if (CachedProjector())
        mProjector->orthographicSize = size;
}

void FXTweenGameObjectScale::Describe(ClassRecord<FXTweenGameObjectScale>& c)
{
    DescribeTransformTween(c);
    DescribeValue(c);
    c.Static("Begin", &FXTweenScale::Begin);
}

void ECTweenWarningArea::Describe(ClassRecord<ECTweenWarningArea>& c)
{
    c.Parent<UITweener>();
    c.Field("Color", &ECTweenWarningArea::Color);
    c.Field("fromAlpha", &ECTweenWarningArea::fromAlpha);
    c.Field("toAlpha", &ECTweenWarningArea::toAlpha);
    c.Field("propertyName", &ECTweenWarningArea::propertyName);
}

void ECTweenWarningArea::Created()
{
    // Only a renderer on this very object counts; without one m_material stays null and OnUpdate
    // does nothing.
    if (Renderer* renderer = Object().Get<Renderer>())
        m_material = renderer->OwnMaterial();
}

void ECTweenWarningArea::OnUpdate(float factor, bool)
{
    // The alpha of `Color` itself is ignored: from 0.2 to 0.8, a factor of 0.5 gives 0.5.
    if (m_material)
        m_material->SetColor(propertyName, {Color.r, Color.g, Color.b, Lerp(fromAlpha, toAlpha, factor)});
}

void ECTweenWarningArea::Destroyed()
{
    // OwnMaterial gave the renderer a material of its own, so it has to go together with this
    // component.
    Destroy(m_material.Get());
}

void FXTweenControl::Describe(ClassRecord<FXTweenControl>& c)
{
    c.Field("startDelay", &FXTweenControl::startDelay);
    c.Field("duration", &FXTweenControl::duration);
    c.Field("isHideWhenTimeEnded", &FXTweenControl::isHideWhenTimeEnded);
}

void FXTweenControl::Start()
{
    // Must be found before Restart, which hides it until the delay is over.
    if (const Projector* projector = Object().GetInChildren<Projector>())
        m_projectObj = &projector->Object();
    Restart();
}

void FXTweenControl::Restart()
{
    m_startTime = Time::Now();
    m_isStarted = false;
    if (m_projectObj)
        m_projectObj->SetActive(false);
}

void FXTweenControl::Update(float)
{
    // Negative during the delay: with a delay of 1 and a duration of 2, the projector appears at 1
    // s and goes at 3 s.
    const float shown = Time::Now() - m_startTime - startDelay;   // seconds
    if (!m_projectObj)
        return;
    // Runs once after each Restart. Hiding is the other branch, so it comes a frame later at the
    // earliest, even with a duration of 0.
    if (!m_isStarted && shown >= 0) {
        m_isStarted = true;
        m_projectObj->SetActive(true);
    } else if (m_isStarted && isHideWhenTimeEnded && shown >= duration) {
        m_projectObj->SetActive(false);
    }
}

}   // namespace skills
