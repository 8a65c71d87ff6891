#pragma once

#include "native/file_packages.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace resources {

/// The bytes of a whole file, to be read from the start. It owns the buffer that the native library read them into.
class AFileMemoryStream
{
public:
    AFileMemoryStream(char* buffer, int length) : m_buffer(buffer, native::exp_af_ReleaseFileBuffer), m_length(length)
    {}

    std::string_view Bytes() const { return {m_buffer.get(), static_cast<std::size_t>(m_length)}; }
    int Length() const { return m_length; }

    /// The bytes from the position on.
    std::string_view Rest() const { return Bytes().substr(static_cast<std::size_t>(m_position)); }
    int Position() const { return m_position; }
    /// From 0 to Length().
    void SetPosition(int position) { m_position = position; }
    /// Copies up to `count` bytes from the position on, moves behind them and returns their number; fewer at the end.
    int Read(void* into, int count);

private:
    std::unique_ptr<char, decltype(&native::exp_af_ReleaseFileBuffer)> m_buffer;
    int m_length;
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

    static void exp_af_SetAlgorithmID(int id) { native::exp_af_SetAlgorithmID(id); }
    static bool af_InitPackageLayer(int layerIndex, const std::string& path, bool bAllowSepfile);
    static void exp_af_SetReadOnly(int layerIndex, bool b) { native::exp_af_SetReadOnly(layerIndex, b); }
    static void exp_af_SetKeepFullPath(int layerIndex, bool b) { native::exp_af_SetKeepFullPath(layerIndex, b); }
    /// Layer 0, with separate files.
    static bool af_SetBaseDir(const std::string& path) { return af_InitPackageLayer(0, path, true); }
    static bool af_OpenFilePackage(int layerIndex, std::string_view pckFile, std::string_view folder);
    static void exp_af_CloseAllFilePackages() { native::exp_af_CloseAllFilePackages(); }

    static bool exp_af_IsFileExist(const std::string& path) { return native::exp_af_IsFileExist(path.c_str()); }
    /// None when the file can't be read; an empty file is an empty text.
    static std::optional<std::string> af_ReadFileAllBytes(std::string_view path);
    /// The same for files outside of packages only.
    static std::optional<std::string> af_ReadSepFileAllBytes(std::string_view path);

    // These raise "failed to read file: " and the path.
    static std::string af_ReadAllBytes(std::string_view path);
    static std::string af_ReadAllText(std::string_view path, const std::string& encoding = "UTF-8");
    /// Without a copy.
    static AFileMemoryStream af_OpenRead(std::string_view path);

    /// Converts nothing: always 0.
    static int gifConvertPng(std::string_view) { return 0; }
    /// The address is 32 bytes long, with zeros behind its text. The result is 0, or an error of the look-up.
    static int GetIPV6Addr(const std::string& hostAddr, std::string& newAddr);
};

}   // namespace resources
