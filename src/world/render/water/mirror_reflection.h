#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/renderer.h"

namespace world {

using namespace engine;

/// Makes the flat surface of its object a mirror: each time that a camera is about to draw it into a picture, the scene
/// is drawn once more, mirrored, into a texture for its materials. See the shader "Mirror". Mirrors in one plane may share a
/// material; they then show the texture of one of them. While no other renderer has its materials, only the part of its
/// texture where the camera sees the mirror is drawn, with a margin.
///
/// It mirrors the view of the camera "/Main Camera Root/Main Camera" where there is one, else that of the camera that
/// draws. Mirrors don't show in each other, and the layer "Water" shows in none.
class MirrorReflectionCSystem final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<MirrorReflectionCSystem>& c);

    /// Mirrors in the plane with this normal and distance.
    static Matrix CalculateReflectionMatrix(const Vector4& plane);
    /// The clip plane through a point of the world, in the camera's view space.
    Vector4 CameraSpacePlane(const Camera& camera, const Vector3& point, const Vector3& normal, float sideSign) const;
    static float sgn(float value) { return static_cast<float>((value > 0) - (value < 0)); }

    bool flipYAxis = false;   // it faces along its object's down axis, not the up axis
    bool m_DisablePixelLights = true;
    int m_TextureSize = 256;           // pixels along each side; kept within 1 to 4096
    float m_ClipPlaneOffset = 0.07f;   // how far in front of the surface it mirrors and cuts
    int m_ReflectLayers = -1;          // a mask
    std::string refTexName = "_Ref";

private:
    struct ReflectionCamera
    {
        Handle<Camera> source;
        Handle<Camera> camera;
    };

    void Disabled() override { ReleaseAll(); }
    void AboutToBeDrawn(Camera& current) override;

    /// Makes the texture and the source's camera where they are missing.
    Camera& CreateMirrorObjects(Camera& source);
    static void UpdateCameraModes(const Camera& source, Camera& reflection);
    /// Draws only this part of the texture, 0 to 1, and so only what shows there.
    void RenderReflection(const Camera& source, Camera& reflection, const Rect& part) const;
    void ReleaseTexture();
    void ReleaseAll();

    inline static bool s_InsideRendering = false;

    std::vector<ReflectionCamera> m_ReflectionCameras;
    AssetRef<RenderTexture> m_ReflectionTexture;
    int m_OldReflectionTextureSize = 0;
};

}   // namespace world
