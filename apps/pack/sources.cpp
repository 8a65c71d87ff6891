/*
 * Turns folders of source files into the files of an output folder. SourceFiles maps each source's
 * path to its place on disk, and SourcePacker goes through that map: settings are passed over,
 * plain files copied, pictures in atlas folders packed together, and each other asset read by an
 * AssetReader and handed to the caller's store for its bytes. Readers for single endings enter
 * themselves in a shared map through SourceKind, which has to happen before packing starts. An
 * AssetReader gathers references and options while it reads, so Finish comes last.
 */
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
    // Points into the parsed JSON file, which has to live for as long as the tree is read.
    const Value::Record* source;
    std::size_t parent;   // its number from 1, 0 at the top
    std::string name;
    std::string path;   // "/" and the names from the top down
};

using Tree = std::vector<TreeObject>;

/// By ending.
std::map<std::string, SourceKind::Reader>& Readers()
{
    // Made on first use, because SourceKind objects in other source files fill it during static
    // initialization.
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
        // Right after this, tree.size() is the object's own number from 1, which its children get
        // as their parent. For A with a child B, followed by C, the tree is A = 1, B = 2 with
        // parent 1, and C = 3 with parent 0.
        tree.push_back({&record, parent, name, above + name});
        if (const Value* children = object.Find("children"))
            Flatten(As<Value::List>(children, above + name + ": children"), tree.size(), tree);
    }
}

/// The files of all folders. A source is known by its path in its folder, whose ending ".json" is in lower case.
class SourceFiles
{
public:
    SourceFiles(std::span<const std::string> folders, std::string_view ending) : m_ending(ending)
    {
        for (const std::string& folder : folders) {
            for (const fs::path file : Folder::Files(folder, true)) {
                // The same relative path in two folders is an error, as neither could take
                // precedence. So are x.JSON and x.json in one folder, since both are known as
                // x.json.
                const auto [other, isNew] = m_files.try_emplace(Known(file.lexically_relative(folder)), file);
                if (!isNew)
                    throw std::runtime_error(file.string() + ": there is also " + other->second.string());
            }
        }
    }

    static fs::path Known(fs::path source)
    {
        return EndingOf(source) == ".json" ? source.replace_extension(".json") : source;
    }

    /// Where each source lies.
    const std::map<fs::path, fs::path>& All() const { return m_files; }
    bool Contains(const fs::path& source) const { return m_files.contains(source); }
    std::string Read(const fs::path& source) const { return File::ReadAll(m_files.at(source)); }

    bool IsSettings(const fs::path& source) const
    {
        // stone.png.json holds settings if stone.png is there and its ending has a reader. Without
        // the picture it is an asset in its own right, called stone.png.
        return source.extension() == ".json" && ReaderOf(AssetPath(source)) && Contains(AssetPath(source));
    }
    bool IsAsset(const fs::path& source) const
    {
        return Contains(source) && (ReaderOf(source) || source.extension() == ".json") && !IsSettings(source);
    }
    static bool IsSprite(const fs::path& source)
    {
        const std::string kind = EndingOf(source.parent_path());
        // Only pictures directly in the atlas folder count. In ui.atlas/old/a.png the parent is
        // "old", so that picture becomes a texture of its own.
        return EndingOf(source) == ".png" && (kind == ".atlas" || kind == ".uiatlas");
    }
    /// Of the atlas that a folder becomes; none for other folders.
    std::vector<fs::path> SpritesIn(const fs::path& folder) const
    {
        std::vector<fs::path> sprites;
        // The map is sorted by path, so the same pictures come in the same order each time, and
        // with them the atlas's list of sprites.
        for (const auto& [source, file] : m_files) {
            if (IsSprite(source) && source.parent_path() == folder)
                sprites.push_back(source);
        }
        return sprites;
    }

    static std::string AssetPath(const fs::path& source)
    {
        // Only ".json" is dropped: models/rock.json becomes models/rock, while stone.png keeps its
        // ending.
        return (source.extension() == ".json" ? fs::path(source).replace_extension() : source).generic_string();
    }
    static std::string AssetName(const fs::path& source) { return fs::path(AssetPath(source)).filename(); }
    /// Lower case, as references compare paths by their bytes.
    std::string BundlePath(const fs::path& source) const { return engine::LowerCase(AssetPath(source)) + m_ending; }

private:
    std::string m_ending;
    std::map<fs::path, fs::path> m_files;
};

/// Makes the asset of one source, and notes what is read on the way: its references and options.
class AssetReader
{
public:
    AssetReader(const SourceFiles& files, const fs::path& source)
        : m_files(files), m_source(source), m_made{.path = files.BundlePath(source)}
    {}

    SourceAsset Read() { return Finish(ReaderOf(m_source) ? ReadWithSettings() : ReadAsset()); }

    // The steps, for an asset that is put together elsewhere.

    /// From the JSON file beside the source.
    Value::Record ReadSettings()
    {
        // The whole name is kept, so the settings of stone.png are in stone.png.json. Without such
        // a file there are simply no settings.
        const fs::path beside = m_source.string() + ".json";
        if (!m_files.Contains(beside))
            return {};
        return Resolve(std::get<Value::Record>(ReadJson(beside).data));
    }

    /// From this asset to that of another source.
    Value Reference(const fs::path& source)
    {
        const std::string path = m_files.BundlePath(source);
        // An asset doesn't list itself, and a bundle that it refers to several times is listed
        // once.
        if (path != m_made.path && std::ranges::find(m_made.references, path) == m_made.references.end())
            m_made.references.push_back(path);
        return Value::Record{{"bundle", path}, {"asset", SourceFiles::AssetName(source)}};
    }

    // Hands out m_made by moving it, so a reader is good for one asset. References have to be made
    // before this call, or they are missing from the result.
    SourceAsset Finish(PlainAsset asset)
    {
        m_made.asset = std::move(asset);
        m_made.asset.name = SourceFiles::AssetName(m_source);
        return std::move(m_made);
    }

private:
    /// The file's one object, without its "bundleOptions".
    Value ReadJson(const fs::path& source)
    {
        Value value = engine::ParseJson(m_files.Read(source));
        // Called for its check alone: the callers take a record out of the result with std::get.
        As<Value::Record>(&value, "the file");
        if (const Value* options = value.Find("bundleOptions")) {
            for (const Value& option : As<Value::List>(options, "bundleOptions"))
                m_made.options.push_back(As<std::string>(&option, "bundleOptions"));
            // Erased after the loop, as "options" points into this record. The options go to
            // m_made and must not turn up among the asset's fields.
            EraseField(std::get<Value::Record>(value.data), "bundleOptions");
        }
        return value;
    }

    static void EraseField(Value::Record& record, const std::string& name)
    {
        std::erase_if(record, [&](const Value::Entry& field) { return field.name == name; });
    }

    PlainAsset ReadWithSettings()
    {
        Value::Record settings = ReadSettings();
        // The reader gets the settings along with the bytes, and may use them.
        PlainAsset asset = ReaderOf(m_source)({m_files.Read(m_source), settings});
        for (Value::Entry& setting : settings) {
            // A setting takes the place of the reader's field of that name, or is added if there
            // is none. A picture has "linear" false, for instance, until {"linear": true} in its
            // settings replaces it.
            EraseField(asset.fields, setting.name);
            asset.fields.push_back(std::move(setting));
        }
        return asset;
    }

    PlainAsset ReadAsset()
    {
        Value file = ReadJson(m_source);
        // A list of objects makes the file a scene or template, which needs no "class"; another
        // file has to name its class.
        if (file.Find("objects"))
            return {{}, "Template", ReadTemplate(file)};
        auto& fields = std::get<Value::Record>(file.data);
        std::string className = TakeClass(fields);
        return {{}, std::move(className), Resolve(fields)};
    }

    Value::Record ReadTemplate(const Value& file)
    {
        // The tree is complete before the first object is read, so that a component can refer to
        // an object further down.
        Flatten(As<Value::List>(file.Find("objects"), "objects"), 0, m_tree);
        Value::List objects;
        for (const TreeObject& object : m_tree)
            objects.push_back(ReadObject(object));
        Value::Record result{{"objects", std::move(objects)}};
        if (const Value* settings = file.Find("settings"))
            result.push_back({"settings", ReadClasses(*settings, "settings")});
        // The result holds only what was recognized, so a larger file has a field too many. With
        // "objects" and a misspelt "setings" the file has two fields and the result one.
        if (std::get<Value::Record>(file.data).size() > result.size())
            throw std::runtime_error("a scene or template has \"objects\" and \"settings\" only");
        return result;
    }

    /// A list of objects that tell their class.
    Value::List ReadClasses(const Value& list, const std::string& what)
    {
        Value::List result;
        for (const Value& element : As<Value::List>(&list, what)) {
            // A copy, since TakeClass removes a field and the parsed list is const.
            Value::Record fields = As<Value::Record>(&element, what);
            std::string className = TakeClass(fields);
            result.push_back(Value::Record{{"class", className}, {"fields", Resolve(fields)}});
        }
        return result;
    }

    Value::Record ReadObject(const TreeObject& object)
    {
        static const std::set<std::string_view> plain{"name",     "active",   "tag",  "layer",
                                                      "position", "rotation", "scale"};
        Value::Record result;
        if (object.parent > 0)
            result.push_back({"parent", static_cast<int>(object.parent)});
        // The tree becomes a flat list in which a child names its parent by number, so "children"
        // is dropped here. Other unknown fields are errors, which catches misspelt names. The
        // plain fields are copied as they are; references are resolved in components only.
        for (const Value::Entry& entry : *object.source) {
            if (plain.contains(entry.name)) {
                result.push_back(entry);
            } else if (entry.name == "components") {
                result.push_back({"components", ReadClasses(entry.value, object.path + ": components")});
            } else if (entry.name != "children") {
                throw std::runtime_error(object.path + ": an object has no \"" + entry.name + "\"");
            }
        }
        return result;
    }

    // Takes the class out of the record, so that what remains is just the fields.
    static std::string TakeClass(Value::Record& record)
    {
        auto found = std::ranges::find(record, "class", &Value::Entry::name);
        std::string className = As<std::string>(found == record.end() ? nullptr : &found->value, "class");
        record.erase(found);
        return className;
    }

    Value::Record Resolve(const Value::Record& record)
    {
        Value::Record result;
        for (const Value::Entry& entry : record)
            result.push_back({entry.name, Resolve(entry.value)});
        return result;
    }

    /// The value with its references as bundles hold them.
    Value Resolve(const Value& value)
    {
        // Builds a new value all the way down through lists and records, so a reference is found
        // at any depth. The parsed file itself stays unchanged.
        if (const auto* list = std::get_if<Value::List>(&value.data)) {
            Value::List result;
            for (const Value& element : *list)
                result.push_back(Resolve(element));
            return result;
        }
        const auto* record = std::get_if<Value::Record>(&value.data);
        if (!record)
            return value;
        // Only a record whose single field is a string can be a reference. {"asset": "a.png",
        // "size": 2} is a plain record, and its fields are resolved one by one.
        const auto* target = record->size() == 1 ? std::get_if<std::string>(&record->front().value.data) : nullptr;
        if (target && record->front().name == "asset") {
            const fs::path source = SourceFiles::Known(*target);
            // An atlas has no file of its own, so a folder counts as an asset if it holds sprites.
            if (!m_files.IsAsset(source) && m_files.SpritesIn(source).empty())
                throw std::runtime_error("there is no asset " + *target);
            return Reference(source);
        }
        if (target && record->front().name == "object") {
            auto isTarget = [&](const TreeObject& o) {
                return (target->starts_with('/') ? o.path : o.name) == *target;
            };
            // Names may occur more than once, and the first in tree order is taken; a path from
            // "/" tells such objects apart if their parents' names differ. Outside scenes and
            // templates the tree is empty, so a reference to an object fails there.
            auto found = std::ranges::find_if(m_tree, isTarget);
            if (found == m_tree.end())
                throw std::runtime_error("there is no object " + *target);
            // Numbers start at 1, as for parents: the third object in the tree gives 2 + 1 = 3.
            return static_cast<int>(found - m_tree.begin()) + 1;
        }
        return Resolve(*record);
    }

    const SourceFiles& m_files;
    const fs::path m_source;
    SourceAsset m_made;
    Tree m_tree;   // of a scene or template
};

/// Writes what becomes of each source.
class SourcePacker
{
public:
    using Store = std::function<std::string(const SourceAsset&)>;

    SourcePacker(const SourceFiles& files, const fs::path& out, const Store& store)
        : m_files(files), m_out(out), m_store(store)
    {}

    void Pack()
    {
        for (const auto& [source, file] : m_files.All()) {
            try {
                PackOne(source);
            } catch (const std::exception& exception) {
                // Puts the file's place on disk in front of the error. For an atlas this is the
                // first picture of its folder, as that one sets off the packing.
                throw std::runtime_error(file.string() + ": " + exception.what());
            }
        }
    }

private:
    void PackOne(const fs::path& source)
    {
        // Settings are read together with the source they belong to, so they leave no file of
        // their own.
        if (m_files.IsSettings(source))
            return;
        // What is no asset keeps its path and bytes, without the ending that bundles get.
        if (!m_files.IsAsset(source))
            WriteFile(source, m_files.Read(source));
        else if (!SourceFiles::IsSprite(source))
            Write(AssetReader(m_files, source).Read());
        else if (!m_written.contains(m_files.BundlePath(source)))
            PackAtlasFolder(source.parent_path());
    }

    /// The texture, a sprite for each picture, and the atlas that lists them.
    void PackAtlasFolder(const fs::path& folder)
    {
        const std::vector<fs::path> sprites = m_files.SpritesIn(folder);
        std::vector<engine::Picture> pictures;
        for (const fs::path& sprite : sprites) {
            std::optional<engine::Picture> picture = engine::DecodePicture(m_files.Read(sprite));
            if (!picture)
                throw std::runtime_error(sprite.filename().string() + " is no PNG picture");
            pictures.push_back(std::move(*picture));
        }
        const PackedAtlas atlas = PackAtlas(pictures);
        // The texture has no source, so it is named after the folder: ui.atlas gets the texture
        // ui.atlas.png. If a source becomes the same bundle, Write throws.
        const fs::path texture = folder.string() + ".png";
        Write(AssetReader(m_files, texture).Finish(atlas.texture));
        for (std::size_t i = 0; i < sprites.size(); ++i) {
            AssetReader reader(m_files, sprites[i]);
            // Places, pictures and sprites share one order, so an index means the same picture in
            // all three.
            const engine::Rect& r = atlas.places[i];
            Value::Record fields = reader.ReadSettings();
            fields.push_back({"texture", reader.Reference(texture)});
            fields.push_back({"rect", Value::List{r.x, r.y, r.width, r.height}});
            Write(reader.Finish({{}, "Sprite", std::move(fields)}));
        }
        AssetReader reader(m_files, folder);
        Value::List references;
        for (const fs::path& sprite : sprites)
            references.push_back(reader.Reference(sprite));
        // This kind refers to its sprites only; the texture is reached through them, as each
        // sprite refers to it.
        if (EndingOf(folder) == ".uiatlas")
            return Write(reader.Finish(ToolkitAtlas(folder.stem(), std::move(references))));
        Value::Record fields{{"texture", reader.Reference(texture)}, {"sprites", std::move(references)}};
        Write(reader.Finish({{}, "SpriteAtlas", std::move(fields)}));
    }

    /// A template of one object with a UIAtlas.
    static PlainAsset ToolkitAtlas(std::string name, Value::List sprites)
    {
        const Value atlas = Value::Record{{"class", "UIAtlas"}, {"fields", Value::Record{{"spriteList", sprites}}}};
        const Value object = Value::Record{{"name", std::move(name)}, {"components", Value::List(1, atlas)}};
        return {{}, "Template", {{"objects", Value::List(1, object)}}};
    }

    void Write(const SourceAsset& made)
    {
        // Bundle paths are in lower case, so Stone.png and stone.png in one folder would overwrite
        // each other. The set finds this before the second is stored, and also tells PackOne which
        // sprites are done.
        if (!m_written.insert(made.path).second)
            throw std::runtime_error("another source also becomes " + made.path);
        WriteFile(made.path, m_store(made));
    }

    void WriteFile(const fs::path& path, std::string_view bytes) const
    {
        const fs::path file = m_out / path;
        Folder::Create(file.parent_path());
        File::Write(file, bytes);
    }

    const SourceFiles& m_files;
    const fs::path& m_out;
    const Store& m_store;
    std::set<std::string> m_written;
};

}   // namespace

SourceKind::SourceKind(const char* ending, Reader read)
{
    // The ending has to be given in lower case, as EndingOf looks it up that way. Of two readers
    // for one ending, the later replaces the earlier.
    Readers()[ending] = read;
}

void PackSources(std::span<const std::string> folders, const fs::path& out, std::string_view ending,
                 const SourcePacker::Store& store)
{
    // The packer keeps only references. The temporary SourceFiles lives until the end of this
    // statement, so Pack has to be called within it.
    SourcePacker(SourceFiles(folders, ending), out, store).Pack();
}
