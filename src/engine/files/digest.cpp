#include "engine/files/digest.h"

#include "engine/files/file.h"
#include "engine/files/text.h"

#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <stdexcept>

namespace engine {

namespace {

/// Looked up once: that takes longer than the digest of a short text.
const EVP_MD* Algorithm()
{
    static const EVP_MD* md5 = [] {
        StartCrypto();
        return EVP_MD_fetch(nullptr, "MD5", nullptr);
    }();
    return md5;
}

void Check(int success)
{
    if (!success)
        throw std::runtime_error("MD5: refused by the crypto library");
}

}   // namespace

void StartCrypto()
{
    OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
}

std::string Md5Digest::LowerCase() const
{
    return engine::LowerCase(UpperCase());
}

std::string Md5Digest::UpperCase() const
{
    return EncodeHex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

Md5Digest Md5(std::string_view bytes)
{
    Md5Digest digest;
    Check(EVP_Digest(bytes.data(), bytes.size(), digest.bytes.data(), nullptr, Algorithm(), nullptr));
    return digest;
}

Md5Digest Md5OfFile(const std::string& path)
{
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    Check(EVP_DigestInit_ex(context.get(), Algorithm(), nullptr));
    File::Read(path,
               [&](std::string_view piece) { Check(EVP_DigestUpdate(context.get(), piece.data(), piece.size())); });
    Md5Digest digest;
    Check(EVP_DigestFinal_ex(context.get(), digest.bytes.data(), nullptr));
    return digest;
}

}   // namespace engine
