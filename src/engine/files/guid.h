#pragma once

#include <string>

namespace engine {

/// A random UUID, in lower case with its four hyphens.
std::string NewGUID();

}   // namespace engine
