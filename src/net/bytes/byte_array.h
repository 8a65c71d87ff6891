#pragma once

#include "script/script_registry.h"

#include <string>

namespace net {

using namespace engine;

/// Bytes on their way to scripts or back: the body of an answer, the content of a file.
struct ByteArray
{
    static void Describe(ClassRecord<ByteArray>& c);

    std::string bytes;
};

/// A parameter for raw bytes, which scripts give as a text or a ByteArray. Valid until the call ends.
struct Bytes
{
    std::string_view view;
};

}   // namespace net

template <>
struct engine::Marshal<net::Bytes>
{
    static constexpr ValueKind kind = ValueKind::Text;
    static net::Bytes Read(Arguments& in, int position)
    {
        if (std::optional<std::string_view> text = in.Text(position))
            return {*text};
        return {Required<net::ByteArray>(in, position).bytes};
    }
};
