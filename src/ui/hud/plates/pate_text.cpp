/*
 * Lends text objects from a cache to the components that show floating texts. AddHudText borrows
 * one and leaves it hidden; in each later frame Update or Late calls KeepHudText, which gives it
 * back once its texts have ended, and then Show, which switches it by whether its point is on the
 * screen. Settings and cache are static for each kind of Hud, so the two kinds don't exchange
 * objects.
 */
#include "ui/hud/plates/pate_text.h"

#include "engine/core/log.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "script/engine/scene_search.h"
#include "ui/routing/gui_root.h"

namespace ui {

namespace {

// The edges count as outside, and so does NaN, since it fails every comparison. The depth is left
// to the caller.
bool IsInsideViewport(const Vector3& point)
{
    return point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
}

}   // namespace

template <class Hud>
template <class Self>
void PateText<Hud>::DescribePateText(ClassRecord<Self>& c)
{
    settings.Describe(c);
    c.StaticField("hudRoot", &settings.hudRoot);
    c.StaticField("delatPos", &settings.delatPos);
    c.Computed(
        "_isVisible", [](Self& self) { return self._isVisible; },
        [](Self& self, bool isVisible) { self._isVisible = isVisible; });
}

template <class Hud>
Hud& PateText<Hud>::AddHudText()
{
    constexpr bool isOnCanvas = std::is_same_v<Hud, HUDText4>;
    if (_hudText)
        return *_hudText;
    // Cameras and root are checked before anything is created or borrowed, so a throw leaves no
    // half-made state.
    settings.Require();
    if (!settings.hudRoot)
        throw std::invalid_argument("the HUD's hudRoot is not set");
    GameObject& root = settings.hudRoot->Object();
    if (!settings.cacheRoot)
        settings.cacheRoot = &GameObject::Create("HudTextCache").Transform();
    if (isOnCanvas && !root.Get<RectTransform>())
        Log::Error("hudRoot必须挂在UI上");

    // Any idle object will do, so the first is taken; when the cache is empty, a new one is made
    // under the root.
    engine::Transform* borrowed = settings.cacheRoot->Child(0);
    if (borrowed) {
        borrowed->SetParent(&root.Transform(), !isOnCanvas);
    } else {
        borrowed = &UITools::AddChild(root, isOnCanvas ? "HUDText3" : "HUDText2").Transform();
        if (isOnCanvas)
            borrowed->Object().Add<RectTransform>().SetAnchoredPosition({});
    }
    _hudText = &borrowed->Object().GetOrAdd<Hud>();
    // It stays hidden until the next Update or Late has found its place, so it isn't seen where
    // its last use left it.
    _isVisible = false;
    borrowed->Object().SetActive(false);
    return *_hudText;
}

template <class Hud>
void PateText<Hud>::ReleaseHudText()
{
    _isVisible = false;
    // The handle is emptied first, so code that runs during Clear or the switching off finds
    // nothing borrowed here and can't release the object twice.
    Hud* hud = std::exchange(_hudText, nullptr).Get();
    if (!hud)
        return;
    hud->Clear();
    hud->Object().SetActive(false);
    // Without a cache root there is nowhere to keep the object, so it is destroyed.
    if (settings.cacheRoot)
        hud->Transform().SetParent(settings.cacheRoot.Get());
    else
        Destroy(&hud->Object());
}

template <class Hud>
bool PateText<Hud>::KeepHudText()
{
    // Asks the Hud and not _isVisible: a text object that is hidden because its point is off the
    // screen must be kept.
    if (_hudText && !_hudText->isVisible())
        ReleaseHudText();
    return bool(_hudText);
}

// Call it only after KeepHudText has returned true, since the handle is used untested.
template <class Hud>
Transform* PateText<Hud>::Show(bool isVisible)
{
    _isVisible = isVisible;
    // Compares with the object's own state, because Enabled and Disabled switch it without
    // touching _isVisible, and scripts can write that too.
    if (_hudText->Object().IsActiveSelf() != isVisible)
        _hudText->Object().SetActive(isVisible);
    // The handle is tested again because SetActive can run code that destroys the text object.
    if (!isVisible || !_hudText)
        return nullptr;
    _hudText->Transform().SetLocalScale(Vector3::One());
    return &_hudText->Transform();
}

template <class Hud>
void PateText<Hud>::Enabled()
{
    if (_hudText)
        _hudText->Object().SetActive(true);
}

template <class Hud>
void PateText<Hud>::Disabled()
{
    if (_hudText)
        _hudText->Object().SetActive(false);
}

// The members are defined in this file and the header declares these instances extern, so another
// kind of Hud needs its own line here.
template class PateText<HUDText2>;
template class PateText<HUDText4>;

void ECPateTextComponent::Describe(ClassRecord<ECPateTextComponent>& c)
{
    DescribePateText(c);
}

void ECPateTextComponent::SetHudTextString2(std::string_view text, std::string_view fontName, int fontSize,
                                            float lifeTime, const Vector3& velocity, bool useGravity,
                                            bool canOverlapped)
{
    AddHudText().Add(text, fontName, fontSize, lifeTime, velocity, useGravity, canOverlapped);
}

void ECPateTextComponent::SetHudTextString2(std::string_view text, UIAtlas* atlas, std::string_view spritrName,
                                            const TextAsset* data, int fontSize, float lifeTime,
                                            const Vector3& velocity, bool useGravity, bool canOverlapped,
                                            const Curve* alphaCurve, const Curve* scaleCurve,
                                            HUDText2::OnEntryDisappear cb)
{
    AddHudText().Add(text, atlas, spritrName, data, fontSize, lifeTime, velocity, useGravity, canOverlapped, alphaCurve,
                     scaleCurve, std::move(cb));
}

void ECPateTextComponent::Update(float)
{
    // KeepHudText comes first, so ended texts go back to the cache even while a camera is gone.
    if (!KeepHudText() || settings.IsCameraGone())
        return;
    const Vector3 viewport = settings.Game().WorldToViewport(Object().Position() + settings.delatPos);
    const Vector3 point = settings.Ui().ViewportToWorld(viewport);
    if (engine::Transform* shown = Show(IsInsideViewport(viewport) && viewport.z > 0 && IsFinite(point))) {
        const Vector3 local = shown->Parent() ? shown->Parent()->InverseTransformPoint(point) : point;
        if (IsFinite(local))
            shown->SetLocalPosition({local.x, local.y, 0});
    }
}

void QGUIPateTextComponent::Describe(ClassRecord<QGUIPateTextComponent>& c)
{
    DescribePateText(c);
    c.StaticField("hudTextPrefab", &hudTextPrefab);
}

void QGUIPateTextComponent::Created()
{
    // Without a child, or without a match below it, hurt_point stays empty and SetHudTextString3
    // falls back to the anchor.
    const engine::Transform* model = Transform().Child(0);
    if (GameObject* found = model ? script::FindChildDirect(model->Object(), "hurt_point", true) : nullptr)
        hurt_point = &found->Transform();
}

void QGUIPateTextComponent::SetHudTextString3(std::string_view text, std::string_view fontName, int fontSize,
                                              float lifeTime, std::string_view effectName, bool isCrit,
                                              const Vector3& velocity, bool useGravity, const Vector3& offset)
{
    // For an object at (10, 0, 5), a delatPos of (0, 2, 0) and an offset of (1, 0, 0), the text
    // gets (11, 2, 5), and hud_pos without a hurt_point is (10, 2, 5).
    const Vector3 anchor = Object().Position() + settings.delatPos;
    AddHudText().Add(text, fontName, fontSize, lifeTime, velocity, useGravity, effectName, isCrit, anchor + offset);
    // One hud_pos serves all running texts, so a new text also moves the point by which the older
    // ones are shown or hidden.
    hud_pos = hurt_point ? hurt_point->Position() : anchor;
}

Vector2 QGUIPateTextComponent::WorldToUIPoint(const Vector3& worldPos) const
{
    return GUITools::WorldToUIPoint(settings.Game(), GUIRoot::GetQGUIRoot(), worldPos);
}

void QGUIPateTextComponent::Late(float)
{
    if (!KeepHudText() || settings.IsCameraGone())
        return;
    // IsCameraGone is false for a camera that was never set; this throws for it before Show
    // changes anything.
    settings.Require();
    const Vector3 viewport = settings.Game().WorldToViewport(hud_pos);
    if (engine::Transform* shown = Show(IsInsideViewport(viewport)))
        settings.PlaceFlat(*shown, viewport);
}

}   // namespace ui
