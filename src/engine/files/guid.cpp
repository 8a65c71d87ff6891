/*
 * Formats four random 32-bit numbers as a version 4 UUID: the third group begins with 4, the
 * fourth lies in 8000 to bfff.
 */
#include "engine/files/guid.h"

#include <cstdio>
#include <random>

namespace engine {

std::string NewGUID()
{
    std::random_device random;
    const unsigned middle = random();
    const unsigned last = random();
    char text[37];
    std::snprintf(text, sizeof(text), "%08x-%04x-4%03x-%04x-%04x%08x", random(), middle >> 16, middle & 0xfff,
                  0x8000 | (last >> 16 & 0x3fff), last & 0xffff, random());
    return text;
}

}   // namespace engine
