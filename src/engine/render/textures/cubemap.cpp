/*
 * Joins six square pictures into one array of pixels and hands it to the graphics side once.
 * SetFaces checks the pictures and fills m_pixels, Upload sends and drops them, and m_faces keeps
 * the references for Faces.
 */
#include "engine/render/textures/cubemap.h"

#include "engine/render/output/graphics.h"

namespace engine {

void Cubemap::Describe(ClassRecord<Cubemap>& c)
{
    c.Parent<Texture>();
    c.Property("faces", &Cubemap::Faces, &Cubemap::SetFaces);
}

void Cubemap::SetFaces(const std::vector<AssetRef<Texture2D>>& faces)
{
    if ((!faces.empty() && faces.size() != FaceCount) ||
        !std::ranges::all_of(faces, [](const auto& face) { return bool(face); }))
        throw std::invalid_argument("cube map " + Name() + ": six pictures expected as its faces");
    const int side = faces.empty() ? 0 : faces.front()->Width();
    // Filled aside, so that a face of the wrong size throws before any member has changed.
    std::vector<Color32> pixels;
    for (const AssetRef<Texture2D>& face : faces) {
        if (face->Width() != side || face->Height() != side) {
            throw std::invalid_argument("cube map " + Name() + ": faces of " + std::to_string(side) + " x " +
                                        std::to_string(side) + " pixels expected, " + face->Name() + " has " +
                                        std::to_string(face->Width()) + " x " + std::to_string(face->Height()));
        }
        // Row 0 of a picture is its bottom one, while cube maps expect the top row first.
        for (int y = side - 1; y >= 0; --y) {
            const std::vector<Color32> row = face->Pixels(0, y, side, 1);
            pixels.insert(pixels.end(), row.begin(), row.end());
        }
    }
    m_faces = faces;
    m_pixels = std::move(pixels);
    m_width = m_height = side;
}

void Cubemap::Upload()
{
    // The name is made even without pixels, because Prepare sets filter and wrap on it.
    if (m_name == 0)
        glGenTextures(1, &m_name);
    if (m_pixels.empty())
        return;
    Graphics::EditTexture(m_name, GL_TEXTURE_CUBE_MAP);
    for (GLenum face = 0; face < FaceCount; ++face) {
        // Faces of 4 x 4 make 96 pixels in all, so face 2, +y, starts at pixel 32.
        glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA8, m_width, m_height, 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, &m_pixels[face * (m_pixels.size() / FaceCount)]);
    }
    // Assigning a new vector frees the memory, which clear() would keep.
    m_pixels = std::vector<Color32>();
}

}   // namespace engine
