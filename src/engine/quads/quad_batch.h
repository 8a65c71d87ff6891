#pragma once

#include "engine/quads/vertex_list.h"
#include "engine/render/overlays/sheet.h"

namespace engine {

/// What a vertex list is drawn with.
struct QuadStyle
{
    Material* material = nullptr;   // none: the built-in one. Its "_MainTex" is replaced by `texture`
    Texture* texture = nullptr;     // none: white
    Texture* alphaTexture = nullptr;
    bool isGlyphs = false;   // `texture` is a page of the glyph cache, which can share a draw call with a picture

    friend bool operator==(const QuadStyle&, const QuadStyle&) = default;
};

/// The built-in materials, of the shader "Quads". A style that names one batches like a style without.
Material& DefaultQuadMaterial();
Material& AlphaTextureQuadMaterial();
Texture& WhiteQuadTexture();

/// Many vertex lists in one buffer, drawn in as few calls as their order allows: neighbours share a call while they
/// have the same material and clip, and one picture and one glyph page between them.
///
/// Each list has a Slot, which its owner keeps. A list that moves, fades or changes is written again, and nothing else
/// is. The order is told anew (Begin, then Add for each) when it, a style or a clip has changed.
/// A list that keeps moving, such as a name plate, isn't even written: see Move.
/// The batch keeps copies and references, so it can be drawn whatever has become of the lists.
///
/// A derived class says which camera draws it (Sheet::PlaceFor) and where it lies.
class QuadBatch : public Sheet
{
public:
    struct Slot
    {
        std::uint32_t first = 0;
        std::uint32_t capacity = 0;
        std::uint32_t generation = 0;
        // Its triangles, in the order that it was last added to.
        std::uint32_t order = 0;
        std::uint32_t firstIndex = 0;
        std::uint32_t indexRoom = 0;
        std::uint16_t shift = 0;   // its own among the batch's shifts; 0: none
        bool isShifted = false;    // its vertices were written without their place, which is in the shift
    };

    /// What has been done so far by all batches, for tests and benchmarks.
    struct Counters
    {
        std::uint64_t writtenLists = 0;
        std::uint64_t uploadedBytes = 0;
        std::uint64_t drawCalls = 0;
    };
    static Counters& Counted();

    QuadBatch();

    /// False for a new slot, one of another batch, and all slots after Begin has reclaimed memory: write it.
    bool Holds(const Slot& slot) const { return slot.generation == m_generation; }
    /// `matrix` leads into the batch's space, `tint` is multiplied into the colours. Returns true when the slot has
    /// moved: the order must be told anew.
    bool Write(Slot& slot, const VertexList& list, const QuadStyle& style, const Matrix& matrix, const Color& tint);
    /// The same, when only the matrix is another than at the last time. From its first move on, a list with a built-in
    /// material that is neither turned nor scaled gets its place added by the shader: a move changes three numbers.
    bool Move(Slot& slot, const VertexList& list, const QuadStyle& style, const Matrix& matrix, const Color& tint);

    /// After Write, for a list with other triangles. Returns false when there is no room for them in the present order.
    bool ReplaceTriangles(const Slot& slot, const VertexList& list);

    void Begin();
    /// The batch must hold the slot. `clip` lies in the batch's space.
    void Add(Slot& slot, const VertexList& list, const QuadStyle& style, const std::optional<Box2>& clip);

    int DrawCallCount() const { return static_cast<int>(m_calls.size()); }

protected:
    /// From the batch's space.
    virtual Matrix ToWorld() const = 0;
    void Draw() override { DrawWithin({}); }
    /// `clip` is for the lists that have none of their own.
    void DrawWithin(const std::optional<Box2>& clip);

private:
    struct Call
    {
        AssetRef<Material> material;
        AssetRef<Texture> picture;
        AssetRef<Texture> alpha;
        AssetRef<Texture> glyphs;
        std::optional<Box2> clip;
        std::size_t firstIndex = 0;
        std::size_t indexCount = 0;
    };

    /// The last call if it can take the style, else a new one.
    Call& CallFor(const QuadStyle& style, const std::optional<Box2>& clip);

    void SetShift(const Slot& slot, const Vector3& shift);

    std::vector<SheetVertex> m_vertices;
    std::vector<std::uint32_t> m_indices;   // only grows; the first m_indexCount are in use
    std::vector<Call> m_calls;
    std::size_t m_indexCount = 0;
    std::size_t m_usedVertices = 0;         // by the slots that were added since Begin
    std::unique_ptr<Shifts> m_shiftTable;   // from the first move on; the first shift stays zero
    std::size_t m_lastShift = 0;
    std::size_t m_usedShifts = 0;   // as m_usedVertices
    std::uint32_t m_generation;
    std::uint32_t m_order = 1;   // grows with every Begin
    // What the graphics side lacks.
    std::size_t m_firstChanged = SIZE_MAX;
    std::size_t m_endChanged = 0;
    bool m_indicesChanged = false;
    bool m_shiftsChanged = false;
};

}   // namespace engine
