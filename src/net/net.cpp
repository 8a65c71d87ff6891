#include "net/net.h"

#include "net/binary_stream.h"
#include "net/dir_client.h"
#include "net/ec_game_session.h"
#include "net/octets_stream.h"
#include "net/task_interface.h"

namespace net {

void DescribeNet(client::ScriptRegistry& r)
{
    r.Class<ByteArray>()
        .Class<Octets>()
        .Class<OctetsStream>()
        .Class<BinaryReader>()
        .Class<BinaryWriter>()
        .Class<ECGameSession>();
    r.Class<TaskInterface>();
    DescribeDirectory(r);
}

}   // namespace net
