#pragma once

#include "engine/maths/curve.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/light.h"
#include "engine/render/material_loan.h"

namespace effects {

using namespace engine;

/// A map's sky, light and fog, as global keywords and values for the world's shaders: "Lumen Crest/Sky", and those that
/// use the light and the fog of common.glsl. Its fields are applied when it is enabled. Of several the one that was enabled
/// last shows.
class QXV2Env final : public Component
{
public:
    static void Describe(ClassRecord<QXV2Env>& c);

    static constexpr Color Grey{0.5f, 0.5f, 0.5f};

    Handle<Camera> mainCamera;   // taken anew when it is enabled

    bool useCustomLight = true;    // in place of the scene's lights
    Color lightColor = Grey;       // grey is neutral
    Color backLightColor = Grey;   // on the side away from it
    float horizontalDir = 0;       // where it comes from: degrees from +z towards +x
    float verticalDir = 0;         // and above the horizon

    bool useAtmosphericScattering = true;   // sun, flare, moon, clouds and fog need it
    Gradient rayleighColorRamp;             // from straight down to straight up
    float skyLuminance = 1;                 // multiplies it
    float atmosphereThickness = 0.5f;       // above 0: widens the band at the horizon

    Handle<Light> sunSource;   // without it the values of sun and moon stay as they were
    bool useSun = true;
    float sunInsentity = 3;
    Color sunColor = Color::White();
    float sunSize = 0.1f;   // radians across
    bool useSunLensFlare = false;
    AssetRef<Texture2D> sunFlare;
    float sunFlareBrightness = 0.4f;
    float sunFlareFadeSpeed = 5;   // fades a second

    bool useMoon = false;   // also places the sun's object, and sets "_viewSunPos", in every frame
    Color moonColor = Color::White();
    float moonInsentity = 1;
    float moonSize = 2;   // tenths of a radian across
    AssetRef<Texture2D> moonTex;

    bool useCloud = true;
    Color cloudLight = Grey;   // grey gives white clouds; alpha is their density
    float cloudRot = 0;        // degrees
    bool useMove = true;
    float cloudSpeed = 0.25f;   // at 1 a cloud moves by its width in about five seconds

    bool useFog = true;
    Color fogColor = Grey;
    float fogStartDistance = 5;   // it grows between these, along the view
    float fogEndDistance = 40;
    float fogStartHeight = 1;   // and thins out between these, in the world
    float fogEndHeight = 20;

private:
    void Enabled() override;
    void Disabled() override;
    void Update(float dt) override;

    void SetKeywords();
    void SetFlare(bool isOn);
    void SetValues();

    MaterialLoan m_loan;
};

}   // namespace effects
