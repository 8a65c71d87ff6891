#include "foundation/ec_utility.h"

#include "engine/core/frame.h"

namespace foundation {

double ECUtility::GetTime()
{
    return static_cast<double>(engine::Time::Ticks()) / 1000;
}

}   // namespace foundation
