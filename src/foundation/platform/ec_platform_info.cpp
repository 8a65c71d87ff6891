/*
 * Passes questions about disk, permission and device on to the engine and shapes the answers.
 * Nothing is kept between calls, so each answer is as fresh as the engine's own.
 */
#include "foundation/platform/ec_platform_info.h"

#include "engine/core/classes/enumeration.h"
#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "foundation/containers/singleton.h"
#include "foundation/platform/platform_config.h"

namespace foundation {

std::int64_t ECPlatformInfo::getDiskFreeSpace(const std::string& path)
{
    return Folder::FreeBytes(path);
}

bool ECPlatformInfo::checkDiskFreeSpace(const std::string& path, std::uint64_t size)
{
    const std::int64_t free = getDiskFreeSpace(path);
    // The sign is tested before the cast, since a negative number means unknown and would turn
    // into a huge unsigned one. With 500 bytes free, a size of 500 still fits and 501 does not.
    return free < 0 || static_cast<std::uint64_t>(free) >= size;
}

void PermissionMgr::Describe(ClassRecord<PermissionMgr>& c)
{
    c.Static("HasRecordPermission", &HasRecordPermission);
    // Some scripts ask an instance.
    c.StaticProperty("Instance", &SingleBase<PermissionMgr>::Instance);
}

bool PermissionMgr::HasRecordPermission()
{
    return Android::Ask({.name = "HasRecordPermission"}, true);
}

std::string ECGameUtility::GenerateDeviceInfo()
{
    std::string line;
    // Every entry ends with a colon, the last one included, so a split at colons yields an empty
    // piece at the end.
    auto add = [&](const char* name, const std::string& value) { line.append(name).append("=").append(value) += ':'; };
    add("platform", PlatformConfig::GetPlatForm());
    add("deviceName", Device::name);
    add("deviceType", EnumeratorName(Device::type));
    add("deviceUniqueIdentifier", Device::id);
    add("operatingSystem", Device::system);
    add("processorCount", std::to_string(Device::processorCount));
    add("systemMemorySize", std::to_string(Device::memory));
    return line;
}

}   // namespace foundation
