#pragma once

#include "engine/core/scene/transform.h"
#include "engine/maths/color.h"
#include "engine/render/cameras/draw_events.h"

// What level designers put on the objects of a map: markers, which draw themselves as gizmos, and plain records. Ids,
// names and `m_Enable` are there for the tools that export a map; nothing here reads them.
namespace devtools {

using namespace engine;

/// A list that C++ callers share with its holder. From scripts and files it comes as a copy.
template <class T>
using SharedList = std::shared_ptr<std::vector<T>>;

/// An outline in a plane; its last point joins the first.
class MyPolygon
{
public:
    static void Describe(ClassRecord<MyPolygon>& c);

    MyPolygon() = default;
    explicit MyPolygon(SharedList<Vector2> vertices) : _vertices(std::move(vertices)) {}

    const std::vector<Vector2>& Vects() const;
    /// By the even-odd rule. Upper and right edges belong to it, lower and left ones don't.
    bool PointInPolygon(Vector2 point) const;
    /// Seen from above.
    bool PositionInPolygon(const Vector3& pos) const { return PointInPolygon({pos.x, pos.z}); }

private:
    SharedList<Vector2> _vertices;
};

/// A component that marks the place of a transform.
class LevelMarker : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<LevelMarker>& c);

    Handle<engine::Transform> m_Transform;   // unless set, its own from its start or first drawing on

protected:
    /// Colour and matrix of the gizmos are put back afterwards.
    virtual void Draw(engine::Transform& place) = 0;

private:
    void Start() override;
    void DrawGizmos() final;
};

/// A box along the world's axes, or a circle that turns and scales with its object.
class GizmosArea final : public LevelMarker
{
public:
    static void Describe(ClassRecord<GizmosArea>& c);

    enum class SHAPE
    {
        CIRCLE = 0,
        CUBE = 1
    };

    Vector3 GetPosition() const { return m_Transform ? m_Transform->Position() : Vector3(); }

    int m_Id = 0;
    float m_Radius = 1;   // of the circle
    Vector3 m_Size;       // of the box
    int m_Enable = 1;
    std::string m_MyName;
    SHAPE m_Shape = SHAPE::CUBE;
    float m_Theta = 0.1f;   // radians between two points of the circle; raised to 1e-4
    Color m_Color{0, 0, 1};

private:
    void Draw(engine::Transform& place) override;
    void DrawCircle();
};

/// A box along the world's axes.
class GizmosCube final : public LevelMarker
{
public:
    static void Describe(ClassRecord<GizmosCube>& c);

    int m_Id = 0;
    std::string m_MyName;
    int m_Enable = 1;
    Vector3 m_Size;
    Color m_Color{0, 1, 0};

private:
    void Draw(engine::Transform& place) override;
};

/// A route through points of the world. It is red whatever `m_Color` says.
class GizmosPatrol final : public LevelMarker
{
public:
    static void Describe(ClassRecord<GizmosPatrol>& c);

    // Other types draw nothing.
    static constexpr int OpenRoute = 2;
    static constexpr int ClosedRoute = 3;

    void SetType(int type) { m_type = type; }
    void SetPosList(SharedList<Vector3> posList) { m_posList = std::move(posList); }

    SharedList<Vector3> m_posList;
    Color m_Color{1, 0, 0};
    int m_type = 1;

private:
    void Draw(engine::Transform& place) override;
};

/// Draws nothing. Whenever gizmos are drawn, it scales its object to `m_Size` and sets `m_Position`.
class ObstructCube final : public LevelMarker
{
public:
    static void Describe(ClassRecord<ObstructCube>& c);

    int m_Id = 0;
    std::string m_MyName;
    int m_Enable = 1;
    Vector3 m_Size;
    Vector3 m_Position;   // the middle of the box's bottom face, in the world

private:
    void Draw(engine::Transform& place) override;
};

/// A polygon on the world's plane y = 0.
class SelectorGizmos final : public LevelMarker
{
public:
    static void Describe(ClassRecord<SelectorGizmos>& c);

    inline static Handle<SelectorGizmos> Instance;   // nothing sets it

    /// Points are x and z of the world.
    void SetData(SharedList<Vector2> points);

    Color m_Color{0, 1, 0};
    std::shared_ptr<MyPolygon> polygon;
    SharedList<Vector2> vecs;

private:
    void Draw(engine::Transform& place) override;
};

/// A mechanism of a map, such as a trap.
class OrganEdit final : public Component
{
public:
    static void Describe(ClassRecord<OrganEdit>& c);

    int id = 0;
    int skill_id = 0;
    std::string name;   // its own, not that of its object
    int moduleId = 0;
};

/// Marks its object as an area.
class AreaEdit final : public Component
{
public:
    static void Describe(ClassRecord<AreaEdit>&) {}
};

class LevelInfoEdit final : public Component
{
public:
    static void Describe(ClassRecord<LevelInfoEdit>& c) { c.Field("mapId", &LevelInfoEdit::mapId); }

    int mapId = 0;
};

}   // namespace devtools
