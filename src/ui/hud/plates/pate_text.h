#pragma once

#include "ui/hud/plates/hud_cameras.h"
#include "ui/hud/texts/hud_text2.h"
#include "ui/hud/texts/hud_text4.h"

namespace ui {

/// What scripts set, for each kind of PateText, before the first text.
struct PateTextSettings : HudCameras
{
    Handle<Transform> hudRoot;     // the parent of the text objects in use
    Vector3 delatPos;              // from an object to its texts, in the world
    Handle<Transform> cacheRoot;   // "HudTextCache", the parent of the idle ones; made when it is needed
};

/// The floating texts of an object in the world. While any of them lives, it borrows a text object with a `Hud` from a
/// cache and keeps that over its own on the screen. The texts of an object that is out of sight wait until it is back.
template <class Hud>
class PateText : public Component
{
public:
    inline static PateTextSettings settings;

    // Both do nothing.
    void SetHudTextString(std::string_view, const Color&, float) {}
    static void SetAsset(Asset*) {}

    bool _isVisible = false;   // the text object is shown

protected:
    template <class Self>
    static void DescribePateText(ClassRecord<Self>& c);

    /// The borrowed one; borrows it first when there is none. Throws without the root or a camera.
    Hud& AddHudText();
    /// Gives the text object back when its last text has ended. Returns whether there still is one.
    bool KeepHudText();
    /// Shows or hides it, and returns it when it is shown.
    engine::Transform* Show(bool isVisible);

private:
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override { ReleaseHudText(); }
    void ReleaseHudText();

    Handle<Hud> _hudText;
};

extern template class PateText<HUDText2>;
extern template class PateText<HUDText4>;

/// With labels of the toolkit. The texts move with the object.
class ECPateTextComponent final : public PateText<HUDText2>
{
public:
    static void Describe(ClassRecord<ECPateTextComponent>& c);

    // See HUDText2::Add.
    void SetHudTextString2(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                           const Vector3& velocity, bool useGravity, bool canOverlapped);
    void SetHudTextString2(std::string_view text, UIAtlas* atlas, std::string_view spritrName, const TextAsset* data,
                           int fontSize, float lifeTime, const Vector3& velocity, bool useGravity, bool canOverlapped,
                           const Curve* alphaCurve, const Curve* scaleCurve, HUDText2::OnEntryDisappear cb);

private:
    void Update(float) override;
};

/// With texts of the canvas. They stay where the object was when they began, and are shown behind the camera too.
class QGUIPateTextComponent final : public PateText<HUDText4>
{
public:
    static void Describe(ClassRecord<QGUIPateTextComponent>& c);

    /// See HUDText4::Add; `offset` is added to the object's position and `delatPos`.
    void SetHudTextString3(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                           std::string_view effectName, bool isCrit, const Vector3& velocity, bool useGravity,
                           const Vector3& offset);
    /// In the main canvas's rectangle.
    Vector2 WorldToUIPoint(const Vector3& worldPos) const;

    /// See CanvasTextEntry.
    inline static StoredObject hudTextPrefab;

private:
    void Created() override;
    void Late(float) override;

    Handle<engine::Transform> hurt_point;   // below the first child, when the component was created
    Vector3 hud_pos;                        // the texts are shown while this point of the world is in sight
};

}   // namespace ui
