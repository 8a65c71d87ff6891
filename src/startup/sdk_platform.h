#pragma once

#include <functional>
#include <string>

namespace startup {

/// The publisher's SDK, as far as the installer launcher needs it. Main thread only.
struct ZVSDKPlatform
{
    /// The SDK's installer; none without an SDK.
    inline static std::function<void(const std::string& apkPath)> installer;

    static void InstallApk(const std::string& apkPath)
    {
        if (installer)
            installer(apkPath);
    }
};

}   // namespace startup
