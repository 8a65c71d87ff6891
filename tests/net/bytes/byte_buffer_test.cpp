/*
 * Checks the byte buffers, readers, writers and streams of net, from Lua chunks and directly from
 * C++. The suite starts the scripts once and defines short Lua helpers that later chunks use;
 * globals such as "out", "r" and "in_" carry state from one chunk to the next, so their order
 * matters. The wire cases fix the exact bytes of each number and text form and read them back from
 * the same stream. The C++ tests cover what the chunks don't reach: rollback, lists, writing into
 * a fixed array, and Octets given its own content.
 */
#include "net/bytes/octets_stream.h"
#include "net/net.h"
#include "script/lua_int64.h"
#include "script_chunks.h"

namespace net {
namespace {

class ByteBufferTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        script::StartScripts([](script::ScriptRegistry& r) {
            DescribeNet(r);
            r.Table("GameUtil")
                .Function("Bytes",
                          [](std::string bytes) { return std::make_shared<ByteArray>(ByteArray{std::move(bytes)}); })
                .Function("Int64", &script::LuaInt64::FromString);
        });
        // The outer parentheses in hex drop the second result of gsub, the number of replacements.
        // Each byte becomes two digits and a blank, so expected texts end in a blank.
        script::RunChunk("function octets(s) return Octets.fromString(s) end "
                         "function stream(s) return OctetsStream.OctetsStream2(octets(s)) end "
                         "function hex(s) return (s:gsub('.', function(c) return ('%02X '):format(c:byte()) end)) end "
                         "int64 = GameUtil.Int64");
    }
};

TEST_F(ByteBufferTest, WhatScriptsDoWithBuffers)
{
    // Octets2(17) rounds its buffer up to 32. "h\195\188" is two characters in three bytes and
    // takes 4 bytes as UTF-16. In the last chunk a count of 2, the second byte 255 and the raw
    // text are joined to one string.
    script::CheckChunks({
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
    // The second chunk shows the layout, lowest byte first: four bytes for 1, two for 2, one for
    // true and 255 for -1. A 64-bit integer passes through scripts as a text of 8 bytes, so
    // "12345678" comes back unchanged.
    script::CheckChunks({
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

/// A value that scripts write, its bytes on the wire, and reading it back. Peers hold to these bytes.
struct WireCase
{
    // The name of the writing method; the reading one must be called the same with "un" before it.
    const char* form;
    // A Lua expression that is pasted into the chunk, so texts need their own quotes.
    const char* value;
    const char* bytes;
};

TEST_F(ByteBufferTest, ValuesOnTheWire)
{
    // The plain forms put the lowest byte first. The _compress forms take seven bits a byte,
    // lowest first: 300 is 0x2C with the top bit set, then 2. Signed ones alternate first, so -1
    // becomes 1 and 1 becomes 2. The compact forms mark their length in the top bits: 300 is
    // 0x8000 + 0x12C, highest byte first, but after E0 or F0 four bytes follow lowest first.
    // compact_sint32 stores sign and magnitude, so -5 is 0x40 + 5 and -300 is 0x8000 + 0x2000 +
    // 0x12C.
    const WireCase cases[] = {
        {"marshal_byte", "255", "FF "},
        {"marshal_sbyte", "-1", "FF "},
        {"marshal_boolean", "true", "01 "},
        {"marshal_short", "-2", "FE FF "},
        {"marshal_ushort", "0x1234", "34 12 "},
        {"marshal_int", "-2147483648", "00 00 00 80 "},
        {"marshal_uint", "4294967295", "FF FF FF FF "},
        {"marshal_float", "1", "00 00 80 3F "},
        {"marshal_double", "-2", "00 00 00 00 00 00 00 C0 "},
        {"marshal_long", "int64('-2')", "FE FF FF FF FF FF FF FF "},
        {"marshal_ulong", "int64('258')", "02 01 00 00 00 00 00 00 "},
        {"marshal_string", "'abc'", "03 00 00 00 61 62 63 "},
        {"marshal_string_compress", "'h\\195\\188'", "03 68 C3 BC "},

        {"marshal_uint_compress", "300", "AC 02 "},
        {"marshal_uint_compress", "4294967295", "FF FF FF FF 0F "},
        {"marshal_ushort_compress", "65535", "FF FF 03 "},
        {"marshal_int_compress", "-1", "01 "},
        {"marshal_int_compress", "1", "02 "},
        {"marshal_int_compress", "-2147483648", "FF FF FF FF 0F "},
        {"marshal_short_compress", "-32768", "FF FF 03 "},
        {"marshal_long_compress", "int64('-9223372036854775808')", "FF FF FF FF FF FF FF FF FF 01 "},
        {"marshal_ulong_compress", "int64('-1')", "FF FF FF FF FF FF FF FF FF 01 "},

        {"compact_uint32", "0x3F", "3F "},
        {"compact_uint32", "300", "81 2C "},
        {"compact_uint32", "0x3FFF", "BF FF "},
        {"compact_uint32", "16384", "C0 00 40 00 "},
        {"compact_uint32", "0x1FFFFFFF", "DF FF FF FF "},
        {"compact_uint32", "0x20000000", "E0 00 00 00 20 "},
        {"compact_sint32", "0x3F", "3F "},
        {"compact_sint32", "-5", "45 "},
        {"compact_sint32", "0x40", "80 40 "},
        {"compact_sint32", "-300", "A1 2C "},
        {"compact_sint32", "-0x1FFF", "BF FF "},
        {"compact_sint32", "0x2000", "C0 00 20 00 "},
        {"compact_sint32", "-0x0FFFFFFF", "DF FF FF FF "},
        {"compact_sint32", "0x10000000", "E0 00 00 00 10 "},
        {"compact_sint32", "-0x10000000", "F0 00 00 00 10 "},
        {"compact_sint32", "-2147483648", "F0 00 00 00 80 "},
    };
    for (const WireCase& c : cases) {
        const std::string form = c.form, value = c.value;
        // Leaves the stream in the global "out", which the next chunk reads from.
        EXPECT_EQ(script::RunChunk("out = stream('') out:" + form + "(" + value + ") return hex(out:getBytes())"),
                  c.bytes)
            << form << " " << value;
        // Compared inside Lua, where the 64-bit values are compared as well. The two
        // floating-point values, 1 and -2, are exact in binary, so equality holds.
        EXPECT_EQ(script::RunChunk("return out:un" + form + "() == " + value), "true") << form << " " << value;
    }
}

TEST_F(ByteBufferTest, StreamsInScripts)
{
    // wrap takes the content over, so the Octets it came from is left with size 0. push_bytes
    // takes the first bytes up to the count: "a", "bc" and "e". A failed unmarshal_int at 1
    // doesn't move the position, so the byte read next is 98, the "b". position2 accepts values
    // outside the stream, and the read that follows reports them. A length of 4294967295 is held
    // against the 2 bytes left before any text is made.
    script::CheckChunks({
        {"return OctetsStream.OctetsStream():size() .. #OctetsStream.OctetsStream3(17):buffer()", "032"},
        {"local o = octets('abc') local s = OctetsStream.wrap(o) return o:size() .. s:getBytes()", "0abc"},
        {"local s = stream('') return s:marshal_string('') == s and s:compact_uint32(1) == s and s:compact_sint32(1) "
         "== s",
         "true"},
        {"local s = stream('a') return s:push_bytes(GameUtil.Bytes('bcd'), 2):push_bytes('ef', 1):getBytes()", "abce"},
        {"stream(''):push_bytes('ab', 3)", "error: a value of 3 bytes was expected at 0 of 2 +"},
        {"stream(''):push_bytes('ab', -1)", "error: a value of -1 bytes was expected at 0 of 2 +"},
        // A stream written into itself: it grows while its bytes are copied.
        {"local s = stream(('x'):rep(16)) s:marshal_Octets(s) return s:getBytes():sub(17) == '\\16\\0\\0\\0' .. "
         "('x'):rep(16)",
         "true"},
        {"return stream('\\2\\0\\0\\0ab'):unmarshal_Octets():getBytes()", "ab"},
        {"return stream('\\2'):unmarshal_boolean()", "false"},
        {"return stream('\\2\\0\\0\\0a\\255'):unmarshal_string()", "a\xEF\xBF\xBD"},

        {"in_ = stream('abcd') in_:position2(1) in_:unmarshal_int()",
         "error: a value of 4 bytes was expected at 1 of 4 +"},
        {"return in_:unmarshal_byte()", "98"},
        {"in_:position2(-1) in_:unmarshal_byte()", "error: a value of 1 bytes was expected at -1 of 4 +"},
        {"in_:position2(2147483647) in_:unmarshal_byte()",
         "error: a value of 1 bytes was expected at 2147483647 of 4 +"},
        {"stream('\\255\\255\\255\\255ab'):unmarshal_string()",
         "error: a value of 4294967295 bytes was expected at 4 of 6 +"},
        {"stream(''):uncompact_uint32()", "error: a value of 1 bytes was expected at 0 of 0 +"},
        {"stream(('\\255'):rep(11)):unmarshal_uint_compress()",
         "error: a compressed number that goes on after 10 bytes +"},
        {"stream(''):marshal_long('1234567')",
         "error: a 64-bit integer, a text of 8 bytes, was expected as argument 2, 7 bytes came +"},
        {"mtOctetsStream.unmarshal_int(octets('abcd'))", "error: nullobj call +"},
        {"mtOctetsStream.unmarshal_long(nil)", "error: Lua traceback: +"},
    });
}

TEST(OctetsStream, GivesBackWhatAReaderCouldNotUse)
{
    // Long enough to go past 16384 read bytes, the point from which Commit drops them.
    OctetsStream stream(std::string(20000, 'x'));
    stream.ReadBytes(16383);
    stream.Commit();
    // One byte short of that point: the bytes stay and the position is kept.
    EXPECT_EQ(stream.position(), 16383);
    stream.Begin();
    stream.ReadBytes(100);
    // Goes back to where Begin was called, 16383, so the single byte read next makes it 16384.
    stream.Rollback();
    stream.ReadBytes(1);
    stream.Commit();
    // The read bytes are gone from the front, so the position starts again at 0 and 3616 bytes are
    // left.
    EXPECT_EQ(stream.position(), 0);
    EXPECT_EQ(stream.size(), 20000 - 16384);

    stream.ReadBytes(7);
    // A copy made at position 7 goes back to 7, the position it was made at, and not to the start.
    OctetsStream copy = stream;
    copy.ReadBytes(1);
    copy.Rollback();
    EXPECT_EQ(copy.position(), 7);
}

TEST(OctetsStream, HoldsListsOfValues)
{
    OctetsStream stream;
    stream.marshal_vector(std::vector<std::int16_t>{1, -1});
    stream.marshal_vector(std::vector<Octets>{Octets("ab"), Octets("")});
    // Each list starts with its count, here 2. The numbers take two bytes each and each Octets a
    // four-byte length before its bytes: 1 + 4 + 1 + 6 + 4 = 16. The length is given because the
    // text contains zero bytes.
    EXPECT_EQ(stream.View(), std::string_view("\2\1\0\xFF\xFF\2\2\0\0\0ab\0\0\0\0", 16));
    EXPECT_EQ(stream.unmarshal_vector<std::int16_t>(), (std::vector<std::int16_t>{1, -1}));
    EXPECT_EQ(stream.unmarshal_vector<Octets>().size(), 2u);

    // As many as the wire says, but no more memory than it sends.
    OctetsStream hostile("\xE0\xFF\xFF\xFF\xFF..");
    // The count reads as 4294967295 while two bytes are left, so reading ends in an exception when
    // they run out or before.
    EXPECT_THROW(hostile.unmarshal_vector<std::uint8_t>(), MarshalException);
}

TEST(ByteArrayHelper, WritesWhereThereIsRoom)
{
    std::string bytes(7, '\0');
    // Four bytes of length, two of text and one more, which the result counts too.
    EXPECT_EQ(ByteArrayHelper::WriteString(bytes, "ab", 0), 7);
    EXPECT_EQ(bytes, std::string("\2\0\0\0ab\0", 7));
    EXPECT_EQ(ByteArrayHelper::ReadString(bytes, 0), "ab");
    // Seven bytes from position 1 would end at 8, one past the array. The call must not write a
    // part of them.
    EXPECT_THROW(ByteArrayHelper::WriteString(bytes, "cd", 1), std::out_of_range);
    EXPECT_THROW(ByteArrayHelper::Write(bytes, 1, -1), std::out_of_range);
    ByteArrayHelper::Write(bytes, 0x01020304, 3);
    // The number fills positions 3 to 6, lowest byte first, and just fits. The zeros at 1 and 2
    // show that the refused writes changed nothing.
    EXPECT_EQ(bytes, std::string("\2\0\0\4\3\2\1", 7));
}

TEST(Octets, GrowByPowersOfTwoAndStayWithinTheirContent)
{
    EXPECT_EQ(Octets(0).capacity(), 16);
    EXPECT_EQ(Octets(17).capacity(), 32);
    Octets octets("abcdef");
    // The source is a view of the buffer itself, so its bytes must be kept while the rest moves:
    // "ab" + "abc" + "cdef".
    octets.insert(2, octets.View().substr(0, 3));
    EXPECT_EQ(octets.View(), "ababccdef");
    // The second argument is the end, so "babcc" goes and "adef" is left.
    octets.erase(1, 6);
    octets.push_back('!');
    EXPECT_EQ(octets.View(), "adef!");
    // The end 6 lies behind the five bytes there are; inserting at 6 fails for the same reason.
    EXPECT_THROW(octets.erase(3, 6), std::out_of_range);
    EXPECT_THROW(octets.insert(6, "x"), std::out_of_range);
    // Replaces the content by its own tail, again with source and target overlapping.
    octets.replace(octets.View().substr(1));
    EXPECT_EQ(octets.View(), "def!");

    EXPECT_EQ(Octets("ab").CompareTo(Octets("abc")), -1);
    // 0xFF counts as 255 and not as -1, so it sorts behind "b".
    EXPECT_LT(Octets("ab").CompareTo(Octets("a\xFF")), 0);
    EXPECT_EQ(Octets("").GetHashCode(), 1);
    // One step of 31 times the hash so far plus the byte, from the start value 1: 31 + 97 = 128.
    EXPECT_EQ(Octets("a").GetHashCode(), 31 + 'a');
}

}   // namespace
}   // namespace net
