#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/texture.h"

namespace devtools {

using namespace engine;

/// Builds a landscape of cubes below its object: one top cube for each whole x and z, raised by noise or by a height
/// map, painted by its height, and filled up below.
///
///     maker.CreateCube();
///     maker.SettingsChanged();   // heights and materials
///     maker.CreateFilledCube();
///
/// Enabling it chooses new noise, and forgets the cubes that it has made. Settings that would give heights that are no
/// numbers, or more than a million cubes, throw before anything is changed.
class RandomMapMaker final : public Component
{
public:
    static void Describe(ClassRecord<RandomMapMaker>& c);

    /// The top cubes, all at height 0. Earlier ones stay in the scene: destroy them first.
    void CreateCube();
    void DestroyCube() { DestroyAll(_cubeList); }
    /// Below each top cube, down to the first one under the fill level.
    void CreateFilledCube();
    void DestroyFilledCube() { DestroyAll(_filledCubeList); }

    /// Reads the height map anew, if that is the mode; throws for one that isn't readable.
    void GetHeightPixels();
    /// Gives the top cubes their heights. Without a height map it switches to noise for good.
    void SetY();
    /// Notes which places are occupied, for the edges: those of the top cubes and all below them.
    void CreateBoxBoolArray();
    /// Paints the top cubes, if each band has its first material.
    void SetMat();
    /// The four above, in order.
    void SettingsChanged();

    float _width = 50;       // cubes along x
    float _depth = 50;       // along z
    float _maxHeight = 10;   // raised to 0
    bool _isPerlinNoiseMap = true;
    AssetRef<Texture2D> _heightMap;   // covers the grid once; full red is `_maxHeight`
    float _relief = 15;               // cubes from one hill of the noise to the next; not 0
    bool _isSmoothness = false;       // off: heights are whole numbers
    float _mapSize = 1;               // the object's scale
    bool _fixedPosition = false;      // puts the object at the origin
    bool _needToCollider = true;

    // Fractions of `_maxHeight`, above which a band begins.
    float _heightestProportion = 0.3f;
    float _middleProportion = 0.2f;

    float _filledHeight = 0;   // the fill level in the world, as a fraction of `_maxHeight`
    AssetRef<Material> _filledMat;

private:
    using Cubes = std::vector<Handle<GameObject>>;
    /// Five materials, chosen at random, of which the first is needed; the last is for cubes with a free side.
    using Band = std::array<AssetRef<Material>, 6>;

    /// A flag for each whole x, y and z of a grid.
    class Occupancy
    {
    public:
        Occupancy() = default;
        Occupancy(int width, int height, int depth);

        /// A place outside the grid is free, and stays so.
        bool IsOccupied(int x, int y, int z) const { return Has(x, y, z) && m_flags[Index(x, y, z)]; }
        /// The place and all below it.
        void OccupyColumn(int x, int y, int z);

    private:
        bool Has(int x, int y, int z) const;
        std::size_t Index(int x, int y, int z) const;

        int m_width = 0;
        int m_height = 0;
        int m_depth = 0;
        std::vector<bool> m_flags;
    };

    void Enabled() override;

    static void DestroyAll(Cubes& cubes);
    /// Forgets the top cubes that others have destroyed, and returns whether any is left.
    bool HasCubes();
    GameObject& AddCube();
    float HeightAt(float x, float z);
    bool HasFreeSide(const Vector3& place) const;
    static const AssetRef<Material>& AnyVariant(const Band& band);

    Band m_bands[3];    // "_heightestMat01" to "05" and "_heightestEdgeMat", then "_middle..." and "_lowest..."
    float _seedX = 0;   // where in the noise the grid lies
    float _seedZ = 0;
    Cubes _cubeList;
    Cubes _filledCubeList;
    std::vector<Color32> _pixels;
    Handle<Texture2D> m_pixelSource;   // that they were read from
    Occupancy boxBoolArray;
};

}   // namespace devtools
