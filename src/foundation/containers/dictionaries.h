#pragma once

#include "engine/maths/color.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// For dictionaries in scenes and settings. A dictionary itself is a std::map: a described field may be one, and files
// store it as a list of records.
namespace foundation {

using namespace engine;

/// A dictionary while somebody edits it: a key may stand there twice until it is mended.
struct SpecDictionaryStringIntWarp
{
    struct SpectDictionaryStringToInt
    {
        std::string key;
        int value = 0;
        bool illegal = false;

        /// Of the entry's name: red for an illegal one.
        Color SetAttributeNameColor() const { return illegal ? Color(1, 0, 0) : Color::White(); }
    };

    /// To be called after an edit: marks every entry whose key another one before it has.
    void OnCustomAttributeChange()
    {
        std::set<std::string> keys;
        for (SpectDictionaryStringToInt& entry : simuDic)
            entry.illegal = !keys.insert(entry.key).second;
    }

    std::vector<SpectDictionaryStringToInt> simuDic;
};

/// One hash of several numbers: `HashCode::Init().Append(row).Append(column).Value()`.
class HashCode
{
public:
    explicit constexpr HashCode(std::int32_t value) : m_value(value) {}

    static constexpr HashCode Init() { return HashCode(17); }
    constexpr HashCode Append(std::int32_t add) const
    {
        return HashCode(static_cast<std::int32_t>(static_cast<std::uint32_t>(m_value) * 31 + add));
    }
    constexpr std::int32_t Value() const { return m_value; }

private:
    std::int32_t m_value;
};

}   // namespace foundation
