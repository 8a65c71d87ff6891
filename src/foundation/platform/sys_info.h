#pragma once

#include "engine/core/classes/class_record.h"

#include <cstdint>
#include <string>
#include <tuple>

namespace foundation {

using namespace engine;

/// Memory, processor and graphics of the device. What nobody can tell has a fallback.
struct SysInfo
{
    static void Describe(ClassRecord<SysInfo>& c);

    /// Free memory as size2string puts it; "0" when the Android side doesn't tell it.
    static std::string GetAvailMemory();
    /// In MB.
    static std::string GetTotalMemory();

    /// The line of the system's processor description that names the hardware; "" when there is none.
    static std::string getCpuNameChip();
    /// What the first line of that description says; else the processor's name.
    static std::string getCpuCoreName();
    static std::string getCpuCoreNumber();
    static int getCurCpuFreq();   // MHz
    /// In kHz where the system tells them, else the present one in MHz.
    static std::string getCpuMinFreq();
    static std::string getCpuMaxFreq();

    static std::string getGPUDeviceName();
    static std::string getGPUDeviceVendor();
    static int getGPUMemorySize();    // MB
    static int getGPUShaderLevel();   // 30 for version 3.0
    static bool supportMultiThreaded();

    // "UnKnown" without an Android side.
    static std::string getBRAND();
    static std::string getMODEL();
    static std::string getSDKVersion();

    /// "512B", "1.5K", "3072M".
    static std::string size2string(std::int64_t size);
    /// The first whole number at or behind an index, 0 when there is none, and the index behind it.
    static std::tuple<int, int> transferString2IntFrom(std::string_view str, int searchIndex);
};

}   // namespace foundation
