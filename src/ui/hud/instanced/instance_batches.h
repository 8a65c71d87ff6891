#pragma once

#include "engine/render/instancing/draw_queue.h"

#include <algorithm>
#include <array>
#include <memory>

namespace ui {

using namespace engine;

/// The most instances of one draw call.
inline constexpr std::size_t InstancesPerBatch = 1023;

/// Appends an entry to the first batch that has room, or to a new one. Returns that batch's index.
template <class Entry>
std::size_t AddToBatches(std::vector<std::vector<Entry>>& batches, Entry entry)
{
    auto batch = std::ranges::find_if(batches, [](const auto& b) { return b.size() < InstancesPerBatch; });
    if (batch == batches.end()) {
        batch = batches.emplace(batch);
        batch->reserve(InstancesPerBatch);
    }
    batch->push_back(std::move(entry));
    return static_cast<std::size_t>(batch - batches.begin());
}

/// What is drawn of bars, numbers or pictures: rows of a matrix and named floats, in batches of one draw call each.
/// A batch has all its memory from the start.
template <std::size_t Columns>
class InstanceBatches
{
public:
    using Names = std::array<ShaderName, Columns>;
    using Values = std::array<float, Columns>;

    class Batch
    {
    public:
        void Set(std::size_t row, const Matrix& matrix, const Values& values)
        {
            m_matrices[row] = matrix;
            for (std::size_t column = 0; column < Columns; ++column)
                m_columns[column][row] = values[column];
        }
        /// The caller keeps within InstancesPerBatch.
        void Append(const Matrix& matrix, const Values& values) { Set(m_rows++, matrix, values); }
        /// The rows behind it move up.
        void Erase(std::size_t row)
        {
            auto moveUp = [&](auto& list) {
                std::copy(list.data() + row + 1, list.data() + m_rows, list.data() + row);
            };
            moveUp(m_matrices);
            std::ranges::for_each(m_columns, moveUp);
            --m_rows;
        }
        void Clear() { m_rows = 0; }

    private:
        friend class InstanceBatches;

        std::size_t m_rows = 0;
        std::array<Matrix, InstancesPerBatch> m_matrices;
        std::array<std::array<float, InstancesPerBatch>, Columns> m_columns;
    };

    /// Made when it is missing, with those before it.
    Batch& operator[](std::size_t index)
    {
        while (m_batches.size() <= index)
            m_batches.push_back(std::make_unique<Batch>());
        return *m_batches[index];
    }

    void ClearRows()
    {
        for (const auto& batch : m_batches)
            batch->Clear();
    }

    /// Queues a draw of sub-mesh 0 for each batch that has rows. `names`: the shader's, for the columns.
    void Draw(Mesh& mesh, Material& material, const Names& names)
    {
        for (const auto& batch : m_batches) {
            if (batch->m_rows == 0)
                continue;
            m_block.Clear();
            for (std::size_t column = 0; column < Columns; ++column)
                m_block.SetFloatArray(names[column], std::span(batch->m_columns[column]).first(batch->m_rows));
            DrawQueue::Instanced(mesh, 0, material, std::span(batch->m_matrices).first(batch->m_rows),
                                 {.properties = &m_block, .castsShadows = false, .receivesShadows = false});
        }
    }

private:
    std::vector<std::unique_ptr<Batch>> m_batches;
    PropertyBlock m_block;   // a draw copies it, so one serves all batches
};

}   // namespace ui
