#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/color.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// For dictionaries in scenes and settings. A dictionary itself is a std::map: a described field may be one, and files
// store it as a list of records with `key` and `value`, sorted by key. Of equal keys in a file the first one counts.
namespace foundation {

using namespace engine;

/// The same, but equal keys in a file fail its loading.
template <class K, class V>
struct StrictDictionary : std::map<K, V>
{
    using std::map<K, V>::map;

    /// Throws std::invalid_argument when the key is there already.
    void Add(K key, V value)
    {
        if (!this->emplace(std::move(key), std::move(value)).second)
            throw std::invalid_argument("a dictionary's entry " + std::to_string(this->size() + 1) + " repeats a key");
    }
};

using DictionaryStringInt = std::map<std::string, int>;
using DictionaryStringString = std::map<std::string, std::string>;
using DictionaryIntInt = StrictDictionary<int, std::string>;   // of texts, in spite of its name
using SpecDictionaryStringInt = StrictDictionary<std::string, int>;

/// A list that is stored as the record {target}, or a dictionary that is stored as the two lists {keys, values}. What
/// one of the two has more than the other is ignored; equal keys fail.
template <class T, class V = void>
struct Serialization
{
    const std::map<T, V>& ToDictionary() const { return target; }

    std::map<T, V> target;
};
template <class T>
struct Serialization<T, void>
{
    const std::vector<T>& ToList() const { return target; }

    std::vector<T> target;
};

struct DictionaryStringToIntWarp
{
    static void Describe(ClassRecord<DictionaryStringToIntWarp>& c);

    DictionaryStringInt stiDic;
};

struct ListIntWrapper
{
    static void Describe(ClassRecord<ListIntWrapper>& c);

    int val = 0;
};

struct SpecDictionaryStringIntWarp;

/// An entry of a dictionary that is being edited.
struct SpectDictionaryStringToInt
{
    /// To be called after the key was edited: the father checks all entries.
    void OnKeyChange() const;
    /// Of the entry's name: red for an illegal one.
    Color SetAttributeNameColor() const { return illegal ? Color(1, 0, 0) : Color::White(); }

    std::string key;
    int value = 0;
    bool illegal = false;
    SpecDictionaryStringIntWarp* Father = nullptr;   // null until that one has checked its entries
};

/// A dictionary while somebody edits it: a key may stand there twice until it is mended.
struct SpecDictionaryStringIntWarp
{
    static void Describe(ClassRecord<SpecDictionaryStringIntWarp>& c);

    SpecDictionaryStringIntWarp() = default;
    /// The copy is the father of its entries.
    SpecDictionaryStringIntWarp(const SpecDictionaryStringIntWarp& other) { *this = other; }
    SpecDictionaryStringIntWarp& operator=(const SpecDictionaryStringIntWarp& other);

    /// To be called after an edit: adopts new entries, and marks every entry whose key another one before it has.
    void OnCustomAttributeChange();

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

namespace engine {

template <class K, class V>
struct Marshal<foundation::StrictDictionary<K, V>> : Marshal<std::map<K, V>>
{
    static foundation::StrictDictionary<K, V> Read(Arguments& in, int position)
    {
        foundation::StrictDictionary<K, V> dictionary;
        for (auto& entry : in.Read<std::vector<DictionaryEntry<K, V>>>(position))
            dictionary.Add(std::move(entry.key), std::move(entry.value));
        return dictionary;
    }
};

template <class T>
struct Marshal<foundation::Serialization<T>> : MarshalFields<foundation::Serialization<T>>
{
    static constexpr auto fields = std::tuple(NamedField{"target", &foundation::Serialization<T>::target});
};

template <class K, class V>
struct Marshal<foundation::Serialization<K, V>>
{
    static constexpr ValueKind kind = ValueKind::Record;
    static foundation::Serialization<K, V> Read(Arguments& in, int position)
    {
        auto keys = in.Read<std::vector<K>>(in.Enter(position, "keys"));
        in.Leave();
        auto values = in.Read<std::vector<V>>(in.Enter(position, "values"));
        in.Leave();
        foundation::StrictDictionary<K, V> dictionary;
        for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
            dictionary.Add(std::move(keys[i]), std::move(values[i]));
        return {std::move(dictionary)};
    }
    static void Push(Results& out, const foundation::Serialization<K, V>& dictionary)
    {
        std::vector<K> keys;
        std::vector<V> values;
        for (const auto& [key, value] : dictionary.target) {
            keys.push_back(key);
            values.push_back(value);
        }
        out.Open(0);
        out.Push(keys);
        out.Put("keys");
        out.Push(values);
        out.Put("values");
        out.Close();
    }
};

template <>
struct Marshal<foundation::SpectDictionaryStringToInt> : MarshalFields<foundation::SpectDictionaryStringToInt>
{
    using T = foundation::SpectDictionaryStringToInt;
    static constexpr auto fields =
        std::tuple(NamedField{"key", &T::key}, NamedField{"value", &T::value}, NamedField{"illegal", &T::illegal});
};

}   // namespace engine
