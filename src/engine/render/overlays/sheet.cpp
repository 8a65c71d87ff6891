/*
 * Keeps a list of the sheets that exist, sorts those that a camera or the screen shows, and draws
 * them with OpenGL. SheetPass::Collect asks each sheet for its place; SheetPass::Draw stores the
 * matrix and the area in the shared SheetState and calls the sheet's own Draw, which comes back
 * through DrawTriangles. DrawTriangles reads that stored state, so it depends on being reached
 * from SheetPass::Draw. The OpenGL objects are made on first use, not in the constructor.
 */
#include "engine/render/overlays/sheet.h"

#include "engine/render/cameras/camera_pass.h"
#include "engine/render/overlays/sheet_pass.h"

#include <algorithm>
#include <cstddef>

namespace engine {

namespace {

struct SheetState
{
    std::vector<Sheet*> all;
    std::vector<SheetPass::Entry> collected;
    // Of the sheet that is drawn now.
    Matrix viewProjection;
    Rect area;
};

SheetState& Sheets()
{
    // Never deleted, so a sheet that is destroyed while the program ends can still take itself off
    // the list.
    static auto& state = *new SheetState;
    return state;
}

/// The pixels whose middles lie in the rectangle.
Rect PixelsOf(const Rect& clip, const Matrix& toPicture, const Rect& area)
{
    // Starts inside out, so the first corner sets both. Corners are clamped to the picture: a clip
    // wholly to its right gets 1 for min.x and max.x, and so a width of 0.
    Vector2 min{1, 1}, max{0, 0};
    for (float x : {clip.x, clip.x + clip.width}) {
        for (float y : {clip.y, clip.y + clip.height}) {
            const Vector3 point = toPicture.ProjectPoint({x, y, 0});
            const Vector2 part{Clamp01(point.x / 2 + 0.5f), Clamp01(point.y / 2 + 0.5f)};
            min = {std::min(min.x, part.x), std::min(min.y, part.y)};
            max = {std::max(max.x, part.x), std::max(max.y, part.y)};
        }
    }
    // Rounding an edge decides by pixel middles: 10.4 becomes 10 and keeps pixel 10, whose middle
    // is 10.5, while 10.6 becomes 11 and drops it. The size is the difference of two rounded
    // edges, so clips that share an edge neither overlap nor leave a gap.
    const float left = std::round(min.x * area.width), bottom = std::round(min.y * area.height);
    return {area.x + left, area.y + bottom, std::round(max.x * area.width) - left,
            std::round(max.y * area.height) - bottom};
}

}   // namespace

Sheet::Sheet()
{
    Sheets().all.push_back(this);
}

Sheet::~Sheet()
{
    std::erase(Sheets().all, this);
    Graphics::DeleteVertexArray(m_vertexArray);
    Graphics::DeleteBuffer(m_vertices);
    Graphics::DeleteBuffer(m_indices);
    Graphics::DeleteBuffer(m_shifts);
}

void Sheet::Bind()
{
    if (m_vertexArray != 0)
        return Graphics::BindVertexArray(m_vertexArray);
    glGenVertexArrays(1, &m_vertexArray);
    glGenBuffers(1, &m_vertices);
    glGenBuffers(1, &m_indices);
    Graphics::BindVertexArray(m_vertexArray);
    // The vertex array remembers this binding, so it must be bound first. The array buffer is
    // remembered too, but by each glVertexAttribPointer call, which takes the one bound at that
    // moment.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    auto attribute = [](GLuint location, GLint size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(location);
        // Types other than float are normalised: a colour byte of 255 reaches the shader as 1.
        glVertexAttribPointer(location, size, type, type != GL_FLOAT, sizeof(SheetVertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(SheetVertex, position));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(SheetVertex, color));
    attribute(3, 2, GL_FLOAT, offsetof(SheetVertex, uv));
    attribute(4, 2, GL_FLOAT, offsetof(SheetVertex, uv2));
    attribute(5, 1, GL_FLOAT, offsetof(SheetVertex, source));
}

// Needs `first` <= `end` <= all.size(), as the range is used unchecked.
void Sheet::UploadVertices(std::span<const SheetVertex> all, std::size_t first, std::size_t end)
{
    Bind();
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    // Grows by half as a reserve: 100 vertices make room for 150. New storage has none of the old
    // contents, so the range is widened to everything. The capacity starts at 0, which makes the
    // first upload that has vertices take this way.
    if (all.size() > m_capacity) {
        m_capacity = all.size() + all.size() / 2;
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(m_capacity * sizeof(SheetVertex)), nullptr,
                     GL_DYNAMIC_DRAW);
        first = 0;
        end = all.size();
    }
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(first * sizeof(SheetVertex)),
                    static_cast<GLsizeiptr>((end - first) * sizeof(SheetVertex)), all.data() + first);
}

void Sheet::UploadIndices(std::span<const std::uint32_t> indices)
{
    // The element buffer binding belongs to the vertex array; without this the indices would go
    // into whichever buffer the array bound before holds.
    Bind();
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(),
                 GL_DYNAMIC_DRAW);
}

void Sheet::UseShifts(const Shifts& shifts, bool haveChanged)
{
    if (m_shifts == 0)
        glGenBuffers(1, &m_shifts);
    // Binds the buffer to the numbered point for the shaders and also to the general target, which
    // glBufferData below writes to. The first call needs `haveChanged`, because the buffer has no
    // storage before that.
    glBindBufferBase(GL_UNIFORM_BUFFER, shiftsBinding, m_shifts);
    if (haveChanged)
        glBufferData(GL_UNIFORM_BUFFER, sizeof(shifts), shifts.data(), GL_DYNAMIC_DRAW);
}

void Sheet::DrawTriangles(std::size_t firstIndex, std::size_t count, const Matrix& toWorld, const Material& material,
                          std::span<const TextureBinding> textures, const std::optional<Rect>& clip)
{
    Shader* shader = material.GetShader();
    if (!shader)
        return;
    const SheetState& state = Sheets();
    Graphics::SetScissor(clip ? PixelsOf(*clip, state.viewProjection * toWorld, state.area) : state.area);
    Bind();
    // The matrix goes in as constant attributes 8 to 10, one row each. Bind enables no arrays
    // there, so all vertices get the same values. The fourth row is not sent, so `toWorld` has to
    // be affine.
    for (int row = 0; row < 3; ++row)
        glVertexAttrib4f(static_cast<GLuint>(8 + row), toWorld(row, 0), toWorld(row, 1), toWorld(row, 2),
                         toWorld(row, 3));
    for (int pass = 0; pass < shader->PassCount(); ++pass) {
        Program* program = Program::Of(*shader, material, false, pass);
        if (!program)
            continue;
        SurfaceState surface = program->Use(material);
        // Comes after Use, so that these textures replace what the material has just set.
        for (const TextureBinding& binding : textures) {
            if (binding.texture)
                program->ReplaceTexture(binding.name, *binding.texture);
        }
        // Changes the local state alone, so the material keeps its own settings for other uses.
        surface.cull = Cull::Nothing;
        surface.depthTest = surface.depthWrite = false;
        Graphics::SetSurface(surface);
        // The offset counts bytes: a `firstIndex` of 6 gives 24.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t)));
    }
}

std::span<const SheetPass::Entry> SheetPass::Collect(const Camera* camera)
{
    std::vector<Entry>& entries = Sheets().collected;
    entries.clear();
    // PlaceFor must not make or destroy sheets, since that would change the list under this loop.
    for (Sheet* sheet : Sheets().all) {
        if (std::optional<Sheet::Place> place = sheet->PlaceFor(camera))
            entries.push_back({sheet, *place});
    }
    std::ranges::sort(entries, {}, [](const Entry& entry) {
        const Sheet::Place& p = entry.place;
        // The negated distance puts far sheets first: 10 and 3 compare as -10 and -3. The sort
        // isn't stable, so `sequence` has to settle ties.
        return std::tuple(p.sortingLayer, p.sortingOrder, p.renderQueue, -p.distance, p.sequence);
    });
    return entries;
}

void SheetPass::Draw(Sheet& sheet, const Matrix& viewProjection, const Rect& area)
{
    Sheets().viewProjection = viewProjection;
    Sheets().area = area;
    sheet.Draw();
    // DrawTriangles leaves its last clip set, which would cut what is drawn next.
    Graphics::SetScissor(area);
}

void SheetPass::DrawOverCameras(const DrawTarget& screen)
{
    const std::span<const Entry> entries = Collect(nullptr);
    if (entries.empty())
        return;
    const Rect area = screen.Area();
    Graphics::SetTarget(screen.framebuffer, area);
    ViewBlock view;
    constexpr float depth = 10000;   // room for what is turned out of the screen's plane
    // At a width of 800, x = 400 lands in the middle, at 0, and PixelsOf turns that back into
    // pixel 400.
    view.viewProjection = Matrix::Orthographic(0, area.width, 0, area.height, -depth, depth);
    Program::SetView(view);
    for (const Entry& entry : entries)
        Draw(*entry.sheet, view.viewProjection, area);
}

}   // namespace engine
