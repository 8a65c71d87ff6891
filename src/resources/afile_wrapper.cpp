#include "resources/afile_wrapper.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace resources {

int AFileMemoryStream::Read(void* into, int count)
{
    count = std::clamp(count, 0, m_length - m_position);
    if (count > 0)
        std::memcpy(into, m_pBuffer + m_position, static_cast<std::size_t>(count));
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
    char* data = nullptr;
    int length = 0;
    bool isRead = native::exp_af_ReadFileAllBytes(path.data(), static_cast<int>(path.size()), &data, &length);
    AFileMemoryStream buffer(data, length);
    return isRead ? std::optional<std::string>(buffer.Bytes()) : std::nullopt;
}

std::string AFileWrapper::af_ReadAllText(std::string_view path)
{
    return std::string(af_OpenRead(path).Bytes());
}

AFileMemoryStream AFileWrapper::af_OpenRead(std::string_view path)
{
    char* data = nullptr;
    int length = 0;
    if (!native::exp_af_ReadFileAllBytes(path.data(), static_cast<int>(path.size()), &data, &length))
        throw std::runtime_error("failed to read file: " + std::string(path));
    return {data, length};
}

}   // namespace resources
