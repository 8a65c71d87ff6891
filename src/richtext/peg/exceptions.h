#pragma once

#include <stdexcept>

namespace richtext {

/// A wrong use of the pattern library, such as a bad argument.
class PatternException : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// An inconsistency inside the pattern library.
class PatternImplementException : public std::logic_error
{
public:
    using std::logic_error::logic_error;
};

}   // namespace richtext
