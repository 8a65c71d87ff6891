/*
 * Sets up and animates a warning made of projectors, either a rectangle with a head or a disc with
 * two edges. Created collects the projectors and tweens; InitFx then hides the overlay, stops the
 * tweens and passes the fields through the size, colour, scale and style setters in that order,
 * since the scale setter builds on the size. The setters can also be called alone, and the two for
 * the size return at once for the other shape. PlayTween shows the overlay and starts the tweens,
 * while fading and turning go through a FadeAndSpin that Update steps each frame.
 */
#include "skills/warnings/fx_tween_projector_man.h"

#include "engine/core/log.h"

namespace skills {

namespace {

// Null when the child or its projector is missing, so an optional piece simply stays unset.
Projector* ProjectorAt(const Transform& root, std::string_view path)
{
    const Transform* child = root.Find(path);
    return child ? child->Object().Get<Projector>() : nullptr;
}

/// No texture leaves the present one.
void ShowTexture(const Projector* projector, const AssetRef<Texture>& texture)
{
    if (projector && projector->material && texture)
        projector->material->SetMainTexture(texture);
}

void TintPiece(const Projector& projector, const Color& color)
{
    if (projector.material)
        projector.material->SetMainColor(color);
}

void PlacePiece(const Projector& projector, const Vector3& localPosition)
{
    if (IsFinite(localPosition))
        projector.Transform().SetLocalPosition(localPosition);
}

void PlayFromBeginning(UITweener& tween)
{
    // InitFx disables the tweens, so each must be enabled again to run.
    tween.SetEnabled(true);
    tween.ResetToBeginning();
    tween.PlayForward();
}

void ScaleEnds(FXTweenScale& tween, float from, float to, float duration)
{
    // `from` is worked out first, while `to` still holds the old end: with `to` at 5, the factors
    // 0.5 and 2 give 2.5 and 10. Another call multiplies from 10.
    tween.from = tween.to * from;
    tween.to *= to;
    tween.duration = duration;
}

void SetColorEnds(FXTweenColor& tween, const Color& from, const Color& to, float duration)
{
    tween.from = from;
    tween.to = to;
    tween.duration = duration;
}

}   // namespace

void FXTweenProjectorMan::Describe(ClassRecord<FXTweenProjectorMan>& c)
{
    using Self = FXTweenProjectorMan;
    c.Field("mType", &Self::mType);
    c.Field("width", &Self::width);
    c.Field("height", &Self::height);
    c.Field("headWidth", &Self::headWidth);
    c.Field("headHeight", &Self::headHeight);
    c.Field("headOffset", &Self::headOffset);
    c.Field("radius", &Self::radius);
    c.Field("angle", &Self::angle);
    c.Field("baseTexture", &Self::baseTexture);
    c.Field("animTexture", &Self::animTexture);
    c.Field("headTexture", &Self::headTexture);
    c.Field("circleLeftTexture", &Self::circleLeftTexture);
    c.Field("circleRightTexture", &Self::circleRightTexture);
    c.Field("baseColor", &Self::baseColor);
    c.Field("colorFrom", &Self::colorFrom);
    c.Field("colorTo", &Self::colorTo);
    c.Field("scaleFrom", &Self::scaleFrom);
    c.Field("scaleTo", &Self::scaleTo);
    c.Field("duration", &Self::duration);
    c.Field("playStyle", &Self::playStyle);
    c.Field("mScale", &Self::mScale).Hidden();
    c.Method("InitFx", &Self::InitFx);
    c.Method("ReInitFx", &Self::ReInitFx);
    c.Method("SetFxRadius", &Self::SetFxRadius);
    c.Method("SetFxSize", &Self::SetFxSize);
    c.Method("SetTweenColor", &Self::SetTweenColor);
    c.Method("SetTweenScale", &Self::SetTweenScale);
    c.Method("SetPlayStyle", &Self::SetPlayStyle);
    c.Method("PlayTween", &Self::PlayTween);
    c.Method("PlayTweenScale", &Self::PlayTweenScale);
    // The bare name is ambiguous as a pointer, so Overload picks one of the two functions for each
    // registered name.
    c.Method("PlayTweenColor", Overload<>(&Self::PlayTweenColor));
    c.Method("PlayTweenColor_2", Overload<const Color&, const Color&, float>(&Self::PlayTweenColor));
    c.Method("FadeColorAlpha", &Self::FadeColorAlpha);
    c.Method("SetRotate", &Self::SetRotate);
    c.Method("SetPosition", &Self::SetPosition);
    c.Method("CreateMaterail", &Self::CreateMaterail);
}

void FXTweenProjectorMan::Created()
{
    m_baseProject = ProjectorAt(Transform(), "base");
    m_headProject = ProjectorAt(Transform(), "base/head");
    m_animProject = ProjectorAt(Transform(), "base_anim");
    for (Projector* projector : Object().GetAllInChildren<Projector>(true)) {
        m_projectes.push_back(projector);
        // mType must be set by now: the disc that fades work on is noted only for a circle.
        if (mType == FxAreaType::CIRCLE && projector->Object().Name() == "base")
            m_stCircleBaseProjector = projector;
    }
    for (UITweener* tween : Object().GetAllInChildren<UITweener>(true))
        m_tweeners.push_back(tween);
    mTweenScale = Object().GetInChildren<FXTweenScale>(true);
}

void FXTweenProjectorMan::Enabled()
{
    // False keeps the materials at hand, so copies made by an earlier ReInitFx outlast being
    // disabled.
    InitFx(false);
}

void FXTweenProjectorMan::Update(float dt)
{
    // DiscMaterial is null for a rectangle: nothing fades then, but the turning still works.
    m_motion.Step(DiscMaterial(), Transform(), dt);
}

template <class T, class Action>
void FXTweenProjectorMan::ForTweens(Action action)
{
    for (const Handle<UITweener>& tween : m_tweeners) {
        if (auto* match = dynamic_cast<T*>(tween.Get()))
            action(*match);
    }
}

void FXTweenProjectorMan::InitFx(bool reInitMat)
{
    if (m_animProject)
        m_animProject->Object().SetActive(false);
    ForTweens<UITweener>([](UITweener& tween) { tween.SetEnabled(false); });
    if (mType == FxAreaType::CUBE)
        mTweenTilesScale = Object().GetInChildren<FXTweenTilesScale>();
    // Sets the scale tween's end to mScale * radius, which SetTweenScale below multiplies. With a
    // radius of 5 and the factors 0 and 1, the overlay grows from 0 to 5. The duration 1 and the
    // start 0 passed here are replaced there too.
    SetFxRadius(radius, angle, 1, 0, reInitMat);
    SetFxSize(width, height, headWidth, headHeight, headOffset, reInitMat);
    SetTweenColor(colorFrom, colorTo, duration);
    SetTweenScale(scaleFrom, scaleTo, duration);
    SetPlayStyle(playStyle);
}

void FXTweenProjectorMan::SetFxRadius(float radius, int pAngle, float durtaion, float from, bool reInitMat)
{
    if (mType != FxAreaType::CIRCLE)
        return;
    // Here the angle is only logged; it is clamped for each piece below, so -30 is drawn as 0 and
    // 400 as 360.
    if (pAngle < 0)
        Log::Error("错误警告：预警圆形特效角度不能小于0");
    else if (pAngle > 360)
        Log::Error("错误警告：预警圆形特效角度不能大于360");

    for (const Handle<Projector>& piece : m_projectes) {
        if (!piece)
            continue;
        // The copy comes before the writes to the material, or the angle, colour and texture would
        // land in the shared one.
        if (reInitMat)
            CreateMaterail(*piece);
        // This is half the projected height, so a radius goes in whole, while SetUpRectangle
        // halves its length.
        piece->orthographicSize = mScale * radius;
        SetUpCirclePiece(*piece, static_cast<float>(std::clamp(pAngle, 0, 360)));
    }
    ShowTexture(m_baseProject.Get(), baseTexture);
    // The overlay gets a copy even when `reInitMat` is false, so its texture doesn't show up on
    // others that use the same material.
    if (m_animProject && animTexture) {
        CreateMaterail(*m_animProject);
        ShowTexture(m_animProject.Get(), animTexture);
    }
    if (mTweenScale) {
        mTweenScale->from = from;
        mTweenScale->to = mScale * radius;
        mTweenScale->duration = durtaion;
    }
}

void FXTweenProjectorMan::SetUpCirclePiece(Projector& piece, float opening)
{
    const std::string& name = piece.Object().Name();
    if (name == "base_l" || name == "base_r") {
        // Their lines run from the middle to the left and the right, and end up a degree inside the sector.
        const bool isLeft = name == "base_l";
        // For an opening of 90 the yaw is 46: the left line goes from -90 to -44 and the right one
        // from 90 to 44, each a degree inside the border at 45.
        const float yaw = 91 - opening / 2;
        piece.Transform().SetLocalEulerAngles({90, isLeft ? yaw : -yaw, 0});
        if (opening < 360)
            ShowTexture(&piece, isLeft ? circleLeftTexture : circleRightTexture);
        piece.Object().SetActive(opening < 360);
    } else if (piece.material) {
        // The overlay gets the angle too, but not the base colour, as its colour comes from the
        // colour tweens.
        piece.material->SetFloat("_Angle", opening);
        if (name == "base")
            TintPiece(piece, baseColor);
    }
}

void FXTweenProjectorMan::SetFxSize(float width, float height, float hWidth, float hHeight, float hOffset,
                                    bool reInitMat)
{
    if (mType != FxAreaType::CUBE || !m_baseProject)
        return;
    SetUpRectangle(*m_baseProject, mScale * width, mScale * height, reInitMat);
    TintPiece(*m_baseProject, baseColor);
    ShowTexture(m_baseProject.Get(), baseTexture);
    if (m_animProject) {
        SetUpRectangle(*m_animProject, mScale * width, mScale * height, reInitMat);
        ShowTexture(m_animProject.Get(), animTexture);
        // The tween writes through mCachedMat, so it is handed the new copy; with the former
        // material it would tile one that the overlay no longer shows.
        if (mTweenTilesScale && reInitMat)
            mTweenTilesScale->mCachedMat = m_animProject->material;
        if (mTweenTilesScale && animTexture)
            mTweenTilesScale->SetMatToNull();
    }
    // Comes after the base is placed, because SetUpHead reads the base's position.
    if (m_headProject)
        SetUpHead(mScale * height, hWidth, hHeight, hOffset, reInitMat);
}

void FXTweenProjectorMan::SetUpRectangle(Projector& piece, float width, float length, bool reInitMat)
{
    if (reInitMat)
        CreateMaterail(piece);
    // A width of 2 and a length of 6 give a size of 3, an aspect of 1/3 and a z of 3, so the
    // rectangle covers 0 to 6 ahead of the root.
    piece.orthographicSize = length / 2;
    piece.aspectRatio = width / length;
    const Vector3 place = piece.Transform().LocalPosition();
    PlacePiece(piece, {place.x, place.y, length / 2});
}

void FXTweenProjectorMan::SetUpHead(float baseLength, float hWidth, float hHeight, float hOffset, bool reInitMat)
{
    Projector& head = *m_headProject;
    if (reInitMat)
        CreateMaterail(head);
    head.orthographicSize = hHeight / 2;
    head.aspectRatio = hWidth / hHeight;
    // The base looks down: its y runs along the ground.
    const Vector3 base = m_baseProject->Transform().LocalPosition();
    // Counted from the base's middle: a base of 6, a head of 1 and a gap of 0.5 give 3 + 0.5 + 0.5
    // = 4, so the head covers 3.5 to 4.5.
    PlacePiece(head, {base.x, baseLength / 2 + hHeight / 2 + hOffset, base.z});
    TintPiece(head, baseColor);
    // A length of 0 leaves no usable aspect above, so such a head is hidden and its texture left
    // alone.
    const bool isShown = hHeight != 0 && hWidth != 0;
    if (isShown)
        ShowTexture(&head, headTexture);
    head.Object().SetActive(isShown);
}

void FXTweenProjectorMan::SetTweenColor(const Color& pFrom, const Color& pTo, float pDuration)
{
    // Searches the children anew, unlike ForTweens, so it also reaches colour tweens added after
    // Created.
    for (FXTweenColor* tween : Object().GetAllInChildren<FXTweenColor>(true)) {
        tween->SetMatToNull();
        SetColorEnds(*tween, pFrom, pTo, pDuration);
    }
}

void FXTweenProjectorMan::SetTweenScale(float from, float to, float pDuration)
{
    ForTweens<FXTweenScale>([&](FXTweenScale& tween) { ScaleEnds(tween, from, to, pDuration); });
    ForTweens<FXTweenTilesScale>([&](FXTweenTilesScale& tween) {
        // The values are set outright here, not multiplied, and the tiling's x stays as it is.
        tween.from.y = from;
        tween.to.y = to;
        tween.duration = pDuration;
    });
}

void FXTweenProjectorMan::SetPlayStyle(UITweener::Style style)
{
    for (UITweener* tween : Object().GetAllInChildren<UITweener>(true))
        tween->style = style;
}

void FXTweenProjectorMan::PlayTween()
{
    if (!m_animProject)
        return;
    m_animProject->Object().SetActive(duration > 0);
    // Written this way it also holds for NaN, which `duration <= 0` would let through.
    if (!(duration > 0))
        return;
    ForTweens<FXTweenTilesScale>([](FXTweenTilesScale& tween) { tween.SetMatToNull(); });
    ForTweens<UITweener>(PlayFromBeginning);
}

void FXTweenProjectorMan::PlayTweenScale(float from, float to, float duration)
{
    // The overlay isn't shown here; after InitFx it stays hidden until PlayTween.
    ForTweens<FXTweenScale>([&](FXTweenScale& tween) {
        ScaleEnds(tween, from, to, duration);
        PlayFromBeginning(tween);
    });
    ForTweens<FXTweenTilesScale>([&](FXTweenTilesScale& tween) {
        tween.SetMatToNull();
        // `from` needs the old end, as in ScaleEnds: with `to.y` at 2, the factors 0.5 and 3 give
        // 1 and 6.
        tween.from.y = tween.to.y * from;
        tween.to.y *= to;
        PlayFromBeginning(tween);
    });
}

void FXTweenProjectorMan::PlayTweenColor()
{
    ForTweens<FXTweenColor>(PlayFromBeginning);
}

void FXTweenProjectorMan::PlayTweenColor(const Color& from, const Color& to, float duration)
{
    ForTweens<FXTweenColor>([&](FXTweenColor& tween) { SetColorEnds(tween, from, to, duration); });
    PlayTweenColor();
}

Material* FXTweenProjectorMan::DiscMaterial() const
{
    // Looked up at each use, since CreateMaterail swaps the projector's material for a copy.
    return m_stCircleBaseProjector ? m_stCircleBaseProjector->material.Get() : nullptr;
}

void FXTweenProjectorMan::FadeColorAlpha(float alphaVal, float fadeTime)
{
    // Writes to the disc's present material. Call ReInitFx first when other copies of the template
    // must keep their alpha.
    m_motion.FadeColorAlpha(DiscMaterial(), alphaVal, fadeTime);
}

void FXTweenProjectorMan::SetPosition(const Vector3& targetPosition, float deltHeight)
{
    const Vector3 position = targetPosition + Vector3{0, deltHeight, 0};
    if (IsFinite(position))
        Transform().SetPosition(position);
}

void FXTweenProjectorMan::CreateMaterail(Projector& targetProject)
{
    // The copy starts from the present settings, so colours and textures set so far carry over.
    if (targetProject.material)
        targetProject.material = Make<Material>(*targetProject.material);
}

}   // namespace skills
