/*
 * Jolts a model that is hit, and lets an editor show the same jolt at a chosen time.
 * RoleShakeMotion computes the pose from the time, the strengths and a remembered resting pose.
 * RoleShaker lets the time run in Update and puts the hud back after each pose;
 * RoleShakerEditorMgr sets the time directly. The resting pose has to be remembered before the
 * first Pose, as each pose is built on it and not on the present one.
 */
#include "world/camera/effects/role_shaker.h"

#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "script/known_object.h"
#include "world/camera/camera_maths.h"

namespace world {

// Leaves the resting pose alone, so a shake that interrupts another still ends where the model
// first stood.
void RoleShakeMotion::Restart(float duration, float scaleStrength, float offsetStrength, float rotateTimes)
{
    _duration = duration;
    _scaleStrength = scaleStrength;
    _offsetStrength = offsetStrength;
    _rotateTimes = rotateTimes;
    _time = 0;
}

void RoleShakeMotion::RememberRest(const engine::Transform& model)
{
    _oriScale = model.LocalScale();
    _oriPos = model.LocalPosition();
}

void RoleShakeMotion::PutToRest(engine::Transform& model) const
{
    model.SetLocalScale(_oriScale);
    model.SetLocalPosition(_oriPos);
}

bool RoleShakeMotion::Pose(engine::Transform& model)
{
    // At time 0 a duration of 0 ends here, before the division by it. The negation also catches
    // values that are not numbers.
    if (!(_time < _duration)) {
        _time = _duration;
        PutToRest(model);
        return false;
    }
    constexpr float pi = std::numbers::pi_v<float>;
    const float u = _time / _duration;
    // With a strength of 0.01 the size goes from 1.01 at u = 0 to 1.005 near u = 1, and the
    // resting pose then removes the rest.
    const float size = 1 + _scaleStrength / 2 * (1 + std::cos(pi * u / 2));
    const float angle = 2 * pi * u * _rotateTimes;
    // Halfway through, with 3 turns and a strength of 0.05, the angle is one and a half turns and
    // the radius 0.025, so the offset is -0.025 along x.
    Vector3 offset = Vector3{std::cos(angle), 0, std::sin(angle)} * (_offsetStrength * (1 - u));
    // The circle lies in the world's horizontal plane, but the position set below is local to the
    // parent.
    if (const engine::Transform* parent = model.Parent())
        offset = parent->InverseTransformVector(offset);
    // A size or offset that isn't finite is replaced by the resting value, so it never reaches the
    // transform.
    model.SetLocalScale(IsFinite(size) ? _oriScale * size : _oriScale);
    model.SetLocalPosition(IsFinite(offset) ? _oriPos + offset : _oriPos);
    return true;
}

void RoleShaker::Describe(ClassRecord<RoleShaker>& c)
{
    c.Field("_duration", &RoleShaker::_duration);
    c.Field("_scaleStrength", &RoleShaker::_scaleStrength);
    c.Field("_offsetStrength", &RoleShaker::_offsetStrength);
    c.Field("_rotateTimes", &RoleShaker::_rotateTimes);
    c.Method("Play", &RoleShaker::Play);
}

void RoleShaker::Created()
{
    // Stays disabled until Play, so that Update costs nothing at rest.
    SetEnabled(false);
    RememberRest(Transform());
    const engine::Transform* parent = Transform().Parent();
    if (!parent) {
        Log::Warning("必须要有父物体");
        return Destroy(this);
    }
    _hud = Transform().Find("hud");
    if (!_hud)
        return Log::Warning("没有hud挂点," + Object().Name());
    // The offset and the parent's scale belong together: PlaceHud uses their ratio to follow later
    // changes of scale.
    _hudRePos = _hud->Position() - parent->Position();
    _hudScale = parent->LossyScale().y;
}

void RoleShaker::Play(float duration, float scaleStrength, float offsetStrength, float rotateTimes)
{
    // Created may have condemned this component for want of a parent, and a caller can still hold
    // it.
    if (Scene::IsDestroyPending(*this))
        return;
    Restart(duration, scaleStrength, offsetStrength, rotateTimes);
    SetEnabled(true);
}

void RoleShaker::Update(float dt)
{
    // The pose comes before the time advances, so the first frame shows the start of the jolt. On
    // the last one Pose has already restored the rest.
    if (Pose(Transform()))
        _time += dt;
    else
        SetEnabled(false);
    // Runs after the pose, also on the last frame, because the hud is a child of the model and
    // moves with it.
    PlaceHud();
}

void RoleShaker::PlaceHud()
{
    const engine::Transform* parent = Transform().Parent();
    if (!_hud || !parent)
        return;
    // A hud 2 units up, remembered at scale 1, goes to 4 units when the parent's scale is 2. A
    // remembered scale of 0 leaves the offset unscaled.
    const float ratio = _hudScale != 0 ? parent->LossyScale().y / _hudScale : 1;
    Place(*_hud, parent->Position() + _hudRePos * ratio);
}

RoleShakerEditorMgr& RoleShakerEditorMgr::Instance()
{
    if (!m_pInstance)
        m_pInstance = std::make_unique<RoleShakerEditorMgr>();
    return *m_pInstance;
}

void RoleShakerEditorMgr::SetData(GameObject* player, float duration, float scaleStrength, float offsetStrength,
                                  float rotateTimes)
{
    _player = player;
    Restart(duration, scaleStrength, offsetStrength, rotateTimes);
    Prepare();
}

void RoleShakerEditorMgr::Prepare()
{
    // A null player empties the handle, and SetTimeAt and Update then do nothing.
    transform = _player ? &_player->Transform() : nullptr;
    if (transform)
        RememberRest(*transform);
}

void RoleShakerEditorMgr::SetTimeAt(float nowTimeVal)
{
    if (!transform)
        return;
    if (nowTimeVal > _duration)
        return PutToRest(*transform);
    _time = nowTimeVal;
    Update(0);
}

void RoleShakerEditorMgr::Update(float)
{
    if (transform)
        Pose(*transform);
}

namespace {

void AddRoleShake(Arguments& in, Results&)
{
    // Adding the component ahead of the first shake fixes the resting pose at this moment.
    if (auto* obj = script::KnownObject<GameObject>(in, 1))
        obj->GetOrAdd<RoleShaker>();
}

void PlayRoleShake(Arguments& in, Results&)
{
    // Arguments 2 to 5 are duration, scale strength, offset strength and turns, in the order that
    // Play takes them.
    const auto number = [&](int position) { return Marshal<float>::Read(in, position); };
    if (auto* obj = script::KnownObject<GameObject>(in, 1))
        obj->GetOrAdd<RoleShaker>().Play(number(2), number(3), number(4), number(5));
}

}   // namespace

void DescribeRoleShake(script::ScriptRegistry& r)
{
    r.Class<RoleShaker>();
    r.Table("GameUtil").Function("AddRoleShake", AddRoleShake).Function("PlayRoleShake", PlayRoleShake);
}

}   // namespace world
