/*
 * Gathers a frame's draw calls in one shared queue and draws them from two GPU buffers, one of
 * matrix rows and one of per-instance values. DrawQueue's calls reach QueuedDraws::Add, which
 * appends to both arrays and records ranges of them. The first Draw after an addition uploads both
 * arrays whole; later ones only pass offsets. The queue is emptied when it is first asked for in a
 * new frame.
 */
#include "engine/core/frame.h"
#include "engine/render/instancing/queued_draws.h"

namespace engine {

void DrawQueue::Instanced(Mesh& mesh, int subMesh, Material& material, std::span<const Matrix> matrices,
                          const DrawOptions& options)
{
    if (material.instancing)
        QueuedDraws::Current().Add(mesh, subMesh, material, matrices, options);
}

void DrawQueue::Plain(Mesh& mesh, int subMesh, Material& material, const Matrix& matrix, const DrawOptions& options)
{
    QueuedDraws::Current().Add(mesh, subMesh, material, {&matrix, 1}, options);
}

std::size_t DrawQueue::Count()
{
    return QueuedDraws::Current().All().size();
}

template <class T>
T* QueuedDraws::Used<T>::Append(std::size_t more)
{
    count += more;
    // Grows by half more than is needed: 100 elements in an empty array make room for 150. Growing
    // moves the elements, so an earlier result of Append no longer holds.
    if (count > all.size())
        all.resize(count + count / 2);
    return all.data() + (count - more);
}

template <class T>
void QueuedDraws::Used<T>::Upload()
{
    if (buffer == 0)
        glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(T)), all.data(), GL_STREAM_DRAW);
}

QueuedDraws& QueuedDraws::Current()
{
    static auto& queue = *new QueuedDraws;
    // Only the counts go back to zero; the arrays keep their size for the next frame.
    if (queue.m_frame != Frame::Number()) {
        queue.m_frame = Frame::Number();
        queue.m_draws.clear();
        queue.m_instances.count = queue.m_values.count = 0;
    }
    return queue;
}

void QueuedDraws::Add(Mesh& mesh, int subMesh, Material& material, std::span<const Matrix> matrices,
                      const DrawOptions& options)
{
    // Both checks come before anything is appended, so a call that throws queues nothing.
    if (subMesh < 0 || subMesh >= std::ssize(mesh.SubMeshes()))
        throw std::out_of_range("mesh " + mesh.Name() + " has no sub-mesh " + std::to_string(subMesh));
    if (options.layer < 0 || options.layer > 31)
        throw std::out_of_range("a layer from 0 to 31 expected, found " + std::to_string(options.layer));
    const Shader* shader = material.GetShader();
    if (!shader || matrices.empty())
        return;
    // An addition after some camera has drawn makes the next Draw upload again.
    m_isUploaded = false;

    QueuedDraw draw{.mesh = &mesh, .material = &material, .subMesh = subMesh, .layer = options.layer};
    // Both offsets must be read before the appends below raise the counts.
    draw.firstInstance = m_instances.count;
    draw.firstValue = m_values.count;
    // Floats for one instance: two vectors make 8.
    const std::size_t stride = 4 * shader->Source().InstanceVectors();
    if (options.properties && stride > 0) {
        draw.packedFor = shader;
        AddValues(material, *options.properties, matrices.size());
    }

    Instance* instance = m_instances.Append(matrices.size());
    for (const Matrix& matrix : matrices) {
        // Picks rows out of a matrix stored by columns. The fourth row is dropped, so the matrices
        // must be affine.
        const float* m = matrix.m;
        (instance++)->rows = {{{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}}};
    }

    // Which side is the front holds for a whole call.
    static const ShaderName cull = "_Cull";
    const bool hasSides = material.GetFloat(cull) != 0;
    // Each round queues the longest run with the same facing. Of four matrices where only the
    // third is mirrored, a nonzero _Cull makes runs of 2, 1 and 1, starting at instances 0, 2 and
    // 3; with a stride of 8 their values start at 0, 16 and 24. With _Cull at 0 it is one call of
    // 4.
    while (!matrices.empty()) {
        draw.position = matrices.front().Position();
        draw.mirrored = hasSides && matrices.front().IsMirrored();
        draw.count = hasSides ? 1 : matrices.size();
        while (draw.count < matrices.size() && matrices[draw.count].IsMirrored() == draw.mirrored)
            ++draw.count;
        m_draws.push_back(draw);
        draw.firstInstance += draw.count;
        draw.firstValue += draw.count * stride;
        matrices = matrices.subspan(draw.count);
    }
}

void QueuedDraws::AddValues(const Material& material, const PropertyBlock& properties, std::size_t count)
{
    const ShaderSource& source = material.GetShader()->Source();
    const std::size_t stride = 4 * source.InstanceVectors();
    float* const values = m_values.Append(count * stride);
    for (const InstancedValue& value : source.instanced) {
        const PropertyBlock::Array* array = properties.Find(value.name);
        const Vector4 own = material.GetVector(value.name);
        const float otherwise[] = {own.x, own.y, own.z, own.w};
        for (std::size_t k = 0; k < value.size; ++k) {
            float* const to = values + value.offset + k;
            std::size_t i = 0;
            if (array && k < array->size) {
                // Only whole elements count: 10 numbers in steps of 4 serve two instances, and the
                // others get the material's value. A component that the array lacks, as the second
                // of a float array, comes from the material for all instances.
                const std::size_t step = array->size, given = std::min(count, array->numbers.size() / step);
                for (const float* from = array->numbers.data(); i < given; ++i)
                    to[i * stride] = from[i * step + k];
            }
            for (; i < count; ++i)
                to[i * stride] = otherwise[k];
        }
    }
}

void QueuedDraws::Draw(const QueuedDraw& draw, const Shader& shader)
{
    if (!std::exchange(m_isUploaded, true)) {
        m_instances.Upload();
        m_values.Upload();
    }
    InstanceValues values;
    // Values are laid out for one shader. Under another, as after the material's shader has
    // changed, the offsets would not fit, so none are passed.
    if (draw.packedFor == &shader)
        values = {m_values.buffer, draw.firstValue * sizeof(float), shader.Source().InstanceVectors()};
    draw.mesh->Buffers().Draw(draw.subMesh, 1, m_instances.buffer, draw.firstInstance * sizeof(Instance),
                              static_cast<int>(draw.count), values);
}

}   // namespace engine
