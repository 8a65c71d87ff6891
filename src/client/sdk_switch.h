#pragma once

#include <map>
#include <string>

namespace client {

/// The outside SDKs that an Android build may carry, and where they lie, for the tool that puts one in or takes it out.
struct SDKSwitch
{
    enum class OperationType
    {
        Inject,
        Clean
    };

    static const std::map<int, std::string>& sdkPathDict();
    static std::string SDKRootPath();
};

}   // namespace client
