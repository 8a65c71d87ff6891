#pragma once

#include "engine/toolkit/tweens/value_tween.h"

// Tweens of a transform's local values. What isn't finite never reaches it.
namespace engine {

/// Moves its own transform, unless it is given another.
class TransformTween : public ValueTween<Vector3>
{
public:
    engine::Transform& CachedTransform() const { return m_moved ? *m_moved : Transform(); }
    /// Null: its own again.
    void SetCachedTransform(engine::Transform* moved) { m_moved = moved; }

protected:
    using ValueTween::ValueTween;

    template <class Self>
    static void DescribeTransformTween(ClassRecord<Self>& c)
    {
        DescribeEnds(c);
        c.Computed(
            "cachedTransform", [](Self& self) { return &self.CachedTransform(); },
            [](Self& self, engine::Transform* moved) { self.SetCachedTransform(moved); });
    }

private:
    Handle<engine::Transform> m_moved;
};

/// From one rotation to another, both Euler angles in degrees: the shortest way, or angle by angle.
inline Quaternion BetweenAngles(const Vector3& from, const Vector3& to, float factor, bool isShortest)
{
    return isShortest ? Slerp(Quaternion::Euler(from), Quaternion::Euler(to), factor)
                      : Quaternion::Euler(Lerp(from, to, factor));
}

class TweenPosition final : public TransformTween
{
public:
    static void Describe(ClassRecord<TweenPosition>& c);
    static TweenPosition& Begin(GameObject& go, float duration, const Vector3& position);

    Vector3 CurrentValue() override { return CachedTransform().LocalPosition(); }
    void SetValue(const Vector3& position) override;
};

class TweenScale : public TransformTween
{
public:
    static void Describe(ClassRecord<TweenScale>& c);
    static TweenScale& Begin(GameObject& go, float duration, const Vector3& scale);

    TweenScale() : TransformTween(Vector3::One()) {}

    Vector3 CurrentValue() override { return CachedTransform().LocalScale(); }
    void SetValue(const Vector3& scale) override;
};

/// Its ends are Euler angles in degrees; for scripts its `value` is a rotation. It doesn't overshoot.
class TweenRotation : public TransformTween
{
public:
    static void Describe(ClassRecord<TweenRotation>& c);
    static TweenRotation& Begin(GameObject& go, float duration, const Quaternion& rotation);

    Vector3 CurrentValue() override { return CachedTransform().LocalEulerAngles(); }
    void SetValue(const Vector3& degrees) override;
    Quaternion Rotation() const { return CachedTransform().LocalRotation(); }
    void SetRotation(const Quaternion& rotation);

    bool quaternionLerp = false;   // the shortest way between the two rotations, rather than angle by angle

protected:
    void OnUpdate(float factor, bool) override { SetRotation(BetweenAngles(from, to, factor, quaternionLerp)); }

    /// All its members, for a class that has them without counting as a TweenRotation.
    template <class Self>
    static void DescribeRotationTween(ClassRecord<Self>& c)
    {
        DescribeTransformTween(c);
        c.Field("quaternionLerp", &TweenRotation::quaternionLerp);
        for (const char* name : {"value", "rotation"}) {
            c.Computed(
                name, [](Self& self) { return self.Rotation(); },
                [](Self& self, Quaternion rotation) { self.SetRotation(rotation); });
        }
        c.Static("Begin", [](GameObject& go, float duration, Quaternion to) { return &Begin(go, duration, to); });
    }
};

}   // namespace engine
