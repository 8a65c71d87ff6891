#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace startup {

/// The text of an "index.idx": a line "name,hash,size" for each sound bank, and a last line with the index's version.
/// It points into the text that it was parsed from.
struct BankIndex
{
    struct Entry
    {
        std::string_view name;   // a path below the bank folder
        std::string_view hash;   // only ever compared with another index's
        std::int64_t size = 0;   // bytes
    };

    enum class Sizes
    {
        Required,   // in the server's
        Ignored     // in the local one
    };
    /// Throws std::runtime_error with the line that isn't in the format.
    static BankIndex Parse(std::string_view text, Sizes sizes);

    /// The entries that `local` lacks, or has with another hash. Both lists are expected in one order: an entry is looked
    /// for only behind the last one that was found.
    std::vector<Entry> ChangedSince(const BankIndex& local) const;

    std::vector<Entry> entries;
    int version = 0;
};

}   // namespace startup
