#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/projectors/projector.h"

// Characters throw their shadows through a rig:
//
//     rig        AddProjector, Projector, FollowTarget
//       camera   Camera (orthographic), RenderShader, and one of the two components of silhouettes.h
//
// The camera looks along the light and draws the characters' silhouettes into a depth texture, which the projector throws
// the same way onto the ground. Its `ignoreLayers` keep the shadow off the characters themselves.
namespace effects {

using namespace engine;

inline constexpr const char* silhouetteShaderName = "Lumen Crest/Projector Shadow Create";

/// Sets a rig up. `LightDir` is the light's Euler angles in degrees, `texWidth` the texture's side in pixels, `areaWidth`
/// half the side of the shadowed square. Without a character an error is logged. A size that no texture has, or a rig
/// without its Projector and FollowTarget, throws, and nothing changes.
class AddProjector final : public Component
{
public:
    static void Describe(ClassRecord<AddProjector>& c);

    /// Also finds `mProjector` and `mCamera` where they are not set.
    void SetProjectorShadowWithAreaWidth(GameObject* palyerObj, const Vector3& LightDir, int texWidth, float areaWidth);
    /// The same, and the camera then sees the layer "Player" only.
    void SetProjectorShadowForElsePlayer(GameObject* palyerObj, const Vector3& LightDir, int texWidth, float areaWidth);
    /// Follows the character, with a new texture and a new material.
    void SetProjectorShadow(GameObject* palyerObj, const Vector3& LightDir, int texWidth);
    void ReSetFollowTarget(GameObject* palyerObj, const Vector3& LightDir);
    /// `intensity`: 0 to 1. `maskIntensity` multiplies `fadeTex`.
    void SetShadowIntensity(float intensity, float maskIntensity);

    Handle<GameObject> mProjector;
    Handle<Camera> mCamera;
    AssetRef<Texture2D> fadeTex;         // white where the shadow shows; none: everywhere
    AssetRef<RenderTexture> renderTex;   // the silhouettes

private:
    void Late(float dt) override;   // tells the projector how deep the camera sees

    /// Throws when `mProjector` has none.
    template <class T>
    T& OfProjector() const;
    void Follow(GameObject& character, const Vector3& lightDirection) const;
    AssetRef<Material> MakeMaterial(int texWidth) const;
};

/// Keeps its object looking at a character along the light. After the entities' late steps.
class FollowTarget final : public Component
{
public:
    static void Describe(ClassRecord<FollowTarget>& c);

    Handle<engine::Transform> target;
    Vector3 lightingDirection;    // Euler angles, in degrees
    float distance = 8;           // units from the point that it looks at
    float cameraOffsetY = 0.5f;   // units of that point above the target

private:
    void Late(float dt) override;
};

/// Draws the silhouettes once a frame, after FollowTarget.
class RenderShader final : public Component
{
public:
    static void Describe(ClassRecord<RenderShader>& c);

    /// None: at its start it takes the camera beside it and disables it; that then sees players and NPCs up to 10 units.
    Handle<Camera> mCamera;

private:
    void Start() override;
    void Late(float dt) override;

    AssetRef<Shader> shader;
};

/// Sets SceneSettings::shadowDistance when it is created.
class ShadowDistance final : public Component
{
public:
    static void Describe(ClassRecord<ShadowDistance>& c);

    float shadowDistance = 2000;   // units

private:
    void Created() override;
};

}   // namespace effects
