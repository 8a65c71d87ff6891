/*
 * Publishes the settings of a map's sky to the shaders through global keywords and values.
 * Enabling takes the main camera, then sets the switches, the numbers and the sun's flare; a
 * colour or number changed later is published at the next enabling. Apart from IS_PLAYING and
 * _viewSunPos the globals go through m_loan, which Disabled ends before it switches the flare off.
 * The moon alone needs work in each frame, where Update moves the sun's object and reports its
 * place in the view.
 */
#include "effects/environment/sky_environment.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/flares/lens_flare.h"

namespace effects {

void QXV2Env::Describe(ClassRecord<QXV2Env>& c)
{
    c.Field("mainCamera", &QXV2Env::mainCamera);
    c.Field("useCustomLight", &QXV2Env::useCustomLight);
    c.Field("lightColor", &QXV2Env::lightColor);
    c.Field("backLightColor", &QXV2Env::backLightColor);
    c.Field("horizontalDir", &QXV2Env::horizontalDir);
    c.Field("verticalDir", &QXV2Env::verticalDir);
    c.Field("useAtmosphericScattering", &QXV2Env::useAtmosphericScattering);
    c.Field("rayleighColorRamp", &QXV2Env::rayleighColorRamp);
    c.Field("skyLuminance", &QXV2Env::skyLuminance);
    c.Field("atmosphereThickness", &QXV2Env::atmosphereThickness);
    c.Field("sunSource", &QXV2Env::sunSource);
    c.Field("useSun", &QXV2Env::useSun);
    c.Field("sunInsentity", &QXV2Env::sunInsentity);
    c.Field("sunColor", &QXV2Env::sunColor);
    c.Field("sunSize", &QXV2Env::sunSize);
    c.Field("useSunLensFlare", &QXV2Env::useSunLensFlare);
    c.Field("sunFlare", &QXV2Env::sunFlare);
    c.Field("sunFlareBrightness", &QXV2Env::sunFlareBrightness);
    c.Field("sunFlareFadeSpeed", &QXV2Env::sunFlareFadeSpeed);
    c.Field("useMoon", &QXV2Env::useMoon);
    c.Field("moonColor", &QXV2Env::moonColor);
    c.Field("moonInsentity", &QXV2Env::moonInsentity);
    c.Field("moonSize", &QXV2Env::moonSize);
    c.Field("moonTex", &QXV2Env::moonTex);
    c.Field("useCloud", &QXV2Env::useCloud);
    c.Field("cloudLight", &QXV2Env::cloudLight);
    c.Field("cloudRot", &QXV2Env::cloudRot);
    c.Field("useMove", &QXV2Env::useMove);
    c.Field("cloudSpeed", &QXV2Env::cloudSpeed);
    c.Field("useFog", &QXV2Env::useFog);
    c.Field("fogColor", &QXV2Env::fogColor);
    c.Field("fogStartDistance", &QXV2Env::fogStartDistance);
    c.Field("fogEndDistance", &QXV2Env::fogEndDistance);
    c.Field("fogStartHeight", &QXV2Env::fogStartHeight);
    c.Field("fogEndHeight", &QXV2Env::fogEndHeight);
}

void QXV2Env::Enabled()
{
    // Where there is no main camera, Update does nothing.
    mainCamera = Camera::Main();
    SetKeywords();
    SetValues();
    SetFlare(useAtmosphericScattering && useSunLensFlare);
}

void QXV2Env::Disabled()
{
    m_loan.End();
    SetFlare(false);
}

void QXV2Env::Update(float)
{
    static const ShaderName viewSunPos = "_viewSunPos";
    if (!useMoon || !sunSource || !mainCamera)
        return;
    // The sun's object goes ten far planes from the world's origin, against its light: with a far
    // plane of 1000 it stands 10000 units away.
    const Vector3 sun = sunSource->Transform().Forward() * (-10 * mainCamera->farPlane);
    sunSource->Transform().SetPosition(sun);
    // Adding the camera's position keeps the sun in the same direction wherever the camera goes.
    const Vector3 place = mainCamera->WorldToViewport(mainCamera->Transform().Position() + sun);
    Shader::Globals().SetVector(viewSunPos, {place.x, place.y, place.z, 0});
}

void QXV2Env::SetKeywords()
{
    const bool sky = useAtmosphericScattering;
    const MaterialLoan::Values globals = m_loan.OnGlobals();
    globals.SetKeyword("ENABLE_CUSTOMLIGHT", useCustomLight);
    globals.SetKeyword("ENABLE_ATMOSPHERICSCATTERING", sky);
    globals.SetKeyword("ENABLE_USESUN", sky && useSun);
    globals.SetKeyword("ENABLE_USEMOON", sky && useMoon);
    globals.SetKeyword("ENABLE_USECLOUD", sky && useCloud);
    // Clouds that are off can't drift: with useCloud false this is off whatever useMove says.
    globals.SetKeyword("ENABLE_USEMOVE", sky && useCloud && useMove);
    globals.SetKeyword("ENABLE_USEFOG", sky && useFog);
    Shader::Globals().EnableKeyword("IS_PLAYING");
}

void QXV2Env::SetFlare(bool isOn)
{
    if (!sunSource)
        return;
    GameObject& sun = sunSource->Object();
    // Switching on adds a flare where there is none; switching off takes what is there and never
    // creates one just to disable it.
    LensFlare* flare = isOn ? &sun.GetOrAdd<LensFlare>() : sun.Get<LensFlare>();
    if (!flare)
        return;
    flare->SetEnabled(isOn);
    // Without useSunLensFlare, a flare that the sun already had is disabled but keeps its own
    // settings.
    if (useSunLensFlare) {
        flare->flare = sunFlare;
        flare->brightness = sunFlareBrightness;
        flare->fadeSpeed = sunFlareFadeSpeed;
    }
}

void QXV2Env::SetValues()
{
    const MaterialLoan::Values globals = m_loan.OnGlobals();
    globals.SetColor("_CustomColor", lightColor);
    globals.SetColor("_CustomShadow", backLightColor);
    globals.SetFloat("_Horizontal", horizontalDir);
    globals.SetFloat("_Vertical", verticalDir);

    float at = 0;
    for (const char* name : {"_GroundColor", "_HorizonColor01", "_HorizonColor02", "_HorizonColor03", "_SkyColor"}) {
        // The five names sample the ramp at 0, 0.25, 0.5, 0.75 and 1, so their order matters:
        // _HorizonColor02 gets the middle. A luminance of 2 turns a component of 0.5 into 1.
        globals.SetVector(name, rayleighColorRamp.Evaluate(at).ToVector() * skyLuminance);
        at += 0.25f;
    }
    globals.SetFloat("_AtmosphereThickness", atmosphereThickness);

    if (sunSource) {
        globals.SetColor("_SunColor", sunColor);
        globals.SetFloat("_SunIntensity", sunInsentity);
        globals.SetFloat("_SunSize", sunSize);
        globals.SetColor("_MoonColor", moonColor);
        globals.SetFloat("_MoonIntensity", moonInsentity);
        globals.SetFloat("_MoonSize", moonSize);
        globals.SetTexture("_MoonTex", moonTex);
    }

    // These are written whatever useCloud and useFog say; those two act through the keywords
    // alone.
    globals.SetColor("_CloudLight", cloudLight);
    globals.SetFloat("_Rotation", cloudRot);
    globals.SetFloat("_CloudSpeed", cloudSpeed);
    globals.SetColor("_fogColor", fogColor);
    globals.SetFloat("_fogStartDistance", fogStartDistance);
    globals.SetFloat("_fogEndDistance", fogEndDistance);
    globals.SetFloat("_fogStartHeight", fogStartHeight);
    globals.SetFloat("_fogEndHeight", fogEndHeight);
}

}   // namespace effects
