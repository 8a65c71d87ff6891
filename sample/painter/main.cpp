// painter FOLDER OUT paints every drawing NAME.svg below FOLDER as NAME.png, at the same place below OUT. Other files,
// such as the pictures' settings, are copied.

#include "drawing.h"
#include "engine/files/file.h"

#include <cstdio>
#include <filesystem>

int main(int count, char** arguments)
{
    using namespace painter;
    if (count != 3) {
        std::fputs("usage: painter FOLDER OUT\n", stderr);
        return 2;
    }
    for (const std::filesystem::path source : Folder::Files(arguments[1], true)) {
        try {
            std::filesystem::path target = arguments[2] / source.lexically_relative(arguments[1]);
            std::string bytes = File::ReadAll(source);
            if (source.extension() == ".svg") {
                bytes = EncodePng(Paint(ReadSvg(bytes)));
                target.replace_extension(".png");
            }
            Folder::Create(target.parent_path());
            File::Write(target, bytes);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "painter: %s: %s\n", source.c_str(), error.what());
            return 1;
        }
    }
}
