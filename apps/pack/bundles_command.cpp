/*
 * Packs each source asset as a bundle with a header in front. HeaderOf derives the header from the
 * asset's options, its class and what it refers to, and PackBundles appends the bundle's bytes to
 * it. CircleFinder collects the references of the sources as they go by and searches them for
 * circles once all are known.
 */
#include "command.h"
#include "resources/packaged/ec_asset_bundle_header.h"
#include "sources.h"

#include <algorithm>
#include <map>
#include <set>

using engine::Value;
using namespace resources;

namespace {

std::int32_t OptionFlags(const std::vector<std::string>& names)
{
    static const std::map<std::string, BundleOption> known{{"ManuallyResolve", BundleOption::ManuallyResolve},
                                                           {"DonotRelease", BundleOption::DonotRelease},
                                                           {"SepFile", BundleOption::SepFile},
                                                           {"DelayRelease", BundleOption::DelayRelease}};
    std::int32_t flags = 0;
    for (const std::string& name : names) {
        if (!known.contains(name))
            throw std::runtime_error("ManuallyResolve, DonotRelease, SepFile or DelayRelease expected, found " + name);
        // Combined with OR, so a repeated name changes nothing and an empty list gives 0.
        flags |= static_cast<std::int32_t>(known.at(name));
    }
    return flags;
}

// Null when the record is null, has no such field or holds something other than text there. The
// result points into the record.
const std::string* TextIn(const Value* record, const char* name)
{
    const Value* value = record ? record->Find(name) : nullptr;
    return value ? std::get_if<std::string>(&value->data) : nullptr;
}

/// One for each of a material's values that has a texture.
std::vector<DepInfo> TextureDependencies(const Value::Record& fields)
{
    std::vector<DepInfo> textures;
    const auto values = std::ranges::find(fields, "values", &Value::Entry::name);
    if (values == fields.end())
        return textures;
    for (const Value& value : As<Value::List>(&values->value, "values")) {
        const std::string* name = TextIn(&value, "name");
        // Find gives null for a value without a texture; TextIn passes that on, and the value is
        // skipped.
        const std::string* path = TextIn(value.Find("texture"), "bundle");
        if (name && path)
            textures.push_back({*name, *path});
    }
    return textures;
}

ECAssetBundleHeader HeaderOf(const SourceAsset& source)
{
    ECAssetBundleHeader header;
    header.option = OptionFlags(source.options);
    if (source.asset.className == "Material") {
        header.specialType = BundleSpecialType::Material;
        header.deps = TextureDependencies(source.asset.fields);
    } else if (source.asset.className == "Texture2D") {
        header.specialType = BundleSpecialType::Texture;
    }
    // Adds what isn't listed yet, without a name. A material whose value "main" has the texture
    // t/a and whose references are t/a and s/b gets ("main", t/a) and ("", s/b). Two values with
    // the same texture keep an entry each.
    for (const std::string& path : source.references) {
        if (std::ranges::find(header.deps, path, &DepInfo::path) == header.deps.end())
            header.deps.push_back({"", path});
    }
    return header;
}

/// The loader takes a bundle's dependencies first, so none may depend on itself, however far round.
class CircleFinder
{
public:
    void Add(const SourceAsset& source) { m_references[source.path] = source.references; }

    void RefuseCircles()
    {
        for (const auto& [path, references] : m_references)
            Visit(path);
    }

private:
    // Goes depth first along the references. m_road holds the assets from the start to the current
    // one, so meeting one of them again closes a circle. m_cleared holds those whose references
    // have all been followed, so an asset that many others share is walked once.
    void Visit(const std::string& path)
    {
        if (m_cleared.contains(path))
            return;
        if (auto step = std::ranges::find(m_road, path); step != m_road.end()) {
            std::string circle;
            // With a -> b -> c -> b the road is a, b, c, and the message leaves out the way to the
            // circle: b -> c -> b.
            for (; step != m_road.end(); ++step)
                circle += *step + " -> ";
            throw std::runtime_error("assets refer to each other in a circle: " + circle + path);
        }
        m_road.push_back(path);
        // Each reference has to be the path of an added source, or at() throws on the next level.
        for (const std::string& reference : m_references.at(path))
            Visit(reference);
        m_road.pop_back();
        m_cleared.insert(path);
    }

    std::map<std::string, std::vector<std::string>> m_references;
    std::vector<std::string> m_road;
    std::set<std::string> m_cleared;
};

void PackBundles(Command::Arguments arguments)
{
    CircleFinder circles;
    PackSources(arguments.first(arguments.size() - 1), arguments.back(), PackagedEnding,
                [&](const SourceAsset& source) {
                    circles.Add(source);
                    std::string file;
                    HeaderOf(source).Save(file);
                    return file + engine::WriteBundle(source.path, {&source.asset, 1});
                });
    // Only now, because a source may refer to one that is packed after it.
    circles.RefuseCircles();
}

const Command bundles("bundles", "FOLDER... OUT",
                      "The same as \"assets\", for packages: every asset becomes a packaged asset file, with a header\n"
                      "that names what it depends on.",
                      PackBundles);

}   // namespace
