#pragma once

#include "effects/image/game_image_effect.h"

namespace effects {

/// A colour closes in from the picture's edges. It switches itself off at its start, unless it was played before.
class Vignette final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<Vignette>& c);

    Vignette() : GameImageEffect("Lumen Crest/Fast Vignette") {}

    /// Switches on a round one, at darkness 100: whoever plays it lowers that.
    void PlayVignette(Color color) { Play(color, 200, 0); }
    /// The same with a soft one that follows the edges.
    void PlayVignette2(Color color) { Play(color, -50, 1); }

    Vector2 Center{0.5f, 0.5f};   // in shares of the picture
    float Sharpness = 200;        // from -100 up; narrows the transition
    float Darkness = -100;        // 100 shows nothing, 0 covers the corners
    Color _Color = Color::Black();
    int Sharptype = 0;   // 0 round, 1 along the edges
    bool EnableVignette = false;

    // Only stored.
    float _VignetteSpeed = 5;
    float _Sharpness = 200;
    float _Darkness = -100;

private:
    void Start() override;
    void Disabled() override { m_material.Drop(); }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !EnableVignette; }
    bool ReadsDepth() const override { return false; }
    void Play(Color color, float sharpness, int type);

    bool m_wasPlayed = false;
};

/// Plays the Vignette that its object had when it was created.
class VignetteUpdater final : public Component
{
public:
    static void Describe(ClassRecord<VignetteUpdater>& c);

    /// The darkness falls by `speed` in each frame down to `darkness`, and rises again once `time` seconds have passed.
    /// At 100 both components switch themselves off. Nothing happens without a vignette.
    void Play(Color color, float time, float speed, float darkness);
    /// The same after Vignette::PlayVignette2.
    void Play2(Color color, float time, float speed, float darkness);

private:
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Begin(float time, float speed, float darkness);

    Handle<Vignette> m_vignette;
    float m_time = 0;   // seconds
    float m_speed = 0;
    float m_ticktime = 0;   // seconds since the play
    float m_darkness = 0;
    bool m_wasPlayed = false;
};

}   // namespace effects
