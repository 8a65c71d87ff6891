/*
 * Closes the held descriptor on destruction; a negative number holds none.
 */
#include "engine/files/descriptor.h"

#include <unistd.h>

namespace engine {

Descriptor::~Descriptor()
{
    if (m_number >= 0)
        close(m_number);
}

}   // namespace engine
