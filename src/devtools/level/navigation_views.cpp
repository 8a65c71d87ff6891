/*
 * Shows the navigation mesh and lets the mouse place and remove box obstacles on it. Each frame
 * applies pending obstacle changes, reads the triangles from RecastMove and rebuilds the debug
 * mesh; NavSample then handles the mouse. The obstacles themselves live in RecastMove, while
 * NavSample keeps a list of the boxes it placed, since a box is removed by its corners. The point
 * map depends on the debug mesh, whose bounds say where to cast rays.
 */
#include "devtools/level/navigation_views.h"

#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "entities/movement/recast_move.h"

namespace devtools {

using entities::RecastMove;

namespace {

/// How far along the ray it enters the box: 0 from inside, infinite when it misses.
float DistanceToBox(const Ray& ray, const Vector3& min, const Vector3& max)
{
    constexpr float slack = 0.001f;   // a box without thickness can be hit, too
    constexpr float never = std::numeric_limits<float>::infinity();
    // Starting at 0 makes a box that surrounds the origin count as entered at once, and one that
    // lies behind it as missed, since it is left at a negative distance.
    float enters = 0, leaves = never;
    for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const float low = std::min(min.*axis, max.*axis) - slack - ray.origin.*axis;
        const float high = std::max(min.*axis, max.*axis) + slack - ray.origin.*axis;
        const float speed = ray.direction.*axis;
        if (speed != 0) {
            // For a ray against the axis the far face has the smaller quotient, hence min and max.
            // The latest entry and the earliest exit over the three axes remain.
            enters = std::max(enters, std::min(low / speed, high / speed));
            leaves = std::min(leaves, std::max(low / speed, high / speed));
        } else if (low > 0 || high < 0) {
            // The ray runs parallel to these two faces and starts outside them, so it can't get
            // between them.
            return never;
        }
    }
    // The ray must be inside on all axes at once: entering x at 5 and leaving it at 6, but
    // entering y only at 7, is a miss. The result counts lengths of the direction, so it is a
    // distance only for a direction of length 1.
    return enters <= leaves ? enters : never;
}

}   // namespace

void NavView::Describe(ClassRecord<NavView>& c)
{
    c.Property("Dbgrendermesh", &NavView::Dbgrendermesh);
    c.Field("Debugrendermeshmaterial", &NavView::Debugrendermeshmaterial);
    c.Field("_vcolor", &NavView::_vcolor);
    c.Field("ObstaclesSize", &NavView::ObstaclesSize);
    c.Field("MapAcc", &NavView::MapAcc);
    c.Property("RobotList", &NavView::RobotList);
    c.Property("PathMap", &NavView::PathMap);
    c.Method("ShowRecastNavmesh", &NavView::ShowRecastNavmesh);
    c.Method("DebugViewUpdate", &NavView::DebugViewUpdate);
}

void NavView::Update(float)
{
    // Comes before the mesh is read, so that the view includes the obstacle changes applied in
    // this frame.
    RecastMove::updateobstacle();
    DebugViewUpdate();
}

void NavView::Disabled()
{
    RecastMove::release_explorer();
}

void NavView::ReadTriangles()
{
    RecastMove::get_vb(m_corners);
}

void NavView::ShowRecastNavmesh(DbgRenderMesh& renderMesh)
{
    renderMesh.Clear();
    ReadTriangles();
    renderMesh.AddTriangles(m_corners, _vcolor);
    renderMesh.Rebuild();
}

void NavDebug::Start()
{
    Dbgrendermesh->CreateGameObject(ObjectName, nullptr);
}

void NavSample::Describe(ClassRecord<NavSample>& c)
{
    c.Parent<NavView>();
    c.Property("_Bounds", &NavSample::_Bounds);
    c.Method("LoadBin", &NavSample::LoadBin);
    c.Method("LoadOB", &NavSample::LoadOB);
    c.Method("SaveObstacles", &NavSample::SaveObstacles);
    c.Method("ClearAllTempObstacles", &NavSample::ClearAllTempObstacles);
    c.Method("BuildPathMap", &NavSample::BuildPathMap);
    c.Method("StartRobot", &NavSample::StartRobot);
    c.Method("InputUpdate", &NavSample::InputUpdate);
    // Hooks for an editor, which have nothing to do.
    c.Method("AddEditorlistener", [](NavSample&) {});
    c.Method("EditorUpdate", [](NavSample&) {});
}

void NavSample::Start()
{
    // A material that was set before the start is kept as it is, without the depth bias.
    if (!Debugrendermeshmaterial) {
        Debugrendermeshmaterial = Make<Material>(Shader::Find("Custom/SFX/AlphaBlend"));
        Debugrendermeshmaterial->SetFloat("_DepthBias", 2e-5f);   // on flat ground the mesh lies in that very plane
    }
    Dbgrendermesh->CreateGameObject(ObjectName, Debugrendermeshmaterial);
}

void NavSample::Update(float dt)
{
    NavView::Update(dt);
    // Runs after the view was rebuilt, so a box that is placed now can show in the mesh from the
    // next frame on.
    InputUpdate();
}

bool NavSample::LoadBin(const std::string& _path)
{
    const bool isLoaded = RecastMove::mapload_bin(_path);
    // After a failed load the list stays, so that its boxes can still be removed by mouse.
    if (isLoaded)
        m_placed.clear();   // they went with the old map
    return isLoaded;
}

// Obstacles from the file don't enter the list of placed boxes, so a right click doesn't find
// them.
bool NavSample::LoadOB(const std::string& _path)
{
    return RecastMove::maploadob_bin(_path);
}

void NavSample::SaveObstacles(const std::string& _path)
{
    RecastMove::saveObstaclesAll(_path);
}

void NavSample::ClearAllTempObstacles()
{
    RecastMove::clearAllTempObstacles();
    m_placed.clear();
}

void NavSample::ShowRecastNavmesh(DbgRenderMesh& renderMesh)
{
    NavView::ShowRecastNavmesh(renderMesh);
    // Bounds are computed from the triangles just added, so this has to follow the base class's
    // call.
    renderMesh.ComputeBounds();
    _Bounds = renderMesh.GetBounds();
}

void NavSample::BuildPathMap()
{
    const Mesh* mesh = Dbgrendermesh->GetMesh();
    const Bounds bounds = mesh ? mesh->Bounds() : Bounds();
    const Vector3 min = bounds.Min(), max = bounds.Max();
    // Far from the origin a small step is lost in rounding.
    const float farthest = std::max({-min.x, max.x, -min.z, max.z});
    // Keeps the loops below from running forever. At 2,000,000 neighbouring floats are 0.125
    // apart, so adding 0.05, half of the default step, changes nothing and the call throws. Steps
    // of 0 or less fail as well, and the negated comparison catches NaN.
    if (!(farthest + MapAcc / 2 > farthest))
        throw std::invalid_argument("BuildPathMap: steps of MapAcc " + ToText(MapAcc) + " never cross the map");

    // Emptied after the check, so a call that throws leaves the old point map.
    PathMap.clear();
    for (float x = min.x; x < max.x; x += MapAcc) {
        for (float z = min.z; z < max.z; z += MapAcc) {
            // The ray covers heights from 10000 down to -10000 and yields the topmost hit. Places
            // without a collider are left out, so an index into the list doesn't tell the place in
            // the grid.
            if (const auto hit = Physics::Raycast({x, 10000, z}, {0, -1, 0}, 20000))
                PathMap.push_back(hit->point);
        }
    }
}

void NavSample::StartRobot()
{
    // Must come before the debug mesh is cleared, whose bounds it needs. The mesh stays empty only
    // until the next update of the view fills it again.
    BuildPathMap();
    ReadTriangles();
    Dbgrendermesh->Clear();
}

void NavSample::InputUpdate()
{
    const bool removes = Input::WentDown(MouseButton::Right);
    // If both buttons went down in one frame, removing wins.
    const Camera* camera = removes || Input::WentDown(MouseButton::Left) ? Camera::Main() : nullptr;
    if (!camera)
        return;
    const Ray ray = camera->ScreenRay(Input::MousePosition());
    const auto hit = Physics::Raycast(ray.origin, ray.direction, 1000);
    // This holds for removing, too: with no collider within 1000 units, a right click does nothing
    // even if it passes through a box.
    if (!hit)
        return;

    Log::Message(ToText(hit->point));
    if (removes)
        return RemoveFirstBox(ray, hit->distance);
    // The box is centred on the hit point, so half of it is below level ground: a hit at (10, 0,
    // 5) with size (2, 2, 2) gives (9, -1, 4) to (11, 1, 6).
    const PlacedBox& box =
        m_placed.emplace_back(PlacedBox{hit->point - ObstaclesSize * 0.5f, hit->point + ObstaclesSize * 0.5f});
    RecastMove::addboxobstacle(box.min, box.max);
}

void NavSample::RemoveFirstBox(const Ray& ray, float reach)
{
    // Scripts and obstacle files remove boxes, too.
    std::erase_if(m_placed, [](const PlacedBox& box) { return !RecastMove::HitTestObstacle(box.min, box.max); });

    auto distance = [&](const PlacedBox& box) { return DistanceToBox(ray, box.min, box.max); };
    const auto first = std::ranges::min_element(m_placed, {}, distance);
    // Boxes hidden behind the collider stay: with ground hit at 20, a box entered at 15 goes and
    // one at 25 doesn't. If the ray misses all boxes, the smallest distance is infinite and ends
    // the call here as well.
    if (first == m_placed.end() || distance(*first) > reach)
        return;
    // The library needs the corners, so it is called before the entry that holds them is erased.
    RecastMove::removeboxobstacle(first->min, first->max);
    m_placed.erase(first);
}

}   // namespace devtools
