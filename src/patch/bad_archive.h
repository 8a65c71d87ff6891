#pragma once

#include <stdexcept>

namespace patch {

/// An archive, or something in it, fails a check. Unlike after a full disk, trying it again is of no use.
class BadArchive : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

}   // namespace patch
