#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A packaged asset file is this header and then a bundle (engine/assets/bundle_file.h). Numbers are signed, of 32 bits
// and little-endian. A string is its length in groups of 7 bits, the lowest first, in 1 to 5 bytes of which all but the
// last have the highest bit set, and then so many bytes of UTF-8.
//
//     offset  size
//          0     4  the version, 1; readers skip it
//          4     4  BundleSpecialType
//          8     4  BundleOption flags
//         12     4  number of dependencies
//         16        for each of them two strings: name, path
namespace resources {

/// The ending that `pack bundles` gives packaged asset files. The loader asks for none.
inline constexpr std::string_view PackagedEnding = ".z3kext";

enum class BundleSpecialType : std::int32_t
{
    None = 0,
    Material = 1,   // its named dependencies are its textures
    Texture = 2
};

enum class BundleOption : std::int32_t
{
    ManuallyResolve = 1,   // without effect in the client
    DonotRelease = 2,      // the bundle stays open and its asset loaded
    SepFile = 4,           // asynchronous loads open it from a file of the bundle cache
    DelayRelease = 8       // stays open until ReleaseDelayedResource
};

struct DepInfo
{
    std::string name;   // the material's texture property that it fills, or empty
    std::string path;   // in lower case, with forward slashes

    bool operator==(const DepInfo&) const = default;
};

/// The bytes end inside a header.
struct EndOfDataError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

struct ECAssetBundleHeader
{
    static constexpr std::int32_t cur_ver = 1;

    BundleSpecialType specialType = BundleSpecialType::None;
    std::int32_t option = 0;   // BundleOption flags
    std::vector<DepInfo> deps;

    bool Has(BundleOption flag) const { return option & static_cast<std::int32_t>(flag); }

    /// Appends the header.
    void Save(std::string& stream) const;
    /// Takes exactly the header off the front of the bytes. Throws EndOfDataError, or std::runtime_error for a negative
    /// count or a malformed length.
    void Load(std::string_view& stream);

    bool operator==(const ECAssetBundleHeader&) const = default;
};

}   // namespace resources
