/*
 * Keeps an inactive object where an effect will appear and makes live copies of the effect there.
 * Values flow both ways: a record's numbers place the object, an editor may move it, and
 * SetPosition writes its place back into the record. Copies take their parent and local place from
 * the placeholder, so it has to exist before one can be made. PlaceholderAct keeps handles to its
 * copies, to destroy them together.
 */
#include "skills/authoring/acts/placeholder.h"

#include "effects/pool/fx_lod.h"
#include "engine/render/cameras/camera.h"
#include "skills/authoring/skill_helper.h"
#include "skills/authoring/usable_numbers.h"

namespace skills {

namespace {

void PlaceLocally(Transform& transform, const Vector3& position, const Vector3& rotation, const Vector3& scale)
{
    transform.SetLocalPosition(UsableOr(position));
    transform.SetLocalEulerAngles(UsableOr(rotation));
    transform.SetLocalScale(UsableOr(scale, Vector3::One()));
}

/// Leaves angles that mean this rotation as the designer wrote them: -90 doesn't become 270.00003.
void StoreRotation(const Quaternion& rotation, Vector3& degrees)
{
    // The vector part of the turn between both rotations has the length of the sine of half its
    // angle, so 1e-5 allows about 0.001 degrees. A stored -90 against an actual 270 gives a length
    // near 0 and stays -90.
    const Quaternion stored = Quaternion::Euler(UsableOr(degrees));
    const Quaternion turn = Inverse(stored) * rotation;
    if (Vector3{turn.x, turn.y, turn.z}.Length() > 1e-5f)
        degrees = rotation.EulerAngles();
}

void StoreLength(float length, float& stored)
{
    // Negated so that a stored NaN, which fails every comparison, gets replaced. A stored 1.5
    // stays for a length of 1.50004, which is only 0.00004 away.
    if (!(std::abs(length - stored) < 1e-4f))
        stored = length;
}

}   // namespace

EffectTemplate EffectTemplate::Load(std::string name)
{
    StoredObject object = SkillHelper::Load<Template>(name);
    return {std::move(name), std::move(object)};
}

void SkillActTempInstance::CreateTempInstance(EffectTemplate prefab, Transform* parent, const Vector3& position,
                                              const Vector3& rotation, const Vector3& scale)
{
    // Comes before the test of the template, so the old placeholder goes even when no new one can
    // be made.
    Destroy();
    m_prefab = std::move(prefab);
    if (!m_prefab)
        return;
    // Takes only the template's name; the content arrives with GetCopyInstance.
    Instance = &GameObject::Create(m_prefab.object->Name(), parent ? &parent->Object() : nullptr);
    PlaceLocally(Instance->Transform(), position, rotation, scale);
    Instance->SetActive(false);
}

void SkillActTempInstance::CreateTempInstance(EffectTemplate prefab, const PlayerEntity& actor,
                                              const SkillEffectData& data)
{
    CreateTempInstance(std::move(prefab), actor.GetPlayerBindPoint(data.BindPoint), data.Position, data.Rotation,
                       data.Scale);
}

void SkillActTempInstance::CreateTempInstance(EffectTemplate prefab, const PlayerEntity& actor, const Vector3& offset,
                                              const Vector3& rotation)
{
    // Only x and z count, so the placeholder stands at the actor's own height: an offset of (2, 5,
    // 3) means 2 to the right and 3 ahead.
    const Vector3 position = actor.GetPos() + actor.GetRight() * offset.x + actor.GetForward() * offset.z;
    // The actor's rotation is the right-hand factor. SetPosition multiplies by its inverse on that
    // same side to get the record's rotation back, so both must change together.
    const Quaternion turned = Quaternion::Euler(UsableOr(rotation)) * actor.GetRotation();
    CreateTempInstance(std::move(prefab), nullptr, position, turned.EulerAngles(), Vector3::One());
}

void SkillActTempInstance::CreateCameraTempInstance(EffectTemplate prefab, const SkillEffectData& data)
{
    const Camera* camera = Camera::Main();
    CreateTempInstance(std::move(prefab), camera ? &camera->Transform() : nullptr, data.Position, data.Rotation,
                       data.Scale);
}

void SkillActTempInstance::SetBindPoint(const std::string& name, const PlayerEntity& actor, SkillEffectData& data)
{
    // The name is stored before the checks below, so the record changes even if the actor lacks
    // that bind point or there is no placeholder.
    if (std::exchange(data.BindPoint, name) == name)
        return;
    Transform* bindPoint = actor.GetPlayerBindPoint(name);
    // The last test keeps the placeholder from becoming its own parent.
    if (!Instance || !bindPoint || bindPoint == &Instance->Transform())
        return;
    Instance->Transform().SetParent(bindPoint, false);
    // Applies the record's numbers below the new parent; a move that wasn't written back with
    // SetPosition is lost here.
    PlaceLocally(Instance->Transform(), data.Position, data.Rotation, data.Scale);
    Instance->SetActive(false);
}

GameObject* SkillActTempInstance::GetCopyInstance(bool low) const
{
    if (!Instance || !m_prefab)
        return nullptr;
    // When no low variant loads, the normal template is copied instead.
    const EffectTemplate variant = EffectTemplate::Load(low ? SkillHelper::GetLowEfeectName(m_prefab.name) : "");
    const Handle<GameObject> copy = &Instantiate(*(variant ? variant : m_prefab).object, Instance->Parent());
    if (copy && Instance) {
        // Local values are enough, because the copy was made below the placeholder's own parent.
        const Transform& place = Instance->Transform();
        copy->Transform().SetLocalPosition(place.LocalPosition());
        copy->Transform().SetLocalRotation(place.LocalRotation());
        copy->Transform().SetLocalScale(place.LocalScale());
        copy->SetActive(true);
    }
    return copy.Get();
}

void SkillActTempInstance::SetPosition(SkillEffectData& data) const
{
    if (!Instance)
        return;
    const Transform& place = Instance->Transform();
    data.Position = place.LocalPosition();
    StoreRotation(place.LocalRotation(), data.Rotation);
    data.Scale = place.LocalScale();
}

void SkillActTempInstance::SetPosition(const PlayerEntity& actor, Vector3& offset, Vector3& rotation) const
{
    if (!Instance)
        return;
    // Undoes the placement by offset: the way from the actor, projected on its right and forward
    // directions, gives x and z. The height is dropped and offset.y stays untouched.
    const Vector3 way = Instance->Position() - actor.GetPos();
    StoreLength(Dot(way, actor.GetRight()), offset.x);
    StoreLength(Dot(way, actor.GetForward()), offset.z);
    StoreRotation(Instance->Transform().Rotation() * Inverse(actor.GetRotation()), rotation);
}

void SkillActTempInstance::Destroy()
{
    engine::Destroy(std::exchange(Instance, nullptr).Get());
}

void PlaceholderAct::Describe(ClassRecord<PlaceholderAct>& c)
{
    c.Parent<SkillActComponent>();
    c.Property("TempInstance", [](PlaceholderAct& self) { return self.TempInstance.Instance; });
    c.Property("Instances", [](PlaceholderAct& self) {
        // Copies that were destroyed elsewhere leave null handles, which go before the list is
        // handed out.
        std::erase(self.m_copies, nullptr);
        return self.m_copies;
    });
    c.Method("CreateTempInstance", &PlaceholderAct::CreateTempInstance);
}

void PlaceholderAct::Destroy()
{
    DestroyCopies();
    TempInstance.Destroy();
}

GameObject* PlaceholderAct::MakeCopy(bool byLevel)
{
    GameObject* copy = TempInstance.GetCopyInstance(byLevel && m_effectLevel == 1);
    if (copy)
        m_copies.push_back(copy);
    return copy;
}

void PlaceholderAct::DestroyCopies()
{
    for (const Handle<GameObject>& copy : m_copies)
        engine::Destroy(copy.Get());
    m_copies.clear();
}

void PlaceholderAct::ApplyEffectLevel(GameObject& copy) const
{
    // Templates without this component look the same at every effect level.
    if (auto* lod = copy.Get<effects::FxLOD>())
        lod->TurnEnable(true, m_effectLevel);
}

}   // namespace skills
