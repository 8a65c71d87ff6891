/*
 * Throws a character's shadow onto the ground by drawing its silhouette into a depth texture and
 * projecting that along the light. A set-up call on AddProjector points FollowTarget at the
 * character, makes the texture and the material that reads it, and gives the texture to the
 * camera. The late steps then do the work: FollowTarget moves the rig, after which RenderShader
 * draws the camera and AddProjector tells the material how the two depth ranges relate.
 * ShadowDistance stands apart and writes one scene setting.
 */
#include "effects/environment/shadow_rig.h"

#include "engine/core/log.h"
#include "engine/core/scene/layers.h"
#include "engine/render/scene_settings.h"

namespace effects {

namespace {

constexpr int followOrder = 50;   // entities have their late steps before 0

}   // namespace

void AddProjector::Describe(ClassRecord<AddProjector>& c)
{
    // One step after FollowTarget, so that Late measures the camera and the projector where this
    // frame has put them.
    c.Order(Step::Late, followOrder + 1);
    c.Field("mProjector", &AddProjector::mProjector);
    c.Field("mCamera", &AddProjector::mCamera);
    c.Field("fadeTex", &AddProjector::fadeTex);
    c.Field("renderTex", &AddProjector::renderTex);
    c.Method("SetProjectorShadowWithAreaWidth", &AddProjector::SetProjectorShadowWithAreaWidth);
    c.Method("SetProjectorShadowForElsePlayer", &AddProjector::SetProjectorShadowForElsePlayer);
    c.Method("SetProjectorShadow", &AddProjector::SetProjectorShadow);
    c.Method("ReSetFollowTarget", &AddProjector::ReSetFollowTarget);
    c.Method("SetShadowIntensity", &AddProjector::SetShadowIntensity);
}

template <class T>
T& AddProjector::OfProjector() const
{
    T* component = mProjector ? mProjector->Get<T>() : nullptr;
    if (!component) {
        throw std::invalid_argument("AddProjector: a " + ClassOf<T>().Name() + " expected on mProjector, which is " +
                                    ToText(mProjector.Get()));
    }
    return *component;
}

void AddProjector::SetProjectorShadowWithAreaWidth(GameObject* palyerObj, const Vector3& LightDir, int texWidth,
                                                   float areaWidth)
{
    if (!mProjector)
        mProjector = &Object();
    if (!mCamera)
        mCamera = Object().GetInChildren<Camera>(true);
    SetProjectorShadow(palyerObj, LightDir, texWidth);
    // Both get the same size, so that the texture covers just the square that the projector
    // throws: an areaWidth of 4 gives 8 by 8 units.
    if (mCamera)
        mCamera->orthographicSize = areaWidth;
    OfProjector<Projector>().orthographicSize = areaWidth;
}

void AddProjector::SetProjectorShadowForElsePlayer(GameObject* palyerObj, const Vector3& LightDir, int texWidth,
                                                   float areaWidth)
{
    SetProjectorShadowWithAreaWidth(palyerObj, LightDir, texWidth, areaWidth);
    // Set last, because mCamera may have been found only by the call above.
    if (mCamera)
        mCamera->layerMask = LayerMask(Layers::Player);
}

void AddProjector::SetProjectorShadow(GameObject* palyerObj, const Vector3& LightDir, int texWidth)
{
    if (!palyerObj)
        return Log::Error("palyer object is null");
    if (texWidth < 1 || texWidth > Texture::LargestSide) {
        throw std::invalid_argument("SetProjectorShadow: a width of 1 to " + std::to_string(Texture::LargestSide) +
                                    " expected, found " + std::to_string(texWidth));
    }
    // Both components are looked up before anything is written, the FollowTarget inside Follow, so
    // a throw leaves the old texture and material in place.
    Projector& projector = OfProjector<Projector>();
    Follow(*palyerObj, LightDir);
    renderTex = Make<RenderTexture>(texWidth, texWidth, 0, RenderFormat::Depth);
    renderTex->SetName("target texture");
    projector.material = MakeMaterial(texWidth);
    if (mCamera) {
        mCamera->target = renderTex;
    } else {
        projector.material->SetTexture("_ShadowTex", nullptr);   // nobody would ever clear it
        Log::Error("camera for projector is null!");
    }
}

void AddProjector::Late(float)
{
    static const ShaderName shadowDepth = "_ShadowDepth";
    const Projector* projector = mProjector ? mProjector->Get<Projector>() : nullptr;
    if (!projector || !projector->material || !mCamera)
        return;
    const engine::Transform& box = projector->Transform();
    // Positive when the camera stands behind the projector; it turns projector distances into
    // camera distances.
    const float behindBox = Dot(box.Position() - mCamera->Transform().Position(), box.Forward());
    const float start = projector->nearPlane + behindBox - mCamera->nearPlane + 0.5f;   // feet sink into slopes
    const float reach = mCamera->farPlane - mCamera->nearPlane;
    // x is the projector's depth range as a share of the camera's, y where it begins in that. With
    // the projector from 1 to 21, the camera from 1 to 41 and standing 2 units behind, reach is 40
    // and start 1 + 2 - 1 + 0.5 = 2.5, which gives 0.5 and 0.0625.
    projector->material->SetVector(shadowDepth,
                                   {(projector->farPlane - projector->nearPlane) / reach, start / reach, 0, 0});
}

void AddProjector::ReSetFollowTarget(GameObject* palyerObj, const Vector3& LightDir)
{
    if (!palyerObj)
        return Log::Error("palyer object is null in ReSetFollowTarget()");
    Follow(*palyerObj, LightDir);
}

void AddProjector::SetShadowIntensity(float intensity, float maskIntensity)
{
    // Does nothing while there is no material. Each set-up starts again from the values in
    // MakeMaterial, so call this after it.
    if (Material* material = OfProjector<Projector>().material.Get()) {
        material->SetFloat("_ShadowIntensity", intensity);
        material->SetFloat("_MaskIntensity", maskIntensity);
    }
}

void AddProjector::Follow(GameObject& character, const Vector3& lightDirection) const
{
    FollowTarget& follow = OfProjector<FollowTarget>();
    follow.target = &character.Transform();
    follow.lightingDirection = lightDirection;
}

AssetRef<Material> AddProjector::MakeMaterial(int texWidth) const
{
    auto material = Make<Material>(Shader::Find("Lumen Crest/Shadow_pro"));
    material->SetName("projectorMat");
    material->SetTexture("_ShadowTex", renderTex);
    material->SetTexture("_FadeTex", fadeTex);
    // Just the width 2048 gets the weaker value; 1024 and 4096 both get 0.35.
    material->SetFloat("_ShadowIntensity", texWidth == 2048 ? 0.25f : 0.35f);
    material->SetFloat("_MaskIntensity", 25);
    return material;
}

void FollowTarget::Describe(ClassRecord<FollowTarget>& c)
{
    c.Order(Step::Late, followOrder);
    c.Field("target", &FollowTarget::target);
    c.Field("lightingDirection", &FollowTarget::lightingDirection);
    c.Field("distance", &FollowTarget::distance);
    c.Field("cameraOffsetY", &FollowTarget::cameraOffsetY);
}

void FollowTarget::Late(float)
{
    if (!target)
        return;
    const Quaternion rotation = Quaternion::Euler(lightingDirection);
    const Vector3 point = target->Position() + Vector3::Up() * cameraOffsetY;
    // The object backs off from the point against the light. With the default distances, a target
    // at the origin and a light whose forward is (0, -1, 0), the point is (0, 0.5, 0) and the
    // object goes to (0, 8.5, 0).
    Transform().SetPositionAndRotation(point - rotation * Vector3::Forward() * distance, rotation);
}

void RenderShader::Describe(ClassRecord<RenderShader>& c)
{
    c.Order(Step::Late, followOrder + 1);
    c.Field("mCamera", &RenderShader::mCamera);
}

void RenderShader::Start()
{
    // A camera that was assigned beforehand keeps its own settings: nothing below runs for it.
    if (mCamera || !(mCamera = Object().Get<Camera>()))
        return;
    mCamera->SetEnabled(false);
    mCamera->cullDistances.assign(32, 0);
    mCamera->cullDistances[Layers::Player] = mCamera->cullDistances[Layers::NPC] = 10;
}

void RenderShader::Late(float)
{
    // A rig that is not set up yet has no texture, and must not clear the screen.
    if (!mCamera || !mCamera->target)
        return;
    if (!shader)
        shader = Shader::Find(silhouetteShaderName);
    Camera& camera = *mCamera;
    camera.depthTexture = false;
    camera.background = Color::Black();
    camera.clear = CameraClear::Color;
    // Holds for this drawing alone and is set back right after it.
    camera.invertWinding = true;
    camera.Render(shader.Get(), "ShadowPro");
    camera.invertWinding = false;
}

void ShadowDistance::Describe(ClassRecord<ShadowDistance>& c)
{
    c.Field("shadowDistance", &ShadowDistance::shadowDistance);
}

void ShadowDistance::Created()
{
    // Copied once; a later change of the field doesn't reach the settings.
    SceneSettings::Current().shadowDistance = shadowDistance;
}

}   // namespace effects
