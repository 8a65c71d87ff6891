#pragma once

#include "engine/files/xml.h"

#include <string>
#include <vector>

namespace foundation {

using namespace engine;

/// A resource pack that players may add.
struct ExpansionPackInfo
{
    std::string id;   // the downloaded file's name, too
    std::string name;
    std::string url;
    std::string md5;
};

/// Server addresses and update parameters. They come out of two files that are shipped in the folder "config":
///
///     platform.xml              <platform value="android" special_region="..."/>
///     all_platform_config.xml   <all> <android> <dir_server address="..." port="..."/> ... </android> ... </all>
///
/// The platform "default" is "android". Both are read on first use; what is missing or malformed then throws, unless
/// said otherwise. Main thread only.
class PlatformConfig
{
public:
    /// Without a readable file "", or the name that was read before, and a warning.
    static const std::string& GetPlatForm();
    /// "" where there is none.
    static const std::string& GetSpecialRegion();

    /// This platform's section; no node when there is none.
    static pugi::xml_node GetAllConfig();
    /// An element of the section; no node when there is none. Required attributes: see RequireAttribute.
    static pugi::xml_node GetConfig(const char* configName);

    /// From now on a copy of `config` stands for the section's "resource_update".
    static void SetResourceUpdateConfig(pugi::xml_node config);
    static pugi::xml_node GetResourceUpdateConfig();

    static std::vector<ExpansionPackInfo> GetExpansionPackInfoList();
};

}   // namespace foundation
