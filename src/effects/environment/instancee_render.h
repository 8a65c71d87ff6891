#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"

namespace effects {

using namespace engine;

/// Draws objects that don't move in place of their renderers: one instanced draw for all of a name, with the mesh and
/// the material of the first that was registered. On layer 0.
class InstanceeRender final : public Component
{
public:
    static void Describe(ClassRecord<InstanceeRender>& c);

    /// Takes the object as it stands now, and disables its renderer. Always returns false. Throws for a key that its name
    /// has already, and for an object without a mesh renderer, mesh or material.
    bool RegisterToInstnceRender(GameObject& _obj, int _id);
    /// Returns whether the object's name is known; then its renderer is enabled again.
    bool UnregisterToInstnceRender(GameObject& _obj, int _id);

private:
    struct InstanceData
    {
        AssetRef<Mesh> _mesh;
        AssetRef<Material> _mat;
        std::vector<int> keys;          // ascending
        std::vector<Matrix> _matrixs;   // of each
    };

    void Late(float dt) override;

    std::map<std::string, InstanceData> _instancerender;
};

}   // namespace effects
