/*
 * Feeds byte filters, the MPPC coder, a configuration reader and old wire records with known bytes
 * and compares what comes out. Filters and coders are streams: Update changes a string in place
 * and carries its state over to the next call, and Final brings out what is left, a digest or the
 * last codes. Two ends therefore agree only while both see the same bytes in the same order. The
 * configuration object is shared by its path, so later calls for that path change what earlier
 * references see.
 */
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "fuzz.h"
#include "net/sessions/mppc.h"
#include "net/sessions/security.h"
#include "net/unused/conf.h"
#include "net/unused/legacy_records.h"
#include "temporary_folder.h"

#include <gtest/gtest.h>

namespace net {
namespace {

std::string Hex(std::string_view bytes)
{
    return engine::LowerCase(engine::EncodeHex(bytes));
}

TEST(Security, EachFilterDoesWhatItsNameSays)
{
    // The digests and the cipher's bytes are those of their published test vectors.
    const struct
    {
        const char* filter;
        std::string key;
        std::string bytes;
        const char* updated;   // null: as they were
        const char* digest;
    } cases[] = {
        {"ARCFOURSECURITY", "Key", "Plaintext", "bbf316e8d940af0ad3", ""},
        {"2", "Wiki", "pedia", "1021bf0420", ""},
        {"MD5HASH", "", "abc", nullptr, "900150983cd24fb0d6963f7d28e17f72"},
        {"hmac_md5hash", "Jefe", "what do ya want for nothing?", nullptr, "750c783e6ab0b503eaa86e310a5db738"},
        {"4", std::string(80, '\xaa'), "Test Using Larger Than Block-Size Key - Hash Key First", nullptr,
         "6b1ab7fe4bd7bf8f0b62e6ce61b9d0cd"},
        {"NullSecurity", "key", "abc", nullptr, ""},
        {"", "", "abc", nullptr, ""},
        {"99", "", "abc", nullptr, ""},
    };
    for (const auto& c : cases) {
        // A filter goes by its name, in capitals or small letters, or by its number. An unknown or
        // empty name gives one that leaves the bytes as they are and the digest empty.
        const std::unique_ptr<Security> filter = Security::Create(c.filter);
        filter->SetParameter(c.key);
        // The cut after two bytes shows that the state lasts between calls: a cipher that began
        // anew would garble the rest.
        std::string first = c.bytes.substr(0, 2);
        std::string rest = c.bytes.substr(first.size());
        filter->Update(first);
        filter->Update(rest);
        EXPECT_EQ(Hex(first + rest), c.updated ? c.updated : Hex(c.bytes)) << c.filter;
        std::string digest;
        filter->Final(digest);
        EXPECT_EQ(Hex(digest), c.digest) << c.filter;
    }
    // The ARCFOUR key is repeated to fill the cipher's table, which an empty key cannot do.
    EXPECT_THROW(Security::Create("2")->SetParameter(""), std::invalid_argument);

    std::string bytes(100, '\0');
    Security::Create("0")->Update(bytes);
    EXPECT_NE(bytes, std::string(100, '\0'));
}

TEST(Security, ACopyGoesOnByItself)
{
    for (int type = 2; type <= 5; ++type) {
        const std::unique_ptr<Security> filter = Security::Create(type);
        filter->SetParameter("key");
        // The copy is taken once the key is set, and runs after the original. If they shared their
        // state, it would go on where the original stopped and give another result.
        const std::unique_ptr<Security> copy = filter->Clone();
        EXPECT_EQ(copy->type, type);
        auto run = [](Security& each) {
            std::string bytes = "abcabcabc", digest;
            each.Update(bytes);
            each.Final(digest);
            return bytes + digest;
        };
        const std::string first = run(*filter);
        EXPECT_EQ(run(*copy), first) << type;
    }
    EXPECT_EQ(Security::Create(99)->type, Security::NullType);
}

/// Texts, repeated bytes and noise, in pieces of all sizes.
std::vector<std::string> Samples()
{
    Fuzz fuzz(60);
    std::mt19937& random = fuzz.Random();
    std::vector<std::string> samples = {"abcabcabcabc", "", "x", std::string(20000, 'z'), std::string(8192, '\x80')};
    for (int i = 0; fuzz.NextRound(); ++i) {
        std::string sample;
        const std::size_t size = random() % (i % 10 == 0 ? 30000 : 700);
        while (sample.size() < size) {
            const std::size_t length = random() % 300;
            // The comparison keeps the modulus above zero and the slice inside the sample. Slices
            // give the compressor repeats to find, single random bytes the noise between them.
            if (random() % 2 && sample.size() > length)
                sample += sample.substr(random() % (sample.size() - length), length);
            else
                sample += static_cast<char>(random());
        }
        samples.push_back(std::move(sample));
    }
    return samples;
}

TEST(Security, WhatOneSideCompressesAndEncryptsTheOtherReads)
{
    const std::unique_ptr<Security> sender = Security::Create("COMPRESSARCFOURSECURITY");
    const std::unique_ptr<Security> receiver = Security::Create("DECOMPRESSARCFOURSECURITY");
    sender->SetParameter("secret");
    receiver->SetParameter("secret");
    // Both filters live through all samples, so cipher and coder state run on from one to the
    // next. After one mismatch the later results would mean nothing, hence the assertion that
    // stops.
    for (const std::string& sample : Samples()) {
        std::string sent = sample;
        sender->Update(sent);
        // The cut may fall within a code, whose first bits the receiver has to keep until the
        // second piece comes.
        std::string half = sent.substr(sent.size() / 2);
        sent.resize(sent.size() / 2);
        receiver->Update(sent);
        receiver->Update(half);
        ASSERT_EQ(sent + half, sample);
    }
}

TEST(Mppc, CodesOnTheWire)
{
    // 'a' 'b' 'c', 9 bytes from 3 back, the end
    std::string bytes = "abcabcabcabc";
    MppcCompressor().Final(bytes);
    // Behind the three letters, the bits 1111 000011 say 3 back and 110001 length 9, together f0
    // f1. Offset 0, as 1111 000000, is the end; zero bits fill it up to f0 00.
    EXPECT_EQ(Hex(bytes), "616263f0f1f000");

    std::string much(20000, '\0');
    for (std::size_t i = 0; i < much.size(); ++i)
        much[i] = static_cast<char>(i * i >> 7);
    MppcCompressor compressor;
    std::string first = much;
    // Of the 20000 bytes, Update encodes two windows, 16384 bytes, and holds 3616 back until
    // Final.
    compressor.Update(first);
    MppcDecompressor decompressor;
    decompressor.Update(first);
    EXPECT_EQ(first, much.substr(0, 2 * 8192)) << "whole windows come at once";
    std::string rest;
    compressor.Final(rest);
    decompressor.Update(rest);
    EXPECT_EQ(rest, much.substr(2 * 8192));

    std::string twoWindows = much.substr(0, 2 * 8192);
    MppcCompressor().Update(twoWindows);
    MppcDecompressor().Update(twoWindows);
    EXPECT_EQ(twoWindows.size(), 2u * 8192) << "the last one too, when it is full";
}

TEST(Mppc, NothingComesAfterADamagedCode)
{
    const std::string_view damaged[] = {
        "ab\xF0\xC0",              // from 3 back, where there are 2
        "ab\xF0\xBF\xFF\xFF\xFF"   // 8192 bytes and more
    };
    for (std::string_view each : damaged) {
        MppcDecompressor decompressor;
        std::string bytes(each);
        decompressor.Update(bytes);
        EXPECT_EQ(bytes, "ab");
        // A new decompressor would read these as plain letters. This one has lost its place among
        // the bits and gives nothing more.
        bytes = "abc";
        decompressor.Update(bytes);
        EXPECT_EQ(bytes, "");
    }
    MppcDecompressor decompressor;
    std::string endless(10000, 'a');
    decompressor.Update(endless);
    EXPECT_EQ(endless, std::string(8192, 'a')) << "no block is longer";
}

TEST(Conf, ReadsSectionsAndKeepsWhatCameBeforeAFault)
{
    const TemporaryFolder folder;
    const std::string path = folder / "framework.conf";
    // The x before the first header is found in the section that follows. The first equals sign
    // splits a line, the last n wins, and the second [a] replaces the first, whose k is gone. The
    // fault is the line without an equals sign. The escaped bytes are GBK, in which the file is
    // read when no encoding is given.
    engine::File::Write(path, "x = 1\n[ s ]\r\n  # k = no\n; k = no\n\nkey = a = b\nkey2=\nn = 1\nn = 2\n"
                              "[a]\nk=1\n[a]\nj=2\n[\xD6\xD0]\nk=\xCE\xC4\n[last]\nnonsense\n");
    engine::Log::SetEcho(false);
    Conf& conf = Conf::GetInstance(path);
    const struct
    {
        const char* section;
        const char* key;
        const char* value;
    } cases[] = {{"s", "x", "1"}, {"s", "key", "a = b"}, {"s", "key2", ""}, {"s", "n", "2"},   {"s", "k", ""},
                 {"a", "k", ""},  {"a", "j", "2"},       {"中", "k", "文"}, {"last", "k", ""}, {"none", "k", ""}};
    for (const auto& c : cases)
        EXPECT_EQ(conf.find(c.section, c.key), c.value) << c.section << '.' << c.key;

    // This value is in no file, so it lasts just until the file is read again.
    conf.put("new", "k", "1");
    conf.reload();
    EXPECT_EQ(conf.find("new", "k"), "1") << "the file is the same";
    engine::File::Write(path, "[s]\nkey=ü\n");
    // Two writes in quick succession may bear the same time, and the second would then go
    // unnoticed.
    last_write_time(std::filesystem::path(path), std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    // The result is not needed: conf refers to the same object and sees the new content, which has
    // replaced the old as a whole.
    Conf::GetInstance(path, "UTF-8");
    EXPECT_EQ(conf.find("new", "k") + conf.find("s", "key"), "ü");
    engine::File::Delete(path);
    conf.reload();
    Conf::GetInstance(path);
    EXPECT_EQ(conf.find("s", "key"), "ü");
}

TEST(LegacyRecords, OnTheWire)
{
    auto encoded = [](const auto& record) {
        OctetsStream os;
        marshal(os, record);
        return std::string(os.View());
    };
    const Challenge challenge{"nonce", 7, "", "edition", -1, 0xFFFFFFFF};
    OctetsStream os(encoded(challenge));
    // Each text takes 4 bytes for its length and then its own bytes; -1 takes one byte, the other
    // two numbers four each: 33 in all.
    EXPECT_EQ(os.size(), 4 + 5 + 4 + 4 + 4 + 7 + 1 + 4);
    EXPECT_EQ(encoded(unmarshal<Challenge>(os)), encoded(challenge));
    EXPECT_TRUE(os.eos());
    EXPECT_THROW(unmarshal<KeyExchange>(os), MarshalException);
    EXPECT_EQ(Hex(encoded(KeepAlive{-1})), "ff");
    EXPECT_EQ(Hex(encoded(MarshalData{"ab", 3})), "02000000616203000000");

    EXPECT_EQ(Hex(EncodeCommand(CommandOf(cmd_task_notify{"hello"}))), "16000500000068656c6c6f");
    EXPECT_EQ(EncodeCommand(CommandOf(player_move{})).size(), 2u + 33);
    EXPECT_EQ(EncodeCommand(CommandOf(player_skill_move{})).size(), 2u + 31);
    const player_skill_move move{.pos = {1, 2, 3}, .timestamp = 1, .flags = 0x800, .speed = 5, .face_dir = -2};
    EXPECT_EQ(Hex(EncodeCommand(CommandOf(move))), "7400"
                                                   "0000803f"
                                                   "00000040"
                                                   "00004040"
                                                   "000000000000f03f"
                                                   "0008"
                                                   "00000000"
                                                   "0000"
                                                   "0500"
                                                   "00"
                                                   "000000c0");
}

}   // namespace
}   // namespace net
