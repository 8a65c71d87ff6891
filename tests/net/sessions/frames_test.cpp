/*
 * Checks how a stream of bytes is cut into frames and how single values are read from it, with
 * fixed cases and with random ones. Bytes are appended as they would arrive, and CutFrames then
 * takes out what is whole; an unfinished frame stays in the stream for the next round. A wrong
 * length or a short value must end in the expected exception, with no bytes lost or read beyond
 * the end.
 */
#include "fuzz.h"
#include "net/sessions/common_data.h"

#include <gtest/gtest.h>

#include <functional>

namespace net {
namespace {

using namespace std::string_literals;

/// Cuts all whole frames; false when a length follows that no frame has.
bool CutFrames(OctetsStream& input, std::vector<CommonData>& frames)
try {
    // Decode gives no frame while bytes are missing and throws at a length that cannot be. Frames
    // cut before that stay in the vector.
    while (std::optional<CommonData> frame = Protocol::Decode(input))
        frames.push_back(*frame);
    return true;
} catch (const ProtocolException&) {
    return false;
}

struct FrameCase
{
    std::string input;
    std::vector<int> frames;   // the size of each
    int left;                  // bytes that wait for more
    bool isReadable = true;
};

TEST(CommonData, CutsWholeFrames)
{
    const std::string keepAlive = "\x08\0\0\0\0\0\0\0\x10\0\0\0"s;
    // A length covers the id and the body, so 4 is the least. The greatest is 0x0FFFFC, 1048572,
    // which makes a frame of 2^20 bytes with the length itself. A bad length is not consumed: its
    // bytes still count as left.
    const FrameCase cases[] = {
        {"\x08\0\0"s, {}, 3},
        {keepAlive.substr(0, 11), {}, 11},
        {keepAlive + "\x08\0\0"s, {12}, 3},
        {"\4\0\0\0\7\0\0\0"s + keepAlive, {8, 12}, 0},       // no body
        {keepAlive + "\3\0\0\0\7\0\0\0"s, {12}, 8, false},   // shorter than its own id
        {"\xFD\xFF\x0F\0"s, {}, 4, false},                   // a byte too long
        {"\xFC\xFF\x0F\0"s, {}, 4},                          // the longest
        {"\xFF\xFF\xFF\xFF\7\0\0\0"s, {}, 8, false},         // its size would wrap round to 3
        {std::string(1, '\x7F') + std::string(3, '\0') + "abc", {}, 7},
    };
    for (const FrameCase& c : cases) {
        OctetsStream input(c.input);
        std::vector<CommonData> frames;
        EXPECT_EQ(CutFrames(input, frames), c.isReadable);
        std::vector<int> sizes;
        for (const CommonData& frame : frames) {
            sizes.push_back(frame.m_os->size());
            // A cut frame still begins with its length and id and is handed over unread.
            EXPECT_EQ(frame.m_os->position(), 0);
        }
        EXPECT_EQ(sizes, c.frames);
        EXPECT_EQ(input.remain(), c.left);
    }
}

TEST(CommonData, CutsFramesWhereverTheyAreTornApart)
{
    Fuzz fuzz(200);
    while (fuzz.NextRound()) {
        std::string sent;
        std::vector<std::string> wanted;
        for (int i = 0; i < 50; ++i) {
            OctetsStream frame;
            // The body's first four bytes serve as the frame's id, so it must not be shorter.
            const std::string body = fuzz.Bytes(4 + fuzz.Below(i % 10 == 0 ? 30000 : 200));
            frame.marshal(body);
            sent += frame.View();
            wanted.emplace_back(frame.View());
        }
        OctetsStream received;
        std::vector<CommonData> frames;
        for (std::size_t start = 0; start < sent.size();) {
            // Pieces have 1 to 20000 bytes, so one may hold many frames or only part of one; the
            // last is cut to what is there.
            const std::string_view piece = std::string_view(sent).substr(start, 1 + fuzz.Below(20000));
            received.push_back(piece);
            start += piece.size();
            ASSERT_TRUE(CutFrames(received, frames));
        }
        ASSERT_EQ(frames.size(), wanted.size());
        for (std::size_t i = 0; i < frames.size(); ++i)
            ASSERT_EQ(frames[i].m_os->View(), wanted[i]);
        EXPECT_EQ(received.remain(), 0);
        // At most 30006 bytes of an open frame wait when a piece of 20000 comes, about 50000
        // together. A buffer that kept all it had read could outgrow the limit.
        EXPECT_LE(received.capacity(), 1 << 17) << "what was read is given up";
    }
}

TEST(CommonData, WrongLengthsGiveFramesOrAnErrorAndLoseNoByte)
{
    Fuzz fuzz(5000);
    while (fuzz.NextRound()) {
        OctetsStream good;
        for (int i = 0; i < 6; ++i)
            good.marshal(fuzz.Bytes(4 + fuzz.Below(6)));
        // Damage can hit a length, after which the cuts fall elsewhere than they were meant to.
        // That is allowed, so only the form of the frames and the account of the bytes are
        // checked.
        const std::string sent = fuzz.Damaged(std::string(good.View()));
        OctetsStream received;
        std::vector<CommonData> frames;
        bool isReadable = true;
        // Ends at the first unreadable length, as there is no telling where the next frame would
        // begin.
        for (std::size_t start = 0, size = 0; isReadable && start < sent.size(); start += size) {
            size = 1 + fuzz.Below(20);
            received.push_back(std::string_view(sent).substr(start, size));
            isReadable = CutFrames(received, frames);
        }
        std::string cut;
        for (const CommonData& frame : frames) {
            ASSERT_GE(frame.m_os->size(), CommonData::HeaderSize);
            ASSERT_EQ(ByteArrayHelper::Read<int>(frame.m_os->View(), 0), frame.m_os->size() - 4);
            cut += frame.m_os->View();
        }
        ASSERT_TRUE(sent.starts_with(cut));
        // The position stands right behind the last whole frame, so neither a bad length nor an
        // open frame has been taken. It counts from the very first byte, which holds only while so
        // small a buffer is not trimmed.
        ASSERT_EQ(received.position(), std::ssize(cut));
        ASSERT_LE(received.capacity(), 256) << "nothing is made because it is announced";
    }
}

TEST(OctetsStream, SurvivesAnyBytes)
{
    // Fixed numbers, numbers of varying length, texts and vectors: each takes at least a byte or
    // throws, which is what ends the loop below.
    const std::function<void(OctetsStream&)> reads[] = {
        [](OctetsStream& s) { s.unmarshal<bool>(); },
        [](OctetsStream& s) { s.unmarshal<std::uint16_t>(); },
        [](OctetsStream& s) { s.unmarshal<double>(); },
        [](OctetsStream& s) { s.unmarshal_compress<std::int16_t>(); },
        [](OctetsStream& s) { s.unmarshal_compress<std::uint64_t>(); },
        [](OctetsStream& s) { s.uncompact_uint32(); },
        [](OctetsStream& s) { s.uncompact_sint32(); },
        [](OctetsStream& s) { s.unmarshal_bytes(); },
        [](OctetsStream& s) { s.unmarshal<Octets>(); },
        [](OctetsStream& s) { s.unmarshal_vector<std::int8_t>(); },
        [](OctetsStream& s) { s.unmarshal_vector<Octets>(); },
    };
    Fuzz fuzz(20000);
    while (fuzz.NextRound()) {
        std::string bytes = fuzz.Bytes(fuzz.Below(64));
        // Small numbers are likely lengths.
        for (char& byte : bytes)
            byte = fuzz.Below(2) ? byte : static_cast<char>(fuzz.Below(3));
        OctetsStream stream(bytes);
        try {
            for (;;) {
                reads[fuzz.Below(std::size(reads))](stream);
                ASSERT_GE(stream.remain(), 0);
            }
        } catch (const MarshalException&) {
            ASSERT_GE(stream.remain(), 0);
        }
    }
}

TEST(OctetsStream, ReadsBackWhatItWrote)
{
    Fuzz fuzz(100000);
    while (fuzz.NextRound()) {
        // The shift to the right keeps the sign, so numbers of every magnitude come up, negative
        // ones too. Without it nearly all would need the longest encoding.
        const auto number =
            static_cast<std::int64_t>(std::uint64_t{fuzz.Random()()} << 32 | fuzz.Random()()) >> fuzz.Below(64);
        const auto small = static_cast<std::int32_t>(number);
        OctetsStream stream;
        stream.marshal_compress(number);
        stream.marshal_compress(small);
        stream.marshal_compress(static_cast<std::uint16_t>(small));
        stream.compact_sint32(small);
        stream.compact_uint32(static_cast<std::uint32_t>(small));
        ASSERT_EQ(stream.unmarshal_compress<std::int64_t>(), number);
        ASSERT_EQ(stream.unmarshal_compress<std::int32_t>(), small);
        ASSERT_EQ(stream.unmarshal_compress<std::uint16_t>(), static_cast<std::uint16_t>(small));
        ASSERT_EQ(stream.uncompact_sint32(), small);
        ASSERT_EQ(stream.uncompact_uint32(), static_cast<std::uint32_t>(small));
        // Each value was read as the type it was written with, in the same order. Nothing left
        // over means that each read took exactly its own bytes.
        ASSERT_TRUE(stream.eos());
    }
}

}   // namespace
}   // namespace net
