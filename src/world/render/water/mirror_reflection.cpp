/*
 * Draws the scene mirrored into a texture just before a camera draws the mirror itself.
 * AboutToBeDrawn picks the source camera, has CreateMirrorObjects supply the texture and a
 * switched-off camera for that source, copies the source's settings, works out which part of the
 * texture is needed, renders it and hands the texture to the materials. The cameras are kept per
 * source, but they share one texture, which is drawn again on each such call. A static flag,
 * common to all mirrors, keeps one reflection from starting another.
 */
#include "world/render/water/mirror_reflection.h"

#include "engine/core/scene/game_object.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/scene.h"
#include "engine/render/cameras/camera_pass.h"
#include "engine/render/cameras/render_world.h"
#include "engine/render/quality_settings.h"

namespace world {

namespace {

constexpr Rect wholeTexture{0, 0, 1, 1};

/// Where a camera sees a box, 0 to 1, in whole pixels of a square texture and with a margin for shaders that ripple.
Rect PartCoveredBy(const Bounds& box, const Camera& camera, float pixels)
{
    constexpr float margin = 0.02f;
    const Matrix toClip = camera.Projection() * camera.View();
    // Starting from these values also keeps the result wider than zero, which CropTo needs for its
    // division. A box wholly to the right, from 1.2 to 1.5, leaves low at 1, and with the margin a
    // strip at the right edge remains.
    Vector2 low{1, 1}, high{0, 0};
    for (int corner = 0; corner < 8; ++corner) {
        // The bits 1, 2 and 4 choose the signs for x, y and z: corner 5 is +x, -y, +z.
        auto side = [&](int bit) { return corner & bit ? 1.0f : -1.0f; };
        const Vector3 p =
            box.center + Vector3{side(1) * box.extents.x, side(2) * box.extents.y, side(4) * box.extents.z};
        auto row = [&](int r) { return toClip(r, 0) * p.x + toClip(r, 1) * p.y + toClip(r, 2) * p.z + toClip(r, 3); };
        // Row 3 is the divisor of the perspective. At zero or below, the quotient would be
        // meaningless or flipped; the negation catches not-a-number as well.
        if (!(row(3) > 1e-3f))
            return wholeTexture;   // it reaches behind the camera
        const float x = (row(0) / row(3) + 1) / 2, y = (row(1) / row(3) + 1) / 2;
        low = {std::min(low.x, x), std::min(low.y, y)};
        high = {std::max(high.x, x), std::max(high.y, y)};
    }
    // Rounds outward. With 256 pixels, 0.5 goes down to 122 / 256 and up to 134 / 256, so an edge
    // never cuts into a pixel that is needed.
    auto down = [&](float v) { return Clamp01(std::floor((v - margin) * pixels) / pixels); };
    auto up = [&](float v) { return Clamp01(std::ceil((v + margin) * pixels) / pixels); };
    return {down(low.x), down(low.y), up(high.x) - down(low.x), up(high.y) - down(low.y)};
}

/// Whether another renderer has one of its materials, and so shows the same texture elsewhere in the picture.
bool SharesMaterials(const Renderer& mirror)
{
    return std::ranges::any_of(RenderWorld::Renderers(), [&](const Renderer* other) {
        const auto& theirs = other->SharedMaterials();
        return other != &mirror && std::ranges::find_first_of(theirs, mirror.SharedMaterials()) != theirs.end();
    });
}

/// After a projection, spreads this part of its picture over the whole.
Matrix CropTo(const Rect& part)
{
    // For a part with x = 0.5 and width = 0.5 the scale is 2 and the shift -1, so clip positions 0
    // to 1 spread to -1 to 1. The shift stands in the last column, where it is multiplied by w and
    // so survives the perspective division. The whole texture gives the identity.
    Matrix crop;
    crop(0, 0) = 1 / part.width;
    crop(1, 1) = 1 / part.height;
    crop(0, 3) = (1 - 2 * part.x) / part.width - 1;
    crop(1, 3) = (1 - 2 * part.y) / part.height - 1;
    return crop;
}

}   // namespace

void MirrorReflectionCSystem::Describe(ClassRecord<MirrorReflectionCSystem>& c)
{
    using Mirror = MirrorReflectionCSystem;
    c.Field("flipYAxis", &Mirror::flipYAxis);
    c.Field("m_DisablePixelLights", &Mirror::m_DisablePixelLights);
    c.Field("m_TextureSize", &Mirror::m_TextureSize);
    c.Field("m_ClipPlaneOffset", &Mirror::m_ClipPlaneOffset);
    c.Field("m_ReflectLayers", &Mirror::m_ReflectLayers);
    c.Field("refTexName", &Mirror::refTexName);
}

void MirrorReflectionCSystem::AboutToBeDrawn(Camera& current)
{
    // A handle, not a pointer, because the renderer may be gone once the reflection has been
    // drawn; it is tested again after that.
    const Handle<Renderer> renderer = Object().Get<Renderer>();
    if (!renderer || !renderer->IsEnabled() || !renderer->SharedMaterial())
        return;
    const GameObject* rig = Scene::Find("/Main Camera Root/Main Camera");
    Camera* main = rig ? rig->Get<Camera>() : nullptr;
    // A main camera that is switched off means no reflection at all. Only a missing one is
    // replaced by the camera that draws.
    if (main && !main->IsEnabled())
        return ReleaseAll();
    // Drawing the reflection can bring another mirror here. Without the flag, two mirrors that
    // face each other would call one another without end.
    if (s_InsideRendering || !Camera::MakesPicture())
        return;

    // These two are named objects so that they last through the rendering; unnamed ones would be
    // gone at the end of their own statement.
    const Meanwhile<bool> inside(s_InsideRendering, true);
    const Meanwhile<int> lights(QualitySettings::pixelLightCount,
                                m_DisablePixelLights ? 0 : QualitySettings::pixelLightCount);
    Camera& source = main ? *main : current;
    // Comes before the part is worked out, since that needs the real width of the texture, which
    // can differ from m_TextureSize.
    Camera& reflection = CreateMirrorObjects(source);
    UpdateCameraModes(source, reflection);
    // Another camera than the source sees the mirror elsewhere in its picture.
    const auto pixels = static_cast<float>(m_ReflectionTexture->Width());
    Rect part = &source == &current ? PartCoveredBy(renderer->Bounds(), source, pixels) : wholeTexture;
    // The other renderer would otherwise show areas of the texture that weren't drawn this time.
    // The search goes through the renderers of the world, so it is left out when the whole texture
    // is drawn anyway.
    if (part != wholeTexture && SharesMaterials(*renderer))
        part = wholeTexture;
    RenderReflection(source, reflection, part);
    if (!renderer)
        return;
    const ShaderName name = refTexName;
    // Done each time, because CreateMirrorObjects may have replaced the texture.
    for (const AssetRef<Material>& material : renderer->SharedMaterials()) {
        if (material && material->HasProperty(name))
            material->SetTexture(name, m_ReflectionTexture);
    }
}

Camera& MirrorReflectionCSystem::CreateMirrorObjects(Camera& source)
{
    if (!m_ReflectionTexture || m_OldReflectionTextureSize != m_TextureSize) {
        ReleaseTexture();
        const int size = std::clamp(m_TextureSize, 1, 4096);
        m_ReflectionTexture = Make<RenderTexture>(size, size, 16);
        m_ReflectionTexture->SetName("__MirrorReflection" + std::to_string(InstanceId()));
        m_ReflectionTexture->wrap = TextureWrap::Clamp;
        // Keeps the size that was asked for, not the clamped one. With 10000 the texture has 4096
        // pixels a side, and comparing with 4096 would make a new one on each call.
        m_OldReflectionTextureSize = m_TextureSize;
    }

    // Drops pairs of which either camera is gone, so the loop below can dereference what it finds.
    std::erase_if(m_ReflectionCameras, [](const ReflectionCamera& entry) {
        if (entry.camera && !entry.source)
            Destroy(&entry.camera->Object());
        return !entry.camera || !entry.source;
    });
    for (const ReflectionCamera& entry : m_ReflectionCameras) {
        if (entry.source.Get() == &source)
            return *entry.camera;
    }
    GameObject& object = GameObject::Create("Mirror Refl Camera id" + std::to_string(InstanceId()) + " for " +
                                            std::to_string(source.InstanceId()));
    object.Transform().SetPositionAndRotation(Transform().Position(), Transform().Rotation());
    auto& camera = object.Add<Camera>();
    // It draws when RenderReflection calls it, not by itself in each frame.
    camera.SetEnabled(false);
    camera.flares = true;
    m_ReflectionCameras.push_back({&source, &camera});
    return camera;
}

// Repeated before each reflection, so that changes to the source are followed. The view and the
// projection are set outright in RenderReflection.
void MirrorReflectionCSystem::UpdateCameraModes(const Camera& source, Camera& reflection)
{
    reflection.clear = source.clear;
    reflection.background = source.background;
    if (source.clear == CameraClear::Sky)
        reflection.sky = source.sky;
    reflection.farPlane = source.farPlane;
    reflection.nearPlane = source.nearPlane;
    reflection.orthographic = source.orthographic;
    reflection.fieldOfView = source.fieldOfView;
    reflection.aspect = source.Aspect();
    reflection.orthographicSize = source.orthographicSize;
}

void MirrorReflectionCSystem::RenderReflection(const Camera& source, Camera& reflection, const Rect& part) const
{
    const Vector3 point = Transform().Position(), normal = flipYAxis ? -Transform().Up() : Transform().Up();
    // For a surface at height 2 that faces up, an offset of 0.07 puts the mirror plane at 2.07,
    // and an eye at height 5 is mirrored to -0.86.
    const Matrix mirror =
        CalculateReflectionMatrix({normal.x, normal.y, normal.z, -Dot(normal, point) - m_ClipPlaneOffset});
    // Has to be set before the projection, because CameraSpacePlane reads this camera's view.
    reflection.view = source.View() * mirror;
    // Clipping at the surface keeps things behind the mirror out of the picture. The crop is
    // multiplied from the left, so it acts after the clipped projection.
    reflection.projection =
        CropTo(part) * source.Projection().ClippedAt(CameraSpacePlane(reflection, point, normal, 1));
    // The same part as in the crop: the enlarged picture lands where it would lie in a full one,
    // and the shader's coordinates stay valid.
    reflection.viewport = part;
    reflection.layerMask = static_cast<std::uint32_t>(m_ReflectLayers) & ~LayerMask(Layers::Water);
    reflection.target = m_ReflectionTexture;

    // Mirroring reverses the winding of triangles; without this, front faces would be culled as
    // back faces.
    const Meanwhile<bool> winding(reflection.invertWinding, true);
    const Vector3 eye = source.Transform().Position(), angles = source.Transform().EulerAngles();
    reflection.Transform().SetPositionAndRotation(mirror.TransformPoint(eye), Quaternion::Euler(0, angles.y, angles.z));
    reflection.Render();
    reflection.Transform().SetPosition(eye);
}

// Takes the identity minus twice the product of the normal with the plane, so the normal must have
// length 1. The plane (0, 1, 0, -2) gives y' = 4 - y, which turns a height of 5 into -1.
Matrix MirrorReflectionCSystem::CalculateReflectionMatrix(const Vector4& plane)
{
    const float parts[] = {plane.x, plane.y, plane.z, plane.w};
    Matrix mirror;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 4; ++column)
            mirror(row, column) -= 2 * parts[row] * parts[column];
    }
    return mirror;
}

Vector4 MirrorReflectionCSystem::CameraSpacePlane(const Camera& camera, const Vector3& point, const Vector3& normal,
                                                  float sideSign) const
{
    const Matrix view = camera.View();
    // A sideSign of -1 turns round all four values, which is the same plane facing the other way.
    const Vector3 n = view.TransformVector(normal).Normalized() * sideSign;
    return {n.x, n.y, n.z, -Dot(view.TransformPoint(point + normal * m_ClipPlaneOffset), n)};
}

void MirrorReflectionCSystem::ReleaseTexture()
{
    // Materials may still refer to the texture, so it is destroyed outright and not just let go.
    if (m_ReflectionTexture)
        m_ReflectionTexture->Destroy();
    m_ReflectionTexture = nullptr;
}

void MirrorReflectionCSystem::ReleaseAll()
{
    ReleaseTexture();
    for (const ReflectionCamera& entry : m_ReflectionCameras) {
        if (entry.camera)
            Destroy(&entry.camera->Object());
    }
    m_ReflectionCameras.clear();
}

}   // namespace world
