#include "engine/core/log.h"
#include "net/sessions/common_data.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>

namespace net {
namespace {

using namespace std::string_literals;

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
    const FrameCase cases[] = {
        {"\x08\0\0"s, {}, 3},
        {keepAlive.substr(0, 11), {}, 11},
        {keepAlive + "\x08\0\0"s, {12}, 3},
        {"\4\0\0\0\7\0\0\0"s + keepAlive, {8, 12}, 0},       // no body
        {keepAlive + "\3\0\0\0\7\0\0\0"s, {12}, 4, false},   // shorter than its own id
        {"\xFD\xFF\x0F\0"s, {}, 0, false},                   // a byte too long
        {"\xFC\xFF\x0F\0"s, {}, 4},                          // the longest
        {"\xFF\xFF\xFF\xFF\7\0\0\0"s, {}, 4, false},         // its size would wrap round to 3
        {std::string(1, '\x7F') + std::string(3, '\0') + "abc", {}, 7},
    };
    Log::SetEcho(false);
    for (const FrameCase& c : cases) {
        OctetsStream input(c.input);
        std::vector<CommonData> frames;
        EXPECT_EQ(CommonData::Decode(input, frames), c.isReadable);
        std::vector<int> sizes;
        for (const CommonData& frame : frames) {
            sizes.push_back(frame.m_os->size());
            EXPECT_EQ(frame.m_os->position(), 0);
        }
        EXPECT_EQ(sizes, c.frames);
        EXPECT_EQ(input.remain(), c.left);
    }
}

/// Random input, the same in every run.
struct RandomInput
{
    std::mt19937 random{1};

    int Number(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
    std::string Bytes(int size)
    {
        std::string bytes(static_cast<std::size_t>(size), '\0');
        for (char& byte : bytes)
            byte = static_cast<char>(random());
        return bytes;
    }
};

TEST(CommonData, CutsFramesWhereverTheyAreTornApart)
{
    RandomInput input;
    for (int round = 0; round < 200; ++round) {
        std::string sent;
        std::vector<std::string> wanted;
        for (int i = 0; i < 50; ++i) {
            OctetsStream frame;
            const std::string body = input.Bytes(4 + input.Number(i % 10 == 0 ? 30000 : 200));
            frame.marshal(body);
            sent += frame.View();
            wanted.emplace_back(frame.View());
        }
        OctetsStream received;
        std::vector<CommonData> frames;
        for (std::size_t start = 0; start < sent.size();) {
            const std::string_view piece = std::string_view(sent).substr(start, 1 + input.Number(20000));
            received.push_back(piece);
            start += piece.size();
            ASSERT_TRUE(CommonData::Decode(received, frames));
        }
        ASSERT_EQ(frames.size(), wanted.size());
        for (std::size_t i = 0; i < frames.size(); ++i)
            ASSERT_EQ(frames[i].m_os->View(), wanted[i]);
        EXPECT_EQ(received.remain(), 0);
        EXPECT_LE(received.capacity(), 1 << 17) << "what was read is given up";
    }
}

TEST(OctetsStream, SurvivesAnyBytes)
{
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
    RandomInput input;
    for (int round = 0; round < 20000; ++round) {
        std::string bytes = input.Bytes(input.Number(64));
        // Small numbers are likely lengths.
        for (char& byte : bytes)
            byte = input.Number(2) ? byte : static_cast<char>(input.Number(3));
        OctetsStream stream(bytes);
        try {
            for (;;) {
                reads[input.Number(std::size(reads))](stream);
                ASSERT_GE(stream.remain(), 0);
            }
        } catch (const MarshalException&) {
            ASSERT_GE(stream.remain(), 0);
        }
    }
}

TEST(OctetsStream, ReadsBackWhatItWrote)
{
    RandomInput input;
    for (int round = 0; round < 100000; ++round) {
        const auto number =
            static_cast<std::int64_t>(std::uint64_t{input.random()} << 32 | input.random()) >> input.Number(64);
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
        ASSERT_TRUE(stream.eos());
    }
}

}   // namespace
}   // namespace net
