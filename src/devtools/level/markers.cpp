/*
 * Draws the markers of a map as gizmos and exposes their data to scripts. The base class owns the
 * path of a drawing: it makes sure of a transform, sets colour and matrix for the time being, and
 * calls the Draw of the derived class. Point lists are held by shared pointers, so C++ callers may
 * share one with a marker, while the script bindings wrap a list of their own. A null list is read
 * as an empty one throughout.
 */
#include "devtools/level/markers.h"

#include "engine/core/meanwhile.h"
#include "engine/render/overlays/gizmos.h"

namespace devtools {

namespace {

// Callers pass a list by value, so the new holder is shared with nobody yet and later changes to
// the script's list don't reach it.
template <class T>
SharedList<T> Share(std::vector<T> list)
{
    return std::make_shared<std::vector<T>>(std::move(list));
}

/// No list counts as an empty one.
template <class T>
const std::vector<T>& ItemsOf(const SharedList<T>& list)
{
    // Static, because a reference to it is returned and has to outlive the call.
    static const std::vector<T> none;
    return list ? *list : none;
}

}   // namespace

void MyPolygon::Describe(ClassRecord<MyPolygon>& c)
{
    c.Static("MyPolygon",
             [](std::vector<Vector2> vertices) { return std::make_shared<MyPolygon>(Share(std::move(vertices))); });
    // Assigning puts a new list in place of the old one instead of changing it, so other holders
    // of the old list keep their points.
    c.Property("_vertices", &MyPolygon::Vects,
               [](MyPolygon& p, std::vector<Vector2> vertices) { p._vertices = Share(std::move(vertices)); });
    c.Property("Vects", &MyPolygon::Vects);
    c.Method("PointInPolygon", &MyPolygon::PointInPolygon);
    c.Method("PositionInPolygon", &MyPolygon::PositionInPolygon);
}

const std::vector<Vector2>& MyPolygon::Vects() const
{
    return ItemsOf(_vertices);
}

bool MyPolygon::PointInPolygon(Vector2 point) const
{
    const std::vector<Vector2>& outline = Vects();
    bool isInside = false;
    // Each point is paired with the one before it, and the first with the last, which closes the
    // outline. For an empty outline the subtraction wraps around, but the loop then doesn't run
    // and the value goes unused.
    for (std::size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
        const Vector2 a = outline[i], b = outline[before];
        // Counts the edges that cross the point's height to its left; an odd count means inside.
        // In the square (0, 0) to (2, 2) the point (1, 1) has the edge x = 0 to its left and x = 2
        // not, so it is inside. The first test also rules out level edges, which would divide by
        // zero, and counts a corner at the point's very height once where the outline passes
        // through it.
        if ((a.y < point.y) != (b.y < point.y) && a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x) < point.x)
            isInside = !isInside;
    }
    return isInside;
}

void LevelMarker::Describe(ClassRecord<LevelMarker>& c)
{
    c.Field("m_Transform", &LevelMarker::m_Transform);
}

void LevelMarker::Start()
{
    if (!m_Transform)
        m_Transform = &Transform();
}

void LevelMarker::DrawGizmos()
{
    // Gizmos may be drawn before the component has started. The qualified call runs this very
    // Start, whatever a derived class might override.
    LevelMarker::Start();
    // Each Draw begins with white and a default matrix, so nothing carries over from the marker
    // drawn before.
    const Meanwhile<Color> color(Gizmos::color, Color::White());
    const Meanwhile<Matrix> matrix(Gizmos::matrix, Matrix());
    Draw(*m_Transform);
}

void GizmosArea::Describe(ClassRecord<GizmosArea>& c)
{
    c.Parent<LevelMarker>();
    c.Field("m_Id", &GizmosArea::m_Id);
    c.Field("m_Radius", &GizmosArea::m_Radius);
    c.Field("m_Size", &GizmosArea::m_Size);
    c.Field("m_Enable", &GizmosArea::m_Enable);
    c.Field("m_MyName", &GizmosArea::m_MyName);
    c.Field("m_Shape", &GizmosArea::m_Shape);
    c.Field("m_Theta", &GizmosArea::m_Theta);
    c.Field("m_Color", &GizmosArea::m_Color);
    c.Method("GetPosition", &GizmosArea::GetPosition);
}

void GizmosArea::Draw(engine::Transform& place)
{
    Gizmos::color = m_Color;
    if (m_Shape == SHAPE::CUBE) {
        Gizmos::DrawWireBox(place.Position(), m_Size);
    } else if (m_Shape == SHAPE::CIRCLE) {
        // DrawCircle works in the object's own space, so the matrix has to be set first; the box
        // above is given a world position and must not have it.
        Gizmos::matrix = place.LocalToWorld();
        DrawCircle();
    }
}

void GizmosArea::DrawCircle()
{
    // A step of 0 or less would keep the loop below from ending. The raised value stays in the
    // field, where tools can see it. With the limit as first argument, a NaN becomes the limit,
    // too.
    m_Theta = std::max(1e-4f, m_Theta);
    const Vector3 first{m_Radius, 0, 0};
    Vector3 last = first;
    // A step of 0.1 gives 62 chords, up to the angle 6.2; the line after the loop closes the gap
    // that is left up to 2 pi.
    for (float angle = m_Theta; angle < 2 * std::numbers::pi_v<float>; angle += m_Theta) {
        const Vector3 next{m_Radius * std::cos(angle), 0, m_Radius * std::sin(angle)};
        Gizmos::DrawLine(last, next);
        last = next;
    }
    Gizmos::DrawLine(first, last);
}

void GizmosCube::Describe(ClassRecord<GizmosCube>& c)
{
    c.Parent<LevelMarker>();
    c.Field("m_Id", &GizmosCube::m_Id);
    c.Field("m_MyName", &GizmosCube::m_MyName);
    c.Field("m_Enable", &GizmosCube::m_Enable);
    c.Field("m_Size", &GizmosCube::m_Size);
    c.Field("m_Color", &GizmosCube::m_Color);
}

void GizmosCube::Draw(engine::Transform& place)
{
    Gizmos::color = m_Color;
    Gizmos::DrawWireBox(place.Position(), m_Size);
}

void GizmosPatrol::Describe(ClassRecord<GizmosPatrol>& c)
{
    // Serves both the property and the method, so scripts get the same copying behaviour either
    // way.
    auto setPoints = [](GizmosPatrol& patrol, std::vector<Vector3> points) {
        patrol.SetPosList(Share(std::move(points)));
    };
    c.Parent<LevelMarker>();
    c.Property(
        "m_posList", [](GizmosPatrol& patrol) { return ItemsOf(patrol.m_posList); }, setPoints);
    c.Field("m_Color", &GizmosPatrol::m_Color);
    c.Field("m_type", &GizmosPatrol::m_type);
    c.Method("SetType", &GizmosPatrol::SetType);
    c.Method("SetPosList", setPoints);
}

void GizmosPatrol::Draw(engine::Transform&)
{
    const std::vector<Vector3>& points = ItemsOf(m_posList);
    if (points.size() < 2 || (m_type != OpenRoute && m_type != ClosedRoute))
        return;
    Gizmos::color = {1, 0, 0};
    // Points A, B, C give AB and BC; a closed route adds CA.
    for (std::size_t i = 1; i < points.size(); ++i)
        Gizmos::DrawLine(points[i - 1], points[i]);
    if (m_type == ClosedRoute)
        Gizmos::DrawLine(points.back(), points.front());
}

void ObstructCube::Describe(ClassRecord<ObstructCube>& c)
{
    c.Parent<LevelMarker>();
    c.Field("m_Id", &ObstructCube::m_Id);
    c.Field("m_MyName", &ObstructCube::m_MyName);
    c.Field("m_Enable", &ObstructCube::m_Enable);
    c.Field("m_Size", &ObstructCube::m_Size);
    c.Field("m_Position", &ObstructCube::m_Position);
}

void ObstructCube::Draw(engine::Transform& place)
{
    // Compared first, so that drawing doesn't write to a transform that already has the right
    // scale.
    if (!Identical(place.LocalScale(), m_Size))
        place.SetLocalScale(m_Size);
    // The object's position is taken as the middle of the box: with a height of 4 at y = 10, the
    // bottom face lies at y = 8.
    m_Position = place.Position() - Vector3{0, m_Size.y * 0.5f, 0};
}

void SelectorGizmos::Describe(ClassRecord<SelectorGizmos>& c)
{
    c.Parent<LevelMarker>();
    c.Field("m_Color", &SelectorGizmos::m_Color);
    c.Field("polygon", &SelectorGizmos::polygon);
    // Setting this list alone leaves the polygon, and so the drawing, as it was; SetData replaces
    // both.
    c.Property(
        "vecs", [](SelectorGizmos& s) { return ItemsOf(s.vecs); },
        [](SelectorGizmos& s, std::vector<Vector2> points) { s.vecs = Share(std::move(points)); });
    c.StaticProperty("Instance", [] { return Instance; });
    c.Method("SetData", [](SelectorGizmos& s, std::vector<Vector2> points) { s.SetData(Share(std::move(points))); });
}

void SelectorGizmos::SetData(SharedList<Vector2> points)
{
    vecs = std::move(points);
    // The polygon gets the same list, not a copy, so a change that a C++ caller makes to the
    // points shows in the drawing.
    polygon = std::make_shared<MyPolygon>(vecs);
}

void SelectorGizmos::Draw(engine::Transform&)
{
    if (!polygon)
        return;
    Gizmos::color = m_Color;
    const std::vector<Vector2>& outline = polygon->Vects();
    for (std::size_t i = 0; i < outline.size(); ++i) {
        // The remainder leads from the last point back to the first: of three points, index 2
        // joins index 0. An empty outline never gets here, so there is no division by 0.
        const Vector2 from = outline[i], to = outline[(i + 1) % outline.size()];
        Gizmos::DrawLine({from.x, 0, from.y}, {to.x, 0, to.y});
    }
}

void OrganEdit::Describe(ClassRecord<OrganEdit>& c)
{
    c.Field("id", &OrganEdit::id);
    c.Field("skill_id", &OrganEdit::skill_id);
    c.Field("name", &OrganEdit::name);
    c.Field("moduleId", &OrganEdit::moduleId);
}

}   // namespace devtools
