#include "sources.h"

#include "atlas.h"
#include "engine/assets/json.h"
#include "engine/files/file.h"
#include "engine/files/text.h"

#include <algorithm>
#include <map>
#include <set>

namespace fs = std::filesystem;

using engine::File;
using engine::Folder;
using engine::PlainAsset;
using engine::Value;

namespace {

/// An object of a scene or template, in the order in which the engine makes them.
struct TreeObject
{
    const Value::Record* source;
    std::size_t parent;   // its number from 1, 0 at the top
    std::string name;
    std::string path;   // "/" and the names from the top down
};

using Tree = std::vector<TreeObject>;

/// By ending.
std::map<std::string, SourceKind::Reader>& Readers()
{
    static std::map<std::string, SourceKind::Reader> readers;
    return readers;
}

/// In lower case: files may be "STONE.PNG".
std::string EndingOf(const fs::path& source)
{
    return engine::LowerCase(source.extension());
}

/// Null for JSON and for what is only copied.
SourceKind::Reader ReaderOf(const fs::path& source)
{
    const auto found = Readers().find(EndingOf(source));
    return found == Readers().end() ? nullptr : found->second;
}

/// Lists the objects with all below them, parents first.
void Flatten(const Value::List& objects, std::size_t parent, Tree& tree)
{
    std::string above = parent > 0 ? tree[parent - 1].path + "/" : "/";
    for (const Value& object : objects) {
        const auto& record = As<Value::Record>(&object, above);
        const auto& name = As<std::string>(object.Find("name"), above + ": name");
        tree.push_back({&record, parent, name, above + name});
        if (const Value* children = object.Find("children"))
            Flatten(As<Value::List>(children, above + name + ": children"), tree.size(), tree);
    }
}

class SourceFolder
{
public:
    using Store = std::function<std::string(const SourceAsset&)>;

    SourceFolder(std::span<const std::string> folders, std::string_view ending) : m_ending(ending)
    {
        for (const std::string& folder : folders) {
            for (const fs::path file : Folder::Files(folder, true)) {
                const fs::path source = Known(file.lexically_relative(folder));
                if (!m_sources.insert(source).second)
                    throw std::runtime_error(file.string() + ": there is also " + m_files.at(source).string());
                m_files[source] = file;
            }
        }
    }

    void Pack(const fs::path& out, const Store& store)
    {
        for (const fs::path& source : m_sources) {
            try {
                PackOne(source, out, store);
            } catch (const std::exception& exception) {
                throw std::runtime_error(m_files.at(source).string() + ": " + exception.what());
            }
        }
    }

private:
    /// The path by which a source is known here: its ending ".json" is in lower case.
    static fs::path Known(fs::path source)
    {
        return EndingOf(source) == ".json" ? source.replace_extension(".json") : source;
    }

    void PackOne(const fs::path& source, const fs::path& out, const Store& store)
    {
        if (IsSettings(source))
            return;
        if (!IsAsset(source))
            return WriteFile(out / source, File::ReadAll(m_files.at(source)));
        if (!IsSprite(source))
            Make(source, out, store, [&] { return ReaderOf(source) ? ReadWithSettings(source) : ReadAsset(source); });
        else if (!m_written.contains(BundlePath(source)))
            PackAtlasFolder(source.parent_path(), out, store);
    }

    /// Writes what `read` returns as the asset of that source.
    void Make(const fs::path& source, const fs::path& out, const Store& store, const std::function<PlainAsset()>& read)
    {
        m_made = {.path = BundlePath(source)};
        if (!m_written.insert(m_made.path).second)
            throw std::runtime_error("another source also becomes " + m_made.path);
        m_made.asset = read();
        m_made.asset.name = fs::path(AssetPath(source)).filename();
        WriteFile(out / m_made.path, store(m_made));
    }

    static bool IsSprite(const fs::path& source)
    {
        const std::string kind = EndingOf(source.parent_path());
        return EndingOf(source) == ".png" && (kind == ".atlas" || kind == ".uiatlas");
    }
    bool IsAtlas(const fs::path& folder) const
    {
        return std::ranges::any_of(m_sources, [&](auto& s) { return IsSprite(s) && s.parent_path() == folder; });
    }

    /// The texture, a sprite for each picture, and the atlas that lists them.
    void PackAtlasFolder(const fs::path& folder, const fs::path& out, const Store& store)
    {
        std::vector<fs::path> sprites;
        std::vector<engine::Picture> pictures;
        for (const fs::path& source : m_sources) {
            if (!IsSprite(source) || source.parent_path() != folder)
                continue;
            std::optional<engine::Picture> picture = engine::DecodePicture(File::ReadAll(m_files.at(source)));
            if (!picture)
                throw std::runtime_error(source.filename().string() + " is no PNG picture");
            sprites.push_back(source);
            pictures.push_back(std::move(*picture));
        }
        const PackedAtlas atlas = PackAtlas(pictures);
        const fs::path texture = folder.string() + ".png";
        Make(texture, out, store, [&] { return atlas.texture; });
        for (std::size_t i = 0; i < sprites.size(); ++i) {
            Make(sprites[i], out, store, [&] {
                const engine::Rect& r = atlas.places[i];
                Value::Record fields = ReadSettings(sprites[i]);
                fields.push_back({"texture", Reference(texture)});
                fields.push_back({"rect", Value::List{r.x, r.y, r.width, r.height}});
                return PlainAsset{{}, "Sprite", std::move(fields)};
            });
        }
        Make(folder, out, store, [&] {
            Value::List references;
            for (const fs::path& sprite : sprites)
                references.push_back(Reference(sprite));
            if (EndingOf(folder) == ".uiatlas")
                return ToolkitAtlas(folder.stem(), std::move(references));
            return PlainAsset{{}, "SpriteAtlas", {{"texture", Reference(texture)}, {"sprites", std::move(references)}}};
        });
    }

    /// A template of one object with a UIAtlas.
    static PlainAsset ToolkitAtlas(std::string name, Value::List sprites)
    {
        const Value atlas = Value::Record{{"class", "UIAtlas"}, {"fields", Value::Record{{"spriteList", sprites}}}};
        const Value object = Value::Record{{"name", std::move(name)}, {"components", Value::List(1, atlas)}};
        return {{}, "Template", {{"objects", Value::List(1, object)}}};
    }

    bool IsSettings(const fs::path& source) const
    {
        return source.extension() == ".json" && ReaderOf(AssetPath(source)) && m_sources.contains(AssetPath(source));
    }
    bool IsAsset(const fs::path& source) const
    {
        return m_sources.contains(source) && (ReaderOf(source) || source.extension() == ".json") && !IsSettings(source);
    }

    static void WriteFile(const fs::path& path, std::string_view bytes)
    {
        Folder::Create(path.parent_path());
        File::Write(path, bytes);
    }

    static std::string AssetPath(const fs::path& source)
    {
        return (source.extension() == ".json" ? fs::path(source).replace_extension() : source).generic_string();
    }
    /// Lower case, as references compare paths by their bytes.
    std::string BundlePath(const fs::path& source) const { return engine::LowerCase(AssetPath(source)) + m_ending; }

    /// The file's one object, without its "bundleOptions".
    Value ReadJson(const fs::path& source)
    {
        Value value = engine::ParseJson(File::ReadAll(m_files.at(source)));
        As<Value::Record>(&value, "the file");
        if (const Value* options = value.Find("bundleOptions")) {
            for (const Value& option : As<Value::List>(options, "bundleOptions"))
                m_made.options.push_back(As<std::string>(&option, "bundleOptions"));
            EraseField(std::get<Value::Record>(value.data), "bundleOptions");
        }
        return value;
    }

    static void EraseField(Value::Record& record, const std::string& name)
    {
        std::erase_if(record, [&](const Value::Entry& field) { return field.name == name; });
    }

    Value::Record ReadSettings(const fs::path& source)
    {
        const fs::path beside = source.string() + ".json";
        if (!m_sources.contains(beside))
            return {};
        return Resolve(std::get<Value::Record>(ReadJson(beside).data), {});
    }

    PlainAsset ReadWithSettings(const fs::path& source)
    {
        Value::Record settings = ReadSettings(source);
        PlainAsset asset = ReaderOf(source)({File::ReadAll(m_files.at(source)), settings});
        for (Value::Entry& setting : settings) {
            EraseField(asset.fields, setting.name);
            asset.fields.push_back(std::move(setting));
        }
        return asset;
    }

    PlainAsset ReadAsset(const fs::path& source)
    {
        Value file = ReadJson(source);
        if (file.Find("objects"))
            return {{}, "Template", ReadTemplate(file)};
        auto& fields = std::get<Value::Record>(file.data);
        std::string className = TakeClass(fields);
        return {{}, std::move(className), Resolve(fields, {})};
    }

    Value::Record ReadTemplate(const Value& file)
    {
        Tree tree;
        Flatten(As<Value::List>(file.Find("objects"), "objects"), 0, tree);
        Value::List objects;
        for (const TreeObject& object : tree)
            objects.push_back(ReadObject(object, tree));
        Value::Record result{{"objects", std::move(objects)}};
        if (const Value* settings = file.Find("settings"))
            result.push_back({"settings", ReadClasses(*settings, "settings", tree)});
        if (std::get<Value::Record>(file.data).size() > result.size())
            throw std::runtime_error("a scene or template has \"objects\" and \"settings\" only");
        return result;
    }

    /// A list of objects that tell their class.
    Value::List ReadClasses(const Value& list, const std::string& what, const Tree& tree)
    {
        Value::List result;
        for (const Value& element : As<Value::List>(&list, what)) {
            Value::Record fields = As<Value::Record>(&element, what);
            std::string className = TakeClass(fields);
            result.push_back(Value::Record{{"class", className}, {"fields", Resolve(fields, tree)}});
        }
        return result;
    }

    Value::Record ReadObject(const TreeObject& object, const Tree& tree)
    {
        static const std::set<std::string_view> plain{"name",     "active",   "tag",  "layer",
                                                      "position", "rotation", "scale"};
        Value::Record result;
        if (object.parent > 0)
            result.push_back({"parent", static_cast<int>(object.parent)});
        for (const Value::Entry& entry : *object.source) {
            if (plain.contains(entry.name)) {
                result.push_back(entry);
            } else if (entry.name == "components") {
                result.push_back({"components", ReadClasses(entry.value, object.path + ": components", tree)});
            } else if (entry.name != "children") {
                throw std::runtime_error(object.path + ": an object has no \"" + entry.name + "\"");
            }
        }
        return result;
    }

    static std::string TakeClass(Value::Record& record)
    {
        auto found = std::ranges::find(record, "class", &Value::Entry::name);
        std::string className = As<std::string>(found == record.end() ? nullptr : &found->value, "class");
        record.erase(found);
        return className;
    }

    Value::Record Resolve(const Value::Record& record, const Tree& tree)
    {
        Value::Record result;
        for (const Value::Entry& entry : record)
            result.push_back({entry.name, Resolve(entry.value, tree)});
        return result;
    }

    /// From the asset that is being made to that of a source.
    Value Reference(const fs::path& source)
    {
        const std::string path = BundlePath(source);
        if (path != m_made.path && std::ranges::find(m_made.references, path) == m_made.references.end())
            m_made.references.push_back(path);
        return Value::Record{{"bundle", path}, {"asset", fs::path(AssetPath(source)).filename().string()}};
    }

    /// The value with its references as bundles hold them.
    Value Resolve(const Value& value, const Tree& tree)
    {
        if (const auto* list = std::get_if<Value::List>(&value.data)) {
            Value::List result;
            for (const Value& element : *list)
                result.push_back(Resolve(element, tree));
            return result;
        }
        const auto* record = std::get_if<Value::Record>(&value.data);
        if (!record)
            return value;
        const auto* target = record->size() == 1 ? std::get_if<std::string>(&record->front().value.data) : nullptr;
        if (target && record->front().name == "asset") {
            const fs::path source = Known(*target);
            if (!IsAsset(source) && !IsAtlas(source))
                throw std::runtime_error("there is no asset " + *target);
            return Reference(source);
        }
        if (target && record->front().name == "object") {
            auto isTarget = [&](const TreeObject& o) {
                return (target->starts_with('/') ? o.path : o.name) == *target;
            };
            auto found = std::ranges::find_if(tree, isTarget);
            if (found == tree.end())
                throw std::runtime_error("there is no object " + *target);
            return static_cast<int>(found - tree.begin()) + 1;
        }
        return Resolve(*record, tree);
    }

    std::string m_ending;
    std::set<fs::path> m_sources;           // relative to their folders
    std::map<fs::path, fs::path> m_files;   // where each of them lies
    std::set<std::string> m_written;
    SourceAsset m_made;   // of the source that is being read
};

}   // namespace

SourceKind::SourceKind(const char* ending, Reader read)
{
    Readers()[ending] = read;
}

void PackSources(std::span<const std::string> folders, const fs::path& out, std::string_view ending,
                 const SourceFolder::Store& store)
{
    SourceFolder(folders, ending).Pack(out, store);
}
