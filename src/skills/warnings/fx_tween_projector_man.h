#pragma once

#include "skills/warnings/fade_and_spin.h"
#include "skills/warnings/fx_tweens.h"

namespace skills {

/// A warning that projectors throw on the ground before a skill lands: a rectangle with a head, or a sector.
///
/// It sits on the root of a template with these children, of which only the first must be there:
///
///     base               the rectangle, or the disc; its material has "_MainTex", "_Color" and "_Angle"
///     base/head          before a rectangle's far end
///     base_anim          the overlay, which the tweens below the root animate
///     base_l, base_r     the edges of a sector
///
/// The fields take effect with InitFx, which also runs whenever it is enabled. Materials stay those of the template,
/// shared with all its copies, until `reInitMat` asks for own ones. What isn't finite never reaches a transform.
class FXTweenProjectorMan final : public Component
{
public:
    enum class FxAreaType
    {
        CUBE = 0,
        CIRCLE = 1
    };

    static void Describe(ClassRecord<FXTweenProjectorMan>& c);

    /// Hides the overlay, stops the tweens, and applies all fields.
    void InitFx(bool reInitMat);
    void ReInitFx() { InitFx(true); }
    /// Of a circle; its overlay will grow from the radius `from` in `durtaion` seconds. An angle outside 0 to 360 is
    /// logged and clamped.
    void SetFxRadius(float radius, int pAngle, float durtaion, float from, bool reInitMat);
    /// Of a rectangle, which begins at the root. A head of the width or length 0 is hidden.
    void SetFxSize(float width, float height, float hWidth, float hHeight, float hOffset, bool reInitMat);

    void SetTweenColor(const Color& pFrom, const Color& pTo, float pDuration);
    /// Factors of a circle's present end size; for a rectangle the tiling along its length.
    void SetTweenScale(float from, float to, float pDuration);
    void SetPlayStyle(UITweener::Style style);

    /// Shows the overlay and plays all tweens from their beginning; hides it when `duration` isn't above 0.
    void PlayTween();
    /// Factors of the tweens' present ends. The tiling keeps its duration.
    void PlayTweenScale(float from, float to, float duration);
    void PlayTweenColor();
    void PlayTweenColor(const Color& from, const Color& to, float duration);

    /// Of a circle's disc, over `fadeTime` seconds.
    void FadeColorAlpha(float alphaVal, float fadeTime);
    /// Degrees a second.
    void SetRotate(float rotateDegSpeed) { m_motion.m_fRotateDegSpeed = rotateDegSpeed; }
    void SetPosition(const Vector3& targetPosition, float deltHeight);
    /// Gives the projector its own copy of its material.
    void CreateMaterail(Projector& targetProject);

    FxAreaType mType = FxAreaType::CUBE;
    float width = 1;    // units, as all sizes
    float height = 2;   // the rectangle's length
    float headWidth = 1;
    float headHeight = 1;
    float headOffset = 0;   // the gap before the head
    float radius = 1;
    int angle = 360;   // the whole opening, in degrees
    // None: the material keeps its own.
    AssetRef<Texture> baseTexture, animTexture, headTexture, circleLeftTexture, circleRightTexture;
    Color baseColor = Color::White();
    Color colorFrom{1, 0, 0};   // of the overlay
    Color colorTo{1, 0, 0};
    float scaleFrom = 0;
    float scaleTo = 1;
    float duration = 1;   // seconds
    UITweener::Style playStyle = UITweener::Style::Once;
    float mScale = 1;   // a factor of all sizes but the head's

private:
    void Created() override;
    void Enabled() override;
    void Update(float dt) override;

    void SetUpCirclePiece(Projector& piece, float opening);
    void SetUpRectangle(Projector& piece, float width, float length, bool reInitMat);
    void SetUpHead(float baseLength, float hWidth, float hHeight, float hOffset, bool reInitMat);
    /// Calls `action` with those of `m_tweeners` that are a T.
    template <class T, class Action>
    void ForTweens(Action action);
    Material* DiscMaterial() const;

    // Found when it is made.
    Handle<Projector> m_baseProject, m_headProject, m_animProject;
    Handle<Projector> m_stCircleBaseProjector;
    std::vector<Handle<Projector>> m_projectes;
    std::vector<Handle<UITweener>> m_tweeners;
    Handle<FXTweenScale> mTweenScale;

    Handle<FXTweenTilesScale> mTweenTilesScale;
    FadeAndSpin m_motion;
};

}   // namespace skills
