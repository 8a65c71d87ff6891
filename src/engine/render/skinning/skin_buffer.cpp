#include "engine/render/skinning/skin_buffer.h"

#include "engine/render/meshes/mesh.h"
#include "engine/render/output/graphics.h"

namespace engine {

namespace {

constexpr std::size_t rowsOfBlock = Mesh::MostBones * 3;
/// A range begins at a multiple of 256 bytes, the most that a device may ask for.
constexpr std::size_t rowsOfAlignment = 256 / sizeof(Vector4);

std::vector<Vector4> skinRows;
GLuint skinBuffer = 0;

}   // namespace

void SkinBuffer::Clear()
{
    skinRows.clear();
}

int SkinBuffer::Add(std::span<const Matrix> skin)
{
    if (skin.empty())
        return none;
    const std::size_t place = (skinRows.size() + rowsOfAlignment - 1) / rowsOfAlignment * rowsOfAlignment;
    skinRows.resize(place + 3 * skin.size());
    Vector4* next = &skinRows[place];
    for (const Matrix& m : skin) {
        for (int row = 0; row < 3; ++row)
            *next++ = {m(row, 0), m(row, 1), m(row, 2), m(row, 3)};
    }
    return static_cast<int>(place);
}

void SkinBuffer::Upload()
{
    if (skinRows.empty())
        return;
    skinRows.resize(skinRows.size() + rowsOfBlock);   // the last range is as long as the block, too
    if (skinBuffer == 0)
        glGenBuffers(1, &skinBuffer);
    glBindBuffer(GL_UNIFORM_BUFFER, skinBuffer);
    glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(skinRows.size() * sizeof(Vector4)), skinRows.data(),
                 GL_STREAM_DRAW);
}

void SkinBuffer::Use(int place)
{
    glBindBufferRange(GL_UNIFORM_BUFFER, binding, skinBuffer, place * GLintptr(sizeof(Vector4)),
                      rowsOfBlock * sizeof(Vector4));
}

}   // namespace engine
