#pragma once

#include "native/file_packages.h"

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace resources {

/// Reads one whole file out of a buffer of the native library, which it owns.
class AFileMemoryStream
{
public:
    AFileMemoryStream() = default;
    AFileMemoryStream(char* data, int length) : m_pBuffer(data), m_length(length) {}
    AFileMemoryStream(AFileMemoryStream&& other) noexcept { *this = std::move(other); }
    AFileMemoryStream& operator=(AFileMemoryStream&& other) noexcept
    {
        std::swap(m_pBuffer, other.m_pBuffer);
        std::swap(m_length, other.m_length);
        std::swap(m_position, other.m_position);
        return *this;
    }
    ~AFileMemoryStream() { native::exp_af_ReleaseFileBuffer(m_pBuffer); }

    std::string_view Bytes() const { return {m_pBuffer, static_cast<std::size_t>(m_length)}; }
    int Length() const { return m_length; }
    int Position() const { return m_position; }
    /// Copies up to `count` bytes from the position on; fewer at the end.
    int Read(void* into, int count);

private:
    char* m_pBuffer = nullptr;
    int m_length = 0;
    int m_position = 0;
};

/// The client's access to the resource packages. Paths are relative to the package layers, such as "configs/mall.xml".
/// Reading is safe on any thread; setting up layers belongs to the start.
class AFileWrapper
{
public:
    // Base folders of the layers 0 and 1, set with the asset path.
    inline static std::string PckDebugDir;
    inline static std::string PreviewDir;

    static bool af_InitPackageLayer(int layerIndex, const std::string& path, bool bAllowSepfile);
    static bool af_OpenFilePackage(int layerIndex, std::string_view pckFile, std::string_view folder);
    static bool exp_af_IsFileExist(const std::string& path) { return native::exp_af_IsFileExist(path.c_str()); }

    /// None when the file can't be read; an empty file is an empty text.
    static std::optional<std::string> af_ReadFileAllBytes(std::string_view path);
    /// Raises "failed to read file: " and the path.
    static std::string af_ReadAllText(std::string_view path);
    /// The same, without a copy.
    static AFileMemoryStream af_OpenRead(std::string_view path);
};

}   // namespace resources
