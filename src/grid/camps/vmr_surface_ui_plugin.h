#pragma once

#include "engine/canvas/graphics/canvas_renderer.h"
#include "grid/camps/vmr_adapter_mgr.h"

namespace grid {

/// The territories on a minimap: below its object on a canvas, a flat surface for each and an outline around all that one
/// camp holds together. The map is a square of 1 around the object; its scale gives the size.
class VMRSurfaceUIPlugin final : public Component
{
public:
    static void Describe(ClassRecord<VMRSurfaceUIPlugin>& c);

    /// Replaces the surfaces, all hidden, and takes the size of the map in the world as its scale.
    void CreateColoredSurfaceForMap();
    /// Shows a territory in a camp's colour; a neutral one is hidden.
    void UpdateSurfaceColor(int territoryIndex, int campID);
    /// Replaces the outlines by those of the grid's present logic regions. The manager has that done after each change.
    void DrawTerritoryFrontiers();
    // The same under the other names that scripts use.
    void OnEndDrawTerritories() { DrawTerritoryFrontiers(); }
    void CreateColoredFrontierLine() { DrawTerritoryFrontiers(); }

    void SetScale(const Vector3& scale);
    /// The grid's in the world; its own when there is no grid.
    Vector3 GetScaleSize() const;

    Vector3 scaleSize = Vector3::One();   // what CreateColoredSurfaceForMap last found

private:
    void Destroyed() override;

    void Init();
    AssetRef<Material> MaterialOf(const Color& color);
    CanvasRenderer& AddMesh(std::string name, GameObject& parent, SurfaceMesh mesh, const Color& color, float lift = 0);

    Handle<VMRAdapterMgr> mVmrHandle;   // that it listens to
    EventList<>::Token m_subscription = 0;
    AssetRef<Material> mColoredMatGroundTerritory;
    ColorMaterials mColorMaterialDict;
    std::vector<Handle<CanvasRenderer>> surfaceList;   // by territory
};

}   // namespace grid
