/*
 * Finds files across five layers and hands out their bytes through C-style functions. FindFile
 * does the search: it cleans the path, cuts off a layer's base folder and asks the layers in turn;
 * the reading functions and exp_af_IsFileExist build on its answer. All calls share one Layers
 * object without a lock. Set-up has an order: first the algorithm, which a package is given when
 * it is opened, then the layer, then its flag and packages, because beginning a layer drops both.
 */
#include "native/file_packages.h"

#include "native/commits.h"
#include "native/log.h"
#include "native/package.h"
#include "native/paths.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <filesystem>
#include <map>

namespace native {
namespace {

struct Layer
{
    std::string folder;   // clean and absolute
    // Taken once, when the layer is begun; a folder created later isn't noticed.
    bool exists = false;
    bool allowPlainFiles = false;
    bool keepFullPath = false;
    std::map<std::string, Package, std::less<>> packages;   // by the folder they stand for, in lower case
};

struct Layers
{
    std::uint32_t algorithmId = 0;
    Layer layers[5];

    Layer* At(int index) { return index >= 0 && index < 5 ? &layers[index] : nullptr; }
};

constexpr int SearchOrder[] = {0, 1, 2, 4, 3};

// Both are never destroyed: loader threads may still read while the process ends.
Layers& TheLayers()
{
    static Layers& layers = *new Layers;
    return layers;
}

std::string& AssetsFolder()
{
    static std::string& folder = *new std::string;
    return folder;
}

struct Path
{
    std::string text;   // clean
    bool isAbsolute;
};

Path CleanPath(std::string_view text)
{
    constexpr std::string_view assets = "assets://";
    Path path{{}, text.starts_with('/') || text.starts_with('\\')};
    if (text.starts_with(assets) && !AssetsFolder().empty()) {
        path = {AssetsFolder(), true};
        text.remove_prefix(assets.size());
    }
    AppendPath(path.text, text);
    return path;
}

/// The clean path from the root on; a relative one continues `folder`.
std::string AbsolutePath(std::string_view text, const std::string& folder)
{
    const Path path = CleanPath(text);
    return path.isAbsolute ? path.text : folder + path.text;
}

/// A plain file, or one in a package, or none.
struct FoundFile
{
    File plain;
    // Points into a layer's map, so it holds only until that package is replaced or closed.
    const Package* package = nullptr;
    PackageEntry entry;

    explicit operator bool() const { return plain || package; }
};

enum class Look
{
    Everywhere,
    ForPlainFiles
};

FoundFile FindFile(std::string_view text, Look look)
{
    const Layers& all = TheLayers();
    FoundFile found;

    Path path = CleanPath(text);
    if (path.isAbsolute) {
        // One base folder may lie in another, so the longest match is cut. With "/game" and
        // "/game/debug", the path "/game/debug/lua/a.lua" becomes "/lua/a.lua", which is then
        // looked for in all layers, not just in the one it named. A layer that was never begun has
        // an empty folder and can't raise `base`.
        std::size_t base = 0;
        for (const Layer& layer : all.layers) {
            if (IsBelow(path.text, layer.folder))
                base = std::max(base, layer.folder.size());
        }
        // Outside the base folders the file is opened directly, whatever the layers allow.
        if (base == 0) {
            found.plain = OpenPlainFile("", path.text);
            return found;
        }
        path.text.erase(0, base);
    }

    std::string name = path.text;
    LowerCase(name);
    // For "/lua/ui/main.lua" this is 4: the package is "lua" and the name in it "ui/main.lua", or
    // "lua/ui/main.lua" when the layer keeps full paths. A path such as "/a.txt" has no folder and
    // can only be a plain file.
    const std::size_t folderEnd = name.find('/', 1);
    for (const int index : SearchOrder) {
        const Layer& layer = all.layers[index];
        if (!layer.exists)
            continue;
        if (layer.allowPlainFiles) {
            found.plain = OpenPlainFile(layer.folder, path.text);
            if (found.plain)
                return found;
        }
        if (look == Look::ForPlainFiles || folderEnd == std::string::npos)
            continue;
        const auto package = layer.packages.find(std::string_view(name).substr(1, folderEnd - 1));
        if (package == layer.packages.end())
            continue;
        const auto entry = package->second.Find(std::string_view(name).substr(layer.keepFullPath ? 1 : folderEnd + 1));
        if (entry) {
            found.package = &package->second;
            found.entry = *entry;
            return found;
        }
    }
    return found;
}

/// What an operation raises is told to the log and becomes its answer "false".
template <class Operation>
int Try(Operation operation) noexcept
{
    // An exception that left this noexcept function would end the process.
    try {
        return operation();
    } catch (const std::exception& exception) {
        WriteException(exception);
        return false;
    }
}

std::string_view Text(const char* text, int length)
{
    // "lua" with length 3 or 4 gives the same three characters; a negative length counts as 0.
    return {text, strnlen(text, static_cast<std::size_t>(std::max(length, 0)))};
}

int Read(std::string_view path, Look look, char** data, int* length) noexcept
{
    *data = nullptr;
    *length = 0;
    return Try([&] {
        const FoundFile found = FindFile(path, look);
        // When nothing was found, `plain` is a default File of size 0, so asking before the test
        // does no harm.
        const std::uint64_t size = found.package ? found.entry.size : found.plain.Size();
        if (!found || size > MaxFileSize)
            return false;
        FileBuffer content = found.package ? found.package->Read(found.entry) : found.plain.ReadAt(0, size);
        if (!content) {
            WriteLog(0, std::string(path) + ": the file was found, but can't be read");
            return false;
        }
        *data = content.release();
        *length = static_cast<int>(size);
        return true;
    });
}

}   // namespace

void SetAssetsFolder(const std::string& path)
{
    AssetsFolder().clear();
    AppendPath(AssetsFolder(), std::filesystem::absolute(path).string());
}

int exp_af_Initialize() noexcept
{
    return exp_af_Finalize();
}

int exp_af_Finalize() noexcept
{
    // Also sets the algorithm back to 0, so it has to be given again before packages are opened.
    TheLayers() = {};
    return true;
}

void exp_af_SetAlgorithmID(int id) noexcept
{
    TheLayers().algorithmId = static_cast<std::uint32_t>(id);
}

int exp_af_InitPackageLayer(int layer, const char* path, int allowPlainFiles) noexcept
{
    return Try([&] {
        Layer* target = TheLayers().At(layer);
        if (!target)
            return false;
        std::string folder = AbsolutePath(path, std::filesystem::current_path().string());
        const bool exists = std::filesystem::is_directory(folder);
        *target = {std::move(folder), exists, allowPlainFiles != 0};
        // Completes an update that counts but was cut short, before a read through this layer can
        // meet the old plain files.
        FinishPlainFiles(target->folder);
        return exists;
    });
}

std::string LayerFolder(int layer)
{
    const Layer* found = TheLayers().At(layer);
    return found ? found->folder : std::string();
}

void exp_af_SetReadOnly(int, int) noexcept {}

void exp_af_SetKeepFullPath(int layer, int keepFullPath) noexcept
{
    // Beginning the layer sets this back to false. Each search looks at it, so it also affects
    // packages that are already open.
    if (Layer* target = TheLayers().At(layer))
        target->keepFullPath = keepFullPath != 0;
}

int exp_af_OpenFilePackage(int layer, const char* packageFile, int packageFileLength, const char* folder,
                           int folderLength) noexcept
{
    return Try([&] {
        Layer* target = TheLayers().At(layer);
        std::string name = PackageName(Text(folder, folderLength));
        // FindFile picks a package by the first component of a path alone; one stored under a name
        // with a slash would never be found.
        if (!target || !target->exists || name.empty() || name.find('/') != std::string::npos)
            return false;
        const std::string path = AbsolutePath(Text(packageFile, packageFileLength), target->folder);
        if (!std::filesystem::exists(path))
            return false;
        // Built before the map is touched: if opening throws, the layer keeps the package it had
        // for this folder.
        Package package(path, TheLayers().algorithmId, LastCommit(target->folder));
        target->packages.insert_or_assign(std::move(name), std::move(package));
        return true;
    });
}

void exp_af_CloseAllFilePackages() noexcept
{
    // The layers keep their folders and flags, so packages can be opened on them again at once.
    for (Layer& layer : TheLayers().layers)
        layer.packages.clear();
}

int exp_af_ReadFileAllBytes(const char* path, int pathLength, char** data, int* length) noexcept
{
    return Read(Text(path, pathLength), Look::Everywhere, data, length);
}

int exp_af_ReadSepFileAllBytes(const char* path, int pathLength, char** data, int* length) noexcept
{
    return Read(Text(path, pathLength), Look::ForPlainFiles, data, length);
}

void exp_af_ReleaseFileBuffer(void* data) noexcept
{
    // Matches the malloc in AllocateBuffer; null is accepted.
    std::free(data);
}

int exp_af_IsFileExist(const char* path) noexcept
{
    // Looks only for an entry or a plain file and doesn't read the content.
    return Try([&] { return static_cast<bool>(FindFile(path, Look::Everywhere)); });
}

}   // namespace native
