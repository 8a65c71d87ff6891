#pragma once

#include "engine/maths/geometry.h"
#include "engine/render/shaders/material.h"

#include <array>
#include <optional>
#include <span>

namespace engine {

class Camera;

/// A vertex of a sheet. Shaders get `source` as `uv3.x`.
struct SheetVertex
{
    Vector3 position;
    Color32 color;
    Vector2 uv;
    Vector2 uv2;
    float source = 0;
};

/// A texture in place of the one that a material gives under that name; none leaves the material's.
struct TextureBinding
{
    ShaderName name;
    Texture* texture;
};

/// Triangles that are painted over each other in the order given, without depth test and on both sides: a user
/// interface. A sheet takes its place among a camera's transparent things as a whole, or lies over all cameras.
///
/// It is drawn for as long as it exists. Nothing but the sheet's own data may be touched in the overrides.
class Sheet
{
public:
    /// As for renderers. Of sheets that are equal in all four, the one with the lower `sequence` is drawn first.
    struct Place
    {
        int sortingLayer = 0;
        int sortingOrder = 0;
        int renderQueue = 3000;
        float distance = 0;   // from the camera
        std::uint64_t sequence = 0;
    };

    /// For the shaders' uniform block "Shifts", whose size is the least that every device allows.
    using Shifts = std::array<Vector4, 1024>;
    static constexpr unsigned shiftsBinding = 2;

    Sheet();
    Sheet(const Sheet&) = delete;
    virtual ~Sheet();

    /// None when this camera doesn't draw it. Null stands for the screen after all cameras, where a unit is a pixel.
    virtual std::optional<Place> PlaceFor(const Camera* camera) const = 0;

protected:
    /// Uploads what has changed and calls DrawTriangles.
    virtual void Draw() = 0;

    /// Those from `first` to before `end` have changed; all are sent when there are more than the buffer holds.
    void UploadVertices(std::span<const SheetVertex> all, std::size_t first, std::size_t end);
    void UploadIndices(std::span<const std::uint32_t> indices);
    /// For the draw calls that follow. They are uploaded when they have changed.
    void UseShifts(const Shifts& shifts, bool haveChanged);
    /// One draw call for each pass. `clip` lies in the vertices' space; what is drawn is the upright rectangle around
    /// it.
    void DrawTriangles(std::size_t firstIndex, std::size_t count, const Matrix& toWorld, const Material& material,
                       std::span<const TextureBinding> textures, const std::optional<Rect>& clip);

private:
    friend class SheetPass;

    void Bind();

    unsigned m_vertexArray = 0;
    unsigned m_vertices = 0;
    unsigned m_indices = 0;
    unsigned m_shifts = 0;
    std::size_t m_capacity = 0;   // vertices
};

}   // namespace engine
