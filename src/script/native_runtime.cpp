/*
 * Puts the native library's requests in the engine's terms: numbered messages become entries in
 * the engine's log, and conversions between UTF-16 and a code page become a decoding followed by
 * an encoding, each by the name of its encoding. Init hands over the assets folder and the two
 * functions that take messages. The two converters mirror each other: they view their input as
 * bytes and leave sizes and failures to one shared template.
 */
#include "script/native_runtime.h"

#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/text.h"
#include "native/file_packages.h"
#include "native/log.h"

#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

namespace script {

namespace {

std::string EncodingOf(int codePage)
{
    // Other pages go by number: 1252 becomes "CP1252".
    constexpr int systemDefault = 0, utf8 = 65001;
    if (codePage == 936 || codePage == systemDefault || codePage == utf8)
        return "UTF-8";
    return "CP" + std::to_string(codePage);
}

/// Converts bytes to units of T; see the header for the answer.
template <class T>
int Convert(std::string_view input, const std::string& from, const std::string& to, T* output, int size)
{
    std::string text;
    try {
        text = engine::EncodeText(engine::DecodeText(input, from), to);
    } catch (const std::invalid_argument&) {
        return -1;
    }
    // Counted in units of T: 6 bytes of UTF-16LE are 3 units of char16_t. No terminating zero is
    // added, so the caller has to go by this count.
    int count = static_cast<int>(text.size() / sizeof(T));
    if (!output)
        return count;
    if (count > size)
        return -1;
    std::memcpy(output, text.data(), text.size());
    return count;
}

}   // namespace

void ANativeRuntime::Init()
{
    native::SetAssetsFolder(engine::AppFolders::Instance().assets);
    native::exp_init_OzmicLog(OzmicLog);
    native::exp_init_OzmicException(OzmicException);
}

void ANativeRuntime::OzmicLog(int kind, const char* text)
{
    using engine::LogKind;
    switch (LogKind(kind)) {
    case LogKind::Error:
    case LogKind::Assert:
    case LogKind::Exception:
        return engine::Log::Error(text);
    case LogKind::Warning:
        return engine::Log::Warning(text);
    case LogKind::Message:
        return engine::Log::Message(text);
    }
}

void ANativeRuntime::OzmicException(const char* text)
{
    engine::Log::Error(text);
}

int ANativeRuntime::WcsToMbsConverter(int codePage, const char16_t* input, int length, char* output, int size)
{
    std::string_view bytes(reinterpret_cast<const char*>(input), static_cast<std::size_t>(length) * sizeof(char16_t));
    return Convert(bytes, "UTF-16LE", EncodingOf(codePage), output, size);
}

int ANativeRuntime::MbsToWcsConverter(int codePage, const char* input, int length, char16_t* output, int size)
{
    std::string_view bytes(input, static_cast<std::size_t>(length));
    return Convert(bytes, EncodingOf(codePage), "UTF-16LE", output, size);
}

}   // namespace script
