/*
 * Turns the words of the "patch" command into the settings of a PackFile and starts it.
 */
#include "command.h"
#include "pack_file.h"

namespace {

void PackPatch(Command::Arguments arguments)
{
    PackFile job;
    job.folder = arguments[0];
    job.version_from = arguments[1];
    job.version_to = arguments[2];
    job.projectName = arguments[3];
    // Options come in pairs after the four fixed words, and a last one without its value is
    // refused. One that is left out keeps PackFile's default; of one given twice, the last value
    // counts.
    for (std::size_t i = 4; i < arguments.size(); i += 2) {
        const std::string& option = arguments[i];
        if ((option != "--extension" && option != "--archiver") || i + 1 == arguments.size())
            throw UsageError("--extension or --archiver with a value expected, found " + option);
        (option == "--extension" ? job.fileFormat : job.archiver) = arguments[i + 1];
    }
    job.StartPack();
}

const Command
    patchCommand("patch", "FOLDER FROM TO PROJECT [--extension .QHVZP] [--archiver 7z]",
                 "A patch of the files in FOLDER/Q7-FROM-TO/element, which become data blocks, and the index of\n"
                 "all patches. FOLDER/Patch is then what a server offers; see docs/updates.md.",
                 PackPatch);

}   // namespace
