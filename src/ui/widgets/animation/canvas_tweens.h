#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphics/graphic.h"
#include "engine/toolkit/tweens/transform_tweens.h"

// The toolkit's tweens for objects of the canvas. What isn't finite is not applied.
namespace ui {

using namespace engine;

/// What the three tweens of a rectangle share.
class QGUIRectTween : public ValueTween<Vector3>
{
public:
    /// Null when the object has none; its transform is moved then.
    RectTransform* CachedTransform() const { return Object().Get<RectTransform>(); }

protected:
    using ValueTween::ValueTween;

    template <class Self>
    static void DescribeRectTween(ClassRecord<Self>& c)
    {
        DescribeEnds(c);
        c.Property("cachedTransform", [](Self& self) { return self.CachedTransform(); });
    }
};

/// The anchored position, or the one in the world.
class QGUITweenPosition final : public QGUIRectTween
{
public:
    static void Describe(ClassRecord<QGUITweenPosition>& c);
    static QGUITweenPosition& Begin(GameObject& go, float duration, const Vector3& pos);
    static QGUITweenPosition& Begin_2(GameObject& go, float duration, const Vector3& pos, bool worldSpace);

    Vector3 CurrentValue() override;
    void SetValue(const Vector3& position) override;
    void PlayTween(bool forward) { Play(forward); }

    bool worldSpace = false;
};

/// The local rotation; its ends are Euler angles in degrees. It doesn't overshoot.
class QGUITweenRotation final : public QGUIRectTween
{
public:
    static void Describe(ClassRecord<QGUITweenRotation>& c);
    /// Starts a TweenRotation, not one of this class.
    static TweenRotation& Begin(GameObject& go, float duration, const Quaternion& rot);

    Vector3 CurrentValue() override { return Transform().LocalEulerAngles(); }
    void SetValue(const Vector3& degrees) override { SetRotation(Quaternion::Euler(degrees)); }
    Quaternion Rotation() const { return Transform().LocalRotation(); }
    void SetRotation(const Quaternion& rotation);

    bool quaternionLerp = false;   // the shortest way between the two rotations, rather than angle by angle

private:
    void OnUpdate(float factor, bool) override { SetRotation(BetweenAngles(from, to, factor, quaternionLerp)); }
};

class QGUITweenScale final : public QGUIRectTween
{
public:
    static void Describe(ClassRecord<QGUITweenScale>& c);
    static QGUITweenScale& Begin(GameObject& go, float duration, const Vector3& scale);

    QGUITweenScale() : QGUIRectTween(Vector3::One()) {}

    Vector3 CurrentValue() override { return Transform().LocalScale(); }
    void SetValue(const Vector3& scale) override;
    /// Runs again from `from` to `to`.
    void CustomBegin() { UITweener::Begin<QGUITweenScale>(Object(), duration); }

    /// Each step has the nearest toolkit layout above reposition. Switched off when there is none.
    bool updateTable = false;

private:
    void OnUpdate(float factor, bool isFinished) override;
};

/// The alpha of the object's canvas group, else of its graphic, as found at the first access. It doesn't overshoot.
class QGUITweenAlpha final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<QGUITweenAlpha>& c);
    static QGUITweenAlpha& Begin(GameObject& go, float duration, float alpha);

    QGUITweenAlpha() : ValueTween(1) {}

    float CurrentValue() override;
    void SetValue(const float& alpha) override;
    /// Runs again from `from` to `to`.
    void CustomBegin() { UITweener::Begin<QGUITweenAlpha>(Object(), duration); }

private:
    void OnUpdate(float factor, bool) override { SetValue(Lerp(from, to, factor)); }
    /// Logs an error when there is none.
    bool FindTarget();

    Handle<CanvasGroup> m_group;
    Handle<Graphic> m_graphic;
    bool m_hasLookedUp = false;
};

/// Blends its Euler angles as vectors, so that angles beyond 360 degrees make full turns.
class TweenRotation360 final : public TweenRotation
{
public:
    static void Describe(ClassRecord<TweenRotation360>& c) { c.Parent<TweenRotation>(); }

private:
    void OnUpdate(float factor, bool) override { SetValue(SphericalLerp(from, to, factor)); }
};

}   // namespace ui
