/*
 * Builds a tree of objects from a figure's JSON, finds its skins and poses it for baking. Sources
 * looks up and parses the JSON files in a list of folders. The Figure constructor creates the tree
 * with AddObject, which also records each object's rest pose, and then has AddSkin load the mesh,
 * materials and bones of each skin. After that, Pose puts the tree into one moment of a clip at a
 * time.
 */
#include "figure.h"

#include "engine/assets/json.h"
#include "engine/files/file.h"

namespace crowd {

namespace {

Vector3 VectorOr(const Value* list, const Vector3& otherwise)
{
    return list ? ValueArguments(nullptr, {list, 1}).Read<Vector3>(1) : otherwise;
}

}   // namespace

Value Sources::Read(const std::string& path) const
{
    // The first folder that has the file wins, so it hides the same path in the folders after it.
    for (const std::string& folder : folders) {
        if (File::Exists(folder + "/" + path))
            return ParseJson(File::ReadAll(folder + "/" + path));
    }
    throw std::runtime_error("there is no source " + path);
}

Value Sources::Read(const Value* reference, const std::string& what) const
{
    return Read(As<std::string>(reference ? reference->Find("asset") : nullptr, what));
}

Figure::Figure(const Value& source, const Sources& sources)
{
    const auto& tops = As<Value::List>(source.Find("objects"), "the figure's objects");
    if (tops.size() != 1)
        throw std::runtime_error("the figure: one object expected at the top, found " + std::to_string(tops.size()));
    AddObject(tops.front(), nullptr, "");
    Rest();
    // Skins wait until the whole tree exists, because a bone may be an object that stands later in
    // the source.
    for (const Part& part : m_objects) {
        if (!part.components)
            continue;
        for (const Value& component : As<Value::List>(part.components, part.path + ": components")) {
            if (As<std::string>(component.Find("class"), part.path + ": class") == "SkinnedMeshRenderer")
                AddSkin(part.transform->Object().Name(), component, sources);
        }
    }
    if (m_skins.empty())
        throw std::runtime_error("the figure has no SkinnedMeshRenderer");
}

void Figure::AddObject(const Value& source, GameObject* parent, const std::string& above)
{
    GameObject& object = GameObject::Create(As<std::string>(source.Find("name"), above + ": name"), parent);
    const std::string path = above + "/" + object.Name();
    // `components` points into the source and is followed only inside the constructor, as the
    // caller's JSON may be gone afterwards. A parent is stored before its children, which decides
    // what Find meets first.
    m_objects.push_back({&object.Transform(), path, VectorOr(source.Find("position"), {}),
                         Quaternion::Euler(VectorOr(source.Find("rotation"), {})),
                         VectorOr(source.Find("scale"), Vector3::One()), source.Find("components")});
    if (const Value* children = source.Find("children")) {
        for (const Value& child : As<Value::List>(children, path + ": children"))
            AddObject(child, &object, path);
    }
}

void Figure::AddSkin(const std::string& name, const Value& renderer, const Sources& sources)
{
    Skin& skin = m_skins.emplace_back();
    skin.name = name;
    skin.meshSource = sources.Read(renderer.Find("sharedMesh"), name + ": sharedMesh");
    skin.mesh = AssetOf<Mesh>(skin.meshSource);
    for (const Value& material : As<Value::List>(renderer.Find("sharedMaterials"), name + ": sharedMaterials"))
        skin.materialSources.push_back(sources.Read(&material, name + ": a material"));
    for (const Value& bone : As<Value::List>(renderer.Find("bones"), name + ": bones"))
        skin.bones.push_back(&Find(As<std::string>(bone.Find("object"), name + ": a bone")));
    // Bake reads a bind pose for each bone by index, so these two counts have to be equal. Boxes
    // may be fewer, and the bones beyond them then add nothing to the bounds.
    if (skin.bones.size() != skin.mesh->BindPoses().size() || skin.bones.size() < skin.mesh->BoneBounds().size())
        throw std::runtime_error(name + ": its bones are not those of its mesh");
}

const Transform& Figure::Find(const std::string& name) const
{
    for (const Part& part : m_objects) {
        // A name that starts with a slash is compared with the whole path, such as /Body/Arm/Hand,
        // which tells apart objects of the same name. A bare Hand gives the first object called
        // that.
        if (name == (name.starts_with('/') ? part.path : part.transform->Object().Name()))
            return *part.transform;
    }
    throw std::runtime_error("the figure has no object " + name);
}

void Figure::Rest()
{
    for (const Part& part : m_objects) {
        part.transform->SetLocalPosition(part.position);
        part.transform->SetLocalRotation(part.rotation);
        part.transform->SetLocalScale(part.scale);
    }
}

void Figure::Pose(const AnimationClip& clip, float seconds)
{
    // A clip moves only what it animates. Without this, the other objects would keep the pose of
    // whatever was sampled before, and the result would depend on the order of the clips.
    Rest();
    clip.SampleAnimation(Root(), seconds);
}

}   // namespace crowd
