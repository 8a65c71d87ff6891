#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/component.h"
#include "engine/maths/geometry.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/render_texture.h"

#include <algorithm>
#include <array>

namespace engine {

/// What a camera's part of the picture is before it draws.
enum class CameraClear
{
    Sky = 1,   // the scene's sky
    Color = 2,
    Depth = 3,   // what was drawn there, for all to be drawn over it
    Nothing = 4
};

/// All that is set of a camera.
struct CameraSettings
{
    float depth = 0;   // cameras draw in ascending order
    std::uint32_t layerMask = 0xffffffff;
    /// By layer, where the far plane is for things as a whole: what reaches over it is drawn. 0, or none given: where
    /// it is for all.
    std::vector<float> cullDistances;

    CameraClear clear = CameraClear::Sky;
    Color background{0, 0, 0, 0};
    AssetRef<Material> sky;   // in place of the scene's

    bool orthographic = false;
    float fieldOfView = 60;       // vertical, in degrees
    float orthographicSize = 5;   // half the height, in the world's units
    float nearPlane = 0.3f;       // may lie behind an orthographic camera; for others it counts as 0.01 at least
    float farPlane = 1000;
    float aspect = 0;             // width by height; 0: that of the pixels it draws
    /// These two in place of what follows from the rest. Fog, sky and sorting then take the position from `view`.
    std::optional<Matrix> view;
    std::optional<Matrix> projection;

    Rect viewport{0, 0, 1, 1};        // its part of the picture, from the lower left
    AssetRef<RenderTexture> target;   // none: the screen
    bool invertWinding = false;       // for mirrored views

    bool highRange = true;   // image effects that ask get values above 1
    bool flares = true;      // see LensFlare

    // Kept for scripts; they don't change the picture.
    bool multisampling = true;
    bool depthTexture = false;
    bool occlusion = true;
};

/// Draws what it sees. Positions on the screen are pixels from the lower left corner, in the viewport 0 to 1; their z
/// is the distance in front of the camera.
class Camera final : public Component, public CameraSettings
{
public:
    static void Describe(ClassRecord<Camera>& c);

    /// The first enabled camera whose object is tagged "MainCamera"; may be none, may change.
    static Camera* Main();
    /// The one that draws right now, for those who are called meanwhile; null at other times.
    static Camera* Current();
    /// Whether that one's drawing makes a picture. Without a window most frames only run through the events.
    static bool MakesPicture();
    /// The first to draw among the enabled ones that show this layer; null when none does.
    static Camera* Showing(int layer);

    void CopySettings(const Camera& source) { static_cast<CameraSettings&>(*this) = source; }

    /// The pixels that it draws, of the screen's or the target's.
    Rect PixelRect() const;
    float Aspect() const;
    /// From the world to the space in front of the camera, and from there to the picture.
    Matrix View() const;
    Matrix Projection() const;

    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const { return ViewportToScreen(WorldToViewport(point)); }
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 ScreenToWorld(const Vector3& point) const { return ViewportToWorld(ScreenToViewport(point)); }
    Vector3 ViewportToScreen(const Vector3& point) const;
    Vector3 ScreenToViewport(const Vector3& point) const;
    /// From the near plane away from the camera.
    Ray ScreenRay(Vector2 point) const;
    Ray ViewportRay(Vector2 point) const;
    /// In the world; see engine::FrustumCorners.
    std::array<Vector3, 8> FrustumCorners() const;

    /// Draws at once, whether it is enabled or not; also while another camera draws. Into a target the picture is there
    /// when this returns; on the screen it shows on top of what this frame has drawn so far.
    void Render() { Render(nullptr, {}); }
    /// Draws everything with `replacement`. With a tag's name given, only what has that tag in its material, with a
    /// value that the replacement serves (Shader::Replaces). Image effects and command buffers are left out.
    void Render(Shader* replacement, std::string_view tag);

    // Called for every camera, after the components on the camera's own object. What these change is seen in the
    // picture; a change of materials may be taken back in the last.
    static EventList<Camera&>& BeforeCulling();
    static EventList<Camera&>& BeforeDrawing();
    static EventList<Camera&>& AfterDrawing();

private:
    void Enabled() override;
    void Disabled() override;
    float NearPlane() const { return orthographic ? nearPlane : std::max(nearPlane, 0.01f); }
};

}   // namespace engine
