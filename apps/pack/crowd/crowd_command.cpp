/*
 * Bakes a skinned figure and its clips into the sources of a crowd figure. BakeCrowd reads the
 * recipe, builds the Figure, lets Bake sample it and has CrowdWriter write meshes, materials, a
 * bone texture, animation data and a template that refers to them. The parts are tied together by
 * position: recipe.clips with baked.clips, the figure's skins with baked.bounds, and rowHashes
 * with the rows of the texture. A change to the order of one has to be made in the other too.
 */
#include "../command.h"
#include "bake.h"
#include "engine/animation/animation_player.h"
#include "engine/assets/assets.h"
#include "engine/assets/json.h"
#include "engine/core/core.h"
#include "engine/files/file.h"
#include "engine/maths/hash.h"
#include "engine/render/render.h"

#include <algorithm>

namespace crowd {

namespace {

using List = Value::List;
using Record = Value::Record;

List OptionalList(const Value& record, const std::string& name)
{
    return record.Find(name) ? As<List>(record.Find(name), name) : List();
}

// A missing field gives `otherwise`, which isn't checked against the range. A field that is there
// but isn't a number from `least` to `most` throws: an fps of 0 gives fps: 1 to 240 was expected.
int WholeNumber(const Value& record, const std::string& name, int otherwise, int least, int most)
{
    const Value* value = record.Find(name);
    const double* number = value ? std::get_if<double>(&value->data) : nullptr;
    if (value && !(number && *number >= least && *number <= most))
        throw std::runtime_error(name + ": " + std::to_string(least) + " to " + std::to_string(most) + " was expected");
    return number ? static_cast<int>(*number) : otherwise;
}

Recipe ReadRecipe(const Value& file, const Sources& sources)
{
    Recipe recipe;
    recipe.fps = WholeNumber(file, "fps", recipe.fps, 1, 240);
    for (const Value& entry : OptionalList(file, "clips")) {
        const std::string& path = As<std::string>(entry.Find("clip"), "clip");
        const std::string fileName = std::filesystem::path(path).filename();
        Recipe::Clip& clip = recipe.clips.emplace_back();
        // Without a name, the file name up to its first dot is used: moves/walk.anim.json becomes
        // walk.
        clip.name =
            entry.Find("name") ? As<std::string>(entry.Find("name"), "name") : fileName.substr(0, fileName.find('.'));
        clip.clip = AssetOf<AnimationClip>(sources.Read(path));
        // Taken from the clip at this point, because Bake later sets the clip's own wrapMode to
        // ClampForever.
        clip.wrapMode = WrapMode{WholeNumber(entry, "wrapMode", static_cast<int>(clip.clip->wrapMode), 0, 8)};
    }
    if (recipe.clips.empty())
        throw std::runtime_error("clips: one at least was expected");
    // Sorted before baking, so that baked.clips comes out in the same order and one index serves
    // both. Clips with equal hashes stay in the order of the recipe.
    std::ranges::stable_sort(recipe.clips, {}, [](const Recipe::Clip& clip) { return HashText(clip.name); });
    for (const Value& name : OptionalList(file, "attachBones"))
        recipe.attachBones.push_back(As<std::string>(&name, "attachBones"));
    for (const Value& name : OptionalList(file, "bindPoints"))
        recipe.bindPoints.push_back(As<std::string>(&name, "bindPoints"));
    return recipe;
}

Value Numbers(const Vector3& v)
{
    return List{v.x, v.y, v.z};
}

Value Numbers(const std::vector<Vector3>& vectors)
{
    List list;
    for (const Vector3& v : vectors)
        list.push_back(Numbers(v));
    return list;
}

/// Writes a baked figure as sources.
struct CrowdWriter
{
    void WriteTemplate(const Value& file)
    {
        // Has to come before the components: WriteSkins fills rowHashes, which WriteData extends
        // and writes.
        const Value level = Record{{"skinnedMeshRenderer", WriteSkins()}};
        List components{Record{{"class", "AnimationInstancing"},
                               {"animationData", WriteData(WholeNumber(file, "bonePerVertex", 4, 1, 4))},
                               {"lodInfo", List(1, level)}}};
        // Each bind point becomes an empty child of the template, and the component below refers
        // to it by name. Without bind points, neither that component nor bind_points.json is
        // written.
        List children, points;
        for (const std::string& name : recipe.bindPoints) {
            children.push_back(Record{{"name", name}});
            points.push_back(Record{{"object", name}});
        }
        if (!points.empty()) {
            components.push_back(Record{
                {"class", "InstancingBindpointEffect"}, {"data", WriteBindPoints()}, {"bindPointsTrans", points}});
        }
        // The recipe's own components are passed on unchanged, after the generated ones.
        std::ranges::copy(OptionalList(file, "components"), std::back_inserter(components));
        // The name is the last part of `into`, so crowds/soldier gives soldier. The baked matrices
        // are relative to the top object and don't contain its scale, so the template has to carry
        // it.
        const Value root = Record{{"name", std::filesystem::path(into).filename().string()},
                                  {"scale", Numbers(figure.Root().Transform().LocalScale())},
                                  {"components", components},
                                  {"children", children}};
        Write(".prefab.json", WriteJson(Record{{"objects", List(1, root)}}));
    }

    List WriteSkins()
    {
        List renderers;
        for (const Figure::Skin& skin : figure.Skins()) {
            // renderers grows only at the end of the loop, so its size is the number of the
            // current skin here and where the bounds are picked below.
            const std::string name = "skin" + std::to_string(renderers.size());
            List materials, hashes;
            // A copy, because the shader is replaced while the figure keeps the source as it was
            // read. A material without a shader field stays without one.
            for (Value material : skin.materialSources) {
                for (Value::Entry& field : std::get<Record>(material.data)) {
                    if (field.name == "shader")
                        field.value = "Crowd";
                }
                const std::string path = "/" + name + "_" + std::to_string(materials.size()) + ".mat.json";
                materials.push_back(Write(path, WriteJson(material)));
            }
            // Skins may bind the same bone in different poses, so each has rows of its own.
            for (std::size_t i = 0; i < skin.bones.size(); ++i)
                hashes.push_back(HashText(name + "/" + std::to_string(i)));
            // AddFrame appends its matrices in this same order, skin by skin and bone by bone, so
            // hash n belongs to row n. With skins of 20 and 30 bones, skin1/0 is row 20.
            rowHashes.insert(rowHashes.end(), hashes.begin(), hashes.end());
            const Bounds& box = baked.bounds[renderers.size()];
            renderers.push_back(
                Record{{"nameHashCode", HashText(name)},
                       {"sharedMesh", Write("/" + name + ".mesh.json", WriteJson(skin.meshSource))},
                       {"sharedMaterials", materials},
                       {"bounds", Record{{"center", Numbers(box.center)}, {"extents", Numbers(box.extents)}}},
                       {"bonesHash", hashes}});
        }
        return renderers;
    }

    List Animations() const
    {
        List list;
        for (std::size_t i = 0; i < recipe.clips.size(); ++i) {
            const Recipe::Clip& clip = recipe.clips[i];
            // animationIndex is the clip's first frame among all baked frames, and totalFrame
            // counts both ends of the clip. Clips of 31 and 16 frames start at 0 and 31.
            list.push_back(Record{{"animationName", clip.name},
                                  {"animationNameHash", HashText(clip.name)},
                                  {"totalFrame", baked.clips[i].count},
                                  {"fps", recipe.fps},
                                  {"spf", 1.0 / recipe.fps},
                                  {"animationIndex", baked.clips[i].first},
                                  {"wrapMode", static_cast<int>(clip.wrapMode)}});
        }
        return list;
    }

    /// After WriteSkins.
    Value WriteData(int bonePerVertex)
    {
        List names, hashes, rows, bindPoses;
        const Matrix identity;
        for (const std::string& name : recipe.attachBones) {
            names.push_back(name);
            hashes.push_back(HashText(name));
            // The size before the push is the row AddFrame gave this bone, since it appends these
            // bones after all skins. After 50 skin rows the first one gets row 50.
            rows.push_back(static_cast<int>(rowHashes.size()));
            rowHashes.push_back(HashText(name));
            bindPoses.push_back(List(std::begin(identity.m), std::end(identity.m)));
        }
        const Record extraBones{{"extraBone", names}, {"extraBindPose", bindPoses}};
        // The block size has to agree with Baked::Texture, which gives each frame four texels
        // across and `rows` lines down. A reader with another size would pick up matrices of other
        // frames or bones.
        const Record textures{{"boneTexture", List(1, Write("/bones.floats", baked.Texture()))},
                              {"blockWidth", 4},
                              {"blockHeight", static_cast<int>(baked.rows)}};
        const Record data{{"class", "InstanceAnimationData"},
                          {"prototype", into},
                          {"bonePerVertex", bonePerVertex},
                          {"attachBoneNameHashes", hashes},
                          {"attachBoneIndexes", rows},
                          {"allBonesNameHash", rowHashes},
                          {"animationInfo", Record{{"listAniInfo", Animations()}, {"extraBoneInfo", extraBones}}},
                          {"animationTextureData", textures}};
        return Write("/animations.json", WriteJson(data));
    }

    Value WriteBindPoints() const
    {
        List points, starts;
        for (std::size_t i = 0; i < recipe.bindPoints.size(); ++i) {
            points.push_back(Record{{"bindPointName", recipe.bindPoints[i]},
                                    {"poses", Numbers(baked.bindPoints[i].positions)},
                                    {"dirs", Numbers(baked.bindPoints[i].angles)}});
        }
        // The tracks run through the frames of all clips without a break, so these starts tell
        // where the poses of each clip begin.
        for (const Baked::Span& clip : baked.clips)
            starts.push_back(clip.first);
        const Record data{
            {"class", "InstancingBindpointEffectData"}, {"bpInfos", points}, {"animationStartIndex", starts}};
        return Write("/bind_points.json", WriteJson(data));
    }

    /// Returns the reference to it.
    Value Write(const std::string& ending, std::string_view bytes) const
    {
        // The ending is appended as text. With crowds/soldier as `into`, "/bones.floats" lands in
        // the folder soldier and ".prefab.json" beside it. Joined with the / operator instead, an
        // ending that starts with a slash would replace the folder before it.
        const std::filesystem::path path = out / (into + ending);
        Folder::Create(path.parent_path());
        File::Write(path, bytes);
        return Record{{"asset", into + ending}};
    }

    // These refer to locals of BakeCrowd, which outlive the writer. BakeCrowd fills the members by
    // position, so their order matters.
    const Figure& figure;
    const Recipe& recipe;
    const Baked& baked;
    std::filesystem::path out;
    std::string into;
    // One hash for each row of the texture, in row order: first those of the skins, then those of
    // attachBones.
    List rowHashes{};
};

// The try block spans the whole function. Its locals are gone in the handler, but the parameter
// still exists there and supplies the recipe's path for the message.
void BakeCrowd(Command::Arguments arguments)
try {
    for (auto describe : {DescribeCore, DescribeAssets, DescribeRender, DescribeAnimation})
        describe(Registry::Instance());
    const Value file = ParseJson(File::ReadAll(arguments.front()));
    // What lies between the recipe and OUT: of four arguments, the second and third.
    const Sources sources{arguments.subspan(1, arguments.size() - 2)};
    Figure figure(sources.Read(As<std::string>(file.Find("figure"), "figure")), sources);
    const Recipe recipe = ReadRecipe(file, sources);
    const Baked baked = Bake(figure, recipe);
    CrowdWriter{figure, recipe, baked, arguments.back(), As<std::string>(file.Find("into"), "into")}.WriteTemplate(
        file);
} catch (const std::exception& error) {
    throw std::runtime_error(arguments.front() + ": " + error.what());
}

const Command
    bakeCrowd("crowd", "RECIPE FOLDER... OUT",
              "bakes the clips of a skinned figure among the sources below FOLDER into a bone texture, and writes\n"
              "the sources of a crowd figure below the folder OUT.",
              BakeCrowd);

}   // namespace

}   // namespace crowd
