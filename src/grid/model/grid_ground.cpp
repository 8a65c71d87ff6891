/*
 * Keeps the grid's object lying on its terrain at the terrain's size, and converts points between
 * local space and the world. The terrain's adapter has to be there before the object is parented
 * to it and fitted; the grid's scale and the conversions then read the resulting transform, so
 * they are only as current as the last fit. Each fit remembers what it followed, which lets the
 * next one tell movement from rest. The footprint and the roughness map are caches, emptied or
 * marked stale here and filled again when a look-up needs them.
 */
#include "grid/model/grid_ground.h"

#include "engine/physics/colliders.h"
#include "engine/physics/colliders_2d.h"
#include "engine/render/renderer.h"

#include <bit>

namespace grid {

namespace {

/// How many cells wide and high the grid is; hexagons overlap.
Vector2 SizeInCells(const GridSettings& settings)
{
    const auto columns = float(settings.columnCount), rows = float(settings.rowCount);
    // Each further column adds three quarters of a cell, and the half row makes room for the
    // shifted columns: 8 columns by 8 rows measure 6.25 by 8.5 cells.
    if (settings.gridTopology == GRID_TOPOLOGY::Hexagonal)
        return {(columns - 1) * 0.75f + 1, rows + 0.5f};
    return {columns, rows};
}

}   // namespace

void GridGround::BuildTerrainWrapper()
{
    // The component is used up here: its object moves to `terrainObject` and the handle is
    // cleared. A `terrainObject` that is already set wins.
    if (m_settings.terrain && !m_settings.terrainObject)
        m_settings.terrainObject = &std::exchange(m_settings.terrain, nullptr)->Object();
    GameObject* object = m_settings.terrainObject.Get();
    // The grid becomes a child of its terrain, so the grid itself or anything below it would close
    // a ring of parents.
    if (object && (object == &Object() || object->Transform().IsChildOf(Object().Transform())))
        object = nullptr;

    const int size = m_settings.heightmapSize;
    // An adapter whose object is gone counts as no terrain here, so it is replaced too. The size
    // matters only to adapters with a custom heightmap.
    if (terrain() && terrain()->gameObject() == object &&
        (!terrain()->supportsCustomHeightmap() || terrain()->heightmapWidth() == size))
        return;
    DropTerrainWrapper();
    m_terrain =
        TerrainWrapperProvider::GetTerrainWrapper(object, m_settings.terrainObjectsPrefix, size, size, &Object());
}

void GridGround::DropTerrainWrapper()
{
    if (m_terrain)
        m_terrain->Dispose();
    m_terrain.reset();
    // Both caches describe the terrain just dropped and must not serve the next one.
    m_footprint = {};
    m_roughnessIsStale = true;
}

void GridGround::UpdateTerrainReference(bool reuseTerrainData, const TerrainUser& user)
{
    if (auto* background = Object().Get<MeshRenderer>()) {
        background->sortingOrder = m_settings.sortingOrder;
        background->SetEnabled(!terrain() && !m_settings.transparentBackground);
    }
    if (!terrain())
        return LeaveTerrain();

    if (!reuseTerrainData) {
        terrain()->Refresh();
        m_roughnessIsStale = true;
    }
    terrain()->SetupTriggers(user);
    // On a terrain the grid does without its own mesh collider; LeaveTerrain adds one again.
    if (auto* collider = Object().Get<MeshCollider>())
        DestroyNow(collider);
    // Parenting comes before the fit, which writes position and scale relative to the terrain.
    if (Object().Parent() != terrain()->gameObject())
        Object().Transform().SetParent(&terrain()->gameObject()->Transform(), false);
    FitToTerrain();
}

void GridGround::LeaveTerrain()
{
    // Only a grid below an engine terrain, at any depth, is freed and given a size of its own.
    // Under any other parent it keeps its transform.
    for (GameObject* above = Object().Parent(); above; above = above->Parent()) {
        if (TerrainWrapperProvider::IsEngineTerrain(*above)) {
            Transform& transform = Object().Transform();
            transform.SetParent(nullptr);
            transform.SetLocalScale({100, 100, 1});
            transform.SetLocalRotation(Quaternion::Identity());
            break;
        }
    }
    if (!Object().Get<BoxCollider2D>())
        Object().GetOrAdd<MeshCollider>();
}

bool GridGround::HasMoved() const
{
    // Exact comparison works because the fit stores what it reads back from the transform, not
    // what it wrote.
    const Transform& transform = Object().Transform();
    return transform.Position() != m_lastFit.position || transform.LossyScale() != m_lastFit.scale ||
           (transform.Parent() && transform.Parent()->LossyScale() != m_lastFit.parentScale);
}

Vector3 GridGround::TowardCamera(bool isDue)
{
    // Not in every frame: the step moves the place from which it is measured, and the grid would never come to rest.
    const Vector3 camera = m_settings.cameraMain->Transform().Position();
    const float offset = std::max(m_settings.gridCameraOffset, 0.0f);
    if (isDue || camera != m_lastFit.camera || offset != m_lastFit.cameraOffset) {
        // The step grows with the square of the distance: 100 units from the terrain's centre with
        // an offset of 1 give 100 * 100 * 0.001 = 10.
        const float length = (camera - terrain()->bounds().center).SquaredLength() * offset * 0.001f;
        m_lastFit.towardCamera = offset > 0 ? (camera - Object().Position()).Normalized() * length : Vector3();
        m_lastFit.camera = camera;
        m_lastFit.cameraOffset = offset;
    }
    return m_lastFit.towardCamera;
}

void GridGround::FitToTerrain()
{
    m_footprint = {};
    ITerrainWrapper* ground = terrain();
    if (!ground || !m_settings.cameraMain)
        return;
    ground->SetPivot(m_settings.terrainMeshPivot);
    // The flag is taken before HasMoved is asked; the other way round, a move would leave it
    // raised and the terrain would be read again at the next fit.
    const bool isStale = std::exchange(m_changes.gridNeedsUpdate, false) || HasMoved();
    if (isStale)
        ground->Refresh();

    Transform& transform = Object().Transform();
    const Vector3 terrainScale = ground->transform()->LossyScale();
    // The parent's scale is divided out, and the terrain's z becomes the grid's y. A terrain 200
    // by 100 with scale 2 gives 100 by 50.
    const Vector3 scale{ground->size().x / terrainScale.x, ground->size().z / terrainScale.z, 1};
    Vector3 position = ground->localCenter();
    position.y += m_settings.gridElevationCurrent() + m_settings.gridMinElevationMultiplier * 0.01f;
    position += TowardCamera(isStale);
    // A terrain scale of 0 ends here, for instance; the object then keeps its last place.
    if (!IsFinite(position) || !IsFinite(scale))
        return;

    // Only what differs: a write would have every surface find its place anew.
    static const Quaternion lying = Quaternion::Euler(90, 0, 0);
    if (position != transform.LocalPosition() || scale != transform.LocalScale() ||
        lying != transform.LocalRotation()) {
        transform.SetLocalPosition(position);
        transform.SetLocalRotation(lying);
        transform.SetLocalScale(scale);
    }
    m_lastFit.position = transform.Position();
    m_lastFit.scale = transform.LossyScale();
    m_lastFit.parentScale = transform.Parent() ? transform.Parent()->LossyScale() : Vector3();
}

int GridGround::GetFittedSizeForHeightmap(int value)
{
    // Clamping comes before the cast, so a negative value can't turn into a huge unsigned one.
    // 1000 gives 512 + 1 = 513, and 513 stays as it is.
    return static_cast<int>(std::bit_floor(static_cast<unsigned>(std::clamp(value, 2, 4096)))) + 1;
}

void GridGround::ComputeGridScale()
{
    const Vector2 world = WorldScale();
    Vector2& scale = m_settings.gridScale;
    if (m_settings.regularHexagons && m_settings.gridTopology == GRID_TOPOLOGY::Hexagonal && world.x * world.y > 0) {
        // The width sets x, and y follows from the hexagon's proportions, height = 0.866 * width,
        // corrected for a world that isn't square. With 8 by 8 cells of width 4 on 100 by 50
        // units, x is 6.25 * 0.04 = 0.25, and y is 8.5 * 0.04 * 0.866 * 2, about 0.589.
        scale = SizeInCells(m_settings) * std::max(0.00001f, m_settings.regularHexagonsWidth / world.x);
        scale.y *= 0.8660254f * std::clamp(world.x / world.y, 0.01f, 10.0f);
    }
    scale = {std::clamp(scale.x, 0.0001f, 1e5f), std::clamp(scale.y, 0.0001f, 1e5f)};
    // Taken after the clamp, so that it follows the scale really in use.
    m_settings.cellSize = {world.x * scale.x / float(m_settings.columnCount),
                           world.y * scale.y / float(m_settings.rowCount)};
}

void GridGround::SetScaleByCellSize()
{
    const Vector2 world = WorldScale(), cells = SizeInCells(m_settings);
    // Irregular cells have no common size, and a flattened object would mean dividing by 0; both
    // leave the scale alone. For a box grid, 8 columns of 5 units on a width of 100 give 0.4.
    if (!m_settings.IsIrregular() && world.x * world.y > 0)
        m_settings.gridScale = {m_settings.cellSize.x * cells.x / world.x, m_settings.cellSize.y * cells.y / world.y};
}

Vector2 GridGround::WorldScale() const
{
    const Transform& transform = Object().Transform();
    return {transform.TransformVector(Vector3::Right()).Length(), transform.TransformVector(Vector3::Up()).Length()};
}

Vector3 GridGround::terrainCenter() const
{
    if (!terrain())
        return {};
    return terrain()->gameObject()->Position() + Vector3{terrain()->size().x / 2, 0, terrain()->size().z / 2};
}

Bounds GridGround::bounds() const
{
    const Rect local = GetRect(false);
    const Transform& transform = Object().Transform();
    Bounds box = Bounds::FromMinMax(transform.TransformPoint({local.x, local.y, 0}),
                                    transform.TransformPoint({local.x + local.width, local.y + local.height, 0}));
    // A grid lying level has no height, so the box gets a very thin one.
    box.extents.y = std::max(box.extents.y, 0.0001f / 2);
    return box;
}

Rect GridGround::GetRect(bool worldSpace) const
{
    const Vector2 center = m_settings.gridCenter, half = m_settings.gridScale / 2;
    Vector3 low{center.x - half.x, center.y - half.y, 0}, high{center.x + half.x, center.y + half.y, 0};
    if (worldSpace) {
        low = Object().Transform().TransformPoint(low);
        high = Object().Transform().TransformPoint(high);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

const RoughnessMap& GridGround::Roughness()
{
    ITerrainWrapper* ground = terrain();
    if (ground && (m_roughnessIsStale || m_roughness.HeightMapWidth() != ground->heightmapWidth())) {
        const int width = ground->heightmapWidth();
        const std::vector<float> heights = ground->GetHeights(0, 0, width, ground->heightmapHeight());
        m_roughness.CalculateTerrainRoughness(heights, width, m_settings.gridRoughness);
        // No heights means the map is still due, and the next call tries again.
        m_roughnessIsStale = heights.empty();
    }
    return m_roughness;
}

float GridGround::HeightAt(Vector2 local) const
{
    ITerrainWrapper* ground = terrain();
    return ground ? ground->SampleHeight(Object().Transform().TransformPoint({local.x, local.y, 0})) : 0;
}

Vector3 GridGround::GetWorldSpacePosition(Vector2 local) const
{
    Vector3 position = Object().Transform().TransformPoint({local.x, local.y, 0});
    // Sampled heights are in the terrain's own units, hence its scale.
    if (ITerrainWrapper* ground = terrain())
        position.y += ground->SampleHeight(position) * ground->transform()->LossyScale().y;
    return position;
}

Bounds GridGround::GetWorldSpaceBounds(const Rect& local) const
{
    return Bounds::FromMinMax(GetWorldSpacePosition({local.x, local.y}),
                              GetWorldSpacePosition({local.x + local.width, local.y + local.height}));
}

Vector3 GridGround::VertexAt(Vector2 local, float height) const
{
    // Local z points into the ground, so height counts negative.
    Vector3 vertex{local.x, local.y, -height};
    if (m_settings.gridNormalOffset > 0 && terrain()) {
        // The terrain takes 0 to 1 where local space has -0.5 to 0.5: x = -0.5 asks at 0.
        const Vector3 normal = terrain()->GetInterpolatedNormal(local.x + 0.5f, local.y + 0.5f);
        vertex += Object().Transform().InverseTransformVector(normal) * m_settings.gridNormalOffset;
    }
    return vertex;
}

void GridGround::ClampAltitudes(std::span<Vector3> vertices) const
{
    if (!terrain())
        return;
    auto depthOf = [&](float altitude) {
        const Transform& ground = terrain()->gameObject()->Transform();
        // Turns a world altitude into local z, measured from the terrain's centre. With the centre
        // at 10 and a vertical scale of 2, altitude 30 becomes -(30 - 10) / 2 = -10.
        return -(altitude - ground.TransformPoint(terrain()->localCenter()).y) / ground.LossyScale().y;
    };
    if (m_settings.cellsMinimumAltitudeClampVertices && m_settings.cellsMinimumAltitude != 0) {
        const float deepest = depthOf(m_settings.cellsMinimumAltitude);
        // The smaller z is the higher point: with a limit of -10, a vertex at -4 is lifted to -10,
        // and one at -12 stays.
        for (Vector3& vertex : vertices)
            vertex.z = std::min(vertex.z, deepest);
    }
    if (m_settings.cellsMaximumAltitudeClampVertices && m_settings.cellsMaximumAltitude != 0) {
        const float highest = depthOf(m_settings.cellsMaximumAltitude);
        for (Vector3& vertex : vertices)
            vertex.z = std::max(vertex.z, highest);
    }
}

bool GridGround::GetLocalHitFromWorldPosition(Vector3& position) const
{
    // The kept footprint is tried first. A miss may only mean that it is out of date, so it is
    // taken anew before the point counts as outside; points beside the terrain pay for that on
    // every call.
    Vector2 onTerrain = GuessLocalHit(position);
    if (!IsInUnitSquare(onTerrain) && terrain()) {
        m_footprint = terrain()->Footprint();
        m_footprintVersion = Object().Transform().Version();
        onTerrain = m_footprint.LocalPoint(position);
    }
    if (IsInUnitSquare(onTerrain)) {
        position = {onTerrain.x, onTerrain.y, 0};
        return true;
    }
    // The position is overwritten even when the answer is false, so callers that need the world
    // point must keep a copy.
    position = Object().Transform().InverseTransformPoint(position);
    return !terrain() || IsInUnitSquare({position.x, position.y});
}

std::optional<Vector3> GridGround::RaycastPlane(const Ray& ray) const
{
    const Transform& transform = Object().Transform();
    float distance = 0;
    if (!Raycast(Plane::Through(transform.Position(), transform.Forward()), ray, distance))
        return std::nullopt;
    // The plane has no edges: the point may lie far outside the grid, and the caller must check
    // that.
    return transform.InverseTransformPoint(ray.PointAt(distance));
}

}   // namespace grid
