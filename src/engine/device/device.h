#pragma once

#include "engine/core/classes/class_record.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

enum class PlatformKind
{
    Android,
    IPhone,
    Windows,
    MacOS
};
enum class DeviceType
{
    Unknown,
    Handheld,
    Console,
    Desktop
};
enum class NetworkReach
{
    None,
    Carrier,
    LocalNetwork
};

/// What the client knows of the machine. StartDevice asks the system; tests and driver scripts set what they like,
/// here or through the class record.
struct Device
{
    static void Describe(ClassRecord<Device>& c);

    /// The client takes every machine for a phone, so that it behaves here as it will there.
    inline static PlatformKind platform = PlatformKind::Android;
    inline static DeviceType type = DeviceType::Handheld;
    inline static std::string name;
    inline static std::string id;       // the same in every run, of no other machine
    inline static std::string system;   // its name and version
    inline static std::string processor;
    inline static int processorCount = 1;
    inline static int processorFrequency = 0;   // MHz
    inline static int memory = 0;               // MB

    // Set by the drawing when it makes its graphics context, unless a test was first.
    inline static std::string gpu;
    inline static std::string gpuVendor;
    inline static int shaderLevel = 0;   // 30 for version 3.0

    inline static int gpuMemory = 0;               // MB; the system's, since a phone's GPU has none of its own
    inline static bool gpuMultiThreaded = false;   // whether a thread of its own draws; the main thread does

    /// Set: what FindNetworkReach answers.
    inline static std::optional<NetworkReach> reach;
};

/// Bytes that the process has allocated and not freed.
std::int64_t UsedHeap();
/// From now on up to 256 MB of freed memory stay with the process until TrimHeap: fresh pages cost a fault each.
void KeepFreedHeap();
/// Gives the heap's free pages back to the system.
void TrimHeap();

/// Runs a program with these arguments, the first of which names it, without a shell; returns its exit code once it
/// has ended. Throws std::system_error when it can't be started.
int RunProgram(const std::vector<std::string>& arguments);
/// The same without waiting, for a program that outlives the client; returns its process id.
int StartProgram(const std::vector<std::string>& arguments);

void DescribeDevice(Registry& registry);
/// Fills in the facts. A connection that the other side closes is an error of its next write from here on, no signal
/// that ends the process.
void StartDevice();

}   // namespace engine
