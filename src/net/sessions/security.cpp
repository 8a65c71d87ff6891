/*
 * Implements the byte filters that a session runs over its traffic: the RC4 cipher, MD5 digests
 * with and without a key, MPPC compression, and combinations of these. Security::Create picks one
 * by name or number; the key follows through SetParameter, and then Update changes the bytes in
 * place or collects them for Final. Ciphers and compressors carry state from one Update to the
 * next, so the bytes must pass through in the order in which they travel.
 */
#include "net/sessions/security.h"

#include "engine/files/digest.h"
#include "net/sessions/mppc.h"

#include <cstdlib>
#include <stdexcept>
#include <strings.h>
#include <utility>

namespace net {

std::string MD5Hash::Digest(std::string_view bytes)
{
    const auto digest = engine::Md5(bytes).bytes;
    return {digest.begin(), digest.end()};
}

namespace {

struct NullSecurity final : SecurityOf<NullSecurity, Security::NullType>
{};

struct RandomSecurity final : SecurityOf<RandomSecurity, 0>
{
    void Update(std::string& bytes) override { arc4random_buf(bytes.data(), bytes.size()); }
};

class ARCFourSecurity final : public SecurityOf<ARCFourSecurity, 2>
{
public:
    ARCFourSecurity() = default;
    ARCFourSecurity(const ARCFourSecurity& other) : SecurityOf(other), perm(other.perm) {}

    void SetParameter(std::string_view key) override
    {
        if (key.empty())
            throw std::invalid_argument("a cipher needs a key");
        for (std::size_t i = 0; i < 256; ++i)
            perm[i] = static_cast<std::uint8_t>(i);
        std::uint8_t other = 0;
        // Stirs the table with the key, repeated as often as needed; the 8-bit sums wrap at 256.
        // With key bytes 1, 2 the first round gives other = 0+0+1 = 1 and swaps entries 0 and 1;
        // the second gives 1+0+2 = 3 and swaps entries 1 and 3.
        for (std::size_t i = 0; i < 256; ++i) {
            other = static_cast<std::uint8_t>(other + perm[i] + key[i % key.size()]);
            std::swap(perm[i], perm[other]);
        }
        // A new key starts a new key stream, whatever went through the filter before.
        index1 = index2 = 0;
    }
    void Update(std::string& bytes) override
    {
        for (char& byte : bytes) {
            // index1 moves on before it is used and wraps from 255 to 0. The key stream doesn't
            // depend on the data and is applied by XOR, so the same code encrypts and decrypts.
            index2 = static_cast<std::uint8_t>(index2 + perm[++index1]);
            std::swap(perm[index1], perm[index2]);
            byte = static_cast<char>(byte ^ perm[(perm[index1] + perm[index2]) & 0xFF]);
        }
    }

private:
    std::array<std::uint8_t, 256> perm{};
    std::uint8_t index1 = 0;
    std::uint8_t index2 = 0;
};

class HMAC_MD5Hash final : public SecurityOf<HMAC_MD5Hash, 4>
{
public:
    void SetParameter(std::string_view key) override
    {
        // HMAC wants a key of exactly one block: a key of 100 bytes becomes its 16-byte digest,
        // and zeros then fill it up to 64.
        std::string padded = key.size() > blockSize ? MD5Hash::Digest(key) : std::string(key);
        padded.resize(blockSize);
        // The inner digest's context begins with the padded key, so Update has only to append the
        // message.
        k_opad = md5hash.context = padded;
        for (std::size_t i = 0; i < blockSize; ++i) {
            md5hash.context[i] ^= 0x36;
            k_opad[i] ^= 0x5C;
        }
    }
    void Update(std::string& bytes) override { md5hash.Update(bytes); }
    void Final(std::string& digest) override
    {
        // The inner digest, over inner pad and message, is digested again behind the outer pad.
        // This empties the context, inner pad included.
        md5hash.Final(digest);
        digest = MD5Hash::Digest(k_opad + digest);
    }

private:
    static constexpr std::size_t blockSize = 64;

    std::string k_opad;
    MD5Hash md5hash;
};

class CompressARCFourSecurity final : public SecurityOf<CompressARCFourSecurity, 5>
{
public:
    void SetParameter(std::string_view key) override { arc4.SetParameter(key); }
    void Update(std::string& bytes) override
    {
        // Compression comes first because encrypted bytes hardly compress; the opposite filter
        // therefore decrypts before it decompresses.
        compress.Final(bytes);
        arc4.Update(bytes);
    }

private:
    ARCFourSecurity arc4;
    MppcCompressor compress;
};

class DecompressARCFourSecurity final : public SecurityOf<DecompressARCFourSecurity, 6>
{
public:
    void SetParameter(std::string_view key) override { arc4.SetParameter(key); }
    void Update(std::string& bytes) override
    {
        arc4.Update(bytes);
        decompress.Update(bytes);
    }

private:
    ARCFourSecurity arc4;
    MppcDecompressor decompress;
};

struct DecompressSecurity final : SecurityOf<DecompressSecurity, 7>
{
    void Update(std::string& bytes) override { decompress.Update(bytes); }

    MppcDecompressor decompress;
};

template <class T>
std::unique_ptr<Security> Make()
{
    return std::make_unique<T>();
}

}   // namespace

std::unique_ptr<Security> Security::Create(const std::string& name)
{
    static constexpr std::pair<const char*, std::unique_ptr<Security> (*)()> filters[] = {
        {"RANDOM", Make<RandomSecurity>},
        {"NULLSECURITY", Make<NullSecurity>},
        {"ARCFOURSECURITY", Make<ARCFourSecurity>},
        {"MD5HASH", Make<MD5Hash>},
        {"HMAC_MD5HASH", Make<HMAC_MD5Hash>},
        {"COMPRESSARCFOURSECURITY", Make<CompressARCFourSecurity>},
        {"DECOMPRESSARCFOURSECURITY", Make<DecompressARCFourSecurity>},
        {"DECOMPRESSSECURITY", Make<DecompressSecurity>}};
    // Counts the rows along with the loop, so the table's order must match the numbers in the
    // header. "2" fails against "0" and "1" and is found at the third row. Only the plain decimal
    // form counts: "02" matches no row.
    int type = 0;
    for (const auto& [known, make] : filters) {
        if (strcasecmp(known, name.c_str()) == 0 || name == std::to_string(type++))
            return make();
    }
    return std::make_unique<NullSecurity>();
}

}   // namespace net
