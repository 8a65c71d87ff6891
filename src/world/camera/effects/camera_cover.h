#pragma once

#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/material_loan.h"

namespace world {

using namespace engine;

class MainCamera;

/// On an object that may hide the player: makes its renderer as transparent as the alpha of its materials' colour says.
class CameraCoverTransparent final : public Component
{
public:
    static void Describe(ClassRecord<CameraCoverTransparent>&) {}

    void SetTransparent(bool isTransparent);
    static void SetMaterialRenderingMode(std::span<const AssetRef<Material>> materials, bool isTransparent);

private:
    /// Takes the renderer's own materials. A copy of the object would else share them, and turn transparent with it.
    void Start() override;

    MaterialLoan m_loan;   // of the transparent set-up
    bool _inTransparent = false;
};

/// On the camera: every tenth frame, makes transparent what lies along its view within the follow distance.
class CameraCoverCheck final : public Component
{
public:
    static void Describe(ClassRecord<CameraCoverCheck>& c);

    int layerMask = LayerMask(Layers::Terrain, Layers::Building);

private:
    void Start() override;
    void Update(float dt) override;

    std::array<RaycastHit, 5> results;
    Handle<Camera> mainCamera;
    std::weak_ptr<MainCamera> m_rig;   // its follow controller tells the distance
    std::vector<Handle<CameraCoverTransparent>> transparentObjs;
};

/// On the collider of a structure that a player built: lights the rims of all renderers on and below its parent, while
/// the mouse points at an object of its name, and in a pulse while the structure is being created.
class CameraCoverOutline final : public Component
{
public:
    static void Describe(ClassRecord<CameraCoverOutline>& c);

    /// Switching it off puts the rim out, also under the mouse.
    void SetCreateEffect(bool isCreateEffect);
    void UpdateEffect(bool isCreateEffect);
    /// Leaves the rim's power as it is.
    void SetOutLineMode(bool isOutline);

    /// From a name of one list to that at the same place of the other; "" for an unknown one.
    std::string GetOutLineShaderName(std::string_view shaderName) const;
    std::string GetShaderName(std::string_view outlineShaderName) const;

    std::vector<std::string> ShaderStrArray{"E3D/Kel7P-Hero/Actor-CST-N-Spm", "E3D/Kel7P-Hero/Actor-CST-N-Spm-Glow"};
    std::vector<std::string> OutlineShaderStrArray{"E3D/Kel7P-Hero/Actor-CST-N-Spm-outline",
                                                   "E3D/Kel7P-Hero/Actor-CST-N-Spm-Glow-outline"};
    float _defalutPower = 2;   // of the rim at rest, and the top of the pulse; a higher one is narrower

private:
    void Start() override;
    void Update(float dt) override;
    bool IsPointedAt(const Camera& camera);
    void Pulse(float dt);
    template <class F>
    void ForEachMaterial(F change);

    std::array<RaycastHit, 5> results;
    std::vector<Handle<Renderer>> renderArray;
    bool _inHitState = false;
    bool _createEffect = false;
    float _lightPower = 0;
    bool _isAdd = true;   // the pulse rises
};

}   // namespace world
