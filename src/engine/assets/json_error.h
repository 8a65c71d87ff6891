#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>

namespace engine {

/// What ParseJson throws for malformed text. Its message quotes the text at the fault: where that may be a secret, log
/// the position alone.
class JsonError : public std::invalid_argument
{
public:
    JsonError(const std::string& text, std::size_t at) : std::invalid_argument(text), position(at) {}

    const std::size_t position;   // of the byte at which parsing stopped, from 1
};

}   // namespace engine
