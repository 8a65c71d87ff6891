#pragma once

#include "engine/core/classes/marshal.h"
#include "engine/maths/matrix.h"

#include <algorithm>

namespace engine {

/// To files and scripts a matrix is a list of 16 numbers, column by column. Those that are missing are the identity's.
template <>
struct Marshal<Matrix>
{
    static constexpr ValueKind kind = ValueKind::List;
    static Matrix Read(Arguments& in, int position)
    {
        const std::vector<float> numbers = Marshal<std::vector<float>>::Read(in, position);
        Matrix matrix;
        std::copy_n(numbers.begin(), std::min(numbers.size(), std::size(matrix.m)), matrix.m);
        return matrix;
    }
    static void Push(Results& out, const Matrix& matrix)
    {
        Marshal<std::vector<float>>::Push(out, {std::begin(matrix.m), std::end(matrix.m)});
    }
};

}   // namespace engine
