#include "net/net.h"

#include "net/binary_stream.h"
#include "net/ec_game_session.h"
#include "net/octets_stream.h"

namespace net {

void DescribeNet(client::ScriptRegistry& r)
{
    r.Class<ByteArray>()
        .Class<Octets>()
        .Class<OctetsStream>()
        .Class<BinaryReader>()
        .Class<BinaryWriter>()
        .Class<ECGameSession>();
}

}   // namespace net
