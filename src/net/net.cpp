#include "net/net.h"

#include "client/lua/lua_int64.h"
#include "net/binary_stream.h"
#include "net/dir_client.h"
#include "net/ec_game_session.h"
#include "net/octets_stream.h"
#include "net/script_functions.h"
#include "net/task_interface.h"

namespace net {

namespace {

/// Scripts write behind its 1024 zeros.
std::shared_ptr<OctetsStream> MakeScratchStream()
{
    auto stream = std::make_shared<OctetsStream>(1024);
    stream->resize(1024);
    return stream;
}

}   // namespace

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
    r.Table("GameUtil")
        .Function("GetProto", MakeScratchStream)
        .Function("Int64FromString", &client::LuaInt64::FromString, {"string"});
    DescribeGameData(r);
    DescribeSelfDefinedData(r);
    DescribeServerTime(r);
    DescribeProtocolRecording(r);
}

}   // namespace net
