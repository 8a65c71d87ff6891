#include "sources.h"

#include "engine/assets/bundle_file.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/json.h"
#include "engine/assets/picture.h"
#include "engine/files/file.h"
#include "engine/files/text.h"

#include <algorithm>
#include <filesystem>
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

/// What the value holds, which must be there and of this kind; `what` names it in the error.
template <class T>
const T& As(const Value* value, const std::string& what)
{
    if (const T* content = value ? std::get_if<T>(&value->data) : nullptr)
        return *content;
    const char* kind = std::is_same_v<T, std::string>   ? "a text"
                       : std::is_same_v<T, Value::List> ? "a list [...]"
                                                        : "an object {...}";
    throw std::runtime_error(what + ": " + kind + " was expected");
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
    explicit SourceFolder(fs::path folder) : m_folder(std::move(folder))
    {
        for (const std::string& path : Folder::Files(m_folder, true))
            m_sources.insert(fs::path(path).lexically_relative(m_folder));
    }

    void Pack(const fs::path& out) const
    {
        for (const fs::path& source : m_sources) {
            try {
                PackOne(source, out);
            } catch (const std::exception& exception) {
                throw std::runtime_error((m_folder / source).string() + ": " + exception.what());
            }
        }
    }

private:
    void PackOne(const fs::path& source, const fs::path& out) const
    {
        bool isPicture = source.extension() == ".png";
        if (!isPicture && source.extension() != ".json")
            return WriteFile(out / source, File::ReadAll(m_folder / source));
        if (source.string().ends_with(".png.json") && m_sources.contains(AssetPath(source)))
            return;   // the settings of a picture
        PlainAsset asset = isPicture ? ReadPicture(source) : ReadAsset(source);
        asset.name = fs::path(AssetPath(source)).filename();
        std::string path = BundlePath(source);
        WriteFile(out / path, engine::WriteBundle(path, {&asset, 1}));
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
    static std::string BundlePath(const fs::path& source)
    {
        return engine::LowerCase(AssetPath(source)) + std::string(engine::BundleEnding);
    }

    /// The file's one object.
    Value ReadJson(const fs::path& source) const
    {
        Value value = engine::ParseJson(File::ReadAll(m_folder / source));
        As<Value::Record>(&value, "the file");
        return value;
    }

    PlainAsset ReadPicture(const fs::path& source) const
    {
        std::optional<engine::Picture> picture = engine::DecodePicture(File::ReadAll(m_folder / source));
        if (!picture)
            throw std::runtime_error("it is no PNG picture");
        Value::Record fields{{"width", picture->width},
                             {"height", picture->height},
                             {"format", picture->bytesPerPixel},   // the formats' numbers are chosen so
                             {"mipmaps", true},
                             {"linear", false},
                             {"pixels", std::string(picture->pixels.begin(), picture->pixels.end())}};
        fs::path settings = source.string() + ".json";
        if (m_sources.contains(settings)) {
            Value chosen = ReadJson(settings);
            for (Value::Entry& setting : std::get<Value::Record>(chosen.data)) {
                std::erase_if(fields, [&](const Value::Entry& field) { return field.name == setting.name; });
                fields.push_back(std::move(setting));
            }
        }
        return {{}, "Texture2D", std::move(fields)};
    }

    PlainAsset ReadAsset(const fs::path& source) const
    {
        Value file = ReadJson(source);
        if (file.Find("objects"))
            return {{}, "Template", ReadTemplate(file)};
        auto& fields = std::get<Value::Record>(file.data);
        std::string className = TakeClass(fields);
        return {{}, std::move(className), Resolve(fields, {})};
    }

    Value::Record ReadTemplate(const Value& file) const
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
    Value::List ReadClasses(const Value& list, const std::string& what, const Tree& tree) const
    {
        Value::List result;
        for (const Value& element : As<Value::List>(&list, what)) {
            Value::Record fields = As<Value::Record>(&element, what);
            std::string className = TakeClass(fields);
            result.push_back(Value::Record{{"class", className}, {"fields", Resolve(fields, tree)}});
        }
        return result;
    }

    Value::Record ReadObject(const TreeObject& object, const Tree& tree) const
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

    Value::Record Resolve(const Value::Record& record, const Tree& tree) const
    {
        Value::Record result;
        for (const Value::Entry& entry : record)
            result.push_back({entry.name, Resolve(entry.value, tree)});
        return result;
    }

    /// The value with its references as bundles hold them.
    Value Resolve(const Value& value, const Tree& tree) const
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
            if (!m_sources.contains(*target))
                throw std::runtime_error("there is no asset " + *target);
            return Value::Record{{"bundle", BundlePath(*target)},
                                 {"asset", fs::path(AssetPath(*target)).filename().string()}};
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

    fs::path m_folder;
    std::set<fs::path> m_sources;   // relative to the folder
};

}   // namespace

void PackSources(const fs::path& folder, const fs::path& out)
{
    SourceFolder(folder).Pack(out);
}
