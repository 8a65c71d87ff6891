/*
 * Gathers facts about memory, processor, GPU and system, and offers them to scripts. They come
 * from text files of the system, from fields asked through Android::Ask, and from the engine's
 * Device, which also fills in where some of those files tell nothing. No answer is cached here, so
 * each call asks or reads again. The two helpers at the end format byte counts and pick numbers
 * out of names.
 */
#include "foundation/platform/sys_info.h"

#include "engine/core/log.h"
#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/render/output/display.h"
#include "foundation/containers/singleton.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <sstream>
#include <system_error>

namespace foundation {

namespace {

/// The first line of a text file of the system that holds `word` in whatever case, or just the first line.
std::optional<std::string> FindSystemLine(const char* path, std::string_view word = {})
{
    try {
        std::istringstream lines(File::ReadAll(path));
        for (std::string line; std::getline(lines, line);) {
            // Only the line is put in lower case, so `word` must be passed that way. An empty word
            // is found in any line, which yields the first. The line itself is returned with its
            // case unchanged.
            if (LowerCase(line).find(word) != std::string::npos)
                return line;
        }
    } catch (const std::system_error&) {
        // Not every device has it, or shows it.
    }
    return std::nullopt;
}

/// From "/proc/meminfo", in kB; 0 when it isn't told.
std::int64_t FindMemory(std::string_view name)
{
    const std::string line = FindSystemLine("/proc/meminfo", name).value_or("");
    // For "MemTotal:  3809036 kB" this is the index of the 3, and parsing stops at the blank
    // behind the number. An empty line gives index 0, nothing to parse, and the size stays 0.
    const std::size_t digits = std::min(line.find_first_of("0123456789"), line.size());
    std::int64_t size = 0;
    std::from_chars(line.data() + digits, line.data() + line.size(), size);
    return size;
}

std::string CpuFrequency(const char* path)
{
    // The file's first line is returned as it stands, without parsing; the engine's figure serves
    // when the file can't be read or is empty.
    return FindSystemLine(path).value_or(std::to_string(Device::processorFrequency));
}

std::string AskBuild(const char* className, const char* field)
{
    return Android::Ask({.className = className, .name = field}, std::string("UnKnown"));
}

}   // namespace

void SysInfo::Describe(ClassRecord<SysInfo>& c)
{
    c.StaticProperty("Instance", &SingleBase<SysInfo>::Instance);
    c.Static("GetAvailMemory", &GetAvailMemory).Static("GetTotalMemory", &GetTotalMemory);
    c.Static("getCpuNameChip", &getCpuNameChip).Static("getCpuCoreName", &getCpuCoreName);
    c.Static("getCpuCoreNumber", &getCpuCoreNumber).Static("getCurCpuFreq", &getCurCpuFreq);
    c.Static("getCpuMinFreq", &getCpuMinFreq).Static("getCpuMaxFreq", &getCpuMaxFreq);
    c.Static("getGPUDeviceName", &getGPUDeviceName).Static("getGPUDeviceVendor", &getGPUDeviceVendor);
    c.Static("getGPUMemorySize", &getGPUMemorySize).Static("getGPUShaderLevel", &getGPUShaderLevel);
    c.Static("supportMultiThreaded", &supportMultiThreaded);
    c.Static("getBRAND", &getBRAND).Static("getMODEL", &getMODEL).Static("getSDKVersion", &getSDKVersion);
    c.Static("size2string", &size2string).Static("transferString2IntFrom", &transferString2IntFrom);
}

std::string SysInfo::GetAvailMemory()
{
    // Asked for as a double, which holds byte counts beyond the 32-bit range exactly. A negative
    // result marks a missing answer and becomes "0" below.
    const double size = Android::Ask({.className = "android.app.ActivityManager$MemoryInfo", .name = "availMem"}, -1.0);
    return size >= 0 ? size2string(static_cast<std::int64_t>(size)) : "0";
}

std::string SysInfo::GetTotalMemory()
{
    const std::int64_t size = FindMemory("memtotal");
    // 0 covers a missing file, a missing line and a line without digits alike. The engine's figure
    // is then returned undivided.
    if (size == 0) {
        Log::Warning("GetTotalMemory exception:" + std::to_string(Device::memory));
        return std::to_string(Device::memory);
    }
    Log::Warning("GetTotalMemory :" + std::to_string(size));
    // From kB to whole MB: 3809036 becomes "3719". Unlike GetAvailMemory's result, the text
    // carries no unit.
    return std::to_string(size / 1024);
}

std::string SysInfo::getCpuNameChip()
{
    // The whole line is returned, its label included; "" when no line mentions the word.
    return FindSystemLine("/proc/cpuinfo", "hardware").value_or("");
}

std::string SysInfo::getCpuCoreName()
{
    const std::string line = FindSystemLine("/proc/cpuinfo").value_or("");
    // Only the first line counts, cut at the first colon or backslash. What follows is kept with
    // its leading blank: "processor : 0" gives " 0".
    const std::size_t separator = line.find_first_of(":\\");
    return separator == std::string::npos ? Device::processor : line.substr(separator + 1);
}

std::string SysInfo::getCpuCoreNumber()
{
    return std::to_string(Device::processorCount);
}

int SysInfo::getCurCpuFreq()
{
    return Device::processorFrequency;
}

std::string SysInfo::getCpuMinFreq()
{
    return CpuFrequency("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_min_freq");
}

std::string SysInfo::getCpuMaxFreq()
{
    return CpuFrequency("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
}

std::string SysInfo::getGPUDeviceName()
{
    // The GPU is identified before its name is read; keep this order, as in the getters for vendor
    // and shader level.
    Display::IdentifyGpu();
    return Device::gpu;
}

std::string SysInfo::getGPUDeviceVendor()
{
    Display::IdentifyGpu();
    return Device::gpuVendor;
}

int SysInfo::getGPUMemorySize()
{
    return Device::gpuMemory;
}

int SysInfo::getGPUShaderLevel()
{
    Display::IdentifyGpu();
    return Device::shaderLevel;
}

bool SysInfo::supportMultiThreaded()
{
    return Device::gpuMultiThreaded;
}

std::string SysInfo::getBRAND()
{
    return AskBuild("android.os.Build", "BRAND");
}

std::string SysInfo::getMODEL()
{
    return AskBuild("android.os.Build", "MODEL");
}

std::string SysInfo::getSDKVersion()
{
    // RELEASE is the Android version that users see, such as "13", not the number of the API
    // level.
    return AskBuild("android.os.Build$VERSION", "RELEASE");
}

std::string SysInfo::size2string(std::int64_t size)
{
    constexpr const char* format = "###.##";
    const auto inKilobytes = static_cast<float>(size) / 1024;
    // Both limits are exclusive: exactly 1024 bytes stay "1024B", and exactly 1048576 are still
    // given in K. Negative sizes end up in the last branch, as bytes.
    if (size > 1024 * 1024)
        return FormatNumber(inKilobytes / 1024, format) + "M";
    if (size > 1024)
        return FormatNumber(inKilobytes, format) + "K";
    return std::to_string(size) + "B";
}

std::tuple<int, int> SysInfo::transferString2IntFrom(std::string_view str, int searchIndex)
{
    // Finds the first run of digits from searchIndex on: in "Adreno (TM) 640" from 6, begin is 12
    // and end 15, so the result is {640, 15}. Without digits both become the length of the text,
    // which keeps the pointers below within it.
    const std::size_t begin = std::min(str.find_first_of("0123456789", searchIndex), str.size());
    const std::size_t end = std::min(str.find_first_not_of("0123456789", begin), str.size());
    int number = 0;
    // An empty run is an error for from_chars too, but leaves the number at 0 and passes; only a
    // value that is too large, such as 2147483648, throws.
    if (std::from_chars(str.data() + begin, str.data() + end, number).ec == std::errc::result_out_of_range)
        throw std::out_of_range("a 32-bit number expected, found " + std::string(str.substr(begin, end - begin)));
    // The second value is the index behind the number, from which a caller can search for the next
    // one.
    return {number, static_cast<int>(end)};
}

}   // namespace foundation
