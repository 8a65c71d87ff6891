#include "net/net.h"

#include "net/bytes/binary_stream.h"
#include "net/bytes/octets_stream.h"
#include "net/dir_client.h"
#include "net/game/ec_game_session.h"
#include "net/game/script_functions.h"
#include "net/game/task_interface.h"
#include "script/lua_int64.h"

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

void DescribeNet(script::ScriptRegistry& r)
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
        .Function("Int64FromString", &script::LuaInt64::FromString, {"string"});
    DescribeGameData(r);
    DescribeSelfDefinedData(r);
    DescribeServerTime(r);
    DescribeProtocolRecording(r);
}

}   // namespace net
