/*
 * Checks the byte buffers, readers and writers of net, mostly through Lua chunks paired with the
 * text they must give, and Octets also directly from C++. The suite starts the scripts once, and
 * its chunks share one set of Lua globals: what one chunk leaves in "out" or "r" is read by the
 * next, so their order matters. An expected text that starts with "error:" means that the chunk
 * has to fail.
 */
#include "net/net.h"
#include "net/octets.h"
#include "script_chunks.h"

namespace net {
namespace {

class ByteBufferTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        client::StartScripts([](client::ScriptRegistry& r) {
            DescribeNet(r);
            // Gives chunks a ByteArray, made from a Lua string that may contain zero bytes.
            r.Table("GameUtil").Function("Bytes", [](std::string bytes) {
                return std::make_shared<ByteArray>(ByteArray{std::move(bytes)});
            });
        });
        client::RunChunk("function octets(s) return Octets.fromString(s) end");
    }
};

TEST_F(ByteBufferTest, WhatScriptsDoWithBuffers)
{
    // Results are joined as text: size 0 and buffer length 128 give "0128". Positions in
    // replaceByPos count from 0, so 1 and 2 pick "xy" out of "wxyz". The end 3 + 2147483647 is
    // reported as 2147483650, without overflow.
    client::CheckChunks({
        {"return Octets.Octets():size() .. #Octets.Octets():buffer()", "0128"},
        {"return #Octets.Octets2(17):buffer()", "32"},
        {"Octets.Octets2(-1)", "error: a byte buffer can't hold -1 bytes +"},
        {"return octets('a\\0b'):getBytes() == 'a\\0b'", "true"},
        {"local o = octets('abc') return o:replace('xy') == o and o:getBytes()", "xy"},
        {"return octets(''):replace(GameUtil.Bytes('xyz')):getBytes()", "xyz"},
        {"return octets(''):replaceByPos('wxyz', 1, 2):getBytes()", "xy"},
        {"return octets(''):replaceByPos('wxyz', 3, 2147483647)",
         "error: bytes 3 to 2147483650 lie outside a buffer of 4 +"},
        {"octets(''):replace({})", "error: Lua traceback: +"},
        {"local o = octets('') o:setStringUnicode('h\\195\\188') return o:size() .. o:getStringUnicode()",
         "4h\xC3\xBC"},
        {"return octets('\\0\\216x\\0'):getStringUnicode()", "\xEF\xBF\xBDx"},   // half a character, then an x
        {"mtOctets.getBytes(nil)", "error: Lua traceback: +"},
        {"mtOctets.size(nil)", "error: nullobj call +"},
        {"local b = GameUtil.Bytes('\\7\\255') return #b.bytes .. b.bytes[2] .. b.string", "2255\7\xFF"},
    });
}

TEST_F(ByteBufferTest, ReadersAndWriters)
{
    // The 22 bytes are 4 + 2 + 1 + 1 + 4 + 2 + 8, since WriteOctets adds no length. "36" is the
    // sum 3 followed by position 6. At the end ReadBytes gives less than asked for, while ReadByte
    // fails.
    client::CheckChunks({
        {"local w = BinaryWriter.Create() w:WriteInt32(1) w:WriteUInt16(2) w:WriteBoolean(true) w:WriteSByte(-1) "
         "w:WriteSingle(0.5) w:WriteOctets(octets('ab')) w:WriteInt64('12345678') out = w:ToOctets() return out:size()",
         "22"},
        {"return out:getBytes():sub(1, 8) == '\\1\\0\\0\\0\\2\\0\\1\\255'", "true"},
        {"r = BinaryReader.Create(out) return r:ReadInt32() + r:ReadUInt16() .. r.position", "36"},
        {"return tostring(r:ReadBoolean()) .. r:ReadSByte() .. r:ReadSingle() .. r:ReadBytes(2)", "true-10.5ab"},
        {"return r:ReadUInt64()", "12345678"},
        {"return r:ReadByte()", "error: a value of 1 bytes was expected at 22 of 22 +"},
        {"return r.position == r.length and r:ReadBytes(5)", ""},
        {"BinaryWriter.Create():WriteUInt64('1234567')",
         "error: a 64-bit integer, a text of 8 bytes, was expected as argument 2, 7 bytes came +"},
        {"local r = BinaryReader.CreateFromLuaString('a\\0b\\0cd') return r:ReadUnicodeString(4) .. r:ReadAllBytes()",
         "abcd"},
        {"return select('#', mtBinaryReader.ReadAllBytes(nil))", "0"},
        {"BinaryReader.CreateFromLuaString(''):ReadBytes(-1)", "error: can't read -1 bytes +"},
        {"BinaryReader.Create(nil)", "error: Lua traceback: +"},
        // A reader keeps its bytes when the buffer grows out of them, and when it is gone.
        {"local o = octets('abcd') local r = BinaryReader.Create(o) o:replace(('x'):rep(100)) o = nil collectgarbage() "
         "collectgarbage() return r:ReadBytes(9)",
         "abcd"},
    });
}

TEST(Octets, GrowByPowersOfTwoAndStayWithinTheirContent)
{
    EXPECT_EQ(Octets(0).capacity(), 16);
    EXPECT_EQ(Octets(17).capacity(), 32);
    Octets octets("abcdef");
    // The inserted text lies in the buffer that is being shifted: "ab" + "abc" + "cdef".
    octets.insert(2, octets.View().substr(0, 3));
    EXPECT_EQ(octets.View(), "ababccdef");
    // Takes begin and end, not a count: bytes 1 to 5 go and "adef" stays.
    octets.erase(1, 6);
    octets.push_back('!');
    EXPECT_EQ(octets.View(), "adef!");
    EXPECT_THROW(octets.erase(3, 6), std::out_of_range);
    EXPECT_THROW(octets.insert(6, "x"), std::out_of_range);
    octets.replace(octets.View().substr(1));
    EXPECT_EQ(octets.View(), "def!");

    EXPECT_EQ(Octets("ab").CompareTo(Octets("abc")), -1);
    // Bytes compare as unsigned; as a signed char 0xFF would come before "b".
    EXPECT_LT(Octets("ab").CompareTo(Octets("a\xFF")), 0);
    EXPECT_EQ(Octets("").GetHashCode(), 1);
    // The hash starts at 1 and is multiplied by 31 before each byte is added.
    EXPECT_EQ(Octets("a").GetHashCode(), 31 + 'a');
}

}   // namespace
}   // namespace net
