#pragma once

#include "engine/core/classes/value.h"

#include <span>
#include <string>

namespace engine {

/// An asset before it is stored.
struct PlainAsset
{
    std::string name;
    std::string className;
    /// By the names of its described fields. Lists of numbers keep 32 bits of each. A reference to another asset is the
    /// record {bundle, asset}: the path of its bundle, "" for the same one, and its name there.
    Value::Record fields;
};

/// The bytes of a bundle file, see bundle_file.h. Other bundles refer to its assets by `path`.
std::string WriteBundle(std::string_view path, std::span<const PlainAsset> assets);

}   // namespace engine
