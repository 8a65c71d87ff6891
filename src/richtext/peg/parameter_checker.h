/*
 * Turns a failed argument condition into a PatternException that names the parameter by its
 * position, with the named checks all reporting through Check, which has no effect when the
 * condition holds.
 */
#pragma once

#include "richtext/peg/exceptions.h"

#include <span>
#include <string>

namespace richtext {

class Pattern;

/// The argument checks of the pattern library. Positions count from 1; each failure throws PatternException.
struct ParameterChecker
{
    static void Check(bool holds, int position, const std::string& demand)
    {
        if (!holds)
            throw PatternException("bad param #" + std::to_string(position) + " " + demand);
    }

    // T may be anything that tests false when empty: a raw pointer, or a std::function as in
    // Peg::CustomTerminal.
    template <class T>
    static void CheckNotNull(const T& value, int position)
    {
        if (!value)
            Check(false, position, "(must not be null)");
    }
    static void CheckGreaterThanZero(int value, int position)
    {
        Check(value > 0, position, "(must be greater then zero)");
    }
    static void CheckNotLessThanZero(int value, int position)
    {
        Check(value >= 0, position, "(must not be less then zero)");
    }
    // Equal values pass; a value of 2 against a least of 3 throws.
    static void CheckNotLessThan(int value, int position, int least, int leastPosition)
    {
        Check(value >= least, position, "(must not be less then param #" + std::to_string(leastPosition) + ")");
    }
    // An empty span passes, so MakeList calls CheckArrayNotEmpty as well. The reported index
    // counts from 0, unlike the position.
    static void CheckArrayNotNull(std::span<Pattern* const> items, int position)
    {
        for (std::size_t i = 0; i < items.size(); ++i)
            Check(items[i], position, "at index " + std::to_string(i) + " (any item must not be null)");
    }
    static void CheckArrayNotEmpty(std::span<Pattern* const> items, int position)
    {
        Check(!items.empty(), position, "(must not be empty)");
    }
};

}   // namespace richtext
