#include "engine/files/digest.h"

#include "engine/files/file.h"
#include "engine/files/text.h"

// The plain MD5 functions: the generic interface first sets up all of the library's algorithms, which would be a fifth
// of what the client does before its scripts run.
#define OPENSSL_SUPPRESS_DEPRECATED
#include <openssl/crypto.h>
#include <openssl/md5.h>

namespace engine {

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
    MD5(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest.bytes.data());
    return digest;
}

Md5Digest Md5OfFile(const std::string& path)
{
    MD5_CTX context;
    MD5_Init(&context);
    File::Read(path, [&](std::string_view piece) { MD5_Update(&context, piece.data(), piece.size()); });
    Md5Digest digest;
    MD5_Final(digest.bytes.data(), &context);
    return digest;
}

}   // namespace engine
