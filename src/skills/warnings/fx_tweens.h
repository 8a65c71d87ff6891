#pragma once

#include "engine/render/projectors/projector.h"
#include "engine/toolkit/tweens/transform_tweens.h"

// The tweens of warnings. One whose projector or material is missing does nothing.
namespace skills {

using namespace engine;

/// A tween of a value in the material of the projector on its own object.
template <class T>
class ProjectorMaterialTween : public ValueTween<T>
{
public:
    /// The next access takes the projector's material anew.
    void SetMatToNull() { mCachedMat = nullptr; }

    AssetRef<Material> mCachedMat;

protected:
    using ValueTween<T>::ValueTween;

    Material* CachedMaterial()
    {
        if (const Projector* projector = mCachedMat ? nullptr : this->Object().template Get<Projector>())
            mCachedMat = projector->material;
        return mCachedMat.Get();
    }
};

/// Of "_Color". Its ends count with 8 bits a channel.
class FXTweenColor final : public ProjectorMaterialTween<Color>
{
public:
    static void Describe(ClassRecord<FXTweenColor>& c);

    Color CurrentValue() override;
    void SetValue(const Color& color) override;

private:
    void OnUpdate(float factor, bool isFinished) override;
};

/// Of the tiling of "_MainTex".
class FXTweenTilesScale final : public ProjectorMaterialTween<Vector2>
{
public:
    static void Describe(ClassRecord<FXTweenTilesScale>& c);

    FXTweenTilesScale() : ProjectorMaterialTween({1, 1}) {}

    Vector2 CurrentValue() override;
    void SetValue(const Vector2& tiling) override;

private:
    void OnUpdate(float factor, bool) override { SetValue(Lerp(from, to, factor)); }
};

/// Of the orthographic size of the first projector at or below its object.
class FXTweenScale final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<FXTweenScale>& c);
    static FXTweenScale* Begin(GameObject& go, float duration, float scale);

    FXTweenScale() : ValueTween(1) {}

    Projector* CachedProjector();
    float CurrentValue() override;
    void SetValue(const float& size) override;

private:
    Handle<Projector> mProjector;
};

/// Of its object's local scale. For scripts and searches it is no TweenScale, and its `Begin` starts an FXTweenScale.
class FXTweenGameObjectScale final : public TweenScale
{
public:
    static void Describe(ClassRecord<FXTweenGameObjectScale>& c);

private:
    void OnUpdate(float factor, bool) override { SetValue(Lerp(from, to, factor)); }
};

/// Of its object's local rotation. For scripts and searches it is no TweenRotation, though its `Begin` starts one.
class FXTweenRotation final : public TweenRotation
{
public:
    static void Describe(ClassRecord<FXTweenRotation>& c) { DescribeRotationTween(c); }
};

/// Of the alpha of a colour in its renderer's own material, which ends with it.
class ECTweenWarningArea final : public UITweener
{
public:
    static void Describe(ClassRecord<ECTweenWarningArea>& c);

    engine::Color Color = engine::Color::White();   // its alpha doesn't count
    float fromAlpha = 1;
    float toAlpha = 0;
    std::string propertyName = "_TintColor";

private:
    void Created() override;
    void OnUpdate(float factor, bool isFinished) override;
    void Destroyed() override;

    AssetRef<Material> m_material;
};

/// Hides the object of the first active projector at or below its own when it starts, and shows it after a delay. In a
/// pooled effect it starts at each play.
class FXTweenControl final : public Component
{
public:
    static void Describe(ClassRecord<FXTweenControl>& c);

    float startDelay = 0;    // game seconds
    float duration = 9999;   // from then on
    bool isHideWhenTimeEnded = false;

    /// Does once more what it did at its start.
    void Restart();

private:
    void Start() override;
    void Update(float dt) override;

    Handle<GameObject> m_projectObj;
    float m_startTime = 0;
    bool m_isStarted = false;
};

}   // namespace skills
