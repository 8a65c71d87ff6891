#include "engine/device/device.h"

#include "engine/files/digest.h"
#include "engine/files/file.h"

#include <algorithm>
#include <charconv>
#include <csignal>
#include <malloc.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>

// Only a program that was built with a sanitizer has it; that one brings a heap of its own.
extern "C" [[gnu::weak]] std::size_t __sanitizer_get_current_allocated_bytes();

namespace engine {

namespace {

std::string ReadSystemFile(const char* path)
{
    try {
        return File::ReadAll(path);
    } catch (const std::system_error&) {
        return {};   // not every machine has it
    }
}

/// What follows `name` and `separator` in the first line that begins with `name`, without quotes.
std::string FindSetting(const std::string& text, std::string_view name, char separator)
{
    std::size_t at = text.compare(0, name.size(), name) == 0 ? 0 : text.find("\n" + std::string(name));
    if (at == std::string::npos)
        return {};
    const std::size_t end = std::min(text.find('\n', at + 1), text.size());
    at = text.find(separator, at);
    if (at >= end)
        return {};
    at = text.find_first_not_of(" \"", at + 1);
    return at < end ? text.substr(at, text.find_last_not_of(" \"", end - 1) + 1 - at) : "";
}

int NumberOf(const std::string& text)
{
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}   // namespace

void Device::Describe(ClassRecord<Device>& c)
{
    c.StaticField("platform", &platform).StaticField("type", &type).StaticField("name", &name);
    c.StaticField("id", &id).StaticField("system", &system);
    c.StaticField("processor", &processor).StaticField("processorCount", &processorCount);
    c.StaticField("processorFrequency", &processorFrequency).StaticField("memory", &memory);
    c.StaticField("gpu", &gpu).StaticField("gpuVendor", &gpuVendor).StaticField("gpuMemory", &gpuMemory);
    c.StaticField("shaderLevel", &shaderLevel).StaticField("gpuMultiThreaded", &gpuMultiThreaded);
    c.StaticField("reach", &reach);
}

std::int64_t UsedHeap()
{
    if (__sanitizer_get_current_allocated_bytes)
        return static_cast<std::int64_t>(__sanitizer_get_current_allocated_bytes());
    const auto info = mallinfo2();
    return static_cast<std::int64_t>(info.uordblks + info.hblkhd);
}

void KeepFreedHeap()
{
    mallopt(M_MMAP_THRESHOLD, 256 << 20);
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
}

void TrimHeap()
{
    malloc_trim(0);
}

int StartProgram(const std::vector<std::string>& arguments)
{
    std::vector<char*> values;
    for (const std::string& argument : arguments)
        values.push_back(const_cast<char*>(argument.c_str()));
    values.push_back(nullptr);

    // The program gets back the signal that the client ignores.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGDEF);
    // Not all descriptors close by themselves, such as those of libraries and those that the client was given.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, 3);
    pid_t process = 0;
    const int error =
        arguments.empty() ? EINVAL : posix_spawnp(&process, values[0], &actions, &attributes, values.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    posix_spawnattr_destroy(&attributes);
    if (error)
        throw std::system_error(error, std::generic_category(),
                                "start \"" + (arguments.empty() ? "" : arguments[0]) + '"');
    return process;
}

int RunProgram(const std::vector<std::string>& arguments)
{
    const pid_t process = StartProgram(arguments);
    int status = 0;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR) {}
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

void DescribeDevice(Registry& registry)
{
    registry.Class<Device>();
}

void StartDevice()
{
    std::signal(SIGPIPE, SIG_IGN);

    utsname machine{};
    uname(&machine);
    Device::name = machine.nodename;
    // The system asks programs not to show its own number around.
    const std::string number = ReadSystemFile("/etc/machine-id");
    Device::id = Md5("game_client " + (number.empty() ? Device::name : number)).LowerCase();
    Device::system = FindSetting(ReadSystemFile("/etc/os-release"), "PRETTY_NAME", '=');

    const std::string processors = ReadSystemFile("/proc/cpuinfo");
    Device::processor = FindSetting(processors, "model name", ':');
    if (Device::processor.empty())
        Device::processor = machine.machine;
    Device::processorFrequency = NumberOf(FindSetting(processors, "cpu MHz", ':'));
    if (Device::processorFrequency == 0)
        Device::processorFrequency =
            NumberOf(ReadSystemFile("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq")) / 1000;
    Device::processorCount = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    Device::memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
    Device::gpuMemory = Device::memory;
}

}   // namespace engine
