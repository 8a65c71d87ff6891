#pragma once

#include "devtools/level/dbg_render_mesh.h"

namespace devtools {

/// Shows the current map's navigation mesh on an object "Dbg Render Mesh". In every frame it applies the changes of
/// obstacles and reads the mesh anew, which is too slow for a game.
class NavView : public Component
{
public:
    static void Describe(ClassRecord<NavView>& c);

    /// Replaces what the debug mesh holds and shows.
    virtual void ShowRecastNavmesh(DbgRenderMesh& renderMesh);
    void DebugViewUpdate() { ShowRecastNavmesh(*Dbgrendermesh); }

    std::shared_ptr<DbgRenderMesh> Dbgrendermesh = std::make_shared<DbgRenderMesh>();
    AssetRef<Material> Debugrendermeshmaterial;
    Color _vcolor = ToColor({109, 144, 145, 200});
    Vector3 ObstaclesSize;                       // of the boxes that the mouse places
    float MapAcc = 0.1f;                         // units between two points of the point map; above 0
    std::vector<Handle<GameObject>> RobotList;   // nothing fills it
    std::vector<Vector3> PathMap;                // the point map

protected:
    static constexpr const char* ObjectName = "Dbg Render Mesh";

    void Update(float dt) override;
    void Disabled() override;
    void ReadTriangles();

private:
    std::vector<float> m_corners;   // as the navigation library gives them
};

/// The view alone. It gives its object no material, whatever `Debugrendermeshmaterial` holds.
class NavDebug final : public NavView
{
public:
    static void Describe(ClassRecord<NavDebug>& c) { c.Parent<NavView>(); }

private:
    void Start() override;
};

/// The view as a tool: a left click on a collider places a box obstacle there, a right click through a box removes it.
class NavSample final : public NavView
{
public:
    static void Describe(ClassRecord<NavSample>& c);

    /// Both read a game file, and return whether that worked.
    bool LoadBin(const std::string& _path);
    bool LoadOB(const std::string& _path);
    /// Writes a plain file.
    void SaveObstacles(const std::string& _path);
    void ClearAllTempObstacles();

    /// Also sets `_Bounds`.
    void ShowRecastNavmesh(DbgRenderMesh& renderMesh) override;
    /// Fills `PathMap` with the points where rays from above meet colliders, within the bounds of the mesh that is
    /// shown. Throws when steps of `MapAcc` would never get across.
    void BuildPathMap();
    /// Builds the point map and clears the debug mesh. It makes no robots.
    void StartRobot();
    /// Acts on the mouse button that went down in this frame.
    void InputUpdate();

    Bounds _Bounds;   // of the mesh that was shown last

private:
    /// The very numbers that the library was given: it removes a box by them.
    struct PlacedBox
    {
        Vector3 min;
        Vector3 max;
    };

    void Start() override;
    void Update(float dt) override;
    void RemoveFirstBox(const Ray& ray, float reach);

    std::vector<PlacedBox> m_placed;
};

}   // namespace devtools
