/*
 * Checks what crosses between the network code and the scripts: decoded messages, definitions made
 * by a script, and 64-bit numbers. The scripts are started once for the fixture's tests, so
 * registrations made by one test are still there in the next.
 */
#include "net/game/ec_game_session.h"
#include "net/game/rpc_interface.h"
#include "net/net.h"
#include "net/unused/common_proto_manage.h"
#include "proto/proto.h"
#include "resources/md5.h"
#include "script_chunks.h"

#include "net/bytes/binary_stream.h"

namespace net {
namespace {

using namespace std::string_view_literals;

class NetScripts : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        script::StartScripts([](script::ScriptRegistry& r) {
            proto::DescribeProto(r);
            DescribeNet(r);
        });
    }
};

TEST_F(NetScripts, ARecordOfAnotherTypeArrivesAsItsDecodedMessage)
{
    // Behind the six bytes of the header, 08 2A is a protobuf message whose field 1 is 42. Until a
    // message name is registered for 500, nothing is decoded.
    const OctetsStream frame("header\x08\x2A"sv);
    EXPECT_EQ(CommonProtoManage::DealProtoBufferMsg(500, frame), nullptr);
    CommonProtoManage::RegisterMsg(500, "Damage");
    const std::shared_ptr<OctetsStream> handle = CommonProtoManage::DealProtoBufferMsg(500, frame);
    ECGameSession::Instance().AddNewProtocol(CommonData(500, handle));
    EXPECT_EQ(script::RunChunk("local t = ECGameSession.Instance():GetProtocols() return t[1] .. ' ' .. t[2].damage"),
              "500 42");
    // The stream carries only a number under which the message is kept. The script has claimed it
    // already, so a second claim finds nothing.
    EXPECT_EQ(CommonProtoManage::ReceiveProtoBufferMsg(handle->unmarshal<int>()), nullptr) << "it is handed over once";
}

TEST_F(NetScripts, DefinitionsDescribeThemselves)
{
    script::RunChunk("local members = { { name = 'a', type = 6 }, { name = 'b', type = 12 } }"
                     "GameUtil.RegistMsgDef{ Type = { { id = 16, type = 14, sub_type = members } },"
                     "                       Component = { { id = 1, name = 'bag', properties = members } } }");
    EXPECT_EQ(RPCInterface::Current()->GetTypeDefineByID(TypeCode{16}).ToString(),
              "type:14 subType:0 subTypeIsTable:True names:a,b, types:6,12");
    EXPECT_EQ(RPCInterface::Current()->GetCompDefineById(1).ToString(), "name:bag propTypes:6,12 propNames:a,b");
}

TEST(BinaryReader, ReadsDigestsAndBoxes)
{
    using script::LuaInt64;
    BinaryReader reader(std::string("0123456789abcdef\xFF\xFF\xFF\xFF\xFE\xFF\xFF\xFF"));
    resources::md5_t digest;
    digest.unmarshal(reader);
    EXPECT_EQ(digest.data[15], 'f');
    // Eight bytes are left where a digest needs 16. The failed read takes none of them, so the box
    // can follow.
    EXPECT_THROW(digest.unmarshal(reader), MarshalException);
    const auto box = reader.Read<LuaInt64>();
    EXPECT_EQ(box, LuaInt64::Make(-2, -1));
    // -1.9 is cut to -1, all bits set, so the result is the box inverted: high half 1, low half 0,
    // which is 2^32. Rounding down to -2 would give one more.
    EXPECT_EQ(LuaInt64::Xor(box, LuaInt64::FromDouble(-1.9)).ToString(), "4294967296");
    EXPECT_EQ(script::LuaUInt64::FromDouble(-1).ToString(), "18446744073709551615");
}

}   // namespace
}   // namespace net
