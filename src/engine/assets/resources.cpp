/*
 * Looks up files of one folder by path and loads them as assets. The folder is listed once into a
 * table shared by all calls, either by SetFolder or at the first lookup; file contents are read
 * when asked for. FindResource resolves a path to its table entry, which then remembers the opened
 * bundle or the loaded text for later calls.
 */
#include "engine/assets/resources.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/bundle.h"
#include "engine/assets/text_asset.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/text.h"

#include <filesystem>
#include <map>
#include <optional>

namespace engine {

namespace {

struct ResourceFile
{
    // As it is on disk, with its case kept, unlike the key.
    std::string path;
    std::shared_ptr<Bundle> bundle;   // opened when it is first asked for
    Handle<TextAsset> text;           // of a plain file
};

/// By path in lower case.
using ResourceTable = std::map<std::string, ResourceFile>;

// A missing folder gives an empty table. Of files whose paths differ only in case, the one listed
// last wins.
ResourceTable ListFolder(const std::string& folder)
{
    ResourceTable table;
    if (!Folder::Exists(folder))
        return table;
    for (const std::string& path : Folder::Files(folder, true))
        table[LowerCase(std::filesystem::path(path).lexically_relative(folder).generic_string())].path = path;
    return table;
}

// Empty until a folder is listed, which differs from a table without files. It is never freed, so
// it outlasts other static objects at exit.
std::optional<ResourceTable>& TheTable()
{
    static std::optional<ResourceTable>& table = *new std::optional<ResourceTable>;
    return table;
}

// The result points into the table and is valid until SetFolder replaces that.
ResourceFile* FindResource(std::string_view path)
{
    std::optional<ResourceTable>& table = TheTable();
    if (!table)
        table = ListFolder(AppFolders::Instance().data + "/resources");
    std::string wanted = LowerCase(std::string(path));
    auto found = table->find(wanted);
    if (found == table->end()) {
        // The dot keeps "stringtable" from matching "stringtable2.xml". Of several endings the
        // first in sorting order is taken, so "a" finds "a.png" before "a.txt".
        wanted += '.';
        found = table->lower_bound(wanted);
        if (found == table->end() || !found->first.starts_with(wanted))
            return nullptr;
    }
    return &found->second;
}

AssetRef<Asset> LoadText(ResourceFile& file)
{
    if (file.text)
        return file.text.Get();
    AssetRef<TextAsset> text = Make<TextAsset>();
    text->SetName(std::filesystem::path(file.path).stem());
    text->text = File::ReadAll(file.path);
    file.text = text.Get();
    AssetLibrary::Hold(text);
    return text;
}

Bundle* OpenBundle(ResourceFile& file)
{
    // Plain files give null here, by which Load tells that it has to read text.
    if (!file.bundle && file.path.ends_with(BundleEnding))
        file.bundle = Bundle::FromFile(file.path, BundleFile::Access::OpenForEachRead);
    return file.bundle.get();
}

}   // namespace

void Resources::SetFolder(const std::string& folder)
{
    TheTable() = ListFolder(folder);
}

AssetRef<Asset> Resources::Load(std::string_view path)
{
    ResourceFile* file = FindResource(path);
    if (!file)
        return nullptr;
    if (Bundle* bundle = OpenBundle(*file)) {
        std::vector<std::string> names = bundle->AssetNames();
        // A bundle stands for the first asset it names.
        return names.empty() ? nullptr : bundle->Load(names.front());
    }
    return LoadText(*file);
}

std::string Resources::PathOf(std::string_view path)
{
    const ResourceFile* file = FindResource(path);
    return file ? file->path : "";
}

Bundle* Resources::FindBundle(std::string_view path)
{
    ResourceFile* file = FindResource(path);
    return file ? OpenBundle(*file) : nullptr;
}

}   // namespace engine
