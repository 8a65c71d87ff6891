/*
 * Registers the commands that make packages: one from a folder, one without files, and the set
 * that patches fill. The number of arguments is checked before a command runs, so the first two
 * index theirs directly.
 */
#include "command.h"
#include "engine/files/app_folders.h"
#include "native/package_writer.h"
#include "patch/overlays.h"

namespace {

void WriteOverlays(Command::Arguments arguments)
{
    // A synopsis that opens with a bracket lets any number of words through, so extra ones are
    // refused here.
    if (arguments.size() > 1)
        throw UsageError("one folder expected");
    patch::WriteEmptyOverlays(arguments.empty() ? engine::AppFolders::Instance().persistent : arguments[0], false);
}

const Command package("package", "FOLDER FILE", "The package FILE with all files below FOLDER, as they are.",
                      [](Command::Arguments arguments) { native::WritePackage(arguments[0], arguments[1]); });

const Command empty("empty", "FILE", "A package with no file in it.",
                    [](Command::Arguments arguments) { native::WriteEmptyPackage(arguments[0]); });

const Command overlays("overlays", "[FOLDER]",
                       "The empty packages that patches will fill, in the client's data folder or another, which\n"
                       "the client may then empty. What is there stays.",
                       WriteOverlays);

}   // namespace
