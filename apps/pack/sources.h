#pragma once

#include "engine/assets/bundle_writer.h"

#include <filesystem>
#include <functional>
#include <span>
#include <stdexcept>
#include <vector>

// Reads a folder of sources, as docs/assets.md tells them.

/// A kind of source other than JSON, known by its ending. A constant of this class in any file of the folder adds it.
struct SourceKind
{
    struct Source
    {
        std::string bytes;
        /// From the JSON file beside it, "stone.png.json", with references resolved. What the reader leaves in here
        /// becomes fields of the asset, in place of the reader's own.
        engine::Value::Record& settings;
    };
    /// Returns the asset's class and fields; throws when the source is wrong.
    using Reader = engine::PlainAsset (*)(const Source&);

    SourceKind(const char* ending, Reader read);
};

/// What has become of a source.
struct SourceAsset
{
    std::string path;   // of its bundle, in lower case
    engine::PlainAsset asset;
    std::vector<std::string> references;   // the other bundles that it refers to, each once
    std::vector<std::string> options;      // its "bundleOptions"
};

/// Writes what `store` returns for each asset below the folders at the same place below `out`, with the given ending;
/// other files are copied as they are. The folders count as one: sources may refer to each other's.
/// Throws at the first source that is wrong, and names it.
void PackSources(std::span<const std::string> folders, const std::filesystem::path& out, std::string_view ending,
                 const std::function<std::string(const SourceAsset&)>& store);

/// What the value holds, which must be there and of this kind; `what` names it in the error.
template <class T>
const T& As(const engine::Value* value, const std::string& what)
{
    if (const T* content = value ? std::get_if<T>(&value->data) : nullptr)
        return *content;
    const char* kind = std::is_same_v<T, std::string>           ? "a text"
                       : std::is_same_v<T, engine::Value::List> ? "a list [...]"
                                                                : "an object {...}";
    throw std::runtime_error(what + ": " + kind + " was expected");
}
