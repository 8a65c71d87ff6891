#pragma once

#include "engine/core/classes/class_record.h"

#include <bit>

namespace entities {

/// The kind of an object id, which is its top byte. Scripts pass the id as the number that has its 64 bits.
struct ID_FILTER
{
    static constexpr std::uint64_t OBJPREFLAG_PLAYER = 0x0000000000000000;
    static constexpr std::uint64_t OBJPREFLAG_NPC = 0x0100000000000000;
    static constexpr std::uint64_t OBJPREFLAG_MATTER = 0x0200000000000000;
    static constexpr std::uint64_t OBJPREFLAG_SUBOBJ = 0x0300000000000000;
    static constexpr std::uint64_t OBJPREFLAG_DYNBLD = 0x0400000000000000;
    static constexpr std::uint64_t OBJPREFLAG_SCENEMODELPROXY = 0x8000000000000000;
    static constexpr std::uint64_t OBJPREFLAG_ALL = 0xFF00000000000000;

    template <std::uint64_t Kind>
    static bool Is(double id)
    {
        return (std::bit_cast<std::uint64_t>(id) & OBJPREFLAG_ALL) == Kind;
    }

    static void Describe(engine::ClassRecord<ID_FILTER>& c)
    {
        c.Static("ISPLAYERID", Is<OBJPREFLAG_PLAYER>);
        c.Static("ISNPCID", Is<OBJPREFLAG_NPC>);
        c.Static("ISMATTERID", Is<OBJPREFLAG_MATTER>);
        c.Static("ISSUBOBJECTID", Is<OBJPREFLAG_SUBOBJ>);
        c.Static("ISDYNBLDID", Is<OBJPREFLAG_DYNBLD>);
        c.Static("ISMODELPROXYRENDERMODEL", Is<OBJPREFLAG_SCENEMODELPROXY>);
    }
};

}   // namespace entities
