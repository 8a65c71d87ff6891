/*
 * Makes a group of meshes answer as one heightmap by photographing them from straight above.
 * GetRenderers collects the pieces and their common bounds, and HasHeights triggers ComputeDepth
 * the first time that heights or normals are asked for. A temporary camera then takes one picture
 * for the heights and one for the normals, which are kept as two arrays of the same layout.
 * Samples are blended from those arrays, so changes to the meshes show up only after Refresh has
 * emptied the heights.
 */
#include "grid/terrain/mesh_terrain_wrapper.h"

#include "engine/physics/colliders.h"
#include "engine/render/material_loan.h"

namespace grid {

namespace {

// Leaving at the grid's object skips its whole subtree, so the grid's own meshes never count as
// ground. An inactive child is skipped with all that is below it.
void CollectMeshes(GameObject& object, const GameObject* grid, std::vector<MeshRenderer*>& meshes)
{
    if (&object == grid)
        return;
    if (auto* mesh = object.Get<MeshRenderer>())
        meshes.push_back(mesh);
    for (Transform* child : object.Transform().Children()) {
        if (child->Object().IsActiveSelf())
            CollectMeshes(child->Object(), grid, meshes);
    }
}

/// A camera above the pieces that sees only them. They get back their layers at its end.
class DepthCamera
{
public:
    DepthCamera(std::span<const Handle<MeshRenderer>> pieces, const Bounds& bounds, int width, int height)
    {
        // The layers are saved before they are changed, since the destructor restores them from
        // this list. Pieces that no longer exist are left out.
        for (const Handle<MeshRenderer>& piece : pieces) {
            if (piece) {
                m_saved.push_back({piece, piece->Object().Layer()});
                piece->Object().SetLayer(MeshTerrainWrapper::TEMP_LAYER);
            }
        }
        GameObject& object = GameObject::Create("VMR Depthcam");
        // The camera hangs 1 above the highest point and looks straight down.
        object.Transform().SetPositionAndRotation({bounds.center.x, bounds.Max().y + 1, bounds.center.z},
                                                  Quaternion::Euler(90, 0, 0));
        m_camera = &object.Add<Camera>();
        // Disabled, it draws only when Take calls Render.
        m_camera->SetEnabled(false);
        m_camera->highRange = m_camera->multisampling = false;
        m_camera->orthographic = true;
        // The orthographic size is half the picture's height, so the extent along z fits exactly,
        // and the aspect does the same for x.
        m_camera->orthographicSize = bounds.extents.z;
        m_camera->aspect = bounds.extents.x / bounds.extents.z;
        m_camera->clear = CameraClear::Color;
        m_camera->background = Color::White();
        m_camera->layerMask = 1u << MeshTerrainWrapper::TEMP_LAYER;
        m_camera->nearPlane = 0.5f;
        // From 1 above the top to 1 below the bottom. For pieces 10 high that is 12.
        m_camera->farPlane = bounds.Size().y + 2;
        m_camera->target = Make<RenderTexture>(width, height, 24, RenderFormat::Float4);
    }

    ~DepthCamera()
    {
        for (const Saved& saved : m_saved) {
            // A piece may have been destroyed since its layer was saved.
            if (saved.piece)
                saved.piece->Object().SetLayer(saved.layer);
        }
        m_camera->target = nullptr;
        DestroyNow(&m_camera->Object());
    }

    void Take(std::string_view shader, Texture2D& picture)
    {
        const AssetRef<Material> material = Make<Material>(Shader::Find(shader));
        material->SetFloat("_FarPlane", m_camera->farPlane);
        // The loan has to last until the picture has been rendered, so it is declared outside the
        // loop.
        MaterialLoan loan;
        for (const Saved& saved : m_saved) {
            // A piece without a material is ground, too.
            for (std::size_t slot = 0;
                 saved.piece && slot < std::max(saved.piece->SharedMaterials().size(), std::size_t(1)); ++slot)
                loan.Wear(*saved.piece, slot, material);
        }
        m_camera->Render();
        m_camera->target->Read(picture);
    }

private:
    struct Saved
    {
        Handle<MeshRenderer> piece;
        int layer;
    };

    std::vector<Saved> m_saved;
    Camera* m_camera;
};

}   // namespace

MeshTerrainWrapper::MeshTerrainWrapper(GameObject& root, std::string prefix, int heightmapWidth, int heightmapHeight,
                                       GameObject* grid)
    : m_root(&root), m_grid(grid), m_prefix(std::move(prefix)), m_width(heightmapWidth), m_height(heightmapHeight)
{
    GetRenderers();
}

std::vector<MeshRenderer*> MeshTerrainWrapper::MeshesBelow(GameObject& root, const GameObject* grid)
{
    std::vector<MeshRenderer*> meshes;
    CollectMeshes(root, grid, meshes);
    return meshes;
}

void MeshTerrainWrapper::GetRenderers()
{
    m_pieces.clear();
    for (MeshRenderer* mesh : MeshesBelow(*m_root, m_grid.Get())) {
        if (!mesh->Object().Name().starts_with(m_prefix))
            continue;
        // The first piece sets the bounds. Growing the old ones instead would keep space that the
        // pieces no longer fill.
        if (m_pieces.empty())
            m_bounds = mesh->Bounds();
        m_bounds.Grow(mesh->Bounds());
        m_pieces.emplace_back(mesh);
    }
    m_lossyScale = m_root->Transform().LossyScale();
}

void MeshTerrainWrapper::SetEnabled(bool enabled)
{
    m_enabled = enabled;
    for (const Handle<MeshRenderer>& piece : m_pieces) {
        if (piece)
            piece->SetEnabled(enabled);
    }
}

void MeshTerrainWrapper::Refresh()
{
    if (m_root) {
        GetRenderers();
        // Empty heights mean "not read", so the next sample takes both pictures again and the
        // normals are replaced with them.
        m_heights.clear();
    }
}

void MeshTerrainWrapper::Dispose()
{
    m_heights = {};
    m_normals = {};
}

void MeshTerrainWrapper::SetupTriggers(const TerrainUser& grid)
{
    for (const Handle<MeshRenderer>& piece : m_pieces) {
        if (piece)
            piece->Object().GetOrAdd<TerrainTrigger>().Init<MeshCollider>(grid);
    }
}

// The pivot shifts the center by a share of the size: with center 50, size 100 and pivot 0, x
// becomes 50 + 0.5 * 100 = 100. The y is the bounds' bottom. The offset from the root is then
// divided by the root's scale to get local units.
Vector3 MeshTerrainWrapper::localCenter() const
{
    if (!m_root)
        return {};
    const Vector3 center{m_bounds.center.x + (0.5f - m_pivot.x) * size().x, m_bounds.Min().y,
                         m_bounds.center.z + (0.5f - m_pivot.y) * size().z};
    const Vector3 way = center - m_root->Position();
    return {way.x / m_lossyScale.x, way.y / m_lossyScale.y, way.z / m_lossyScale.z};
}

bool MeshTerrainWrapper::HasHeights()
{
    // An area of zero would spoil the camera's aspect, and SampleHeight divides by the y scale.
    // When a condition fails, nothing is stored and the next call tries again.
    if (m_heights.empty() && m_root && m_root->IsActive() && size().x * size().z > 0 && m_lossyScale.y != 0)
        ComputeDepth();
    return !m_heights.empty();
}

void MeshTerrainWrapper::ComputeDepth()
{
    // The pieces may have moved or changed since they were last collected, and the camera is
    // fitted to their bounds.
    GetRenderers();
    DepthCamera camera(m_pieces, m_bounds, m_width, m_height);
    const AssetRef<Texture2D> picture = Make<Texture2D>(m_width, m_height, TextureFormat::RGBAFloat, false, true);
    const int count = m_width * m_height;
    m_heights.assign(count, 0);
    m_normals.assign(count, Vector3::Up());

    camera.Take("Velmorant/DepthCopy", *picture);
    // Red is the depth as a share of the far plane. For a size of 10 the camera is 11 above the
    // bottom and the far plane is 12, so 0.25 gives 11 - 3 = 8. The white background gives -1,
    // which is raised to 0.
    for (int i = 0; i < count; ++i)
        m_heights[i] = std::max(0.0f, size().y + 1 - (size().y + 2) * picture->Pixel(i % m_width, i / m_width).r);

    camera.Take("Velmorant/NormalsCopy", *picture);
    for (int i = 0; i < count; ++i) {
        const Color pixel = picture->Pixel(i % m_width, i / m_width);
        // White is background, and the normal stays up there. No unit normal has both x and y at
        // 1, so none is mistaken for it. Other pixels go from 0..1 to -1..1: (0.5, 1, 0.5) becomes
        // (0, 1, 0).
        if (pixel.r != 1 || pixel.g != 1)
            m_normals[i] = Vector3{pixel.r, pixel.g, pixel.b} * 2 - Vector3::One();
    }
}

std::vector<float> MeshTerrainWrapper::GetHeights(int xBase, int yBase, int width, int height)
{
    std::vector<float> block;
    // The limits are compared by subtraction, since xBase + width could overflow. A block that
    // sticks out gives an empty result and is not cut to fit.
    if (std::min({xBase, yBase, width, height}) < 0 || width > m_width - xBase || height > m_height - yBase ||
        !HasHeights())
        return block;
    for (int y = yBase; y < yBase + height; ++y) {
        const auto row = m_heights.begin() + y * m_width + xBase;
        block.insert(block.end(), row, row + width);
    }
    return block;
}

template <class T>
T MeshTerrainWrapper::Blend(const std::vector<T>& pixels, float u, float v) const
{
    // With 5 columns, u = 0.3 gives x = 1.2: column 1 and a remainder of 0.2. At u = 1 there is no
    // next column, so the last one is used twice.
    const float x = Clamp01(u) * float(m_width - 1), z = Clamp01(v) * float(m_height - 1);
    const int ix = static_cast<int>(x), iz = static_cast<int>(z);
    const int ix1 = std::min(ix + 1, m_width - 1), iz1 = std::min(iz + 1, m_height - 1);
    const float tx = x - float(ix), tz = z - float(iz);
    auto at = [&](int row, int column) { return pixels[row * m_width + column]; };
    // In the lower row the columns' weights are exchanged. Maps were made with that.
    return (at(iz, ix1) * (1 - tz) + at(iz1, ix) * tz) * (1 - tx) + (at(iz, ix) * (1 - tz) + at(iz1, ix1) * tz) * tx;
}

float MeshTerrainWrapper::SampleHeight(const Vector3& worldPosition)
{
    if (!HasHeights())
        return 0;
    // Beside the bounds, the clamping in Blend gives the height at the nearest edge.
    const Vector3 way = worldPosition - m_bounds.center;
    return Blend(m_heights, way.x / size().x + 0.5f, way.z / size().z + 0.5f) / m_lossyScale.y;
}

Vector3 MeshTerrainWrapper::GetInterpolatedNormal(float x, float y)
{
    const bool isInside = x >= 0 && x <= 1 && y >= 0 && y <= 1;
    // Blending shortens unit vectors that differ, so the result is normalized again.
    return isInside && HasHeights() ? Blend(m_normals, x, y).Normalized() : Vector3::Up();
}

bool MeshTerrainWrapper::Contains(const GameObject& object) const
{
    return std::ranges::any_of(m_pieces, [&](const auto& piece) { return piece && &piece->Object() == &object; });
}

TerrainFootprint MeshTerrainWrapper::Footprint() const
{
    // The axes are divided by the size, so along a side of 200 an offset of 50 counts as 0.25.
    return {{m_bounds.center.x, m_bounds.center.z}, {1 / size().x, 0}, {0, 1 / size().z}};
}

}   // namespace grid
