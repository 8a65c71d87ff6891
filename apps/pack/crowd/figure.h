#pragma once

#include "../sources.h"
#include "engine/animation/animation_clip.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/meshes/mesh.h"

namespace crowd {

using namespace engine;

/// Folders of sources that count as one.
struct Sources
{
    /// Throws when there is no such file.
    Value Read(const std::string& path) const;
    /// Of a reference {"asset": path}.
    Value Read(const Value* reference, const std::string& what) const;

    std::span<const std::string> folders;
};

/// The asset that a source describes. It must not refer to others.
template <class T>
AssetRef<T> AssetOf(const Value& source)
{
    auto asset = Make<T>();
    SetFields(ClassOf<T>(), asset.Get(), source);
    return asset;
}

/// The objects of a template, without components, and what its skinned renderers say: enough to pose it.
class Figure
{
public:
    struct Skin
    {
        std::string name;
        Value meshSource;
        std::vector<Value> materialSources;
        AssetRef<Mesh> mesh;
        std::vector<const Transform*> bones;
    };

    Figure(const Value& source, const Sources& sources);

    GameObject& Root() const { return m_objects.front().transform->Object(); }
    const std::vector<Skin>& Skins() const { return m_skins; }
    /// By its name, or its path from "/". Throws when there is none.
    const Transform& Find(const std::string& name) const;

    /// What the clip doesn't move is at rest.
    void Pose(const AnimationClip& clip, float seconds);

private:
    struct Part
    {
        Transform* transform = nullptr;
        std::string path;
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
        const Value* components = nullptr;   // while the constructor runs
    };

    void AddObject(const Value& source, GameObject* parent, const std::string& above);
    void AddSkin(const std::string& name, const Value& renderer, const Sources& sources);
    void Rest();

    std::vector<Part> m_objects;
    std::vector<Skin> m_skins;
};

}   // namespace crowd
