#pragma once

#include "engine/core/classes/class_record.h"

#include <cstdint>
#include <string>

namespace foundation {

using namespace engine;

/// The disk that a path lies on. Any thread.
struct ECPlatformInfo
{
    /// Bytes that the client may still write; negative when the system doesn't tell.
    static std::int64_t getDiskFreeSpace(const std::string& path);
    /// Whether `size` bytes still fit; yes when nobody knows.
    static bool checkDiskFreeSpace(const std::string& path, std::uint64_t size);
};

/// What the player has allowed the application.
struct PermissionMgr
{
    static void Describe(ClassRecord<PermissionMgr>& c);

    static bool HasRecordPermission();
};

struct ECGameUtility
{
    /// The device in one line, for logs: "platform=android:deviceName=...:".
    static std::string GenerateDeviceInfo();
};

}   // namespace foundation
