#include "startup/assets_folder.h"

#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "foundation/start_up_object.h"
#include "native/game_packages.h"

#include <algorithm>

namespace startup {

using namespace engine;
using foundation::EntryPointParam;

namespace {

/// Outlives the emptying, like all ".sv" files.
constexpr const char* ownFolderMark = "/client_folder.sv";

}   // namespace

void ClaimAssetsFolder()
{
    const std::string& path = EntryPointParam::AssetsPath();
    try {
        Folder::Create(path);
        if (File::Exists(path + ownFolderMark))
            return;
        auto isThere = [&](const char* name) { return File::Exists(path + "/package/" + name + ".png"); };
        const bool isEmpty = Folder::Files(path).empty() && Folder::Folders(path).empty();
        if (isEmpty || std::ranges::all_of(native::GamePackages, isThere))
            File::Write(path + ownFolderMark, "The client may delete everything in this folder.\n");
    } catch (const std::system_error& error) {
        Log::Warning(std::string("the asset folder can't be written: ") + error.what());
    }
}

void RequireOwnAssetsFolder()
{
    const std::string& path = EntryPointParam::AssetsPath();
    if (path != AppFolders::Instance().persistent && !File::Exists(path + ownFolderMark))
        throw std::runtime_error("recovery: \"" + path + "\" held other files before the client came");
}

void EmptyAssetsFolder()
{
    RequireOwnAssetsFolder();
    const std::string& path = EntryPointParam::AssetsPath();
    // What vouches for other files goes before them: the index for the sound banks, the packages for all that patches
    // have brought. The patcher's lists go last, so that after a kill the next start still knows what to delete.
    File::Delete(path + "/index.idx");
    Folder::Delete(path + "/package");
    for (const std::string& file : Folder::Files(path)) {
        if (!file.ends_with(".sv"))
            File::Delete(file);
    }
    const std::string patcher = path + "/patcher";
    for (const std::string& folder : Folder::Folders(path)) {
        if (folder != patcher)
            Folder::Delete(folder);
    }
    Folder::Delete(patcher);
}

}   // namespace startup
