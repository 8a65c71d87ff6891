#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

namespace world {

using namespace engine;

/// Open water at the height of its object, drawn by the MeshRenderer beside it with the shader "Ocean".
///
/// The mesh is a flat grid that never changes. For each camera a projector above that camera throws the grid's four
/// corners onto the water, so that it just covers what the camera sees; the shader spreads the vertices between them and
/// lifts them by the sum of four waves. All that goes to the shader as global values, "ot_...": a scene has one sea.
///
/// Files set the fields as they are. The properties ("WindAngle", "WaveLength0", ...) keep them within their ranges.
class Ocean final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<Ocean>& c);

    /// Of the surface at the point's x and z, in the world, as of the last UpdateParams.
    float GetHeightAt(const Vector3& point) const;

    /// Gives the renderer a new grid.
    void CreateQuadMesh();
    /// Moves waves and textures on.
    void UpdateParams(float dt);
    /// Does nothing unless `mat` has "ot_NormalMap0".
    void SendParamsToShader() const;
    void PreRender(Camera& camera);
    void PostRender(Camera& camera);

    /// Where the edges of the camera's frustum meet the lowest and the highest level of the waves, and the frustum's
    /// corners between the two, dropped onto the lowest. None: the water is out of view.
    void IntersectFrustumWaterPlane(const Camera& camera, std::vector<Vector3>& points) const;
    /// Appends those of one edge.
    void IntersectFrustumEdgeWaterPlane(const Vector3& start, const Vector3& end, std::vector<Vector3>& points) const;
    static void ProjectPointsToNdc(const Matrix& viewProjection, std::span<Vector3> points);
    /// Maps the points' ranges of x and y to 0..1; nothing when a range is empty.
    static std::optional<Matrix> MapNdcBoundingBoxToFullscreen(std::span<const Vector3> points);

    inline static bool DebugMode = false;   // gizmos for the main camera's corner rays and frustum points

    AssetRef<Material> mat;
    Handle<Light> sun;     // none: light from straight above
    float windAngle = 0;   // degrees from +x toward +z; all other angles are added to it

    // One component a wave.
    Vector4 waveAngles{0, 17, 0, 0};
    Vector4 waveSpeeds{1, 3, 0, 0};       // units a second, against its direction
    Vector4 waveScales{0.5f, 2, 0, 0};    // from trough to crest
    Vector4 waveLengths{8, 30, 10, 10};   // a wave without length adds nothing
    Vector4 waveExponents{1, 4, 1, 1};    // from 1; higher ones make sharper crests

    // How the material's three textures scroll: degrees, and units a second.
    float normalMapAngle0 = 0;
    float normalMapAngle1 = 36;
    float normalMapSpeed0 = 0.5f;
    float normalMapSpeed1 = 0.3f;
    float foamMapAngle = 180;
    float foamMapSpeed = 0.05f;

    int meshResolutionX = 200;   // vertices
    int meshResolutionY = 150;
    float meshBoundsSize = 10000;   // of the box around the object from which the sea is seen
    bool mainCameraOnly = false;    // other cameras see the part that the main camera sees

    // Only stored: no camera is an editor's.
    bool sceneCameraFixFarPlane = true;
    float sceneCameraFarPlane = 1000;

private:
    /// Where the grid lies for one camera.
    struct GridPlace
    {
        Matrix projection;
        Matrix projectorToWorld;
        std::array<Vector3, 4> corners;   // in the projector's view space
    };
    struct Pass
    {
        const Camera* camera;   // only compared
        std::optional<GridPlace> grid;
    };

    static void DescribeProperties(ClassRecord<Ocean>& c);
    void Enabled() override;
    void Disabled() override;
    void Start() override;
    void Update(float dt) override;
    void DrawGizmos() override;

    template <class T>
    void SetMeshValue(T& field, T value);
    Matrix ProjectorToWorld(const Camera& camera) const;
    std::optional<GridPlace> PlaceGrid(const Camera& camera);
    static void Publish(const GridPlace& grid);

    float position = 0;   // the level of the troughs
    float scaleSum = 0;
    Vector4 waveOffsets;
    Vector4 waveDirection01;   // x and z of two waves
    Vector4 waveDirection23;
    Vector4 waveConstants;   // radians a unit; 0 for a wave without length
    Vector4 waveDerivativeConstants;
    Vector2 normalMapOffset0;
    Vector2 normalMapOffset1;
    Vector2 foamMapOffset;

    std::vector<Pass> m_passes;      // the cameras that draw now, each inside the one before
    std::vector<Vector3> m_points;   // kept for its memory
};

/// On a camera that looks at water.
class OceanCamera final : public Component
{
public:
    static void Describe(ClassRecord<OceanCamera>& c);

    void Start() override;
    void Update(float dt) override;

    bool UseDepth = true;   // off: the camera's depth texture is switched off in every frame

private:
    Handle<Camera> cam;
};

}   // namespace world
