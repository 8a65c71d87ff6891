#pragma once

#include "net/bytes/octets_stream.h"

#include <tuple>

// Records cross the wire as their fields, one behind the other, each in its type's fixed form. A record lists them:
//
//     struct KeepAlive
//     {
//         std::int8_t code = 0;
//         static constexpr std::tuple fields{&KeepAlive::code};
//     };
namespace net {

template <class R>
void marshal(OctetsStream& os, const R& record)
{
    std::apply([&](auto... field) { (os.marshal(record.*field), ...); }, R::fields);
}

/// Raises MarshalException when the stream ends before the record does.
template <class R>
R unmarshal(OctetsStream& os)
{
    R record;
    [[maybe_unused]] auto read = [&]<class T>(T R::*field) { record.*field = os.unmarshal<T>(); };
    std::apply([&](auto... field) { (read(field), ...); }, R::fields);
    return record;
}

}   // namespace net
