/*
 * Wraps the native package library's calls for C++ callers. Whole-file reads go through Open,
 * which turns the library's buffer into a stream that owns it. From there the functions differ in
 * whether they copy the bytes out, decode them or hand over the stream, and in whether a failure
 * gives nothing or throws.
 */
#include "resources/afile_wrapper.h"

#include "engine/files/text.h"
#include "native/ipv6_address.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace resources {
namespace {

/// `read` is one of the native library's two functions that read a whole file.
std::optional<AFileMemoryStream> Open(decltype(&native::exp_af_ReadFileAllBytes) read, std::string_view path)
{
    char* data = nullptr;
    int length = 0;
    if (!read(path.data(), static_cast<int>(path.size()), &data, &length))
        return std::nullopt;
    // From here on the stream owns the buffer and gives it back to the library when destroyed.
    return AFileMemoryStream(data, length);
}

std::optional<std::string> ReadBytes(decltype(&native::exp_af_ReadFileAllBytes) read, std::string_view path)
{
    // The bytes must be copied into a string, because the buffer is released when this function
    // returns.
    const auto stream = Open(read, path);
    return stream ? std::optional<std::string>(stream->Bytes()) : std::nullopt;
}

}   // namespace

int AFileMemoryStream::Read(void* into, int count)
{
    // With length 10 and position 8, a count of 5 becomes 2; at the end or for a negative count it
    // is 0. The position must not exceed the length, or the bounds of clamp would be reversed.
    count = std::clamp(count, 0, m_length - m_position);
    std::memcpy(into, m_buffer.get() + m_position, static_cast<std::size_t>(count));
    m_position += count;
    return count;
}

bool AFileWrapper::af_InitPackageLayer(int layerIndex, const std::string& path, bool bAllowSepfile)
{
    return native::exp_af_InitPackageLayer(layerIndex, path.c_str(), bAllowSepfile);
}

bool AFileWrapper::af_OpenFilePackage(int layerIndex, std::string_view pckFile, std::string_view folder)
{
    return native::exp_af_OpenFilePackage(layerIndex, pckFile.data(), static_cast<int>(pckFile.size()), folder.data(),
                                          static_cast<int>(folder.size()));
}

std::optional<std::string> AFileWrapper::af_ReadFileAllBytes(std::string_view path)
{
    return ReadBytes(native::exp_af_ReadFileAllBytes, path);
}

std::optional<std::string> AFileWrapper::af_ReadSepFileAllBytes(std::string_view path)
{
    return ReadBytes(native::exp_af_ReadSepFileAllBytes, path);
}

std::string AFileWrapper::af_ReadAllBytes(std::string_view path)
{
    // The temporary stream lives until the statement ends, so the copy is complete before its
    // buffer goes.
    return std::string(af_OpenRead(path).Bytes());
}

std::string AFileWrapper::af_ReadAllText(std::string_view path, const std::string& encoding)
{
    return engine::DecodeText(af_OpenRead(path).Bytes(), encoding);
}

AFileMemoryStream AFileWrapper::af_OpenRead(std::string_view path)
{
    auto stream = Open(native::exp_af_ReadFileAllBytes, path);
    if (!stream)
        throw std::runtime_error("failed to read file: " + std::string(path));
    return std::move(*stream);
}

int AFileWrapper::GetIPV6Addr(const std::string& hostAddr, std::string& newAddr)
{
    newAddr.assign(32, '\0');
    return native::ex_get_ipv6_addr(hostAddr.c_str(), newAddr.data());
}

}   // namespace resources
