#pragma once

#include "engine/render/instancing/draw_queue.h"
#include "engine/render/meshes/mesh_buffers.h"

namespace engine {

/// One draw call of the DrawQueue.
struct QueuedDraw
{
    AssetRef<Mesh> mesh;
    AssetRef<Material> material;
    const Shader* packedFor = nullptr;   // whose per-instance values it has; null: it has none
    Vector3 position;                    // of the first instance
    int subMesh = 0;
    int layer = 0;
    bool mirrored = false;
    std::size_t firstInstance = 0;
    std::size_t firstValue = 0;
    std::size_t count = 0;
};

/// What the DrawQueue holds in this frame. It is uploaded once, for all cameras. Private to this module.
class QueuedDraws
{
public:
    /// Drops what an earlier frame has queued.
    static QueuedDraws& Current();

    void Add(Mesh& mesh, int subMesh, Material& material, std::span<const Matrix> matrices, const DrawOptions& options);
    std::span<const QueuedDraw> All() const { return m_draws; }
    /// With the program that is in use, which is one of `shader`.
    void Draw(const QueuedDraw& draw, const Shader& shader);

private:
    /// The used part of an array that only grows, so that nothing is initialised twice.
    template <class T>
    struct Used
    {
        std::vector<T> all;
        std::size_t count = 0;
        GLuint buffer = 0;

        T* Append(std::size_t more);
        void Upload();
    };

    void AddValues(const Material& material, const PropertyBlock& properties, std::size_t count);

    std::vector<QueuedDraw> m_draws;
    Used<Instance> m_instances;
    Used<float> m_values;   // for each instance the vectors of its shader's ShaderSource::instanced
    std::int64_t m_frame = 0;
    bool m_isUploaded = false;
};

}   // namespace engine
