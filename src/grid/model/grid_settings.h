#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"

// Three spaces. *Unit space*: the cells' geometry, from -0.5 to 0.5 on both axes. *Local space*: that of the grid's
// object, which lays x and y over the terrain, with z into the ground; `gridScale` and `gridCenter` place unit space in
// it. And the world.
namespace grid {

using namespace engine;

enum class GRID_TOPOLOGY
{
    Irregular = 0,
    Box = 1,
    Hexagonal = 3
};

enum class HIGHLIGHT_MODE
{
    None,
    Territories,
    Cells
};

enum class OVERLAY_MODE
{
    Overlay,   // hidden by nothing
    Ground
};

enum class HIGHLIGHT_EFFECT
{
    Default,
    TextureAdditive,
    TextureMultiply,
    TextureColor,
    TextureScale,
    None,
    DualColors
};

/// How a search estimates the rest of its way. One that takes too long begins anew with `Euclidean`.
enum class HeuristicFormula
{
    Manhattan = 1,
    MaxDXDY,
    DiagonalShortCut,
    Euclidean,
    EuclideanNoSQR,   // the quickest; its ways are not the shortest
    Custom1
};

inline constexpr int MAX_ROWS_OR_COLUMNS = 1000;
inline constexpr int MAX_TERRITORIES = 512;
inline constexpr int MAX_CELLS_FOR_CURVATURE = 500;
inline constexpr int MAX_CELLS_FOR_RELAXATION = 1000;

/// All that is set of a grid. Changed through Velmorant::Set; settings_table.cpp tells each one's limits and effect.
struct GridSettings
{
    // Cells.
    GRID_TOPOLOGY gridTopology = GRID_TOPOLOGY::Irregular;
    int rowCount = 8;
    int columnCount = 8;
    int numCells = 3;   // of an irregular grid
    int seed = 1;
    bool evenLayout = false;   // the even columns of hexagons lie half a cell lower, not the odd ones
    bool regularHexagons = false;
    float hexSize = 0.01f;               // as a part of the grid's width; gives the next while that is 0
    float regularHexagonsWidth = 0;      // world units
    int gridRelaxation = 1;              // passes that even out irregular cells
    float gridCurvature = 0;             // how far sides swing out, as a part of their length
    std::vector<Vector2> voronoiSites;   // the first sites of an irregular grid, in unit space
    std::vector<std::uint8_t> voronoiSerializationData;   // baked irregular cells, see voronoi.h
    Vector2 cellSize;                                     // world units; follows `gridScale`

    // Which cells are hidden.
    AssetRef<Texture2D> gridMask;     // a cell stays when one of its corners lies on a pixel with some alpha
    bool gridMaskUseScale = false;    // the mask covers unit space, not local space
    float cellsMaxSlope = 1;          // 0 (level ground only) to 1 (any)
    float cellsMinimumAltitude = 0;   // world heights; 0: no limit
    float cellsMaximumAltitude = 0;
    bool cellsMinimumAltitudeClampVertices = false;   // lines and surfaces don't pass that limit
    bool cellsMaximumAltitudeClampVertices = false;
    bool territoriesHideNeutralCells = false;

    // Territories.
    int numTerritories = 3;
    AssetRef<Texture2D> territoriesTexture;   // a territory for each of its colours
    Color territoriesTextureNeutralColor;
    bool allowTerritoriesInsideTerritories = false;   // surfaces have holes for them

    // The place on the terrain.
    Handle<GameObject> terrainObject;
    Handle<Component> terrain;          // another way to name that object
    std::string terrainObjectsPrefix;   // of the names of the meshes that are the terrain
    Vector2 terrainMeshPivot{0.5f, 0.5f};
    int heightmapSize = 513;   // of a mesh terrain
    Vector2 gridCenter;
    Vector2 gridScale{1, 1};
    float gridElevation = 0;
    float gridElevationBase = 0;
    float gridMinElevationMultiplier = 1;   // of the small lifts that keep lines above surfaces
    float gridCameraOffset = 0;
    float gridNormalOffset = 0;    // world units along the terrain's normal
    float gridRoughness = 0.01f;   // how far an outline may miss the ground, as a part of the terrain's height
    Handle<Camera> cameraMain;

    // Lines.
    bool showCells = true;
    Color cellBorderColor{0, 1, 0};
    float cellBorderThickness = 1;   // up to 1: a pixel
    bool showTerritories = false;
    bool showTerritoriesOuterBorders = true;
    Color territoryFrontiersColor{0, 1, 0};
    Color territoryDisputedFrontierColor{0, 1, 0};   // between two territories that are not neutral
    float territoryFrontiersThickness = 1;
    float CellNormalOffsetRate = 0.05f;   // how far a logic region's line lies inside it, as a part of a cell
    bool useGeometryShaders = true;
    bool nearClipFadeEnabled = false;
    float nearClipFade = 25;   // these four: world units from the camera
    float nearClipFadeFallOff = 50;
    bool farFadeEnabled = false;
    float farFadeDistance = 500;
    float farFadeFallOff = 50;

    // Surfaces.
    bool colorizeTerritories = false;
    float colorizedTerritoriesAlpha = 0.7f;
    bool transparentBackground = false;
    int sortingOrder = 0;
    int gridMeshDepthOffset = -1;   // below 0: toward the camera
    int gridSurfaceDepthOffset = -1;
    int gridSurfaceDepthOffsetTerritory = -1;
    static constexpr auto gridDepthOffset = &GridSettings::gridMeshDepthOffset;   // its older name
    AssetRef<Texture> canvasTexture;   // a surface with this texture shows its part of it, as spread over the grid
    std::vector<AssetRef<Texture>> textures;   // cells name them by number, from 1

    // The pointer.
    HIGHLIGHT_MODE highlightMode = HIGHLIGHT_MODE::Cells;
    HIGHLIGHT_EFFECT highlightEffect = HIGHLIGHT_EFFECT::Default;
    OVERLAY_MODE overlayMode = OVERLAY_MODE::Overlay;
    Color cellHighlightColor{1, 0, 0, 0.8f};
    Color cellHighlightColor2{0, 1, 0, 0.8f};
    Color territoryHighlightColor{1, 0, 0, 0.8f};
    Color territoryHighlightColor2{0, 1, 0, 0.8f};
    bool cellHighlightNonVisible = true;
    bool allowHighlightWhileDragging = false;
    float highlightFadeMin = 0;
    float highlightFadeAmount = 0.5f;
    float highlightScaleMin = 0.75f;
    float highlightScaleMax = 1.1f;
    float highlightFadeSpeed = 1;
    float highlightMinimumTerrainDistance = 1;   // nearer hits don't count
    bool respectOtherUI = true;
    bool enableRectangleSelection = false;

    // Ways.
    HeuristicFormula pathFindingHeuristicFormula = HeuristicFormula::EuclideanNoSQR;
    int pathFindingMaxSteps = 2000;
    float pathFindingMaxCost = 200000;
    bool pathFindingUseDiagonals = true;
    float pathFindingHeavyDiagonalsCost = 1.4f;

    // Kept for an editing tool; they change nothing.
    bool enableGridEditor = true;
    bool m_bGoBrush = false;
    int m_iBrushRadius = 1;
    int m_iBrushTerritoryID = 0;

    bool IsIrregular() const { return gridTopology != GRID_TOPOLOGY::Box && gridTopology != GRID_TOPOLOGY::Hexagonal; }
    int cellCount() const { return IsIrregular() ? numCells : rowCount * columnCount; }
    bool hasBakedVoronoi() const { return !voronoiSerializationData.empty(); }
    int goodGridRelaxation() const { return numCells < MAX_CELLS_FOR_RELAXATION ? gridRelaxation : 1; }
    float goodGridCurvature() const { return numCells < MAX_CELLS_FOR_CURVATURE ? gridCurvature : 0; }
    float gridElevationCurrent() const { return gridElevation + gridElevationBase; }
    bool territoriesAreUsed() const
    {
        return showTerritories || colorizeTerritories || highlightMode == HIGHLIGHT_MODE::Territories;
    }
    bool CellsAreUsed() const { return showCells || territoriesAreUsed() || highlightMode != HIGHLIGHT_MODE::None; }
};

}   // namespace grid
