#include "engine/files/app_folders.h"

#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <unistd.h>

namespace engine {

namespace {

std::string FromEnvironment(const char* name)
{
    const char* value = std::getenv(name);
    return value && *value == '/' ? value : "";   // a relative path is to be ignored
}

std::string DataHome()
{
    if (std::string folder = FromEnvironment("XDG_DATA_HOME"); !folder.empty())
        return folder;
    if (std::string home = FromEnvironment("HOME"); !home.empty())
        return home + "/.local/share";
    // Services and containers start programs without the variable.
    if (const passwd* user = getpwuid(getuid()); user && user->pw_dir && *user->pw_dir == '/')
        return std::string(user->pw_dir) + "/.local/share";
    return std::filesystem::temp_directory_path().string();
}

}   // namespace

AppFolders::AppFolders()
    : settings(DataHome() + "/game_client"),
      data(std::filesystem::read_symlink("/proc/self/exe").parent_path().string())
{
    // Assigned here because `persistent` is declared before `settings` and would be initialised
    // before it.
    persistent = settings + "/files";
    assets = data + "/assets";
}

AppFolders& AppFolders::Instance()
{
    // Never destroyed, so code that runs during exit can still use it.
    static AppFolders& folders = *new AppFolders;
    return folders;
}

std::string PathOf(std::string_view address)
{
    constexpr std::string_view inAssets = "assets://";
    constexpr std::string_view inFiles = "file://";
    if (address.starts_with(inAssets))
        return AppFolders::Instance().assets + "/" + std::string(address.substr(inAssets.size()));
    if (address.starts_with(inFiles))
        address.remove_prefix(inFiles.size());
    return std::string(address);
}

}   // namespace engine
