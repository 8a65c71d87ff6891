/*
 * Shows what stands in the camera's view or under the mouse by changing materials. On every tenth
 * frame CameraCoverCheck casts a ray ahead of the camera and switches the CameraCoverTransparent
 * of what it hits on, and of what it no longer hits off. CameraCoverOutline works alone: it
 * switches a rim keyword on the materials of the renderers it gathered at Start, either by a mouse
 * ray or in a pulse during creation.
 */
#include "world/camera/effects/camera_cover.h"

#include "engine/core/frame.h"
#include "engine/core/scene/subtree.h"
#include "engine/input/input.h"
#include "engine/render/shaders/surface_mode.h"
#include "world/camera/main_camera.h"

namespace world {

namespace {

// Both the pulse and the mouse check switch this one keyword, so the latest call decides whether
// the rim is lit.
constexpr std::string_view RimKeyword = "_RIM_LIGHT_ON";

bool IsCheckFrame()
{
    return Frame::Number() % 10 == 0;
}

// An unknown name gives the place from.size(), so the smaller of the two sizes rules out both that
// and a list `to` that is too short. With 2 names in `from` and 1 in `to`, the second name has
// place 1, and 1 < 1 fails, which gives "".
std::string Counterpart(const std::vector<std::string>& from, const std::vector<std::string>& to, std::string_view name)
{
    const std::size_t place = std::ranges::find(from, name) - from.begin();
    return place < std::min(from.size(), to.size()) ? to[place] : "";
}

}   // namespace

void CameraCoverTransparent::Start()
{
    if (auto* renderer = Object().Get<Renderer>())
        renderer->OwnMaterials();
}

void CameraCoverTransparent::SetTransparent(bool isTransparent)
{
    // Stores the new state and compares it with the old one. CameraCoverCheck repeats its call on
    // each check while the object stays in view, and a repeat must not start a second loan.
    if (std::exchange(_inTransparent, isTransparent) == isTransparent)
        return;
    // Ending the loan is all that switching off does: the renderer stays null then, and the loop
    // is skipped.
    m_loan.End();
    auto* renderer = isTransparent ? Object().Get<Renderer>() : nullptr;
    for (std::size_t slot = 0; renderer && slot < renderer->SharedMaterials().size(); ++slot)
        SetSurfaceMode(m_loan.On(*renderer, slot), SurfaceMode::Transparent);
}

// Changes the given materials themselves, with no loan and no record of the former mode. Empty
// entries are skipped.
void CameraCoverTransparent::SetMaterialRenderingMode(std::span<const AssetRef<Material>> materials, bool isTransparent)
{
    for (const AssetRef<Material>& material : materials) {
        if (material)
            SetSurfaceMode(*material, isTransparent ? SurfaceMode::Transparent : SurfaceMode::Opaque);
    }
}

void CameraCoverCheck::Describe(ClassRecord<CameraCoverCheck>& c)
{
    c.Field("layerMask", &CameraCoverCheck::layerMask);
}

void CameraCoverCheck::Start()
{
    // Camera and rig are looked up only here, so without either of them Update does nothing. The
    // weak pointer doesn't keep the rig alive.
    mainCamera = Camera::Main();
    if (MainCamera* rig = MainCamera::Current())
        m_rig = rig->weak_from_this();
    transparentObjs.reserve(results.size());
}

void CameraCoverCheck::Update(float)
{
    // The locked pointer holds the rig until the end of this check, since its follow distance is
    // read below.
    const std::shared_ptr<MainCamera> rig = mainCamera && IsCheckFrame() ? m_rig.lock() : nullptr;
    if (!rig)
        return;
    const engine::Transform& eye = mainCamera->Transform();
    const int count =
        Physics::RaycastAll(eye.Position(), eye.Forward(), results, rig->camMain.DefaultFollowDistance(), layerMask);
    const auto hits = std::span(results).first(count);

    // Must come before the list is cleared: it is the only record of what the last check made
    // transparent, and objects that left the view would otherwise stay so.
    for (const Handle<CameraCoverTransparent>& cover : transparentObjs) {
        // Dereferences the cover, so it may run only after the test of the handle in the condition
        // below.
        const auto isOnCover = [&](const RaycastHit& hit) { return &hit.collider->Object() == &cover->Object(); };
        if (cover && std::ranges::none_of(hits, isOnCover))
            cover->SetTransparent(false);
    }
    transparentObjs.clear();
    // An object hit on two colliders is listed twice, which does no harm, as a repeated
    // SetTransparent returns at once.
    for (const RaycastHit& hit : hits) {
        if (auto* cover = hit.collider->Object().Get<CameraCoverTransparent>()) {
            transparentObjs.push_back(cover);
            cover->SetTransparent(true);
        }
    }
}

void CameraCoverOutline::Describe(ClassRecord<CameraCoverOutline>& c)
{
    c.Field("ShaderStrArray", &CameraCoverOutline::ShaderStrArray);
    c.Field("OutlineShaderStrArray", &CameraCoverOutline::OutlineShaderStrArray);
    c.Field("_defalutPower", &CameraCoverOutline::_defalutPower);
}

void CameraCoverOutline::Start()
{
    // The list is taken once, so renderers added below the parent later aren't lit. Without a
    // parent it stays empty, and Update returns at once.
    if (const GameObject* parent = Object().Parent())
        renderArray = HandlesBelow<Renderer>(*parent, false);
}

void CameraCoverOutline::Update(float dt)
{
    // The pulse needs the time of every frame; the mouse ray is cast only on check frames.
    if (renderArray.empty() || !(_createEffect || IsCheckFrame()))
        return;
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    if (_createEffect)
        return Pulse(dt);
    // Materials are touched only when the pointer enters or leaves, not on each check.
    if (const bool isPointedAt = IsPointedAt(*camera); std::exchange(_inHitState, isPointedAt) != isPointedAt)
        SetOutLineMode(isPointedAt);
}

bool CameraCoverOutline::IsPointedAt(const Camera& camera)
{
    const Ray ray = camera.ScreenRay(Input::MousePosition());
    // The count is tested first, because results[0] may be left from an earlier cast. Comparing
    // names lets another object of the same name count as well.
    return Physics::RaycastAll(ray.origin, ray.direction, results, 500, LayerMask(Layers::SmallBuilding)) > 0 &&
           results[0].collider->Object().Name() == Object().Name();
}

// The power rises and falls in a straight line. With a top of 2 and steps of 0.1 seconds it gains
// 0.2 a step, reaches 2 after a second, and then sinks to 0.01. Clamping makes the power meet each
// limit exactly, and that turns the direction.
void CameraCoverOutline::Pulse(float dt)
{
    constexpr float lowest = 0.01f, perSecond = 2;
    if (_isAdd) {
        _lightPower = std::min(_lightPower + perSecond * dt, _defalutPower);
        _isAdd = _lightPower < _defalutPower;
    } else {
        _lightPower = std::max(_lightPower - perSecond * dt, lowest);
        _isAdd = _lightPower <= lowest;
    }
    UpdateEffect(true);
}

// Skips renderers that are gone and empty material slots, so callers can change each material
// without a test.
template <class F>
void CameraCoverOutline::ForEachMaterial(F change)
{
    for (const Handle<Renderer>& renderer : renderArray) {
        if (!renderer)
            continue;
        for (const AssetRef<Material>& material : renderer->OwnMaterials()) {
            if (material)
                change(*material);
        }
    }
}

void CameraCoverOutline::SetCreateEffect(bool isCreateEffect)
{
    // Each call starts the pulse from 0 and rising, and UpdateEffect shows it at once instead of
    // at the next Update.
    _lightPower = 0;
    _isAdd = true;
    _createEffect = isCreateEffect;
    UpdateEffect(isCreateEffect);
}

void CameraCoverOutline::UpdateEffect(bool isCreateEffect)
{
    static const ShaderName power("_RimLightPow");
    ForEachMaterial([&](Material& material) {
        material.SetKeyword(RimKeyword, isCreateEffect);
        // Switching off restores the power at rest, so that a rim lit later by the mouse doesn't
        // keep a value from the middle of the pulse.
        material.SetFloat(power, isCreateEffect ? _lightPower : _defalutPower);
    });
}

void CameraCoverOutline::SetOutLineMode(bool isOutline)
{
    ForEachMaterial([&](Material& material) { material.SetKeyword(RimKeyword, isOutline); });
}

std::string CameraCoverOutline::GetOutLineShaderName(std::string_view shaderName) const
{
    return Counterpart(ShaderStrArray, OutlineShaderStrArray, shaderName);
}

std::string CameraCoverOutline::GetShaderName(std::string_view outlineShaderName) const
{
    return Counterpart(OutlineShaderStrArray, ShaderStrArray, outlineShaderName);
}

}   // namespace world
