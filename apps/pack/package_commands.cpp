#include "command.h"
#include "engine/files/app_folders.h"
#include "native/package_writer.h"
#include "patch/overlays.h"

namespace {

void WriteOverlays(Command::Arguments)
{
    patch::WriteEmptyOverlays(engine::AppFolders::Instance().persistent, false);
}

const Command package("package", "FOLDER FILE", "The package FILE with all files below FOLDER, as they are.",
                      [](Command::Arguments arguments) { native::WritePackage(arguments[0], arguments[1]); });

const Command empty("empty", "FILE", "A package with no file in it.",
                    [](Command::Arguments arguments) { native::WriteEmptyPackage(arguments[0]); });

const Command overlays("overlays", "",
                       "The empty packages that patches will fill, in the client's data folder. What is there stays.",
                       WriteOverlays);

}   // namespace
