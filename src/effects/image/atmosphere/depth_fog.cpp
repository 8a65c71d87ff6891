/*
 * Works out the numbers the fog shader needs and draws the picture through it in a single Blit.
 * Apply reads the camera and the current scene settings anew on each call, so changes to them show
 * in the next picture. Two helpers do the arithmetic, one for the view's corners and one for the
 * fog curves.
 */
#include "effects/image/atmosphere/depth_fog.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/scene_settings.h"

namespace effects {

namespace {

/// As rows, clockwise from the upper left: the ways from the camera to the corners of its far plane.
Matrix FarCornerRows(const Camera& camera)
{
    const Transform& place = camera.Transform();
    // Half the view's height at distance 1: about 0.577 for 60 degrees. Each corner goes 1
    // forward, so scaling it by the far distance, without normalising, ends on the far plane.
    const float half = std::tan(camera.fieldOfView * 0.5f * DegToRad);
    const Vector3 ahead = place.Forward(), right = place.Right() * (half * camera.Aspect()), top = place.Up() * half;
    const Vector3 corners[] = {ahead - right + top, ahead + right + top, ahead + right - top, ahead - right - top};
    Matrix rows{{}};
    for (int row = 0; row < 4; ++row) {
        const Vector3 way = corners[row] * camera.farPlane;
        rows(row, 0) = way.x;
        rows(row, 1) = way.y;
        rows(row, 2) = way.z;
    }
    return rows;
}

Vector4 SceneFogParams(const SceneSettings& scene)
{
    const float length = scene.fogMode == FogMode::Linear ? scene.fogEnd - scene.fogStart : 0;
    // Slope 0 avoids a division by nearly zero, and also serves the modes that aren't linear.
    const float slope = std::abs(length) > 0.0001f ? 1 / length : 0;
    // The densities for powers of 2: divided by the root of ln 2, and by ln 2.
    return {scene.fogDensity * 1.2011224f, scene.fogDensity * 1.442695f, -slope, scene.fogEnd * slope};
}

}   // namespace

void DepthFog::Describe(ClassRecord<DepthFog>& c)
{
    DescribeGameEffect(c);
    c.Field("distanceFog", &DepthFog::distanceFog);
    c.Field("useRadialDistance", &DepthFog::useRadialDistance);
    c.Field("heightFog", &DepthFog::heightFog);
    c.Field("height", &DepthFog::height);
    c.Field("heightDensity", &DepthFog::heightDensity);
    c.Field("startDistance", &DepthFog::startDistance);
}

void DepthFog::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    const Camera* camera = Object().Get<Camera>();
    if (!camera)
        return Blit(source, destination);
    const SceneSettings& scene = SceneSettings::Current();
    const Vector3 position = Transform().Position();
    const float above = position.y - height;
    material.SetMatrix("_FrustumCornersWS", FarCornerRows(*camera));
    material.SetVector("_CameraWS", {position.x, position.y, position.z, 0});
    material.SetVector("_HeightParams", {height, above, above <= 0 ? 1.0f : 0.0f, heightDensity * 0.5f});
    material.SetFloat("_DistanceParams", -std::max(startDistance, 0.0f));
    material.SetVector("_SceneFogParams", SceneFogParams(scene));
    material.SetVector("_SceneFogMode", {static_cast<float>(scene.fogMode), useRadialDistance ? 1.0f : 0.0f, 0, 0});
    material.SetColor("_FogColor", scene.fogColor);
    // With both fogs off this would pick 2 as well, but IsIdle is true then.
    Blit(source, destination, &material, distanceFog && heightFog ? 0 : distanceFog ? 1 : 2);
}

}   // namespace effects
