/*
 * Reads the platform's name and region from one XML file and the server settings from another,
 * then serves nodes of the parsed settings. The name selects the section, GetAllConfig finds and
 * keeps it, and the other getters look up their elements in it. A replacement for
 * "resource_update" lives in a document of its own and takes precedence while it has content. All
 * of this shares one unlocked state.
 */
#include "foundation/platform/platform_config.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "script/entry_point_settings.h"

#include <optional>

namespace foundation {

using script::EntryPointSettings;

namespace {

constexpr const char* platformFile = "config/platform.xml";
constexpr const char* shippedConfig = "config/all_platform_config.xml";

struct Configuration
{
    bool isPlatformRead = false;
    std::string platform;
    // Empty until the file was read; "" once it was read and names no region.
    std::optional<std::string> specialRegion;
    pugi::xml_document all;
    // Only a handle: it is valid as long as `all` lives and isn't parsed again.
    pugi::xml_node section;   // of `all`
    pugi::xml_document resourceUpdate;
};

Configuration& State()
{
    // Never destroyed, so that the strings and nodes handed out stay usable even while the program
    // shuts down.
    static Configuration& state = *new Configuration;
    return state;
}

pugi::xml_node Parse(pugi::xml_document& document, const std::string& text, const std::string& path)
{
    try {
        return ParseXml(document, text);
    } catch (const XmlError& error) {
        // Puts the path in front, since the parser's message alone wouldn't tell which file is
        // malformed.
        throw std::runtime_error(path + ": " + error.what());
    }
}

pugi::xml_node ReadPlatformFile(pugi::xml_document& document)
{
    return Parse(document, StreamingAssetHelper::ReadFileText(platformFile), platformFile);
}

}   // namespace

const std::string& PlatformConfig::GetPlatForm()
{
    Configuration& state = State();
    // Offline the file may be exchanged while the client runs.
    if (std::exchange(state.isPlatformRead, true) && !EntryPointSettings::IsOffline)
        return state.platform;
    // The name is assigned last, so a failure leaves the former one. The flag is already set by
    // then: online a failed read isn't repeated, offline each call reads again.
    try {
        pugi::xml_document document;
        std::string name = RequireAttribute(ReadPlatformFile(document), "value");
        state.platform = name == "default" ? "android" : std::move(name);
    } catch (const std::exception& error) {
        Log::Warning(std::string("the platform's name is not known: ") + error.what());
    }
    return state.platform;
}

const std::string& PlatformConfig::GetSpecialRegion()
{
    std::optional<std::string>& region = State().specialRegion;
    if (!region) {
        pugi::xml_document document;
        // When reading throws, `region` stays unset and the next call tries again.
        region = ReadPlatformFile(document).attribute("special_region").value();
    }
    return *region;
}

pugi::xml_node PlatformConfig::GetAllConfig()
{
    Configuration& state = State();
    // Only a section that was found is kept; without one, each call reads and parses the file
    // again.
    if (state.section)
        return state.section;
    const std::string& downloaded = EntryPointSettings::platform_config_path_by_web;
    const bool isShipped = EntryPointSettings::IsOffline || EntryPointSettings::NoResourceUpdate || downloaded.empty();
    const std::string path = isShipped ? shippedConfig : downloaded;
    // The shipped file goes through the asset helper, where a debug folder can override it; the
    // downloaded one is an ordinary file.
    const std::string text = isShipped ? StreamingAssetHelper::ReadFileText(path) : File::ReadAll(path);
    state.section = Parse(state.all, text, path).child(GetPlatForm().c_str());
    return state.section;
}

pugi::xml_node PlatformConfig::GetConfig(const char* configName)
{
    // A missing section throws here, while a missing element comes back as an empty node that
    // callers can test.
    const pugi::xml_node section = GetAllConfig();
    if (!section)
        throw std::runtime_error("the platform configuration has no section \"" + GetPlatForm() + '"');
    return section.child(configName);
}

void PlatformConfig::SetResourceUpdateConfig(pugi::xml_node config)
{
    // The reset invalidates nodes that GetResourceUpdateConfig took from this document, so
    // `config` must not be one of them. An empty `config` just removes the replacement.
    State().resourceUpdate.reset();
    State().resourceUpdate.append_copy(config);
}

pugi::xml_node PlatformConfig::GetResourceUpdateConfig()
{
    const pugi::xml_node config = State().resourceUpdate.first_child();
    return config ? config : GetConfig("resource_update");
}

std::vector<ExpansionPackInfo> PlatformConfig::GetExpansionPackInfoList()
{
    std::vector<ExpansionPackInfo> list;
    // Without "expansion_pack" the loop has nothing to visit and the list is empty. One pack that
    // lacks an attribute makes the whole call throw.
    for (const pugi::xml_node pack : GetConfig("expansion_pack").children()) {
        if (pack.type() == pugi::node_element)
            list.push_back({RequireAttribute(pack, "id"), RequireAttribute(pack, "name"), RequireAttribute(pack, "url"),
                            RequireAttribute(pack, "md5")});
    }
    return list;
}

}   // namespace foundation
