/*
 * Packs vertex lists into one buffer and draws them in as few calls as their order allows. Write
 * puts a list's transformed and tinted vertices in its slot; Begin, then Add for each list, lays
 * down the indices and splits them into calls; DrawWithin uploads what has changed and issues the
 * calls. A list that only moves can keep its vertices and change an entry in a table of shifts.
 * Slots count only while their generation is the batch's, so after a Begin that reclaims memory,
 * lists must be written before they are added.
 */
#include "engine/quads/quad_batch.h"

#include <cstring>

namespace engine {

namespace {

/// As the shader reads it.
enum class QuadSource
{
    // Write packs these with the shift into one float, so they must stay below 4: glyphs with
    // shift 3 give 1 + 4 * 3 = 13.
    Picture,
    Glyphs,
    Plain
};

std::uint32_t NewGeneration()
{
    // Shared by all batches and counting from 1, so neither a new slot's 0 nor another batch's
    // number matches.
    static std::uint32_t last = 0;
    return ++last;
}

Material& BuiltInMaterial(bool picture, bool glyphs, bool alpha, bool shifts = false)
{
    static auto& materials = *new std::array<AssetRef<Material>, 16>;
    // One material for each set of switches, made when first needed: picture, glyphs and shifts
    // give 1 + 2 + 8 = 11.
    AssetRef<Material>& material = materials[picture + glyphs * 2u + alpha * 4u + shifts * 8u];
    if (!material) {
        material = Make<Material>(Shader::Find("Quads"));
        material->SetName("Quads");
        if (!picture)
            material->EnableKeyword("NO_PICTURE");
        if (!glyphs)
            material->EnableKeyword("NO_GLYPHS");
        if (alpha)
            material->EnableKeyword("ALPHA_TEXTURE");
        if (shifts)
            material->EnableKeyword("SHIFTS");
    }
    return *material;
}

bool HasOwnMaterial(const QuadStyle& style)
{
    return style.material && style.material != &DefaultQuadMaterial() && style.material != &AlphaTextureQuadMaterial();
}

bool HasOwnTexture(const QuadStyle& style)
{
    return style.texture && style.texture != &WhiteQuadTexture();
}

/// With none in place of what is built in.
QuadStyle Simplified(const QuadStyle& style)
{
    // CallFor compares bare pointers, so a built-in material or the white texture would split
    // calls if it weren't null here.
    return {HasOwnMaterial(style) ? style.material : nullptr, HasOwnTexture(style) ? style.texture : nullptr,
            style.alphaTexture, style.isGlyphs};
}

QuadSource SourceOf(const QuadStyle& style)
{
    if (HasOwnMaterial(style))
        return QuadSource::Picture;
    return !HasOwnTexture(style) ? QuadSource::Plain : style.isGlyphs ? QuadSource::Glyphs : QuadSource::Picture;
}

/// Most widgets are neither turned nor scaled in their panel.
bool IsOnlyShift(const Matrix& matrix)
{
    static constexpr Matrix identity = Matrix::TRS({}, Quaternion::Identity(), Vector3::One());
    // Leaves out the place, which may differ. Comparing bytes is strict: a -0 counts as different,
    // and the list then just takes the general path.
    return std::memcmp(matrix.m, identity.m, 12 * sizeof(float)) == 0;
}

void Tint(std::span<SheetVertex> vertices, Color32 by)
{
    // Adding 127 rounds to the nearest: 10 by 20 gives 327 / 255 = 1, not 0, and 255 leaves a
    // value as it is.
    auto times = [](unsigned a, unsigned b) { return static_cast<std::uint8_t>((a * b + 127) / 255); };
    for (SheetVertex& vertex : vertices) {
        const Color32 c = vertex.color;
        vertex.color = {times(c.r, by.r), times(c.g, by.g), times(c.b, by.b), times(c.a, by.a)};
    }
}

}   // namespace

Material& DefaultQuadMaterial()
{
    return BuiltInMaterial(true, true, false);
}

Material& AlphaTextureQuadMaterial()
{
    return BuiltInMaterial(true, true, true);
}

Texture& WhiteQuadTexture()
{
    static auto& white = *new AssetRef<Texture2D>;
    if (!white) {
        white = Make<Texture2D>(1, 1);
        white->Fill(Color::White());
    }
    return *white;
}

QuadBatch::Counters& QuadBatch::Counted()
{
    static Counters counters;
    return counters;
}

QuadBatch::QuadBatch() : m_generation(NewGeneration()) {}

bool QuadBatch::Write(Slot& slot, const VertexList& list, const QuadStyle& style, const Matrix& matrix,
                      const Color& tint)
{
    const auto count = static_cast<std::uint32_t>(list.vertices.size());
    const bool moves = !Holds(slot) || count > slot.capacity;
    if (moves) {
        // The old place is left as waste until Begin reclaims it. A held list that outgrows its
        // slot with 12 vertices gets 12 + 6 = 18, a new one exactly what it needs.
        const std::uint16_t shift = Holds(slot) ? slot.shift : 0;
        // What has grown once may grow again.
        slot = {static_cast<std::uint32_t>(m_vertices.size()), Holds(slot) ? count + count / 2 : count, m_generation};
        slot.shift = shift;
        m_vertices.resize(m_vertices.size() + slot.capacity);
    }
    // Only built-in materials get the SHIFTS keyword, and a shift can neither turn nor scale. In
    // other cases the vertices carry the whole matrix and name shift 0, which is zero.
    slot.isShifted = slot.shift != 0 && !HasOwnMaterial(style) && IsOnlyShift(matrix);
    if (slot.isShifted)
        SetShift(slot, matrix.Position());
    const auto source = static_cast<float>(static_cast<int>(SourceOf(style)) + (slot.isShifted ? 4 * slot.shift : 0));
    const std::span written(m_vertices.data() + slot.first, count);
    auto write = [&](auto place) {
        SheetVertex* next = written.data();
        for (const UIVertex& vertex : list.vertices)
            *next++ = {place(vertex.position), vertex.color, vertex.uv, vertex.uv2, source};
    };
    // By value: the compiler would read the matrix again after every vertex.
    if (IsOnlyShift(matrix))
        write([shift = slot.isShifted ? Vector3() : matrix.Position()](const Vector3& point) { return point + shift; });
    else
        write([matrix](const Vector3& point) { return matrix.TransformPoint(point); });
    if (tint != Color::White())
        Tint(written, ToColor32(tint));
    // One range covers all changes, so writes near both ends of the buffer upload what lies
    // between them too.
    m_firstChanged = std::min<std::size_t>(m_firstChanged, slot.first);
    m_endChanged = std::max<std::size_t>(m_endChanged, slot.first + count);
    ++Counted().writtenLists;
    return moves;
}

bool QuadBatch::Move(Slot& slot, const VertexList& list, const QuadStyle& style, const Matrix& matrix,
                     const Color& tint)
{
    if (Holds(slot) && IsOnlyShift(matrix)) {
        if (slot.isShifted) {
            SetShift(slot, matrix.Position());
            return false;
        }
        // Entry 0 is reserved. Once the table is full, a list without a shift is written at every
        // move.
        if (slot.shift == 0 && !HasOwnMaterial(style) && m_lastShift + 1 < std::tuple_size_v<Shifts>) {
            slot.shift = static_cast<std::uint16_t>(++m_lastShift);
            // Add counts only the slots that have a shift by then, so one given later is counted
            // here.
            ++m_usedShifts;
        }
    }
    return Write(slot, list, style, matrix, tint);
}

void QuadBatch::SetShift(const Slot& slot, const Vector3& shift)
{
    // make_unique fills the table with zeros, and callers never pass a slot whose shift is 0.
    if (!m_shiftTable)
        m_shiftTable = std::make_unique<Shifts>();
    (*m_shiftTable)[slot.shift] = {shift.x, shift.y, shift.z, 0};
    m_shiftsChanged = true;
}

void QuadBatch::Begin()
{
    constexpr std::size_t toleratedShifts = 256;
    constexpr std::size_t toleratedWaste = 16384;   // vertices
    // Judged by the order that ends here: with 2000 vertices in use, 3 * 2000 + 16384 = 22384 are
    // tolerated.
    const bool isWasteful =
        m_vertices.size() > 3 * m_usedVertices + toleratedWaste || m_lastShift > m_usedShifts + toleratedShifts;
    // Without calls nothing has been counted as used, and lists written ahead of their first Add
    // would pass for waste.
    if (isWasteful && !m_calls.empty()) {
        m_vertices.clear();
        m_lastShift = 0;
        m_generation = NewGeneration();
        m_firstChanged = SIZE_MAX;
        m_endChanged = 0;
    }
    m_calls.clear();
    ++m_order;
    m_indexCount = m_usedVertices = m_usedShifts = 0;
    m_indicesChanged = true;
}

QuadBatch::Call& QuadBatch::CallFor(const QuadStyle& style, const std::optional<Box2>& clip)
{
    const QuadSource source = SourceOf(style);
    auto takes = [&](const Call& call) {
        if (call.material.Get() != style.material || call.clip != clip)
            return false;
        if (source == QuadSource::Glyphs)
            return !call.glyphs || call.glyphs.Get() == style.texture;
        // Plain lists fit any call. A first picture may join a call without one only under the
        // built-in material: under another, the earlier lists would show that picture too.
        return source == QuadSource::Plain || (!call.picture && !style.material) ||
               (call.picture.Get() == style.texture && call.alpha.Get() == style.alphaTexture);
    };
    if (m_calls.empty() || !takes(m_calls.back()))
        m_calls.push_back({.material = style.material, .clip = clip, .firstIndex = m_indexCount});
    Call& call = m_calls.back();
    if (source == QuadSource::Glyphs && !call.glyphs) {
        call.glyphs = style.texture;
    } else if (source == QuadSource::Picture && !call.picture) {
        call.picture = style.texture;
        call.alpha = style.alphaTexture;
    }
    return call;
}

void QuadBatch::Add(Slot& slot, const VertexList& list, const QuadStyle& style, const std::optional<Box2>& clip)
{
    // Spare vertices get index room as well: capacity 18 with 12 vertices leaves 6 / 4 = 1 quad,
    // so 6 more indices, and the list can grow into them without a new order.
    const std::size_t spareQuads = (slot.capacity - std::min<std::size_t>(list.vertices.size(), slot.capacity)) / 4;
    slot.order = m_order;
    slot.firstIndex = static_cast<std::uint32_t>(m_indexCount);
    slot.indexRoom = static_cast<std::uint32_t>(list.indices.size() + spareQuads * 6);
    // Must come before m_indexCount grows, as a new call starts at it.
    CallFor(Simplified(style), clip).indexCount += slot.indexRoom;
    m_usedVertices += slot.capacity;
    m_usedShifts += slot.shift != 0;
    m_indexCount += slot.indexRoom;
    if (m_indices.size() < m_indexCount)
        m_indices.resize(2 * m_indexCount);
    ReplaceTriangles(slot, list);
}

bool QuadBatch::ReplaceTriangles(const Slot& slot, const VertexList& list)
{
    // The firstIndex of an earlier order may by now lie in another list's room.
    if (!Holds(slot) || slot.order != m_order || list.indices.size() > slot.indexRoom)
        return false;
    std::uint32_t* next = m_indices.data() + slot.firstIndex;
    const std::uint32_t first = slot.first;
    for (std::uint32_t index : list.indices)
        *next++ = first + index;
    std::fill_n(next, slot.indexRoom - list.indices.size(), first);   // triangles without area
    m_indicesChanged = true;
    return true;
}

void QuadBatch::DrawWithin(const std::optional<Box2>& clip)
{
    if (m_calls.empty())
        return;
    if (m_firstChanged < m_endChanged) {
        UploadVertices(m_vertices, m_firstChanged, m_endChanged);
        Counted().uploadedBytes += (m_endChanged - m_firstChanged) * sizeof(SheetVertex);
        m_firstChanged = SIZE_MAX;
        m_endChanged = 0;
    }
    if (std::exchange(m_indicesChanged, false)) {
        UploadIndices({m_indices.data(), m_indexCount});
        Counted().uploadedBytes += m_indexCount * sizeof(std::uint32_t);
    }
    const bool hasShifts = m_lastShift > 0;
    if (hasShifts) {
        Counted().uploadedBytes += m_shiftsChanged ? sizeof(Shifts) : 0;
        UseShifts(*m_shiftTable, std::exchange(m_shiftsChanged, false));
    }
    static const ShaderName picture = "_MainTex", alpha = "_AlphaTex", glyphs = "_GlyphTex";
    const Matrix toWorld = ToWorld();
    for (const Call& call : m_calls) {
        const TextureBinding textures[] = {
            {picture, call.picture.Get()}, {alpha, call.alpha.Get()}, {glyphs, call.glyphs.Get()}};
        const Material& material =
            call.material ? *call.material
                          : BuiltInMaterial(bool(call.picture), bool(call.glyphs), bool(call.alpha), hasShifts);
        // A list's own clip replaces the given one; the two aren't intersected.
        const std::optional<Box2>& box = call.clip ? call.clip : clip;
        DrawTriangles(call.firstIndex, call.indexCount, toWorld, material, textures,
                      box ? std::optional(box->ToRect()) : std::nullopt);
        ++Counted().drawCalls;
    }
}

}   // namespace engine
