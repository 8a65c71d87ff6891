// make_figure FOLDER PREVIEWS UNBAKED: writes templates, meshes, materials and clips of the adventurer and the puppets
// below FOLDER/models, the actors of the skill sandbox into PREVIEWS, and the spectators for `pack crowd` into UNBAKED.

#include "engine/assets/json.h"
#include "engine/assets/picture.h"
#include "engine/files/file.h"
#include "engine/maths/hash.h"
#include "figure.h"

#include <algorithm>
#include <cstdio>

namespace figure {

const std::vector<Bone>& Skeleton()
{
    // Built on the first call and kept, so references and iterators into it stay valid; BoneIndex
    // compares iterators from separate calls.
    static const std::vector<Bone> skeleton = [] {
        // No clip moves the first two: a blow jolts the frame, while its "hud" stays in place.
        std::vector<Bone> bones = {
            {"frame", "", {}},                     {"hud", "frame", {0, 2, 0}},
            {"hips", "frame", {0, 0.88f, 0}},      {"spine", "hips", {0, 0.98f, 0}},
            {"chest", "spine", {0, 1.14f, 0}},     {"neck", "chest", {0, 1.35f, 0}},
            {"head", "neck", {0, 1.43f, 0}},       {"ponytail", "head", {0, 1.68f, -0.17f}},
            {"cape", "chest", {0, 1.33f, -0.12f}}, {"cape_hem", "cape", {0, 0.98f, -0.2f}},
        };
        // The left limbs come first as a block, then the right: arm_l has index 10, arm_r 17.
        // Within a block each bone follows its parent.
        for (const auto& [side, x] : {std::pair<std::string, float>{"_l", -1}, {"_r", 1}}) {
            bones.push_back({"arm" + side, "chest", {0.23f * x, 1.29f, 0}});
            bones.push_back({"forearm" + side, "arm" + side, {0.26f * x, 1.07f, 0}});
            bones.push_back({"hand" + side, "forearm" + side, {0.27f * x, 0.87f, 0}});
            bones.push_back({"weaponbone" + side, "hand" + side, {0.27f * x, 0.82f, 0}});
            bones.push_back({"thigh" + side, "hips", {0.095f * x, 0.84f, 0}});
            bones.push_back({"calf" + side, "thigh" + side, {0.1f * x, 0.47f, 0}});
            bones.push_back({"foot" + side, "calf" + side, {0.1f * x, 0.1f, 0}});
        }
        return bones;
    }();
    return skeleton;
}

// The index is the place in Skeleton(). Meshes store it in their weights, so bind poses and the
// renderer's list of bones must keep the same order.
int BoneIndex(const std::string& name)
{
    auto found = std::ranges::find(Skeleton(), name, &Bone::name);
    if (found == Skeleton().end())
        throw std::invalid_argument("there is no bone " + name);
    return static_cast<int>(found - Skeleton().begin());
}

Vector3 LocalPosition(const Bone& bone)
{
    // Subtracting is enough because no bone is turned at rest: the spine at 0.98 lies 0.1 above
    // the hips at 0.88.
    return bone.parent.empty() ? bone.position : bone.position - Skeleton()[BoneIndex(bone.parent)].position;
}

Value WriteSource(const std::string& folder, const std::string& path, const Value& source)
{
    // `path` needs a slash: what precedes the last one is the folder to create. The returned
    // reference holds only `path`, so it stays the same wherever `folder` lies.
    Folder::Create(folder + "/" + path.substr(0, path.rfind('/')));
    File::Write(folder + "/" + path, WriteJson(source));
    return Value::Record{{"asset", path}};
}

namespace {

using List = Value::List;
using Record = Value::Record;

struct Look
{
    std::string name;
    Vector3 coat, hair;   // red, green, blue
};
// The first look dresses the adventurer's template, and WritePreviews asks for "red" and "violet"
// by name.
const Look looks[] = {
    {"red", {0.72f, 0.18f, 0.2f}, {0.38f, 0.21f, 0.1f}},      {"yellow", {0.92f, 0.68f, 0.12f}, {0.13f, 0.11f, 0.13f}},
    {"blue", {0.18f, 0.38f, 0.75f}, {0.9f, 0.74f, 0.36f}},    {"green", {0.16f, 0.48f, 0.32f}, {0.72f, 0.32f, 0.12f}},
    {"violet", {0.48f, 0.26f, 0.66f}, {0.82f, 0.83f, 0.88f}}, {"white", {0.88f, 0.88f, 0.92f}, {0.2f, 0.26f, 0.46f}}};

Value ObjectNamed(const std::string& name)
{
    return Record{{"object", name}};
}

// Calls itself for the children of each bone found, and ends at bones that are nobody's parent. An
// empty name starts at the top, as the frame has no parent.
List BonesBelow(const std::string& parent)
{
    List objects;
    for (const Bone& bone : Skeleton()) {
        if (bone.parent == parent) {
            objects.push_back(Record{
                {"name", bone.name}, {"position", ToValue(LocalPosition(bone))}, {"children", BonesBelow(bone.name)}});
        }
    }
    return objects;
}

/// Returns a reference to it.
Value WritePalette(const std::string& folder, const Look& look)
{
    Picture palette{3, 1, 3, {}};
    // The order must match Dye, whose values pick the pixel. White comes last so that gear keeps
    // the colours of its vertices.
    for (const Vector3& rgb : {look.coat, look.hair, Vector3::One()}) {
        for (float channel : {rgb.x, rgb.y, rgb.z})
            palette.pixels.push_back(static_cast<std::uint8_t>(std::lround(channel * 255)));
    }
    const std::string path = "models/adventurer/" + look.name + ".png";
    // Settings beside the picture. Smaller levels would average the three neighbouring pixels and
    // mix coat, hair and white.
    WriteSource(folder, path + ".json", Record{{"mipmaps", false}});
    File::Write(folder + "/" + path, EncodePng(palette));
    return Record{{"asset", path}};
}

void WriteFigure(const std::string& folder)
{
    auto write = [&](const std::string& name, const Value& source) {
        return WriteSource(folder, "models/adventurer/" + name + ".json", source);
    };
    auto material = [&](const std::string& name, const List& values) {
        return write(name + ".mat",
                     Record{{"class", "Material"}, {"shader", "Lumen Crest/Character"}, {"values", values}});
    };

    // The renderer's bones in the skeleton's order, which the mesh's boneIndices count in.
    List bones, entries;
    for (const Bone& bone : Skeleton())
        bones.push_back(ObjectNamed(bone.name));
    for (const Action& action : Actions()) {
        // The clip is written while its entry is built; the entry keeps only the reference to the
        // file. Wrap mode 2 loops, 1 plays once.
        entries.push_back(Record{{"clip", write(action.name + ".anim", action.clip)},
                                 {"clipName", action.name},
                                 {"Action", action.name},
                                 {"wrapMode", action.loops ? 2 : 1}});
    }
    List materials;   // the template has the first look
    // A palette and a material are written for every look, but only the first material goes into
    // the template; the others are there to be swapped in.
    for (const Look& look : looks) {
        const Value palette = Record{{"name", "_MainTex"}, {"texture", WritePalette(folder, look)}};
        const Value own = material(look.name, List(1, palette));
        if (materials.empty())
            materials.push_back(own);
    }
    // No texture: stiff meshes have no uv, and their colours lie in the vertices. Workshop::Shown
    // names this file by its path, so the two must agree.
    material("gear", {});   // for the puppets
    const Value renderer = Record{{"class", "SkinnedMeshRenderer"},
                                  {"sharedMesh", write("body.mesh", BodyMesh())},
                                  {"sharedMaterials", materials},
                                  {"bones", bones}};
    const Value neck = Record{
        {"firstTransform", ObjectNamed("neck")}, {"lastTransform", ObjectNamed("head")}, {"maxBendingAngle", 55}};
    const List components{Record{{"class", "Animator"}}, Record{{"class", "ActionComponent"}, {"animations", entries}},
                          Record{{"class", "AnimEvent"}},
                          Record{{"class", "HeadLookController"}, {"enabled", false}, {"segments", List{neck}}}};

    // The bones form a tree below the root, and the renderer sits in an object beside it, which
    // refers to them by name.
    List children = BonesBelow("");
    children.push_back(Record{{"name", "body"}, {"components", List{renderer}}});
    const Value root = Record{{"name", "adventurer"}, {"components", components}, {"children", children}};
    write("adventurer.prefab", Record{{"objects", List{root}}});
}

/// For each look a template of a spectator, and the recipe by which `pack crowd` bakes it.
void WriteSpectators(const std::string& folder)
{
    auto write = [&](const std::string& name, const Value& source) {
        return WriteSource(folder, "models/spectators/" + name + ".json", source);
    };
    // One material serves all looks, because SpectatorMesh takes the look's colours into the mesh
    // itself.
    const List materials(1, write("plain.mat", Record{{"class", "Material"}, {"shader", "Crowd"}}));
    List bones, clips;
    for (const Bone& bone : Skeleton())
        bones.push_back(ObjectNamed(bone.name));
    for (const std::string name : {"watch", "cheer"})
        clips.push_back(Record{{"clip", "models/adventurer/" + name + ".anim.json"}, {"wrapMode", 2}});

    for (const Look& look : looks) {
        const Value renderer = Record{{"class", "SkinnedMeshRenderer"},
                                      {"sharedMesh", write(look.name + ".mesh", SpectatorMesh(look.coat, look.hair))},
                                      {"sharedMaterials", materials},
                                      {"bones", bones}};
        const Value root = Record{{"name", look.name}, {"components", List(1, renderer)}, {"children", BonesBelow("")}};
        write(look.name + ".prefab", Record{{"objects", List(1, root)}});
        // The recipe points to the template just written by the same path that `write` composes,
        // so a change to one must reach the other.
        write(look.name + ".recipe", Record{{"figure", "models/spectators/" + look.name + ".prefab.json"},
                                            {"into", "models/spectators/" + look.name},
                                            {"fps", 15},
                                            {"bonePerVertex", 1},
                                            {"clips", clips},
                                            {"attachBones", List(1, Value("weaponbone_r"))},
                                            {"components", List(1, Value(Record{{"class", "SceneAudience"}}))}});
    }
}

/// What a figure carries is tinted as the figure is, so each look has a flag of its own.
void WriteFlag(const std::string& folder, const Look& look)
{
    auto write = [&](const std::string& name, const Value& source) {
        return WriteSource(folder, "models/spectators/" + look.name + "_flag." + name + ".json", source);
    };
    const Value renderer =
        Record{{"nameHashCode", HashText(look.name + "_flag")},
               {"sharedMesh", write("mesh", FlagMesh(look.coat * 1.25f))},
               {"sharedMaterials", List(1, write("mat", Record{{"class", "Material"}, {"shader", "Crowd"}}))},
               {"bounds", Record{{"center", ToValue({0, 1.5f, 0})}, {"extents", ToValue({1, 2, 1})}}}};
    const Value level = Record{{"meshRenderer", List(1, renderer)}};
    const Value instancing = Record{{"class", "AnimationInstancing"}, {"lodInfo", List(1, level)}};
    write("prefab", Record{{"objects", List(1, Value(Record{{"name", "flag"}, {"components", List(1, instancing)}}))}});
}

}   // namespace

}   // namespace figure

int main(int count, char** arguments)
try {
    // The program's own name counts as one, so three arguments make four.
    if (count != 4)
        throw std::invalid_argument("usage: make_figure FOLDER PREVIEWS UNBAKED");
    figure::WriteFigure(arguments[1]);
    figure::WriteSpectators(arguments[3]);
    for (const figure::Look& look : figure::looks)
        figure::WriteFlag(arguments[1], look);
    figure::WritePuppets(arguments[1]);
    // Must follow WriteFigure, as it copies the adventurer's folder from what that has written.
    figure::WritePreviews(arguments[1], arguments[2]);
} catch (const std::exception& exception) {
    // Every failure below ends here, an unknown bone included: the message is printed and the exit
    // code is 1. What was written before it stays on disk.
    std::fprintf(stderr, "%s\n", exception.what());
    return 1;
}
