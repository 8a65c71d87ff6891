/*
 * Writes and reads the header in front of a packaged asset's bundle. Saving appends to a string;
 * loading moves a view forward over the caller's bytes, so that after success it begins at the
 * bundle. Every read goes through Take, which checks the length.
 */
#include "resources/packaged/ec_asset_bundle_header.h"

namespace resources {

namespace {

void PutNumber(std::string& stream, std::int32_t number)
{
    // The lowest byte goes first whatever the machine's own order: 258 becomes 2, 1, 0, 0.
    for (int shift = 0; shift < 32; shift += 8)
        stream += static_cast<char>(number >> shift);
}

void PutString(std::string& stream, std::string_view text)
{
    std::size_t length = text.size();
    // The cast keeps the low 8 bits. A length of 300 is 2 * 128 + 44 and becomes 0xAC, 0x02; an
    // empty text is a single 0.
    for (; length >= 0x80; length >>= 7)
        stream += static_cast<char>(length | 0x80);
    stream += static_cast<char>(length);
    stream += text;
}

std::string_view Take(std::string_view& stream, std::size_t size)
{
    if (size > stream.size()) {
        throw EndOfDataError("bundle header: " + std::to_string(size) + " more bytes expected, found " +
                             std::to_string(stream.size()));
    }
    const std::string_view taken = stream.substr(0, size);
    stream.remove_prefix(size);
    return taken;
}

std::uint32_t TakeByte(std::string_view& stream)
{
    // Without the unsigned type a byte from 0x80 up could turn negative and fill the higher bits.
    return static_cast<unsigned char>(Take(stream, 1).front());
}

std::int32_t TakeNumber(std::string_view& stream)
{
    std::uint32_t number = 0;
    for (int shift = 0; shift < 32; shift += 8)
        number |= TakeByte(stream) << shift;
    return static_cast<std::int32_t>(number);
}

std::string_view TakeString(std::string_view& stream)
{
    std::uint32_t length = 0;
    for (int shift = 0;; shift += 7) {
        const std::uint32_t group = TakeByte(stream);
        // Four groups hold 28 bits, which leaves 3 for the fifth, so at most 7. This also refuses
        // a fifth byte with its highest bit set, so the loop ends here at the latest.
        if (shift == 28 && group > 7)
            throw std::runtime_error("bundle header: the length of a string has more than 31 bits");
        length |= (group & 0x7f) << shift;
        if (group < 0x80)
            return Take(stream, length);
    }
}

}   // namespace

void ECAssetBundleHeader::Save(std::string& stream) const
{
    PutNumber(stream, cur_ver);
    PutNumber(stream, static_cast<std::int32_t>(specialType));
    PutNumber(stream, option);
    PutNumber(stream, static_cast<std::int32_t>(deps.size()));
    for (const DepInfo& dependency : deps) {
        PutString(stream, dependency.name);
        PutString(stream, dependency.path);
    }
}

void ECAssetBundleHeader::Load(std::string_view& stream)
{
    TakeNumber(stream);
    specialType = static_cast<BundleSpecialType>(TakeNumber(stream));
    option = TakeNumber(stream);
    const std::int32_t count = TakeNumber(stream);
    if (count < 0)
        throw std::runtime_error("bundle header: a number of dependencies expected, found " + std::to_string(count));
    deps.clear();   // grows with what is really there, whatever the count says
    for (std::int32_t i = 0; i < count; ++i) {
        const std::string_view name = TakeString(stream);
        deps.push_back({std::string(name), std::string(TakeString(stream))});
    }
}

}   // namespace resources
