#pragma once

#include "engine/render/textures/texture.h"

namespace engine {

/// Six pictures on the inside of a cube, which shaders sample by direction: a sky, or what a surface reflects.
///
/// In files: `faces`, in the order +x, -x, +y, -y, +z, -z. Each is what one sees from the middle: the sides upright,
/// the top and the bottom as after looking up or down from +z. A file whose faces don't fit loads as none.
class Cubemap final : public Texture
{
public:
    static void Describe(ClassRecord<Cubemap>& c);

    static constexpr std::size_t FaceCount = 6;

    const std::vector<AssetRef<Texture2D>>& Faces() const { return m_faces; }
    /// Copies their pixels. Throws, and changes nothing, unless they are six readable squares of one size, or none.
    void SetFaces(const std::vector<AssetRef<Texture2D>>& faces);

private:
    void Upload() override;
    bool CanBlend() const override { return true; }
    bool IsCube() const override { return true; }

    std::vector<AssetRef<Texture2D>> m_faces;
    std::vector<Color32> m_pixels;   // until they are uploaded: face by face, rows from the top down
};

}   // namespace engine
