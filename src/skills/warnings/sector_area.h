#pragma once

#include "engine/render/cameras/draw_events.h"
#include "engine/render/renderer.h"

namespace skills {

using namespace engine;

/// Makes a flat sector or rectangle for the MeshRenderer on its object. Both lie along the local x axis, and their
/// texture coordinates are their x and z.
class SectorArea final : public Component, public DrawEvents
{
public:
    enum class MeshType
    {
        CIRCLE = 0,
        CUBE = 1
    };

    /// Returns the mesh that it made last while the figures stay the same, and after an error, which it logs.
    class SectorMeshCreator
    {
    public:
        static constexpr int MostSegments = 65000;

        /// A change of less than 1 / precision doesn't count.
        Mesh* CreateMesh(float radius, float angleDegree, int segments, int angleDegreePrecision, int radiusPrecision);
        Mesh* CreateMesh(float width, float height);

    private:
        static AssetRef<Mesh> Create(float radius, float angleDegree, int segments);
        static AssetRef<Mesh> CreateCubeMesh(float width, float height);

        struct Cache
        {
            AssetRef<Mesh> cacheMesh;
            float radius = 0, angleDegree = 0;
            int segments = 0;
            float width = 0, height = 0;
        };
        Cache m_made{};
    };

    static void Describe(ClassRecord<SectorArea>& c);

    /// For the present fields.
    void CreateMesh();

    MeshType myMeshType = MeshType::CUBE;
    float radius = 2;          // units
    float angleDegree = 100;   // the whole opening
    int segments = 10;         // 0 to 65,000; 0 counts as 1
    int angleDegreePrecision = 1000;
    int radiusPrecision = 1000;
    float width = 2;                    // along z, above 0
    float height = 2;                   // along x, above 0
    bool isCreateMeshToAsset = false;   // for editors
    bool isUpdateToChange = false;      // follows the fields in every frame

private:
    void Created() override;
    void Update(float dt) override;
    void DrawGizmos() override;

    Handle<MeshRenderer> m_meshFilter;
    SectorMeshCreator m_creator;
};

}   // namespace skills
