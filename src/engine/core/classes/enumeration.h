#pragma once

#include "engine/maths/numbers.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

// The names of enumerators, taken from the compiler, so that an enumeration is written once: scripts get it as a table,
// and texts in files, messages and reports are read and written by it.
namespace engine {

/// Enumerators from 0 to below this have a name; an enumeration with larger numbers gives a limit of its own.
template <class E>
inline constexpr int EnumLimit = 16;

template <auto Value>
constexpr std::string_view SpellEnumerator()
{
    // "... [with auto Value = engine::TouchPhase::Moved; ...]"; "... = (engine::TouchPhase)9; ..." when none is 9
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("Value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    return text.front() == '(' ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template <auto Value>
inline constexpr auto EnumeratorText = [] {
    constexpr std::string_view spelled = SpellEnumerator<Value>();
    std::array<char, spelled.size() + 1> text{};
    std::copy(spelled.begin(), spelled.end(), text.begin());
    return text;
}();

template <class E, int... I>
std::vector<std::pair<const char*, int>> ListEnumerators(std::integer_sequence<int, I...>)
{
    std::vector<std::pair<const char*, int>> all = {{EnumeratorText<static_cast<E>(I)>.data(), I}...};
    std::erase_if(all, [](const auto& entry) { return *entry.first == 0; });
    return all;
}

/// All enumerators with their numbers, in ascending order.
template <class E>
const std::vector<std::pair<const char*, int>>& Enumerators()
{
    // Never ends: other threads may still log while the process does.
    static const auto& all = *new auto(ListEnumerators<E>(std::make_integer_sequence<int, EnumLimit<E>>()));
    return all;
}

/// "" for a number that no enumerator has.
template <class E>
const char* EnumeratorName(E value)
{
    for (auto [name, number] : Enumerators<E>()) {
        if (number == static_cast<int>(value))
            return name;
    }
    return "";
}

/// Upper and lower case are the same.
template <class E>
std::optional<E> FindEnumerator(std::string_view name)
{
    auto same = [](char a, char b) { return (a | 0x20) == (b | 0x20); };
    for (auto [text, number] : Enumerators<E>()) {
        std::string_view known = text;
        if (std::equal(known.begin(), known.end(), name.begin(), name.end(), same))
            return static_cast<E>(number);
    }
    return {};
}

}   // namespace engine
