#include "engine/assets/resources.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/bundle.h"
#include "engine/assets/text_asset.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>

namespace engine {

namespace {

struct ResourceFile
{
    std::string path;
    std::shared_ptr<Bundle> bundle;   // opened when it is first asked for
    Handle<TextAsset> text;           // of a plain file
};

using ResourceTable = std::map<std::string, ResourceFile>;

std::string ResourceKey(std::string_view path)
{
    std::string key(path);
    std::ranges::transform(key, key.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    std::size_t name = key.rfind('/') + 1;   // 0 when there is no slash
    return key.substr(0, key.find('.', name));
}

ResourceTable ListFolder(const std::string& folder)
{
    ResourceTable table;
    if (!Folder::Exists(folder))
        return table;
    for (const std::string& path : Folder::Files(folder, true)) {
        std::string inside = std::filesystem::path(path).lexically_relative(folder).generic_string();
        table.try_emplace(ResourceKey(inside), ResourceFile{path, {}, {}});   // the first of a name
    }
    return table;
}

std::optional<ResourceTable>& TheTable()
{
    static std::optional<ResourceTable>& table = *new std::optional<ResourceTable>;
    return table;
}

ResourceFile* FindResource(std::string_view path)
{
    std::optional<ResourceTable>& table = TheTable();
    if (!table)
        table = ListFolder(AppFolders::Instance().data + "/resources");
    auto found = table->find(ResourceKey(path));
    return found == table->end() ? nullptr : &found->second;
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
    if (!file.bundle && file.path.ends_with(BundleEnding))
        file.bundle = Bundle::FromFile(file.path);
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
        return names.empty() ? nullptr : bundle->Load(names.front());
    }
    return LoadText(*file);
}

Bundle* Resources::FindBundle(std::string_view path)
{
    ResourceFile* file = FindResource(path);
    return file ? OpenBundle(*file) : nullptr;
}

}   // namespace engine
