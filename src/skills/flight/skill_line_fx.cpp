/*
 * Keeps a line effect stretched between two scene objects that may move. Play stores the ends and
 * shows the object, Update lays it anew each frame through Stretch, and Stop ends it, called by a
 * script or when the life time is over. ChangeTarget swaps the far end in between.
 */
#include "skills/flight/skill_line_fx.h"

#include "foundation/maths/vector_extension.h"
#include "foundation/movement/placing.h"

namespace skills {

void Stretch(Transform& transform, const Vector3& start, const Vector3& way)
{
    const float length = way.Length();
    // Nothing is changed for such a way, so the line keeps its last good pose.
    if (!IsFinite(length))
        return;
    foundation::Place(transform, start);
    transform.SetLocalScale({1, 1, length});
    if (!foundation::Vector3Extension::IsZero(way))
        transform.SetForward(way);
}

void SkillLineFx::Describe(ClassRecord<SkillLineFx>& c)
{
    c.Method("Play", &SkillLineFx::Play);
    c.Method("ChangeTarget", &SkillLineFx::ChangeTarget);
    c.Method("Stop", &SkillLineFx::Stop);
}

void SkillLineFx::Play(GameObject* start, GameObject* end, float lifeTime, const Vector3& offset,
                       script::LUACALLBACKFUNC callback)
{
    // With an end missing, the earlier ends, callback and life time stay as they were.
    if (start && end) {
        m_start = &start->Transform();
        m_end = &end->Transform();
        m_callback = std::move(callback);
        m_offset = offset;
        m_lifeTime = lifeTime;
    }
    Object().SetActive(start && end);
}

void SkillLineFx::ChangeTarget(GameObject* end)
{
    if (end)
        m_end = &end->Transform();
    Object().SetActive(end != nullptr);
}

void SkillLineFx::Stop()
{
    // The component is disabled and given up for destruction before the script runs, so the
    // callback finds it already stopped.
    SetEnabled(false);
    Destroy(this);
    m_callback.CallOnce();
}

void SkillLineFx::Update(float dt)
{
    if (m_start && m_end) {
        const Vector3 start = m_start->Position();
        // The way leaves the offset out, so both ends shift alike and the line stays parallel to
        // the one between the objects.
        Stretch(Transform(), start + m_start->Rotation() * m_offset, m_end->Position() - start);
    }
    // Counts on even when an end has gone, so a line with a life time still stops.
    m_time += dt;
    if (m_lifeTime > 0 && m_lifeTime <= m_time)
        Stop();
}

}   // namespace skills
