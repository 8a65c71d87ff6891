/*
 * Tells the script registry which classes and functions of the network scripts can use. Small
 * adapters that need no file of their own stand here and go into the table GameUtil; the four
 * calls at the end add further functions.
 */
#include "net/net.h"

#include "foundation/scene/ec_ozmic_helper.h"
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
    // Makes the zeros part of the content, so that what is appended begins at offset 1024. Each
    // call builds a new stream, which no two callers share.
    stream->resize(1024);
    return stream;
}

/// Nil when either part is missing.
AssetRef<Texture2D> GenAlphaTexFromJPG(Arguments& in)
{
    // Gives null for an argument that is no object. Otherwise the pointer leads into the script's
    // own array, without a copy.
    auto bytes = [&](int position) {
        return in.Kind(position) == ValueKind::Object ? &Required<ByteArray>(in, position).bytes : nullptr;
    };
    const std::string *jpg = bytes(1), *alpha = bytes(2);
    return jpg && alpha ? foundation::ECOzmicHelper::GenAlphaTexFromJPG(*jpg, *alpha) : nullptr;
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
        .Function("GenAlphaTexFromJPG", [](Arguments& in, Results& out) { out.Push(GenAlphaTexFromJPG(in)); })
        .Function("GetProto", MakeScratchStream)
        .Function("Int64FromString", &script::LuaInt64::FromString, {"string"});
    DescribeGameData(r);
    DescribeSelfDefinedData(r);
    DescribeServerTime(r);
    DescribeProtocolRecording(r);
}

}   // namespace net
