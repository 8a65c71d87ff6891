#include "engine/files/app_folders.h"
#include "native/game_packages.h"
#include "native/package_writer.h"
#include "sources.h"

#include <cstdio>
#include <exception>
#include <filesystem>
#include <span>
#include <string_view>

namespace {

constexpr const char* usage = R"(pack makes the client's content out of readable sources.

  pack assets FOLDER OUT    every scene, template, material, mesh and picture below FOLDER becomes an asset at the same
                            place below the folder OUT; other files are copied. docs/assets.md tells how to write them.
  pack package FOLDER FILE  the package FILE with all files below FOLDER, as they are.
  pack empty FILE           a package with no file in it.
  pack overlays             the empty packages that patches will fill, where the client looks for them: in its data
                            folder. What is there stays.
)";

void WriteOverlays(const std::string& folder)
{
    std::filesystem::create_directories(folder);
    for (const char* name : native::GamePackages) {
        std::string file = folder + "/" + name + ".png";
        if (!std::filesystem::exists(file))
            native::WriteEmptyPackage(file);
    }
}

int Run(std::span<char*> arguments)
{
    std::string_view command = arguments.empty() ? "" : arguments[0];
    if (command == "--help") {
        std::fputs(usage, stdout);
        return 0;
    }
    if (command == "assets" && arguments.size() == 3) {
        PackSources(arguments[1], arguments[2]);
        return 0;
    }
    if (command == "package" && arguments.size() == 3) {
        native::WritePackage(arguments[1], arguments[2]);
        return 0;
    }
    if (command == "empty" && arguments.size() == 2) {
        native::WriteEmptyPackage(arguments[1]);
        return 0;
    }
    if (command == "overlays" && arguments.size() == 1) {
        WriteOverlays(engine::AppFolders::Instance().persistent + "/package");
        return 0;
    }
    std::fputs(usage, stderr);
    return 2;
}

}   // namespace

int main(int count, char** arguments)
{
    try {
        return Run(std::span(arguments, static_cast<std::size_t>(count)).subspan(1));
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "pack: %s\n", exception.what());
        return 1;
    }
}
