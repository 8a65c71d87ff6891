#pragma once

#include "engine/maths/numbers.h"

#include <stdexcept>

namespace ui {

/// Throws for a number of copies that must be a mistake, and would take all memory. `name`: of the member that was set.
inline void CheckCopyCount(const char* name, int count)
{
    constexpr int most = 100000;
    if (count > most)
        throw std::invalid_argument(std::string(name) + ": at most " + engine::ToText(most) + " expected, found " +
                                    engine::ToText(count));
}

}   // namespace ui
