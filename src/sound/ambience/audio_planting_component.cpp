/*
 * Tests whether a point lies in the zone, posts its start and stop events, and keeps a debug
 * drawing of its shape. The play flag lets a caller repeat MakeEventPlay or MakeEventStop at each
 * check, since just a change of the flag posts anything. Setters mark the drawing as dirty, and
 * the next Update rebuilds it, so several changes in one frame cost one redraw.
 */
#include "sound/ambience/audio_planting_component.h"

#include "engine/physics/colliders.h"
#include "engine/render/facing/line_renderer.h"
#include "foundation/maths/vector_extension.h"
#include "sound/events/sound_bank_manager.h"
#include "sound/events/sound_event_extend.h"

namespace sound {

using foundation::FloatExtension;

void AudioPlantingComponent::Describe(ClassRecord<AudioPlantingComponent>& c)
{
    using Z = AudioPlantingComponent;
    c.Field("eventStartName", &Z::eventStartName);
    c.Field("eventStopName", &Z::eventStopName);
    c.Field("RTPC", &Z::RTPC);
    c.Field("cameraDisInfluence", &Z::cameraDisInfluence);
    // These go through the setters, so that a value written by a script also marks the drawing as
    // dirty.
    c.Property("is3D", &Z::Is3D, &Z::SetIs3D);
    c.Property("shapeType", &Z::Shape, &Z::SetShape);
    c.Property("radius", &Z::Radius, &Z::SetRadius);
    c.Property("length", &Z::Length, &Z::SetLength);
    c.Property("width", &Z::Width, &Z::SetWidth);
    c.Property("height", &Z::Height, &Z::SetHeight);
    c.Property("EventIsPlay", &Z::EventIsPlay);
    c.Method("SetRTPCValue", &Z::SetRTPCValue);
    c.Method("MakeEventPlay", &Z::MakeEventPlay);
    c.Method("MakeEventStop", &Z::MakeEventStop);
    c.Method("SwitchDebugMode", &Z::SwitchDebugMode);
    c.Method("ForceUpdateDebugRangeShowerInEditorMode", &Z::ForceUpdateDebugRangeShowerInEditorMode);
}

void AudioPlantingComponent::Update(float)
{
    // The outline's points are world positions and don't follow the object by themselves. The
    // dirty mark counts outside debug mode too, as switching that off must remove the drawing.
    const bool hasMoved = m_bDebugMode && !foundation::Vector3Extension::IsEqual(Transform().Position(), m_stPrePos);
    if (hasMoved || m_bDebugShowerIsDirty)
        ForceUpdateDebugRangeShowerInEditorMode();
}

bool AudioPlantingComponent::Contains(const Vector3& position) const
{
    // The small tolerance keeps a point on the border inside despite rounding.
    const auto isWithin = [](float distance, float limit) { return distance - limit <= foundation::EPS::NORMAL; };
    if (m_shapeType == ShapeType::Cube) {
        // In local space the box turns and scales with its object: a width of 4 accepts local x
        // from -2 to 2.
        const Vector3 local = Transform().InverseTransformPoint(position);
        return isWithin(std::abs(local.x), m_width / 2) && isWithin(std::abs(local.z), m_length / 2);
    }
    const Vector3 offset = position - Transform().Position();
    return m_shapeType == ShapeType::Circle && isWithin(Vector2{offset.x, offset.z}.Length(), m_radius);
}

void AudioPlantingComponent::MakeEventPlay()
{
    // The flag is set even when there is no start event, so a later MakeEventStop still posts the
    // stop event.
    if (std::exchange(m_bEventIsPlay, true) || eventStartName.empty())
        return;
    auto& emitter = Object().GetOrAdd<SoundEventExtend>();
    emitter.SetEventName(eventStartName);
    emitter.isAutoBank = true;
    emitter.isAutoMgr = false;
    emitter.HandleEvent(Object());
}

void AudioPlantingComponent::MakeEventStop()
{
    if (!std::exchange(m_bEventIsPlay, false) || eventStopName.empty())
        return;
    // The stop event goes straight to the engine and not through the emitter, so the bank manager
    // is initialised here first.
    SoundBankManager::Initialize();
    SoundEngine::Post(eventStopName, Object());
}

void AudioPlantingComponent::SetRTPCValue(float val)
{
    SoundEngine::SetParameter(RTPC, val, &Object());
}

void AudioPlantingComponent::Resize(float& size, float value)
{
    // Stores the new value and compares the old one with it. A change within the tolerance is kept
    // but causes no redraw, and an earlier mark stays set.
    m_bDebugShowerIsDirty |= !FloatExtension::IsEqual(std::exchange(size, value), value);
}

void AudioPlantingComponent::ForceUpdateDebugRangeShowerInEditorMode()
{
    m_bDebugShowerIsDirty = false;
    m_stPrePos = Transform().Position();
    const bool isDrawn = m_bDebugMode && (m_shapeType == ShapeType::Cube || m_shapeType == ShapeType::Circle);
    // What no longer fits goes before its replacement comes: a drawn zone switched from 3D to 2D
    // loses its collider here and then gets a line. When nothing is to be drawn, both go.
    if (!isDrawn || m_is3D)
        DestroyNow(m_stDebugLineDrawer.Get());
    if (!isDrawn || !m_is3D)
        DestroyNow(m_stDebugCollider.Get());
    if (isDrawn)
        m_is3D ? ShowCollider() : ShowOutline();
}

template <class T>
T& AudioPlantingComponent::DebugCollider()
{
    // The cast gives null for a missing collider as well as for one of the other shape, so both
    // cases end in a new one. It also makes the static cast below valid.
    if (!dynamic_cast<T*>(m_stDebugCollider.Get())) {
        DestroyNow(m_stDebugCollider.Get());
        m_stDebugCollider = &Object().GetOrAdd<T>();
    }
    m_stDebugCollider->SetCenter({});
    return static_cast<T&>(*m_stDebugCollider);
}

void AudioPlantingComponent::ShowCollider()
{
    if (m_shapeType == ShapeType::Cube)
        DebugCollider<BoxCollider>().SetSize({m_width, m_height, m_length});
    else
        DebugCollider<SphereCollider>().SetRadius(m_radius);
}

void AudioPlantingComponent::ShowOutline()
{
    if (!m_stDebugLineDrawer) {
        m_stDebugLineDrawer = &Object().GetOrAdd<LineRenderer>();
        const AssetRef<Material> red = Make<Material>(Shader::Find("Unlit/Color"));
        red->SetMainColor({1, 0, 0, 1});
        m_stDebugLineDrawer->SetSharedMaterial(red);
        m_stDebugLineDrawer->startWidth = m_stDebugLineDrawer->endWidth = 0.02f;
    }
    std::vector<Vector3>& points = m_stDebugLineDrawer->positions;
    if (m_shapeType == ShapeType::Cube) {
        const float x = m_width / 2, z = m_length / 2;
        // The fifth point repeats the first to close the outline.
        points = {{-x, 0, z}, {x, 0, z}, {x, 0, -z}, {-x, 0, -z}, {-x, 0, z}};
    } else {
        points.clear();
        // Steps of 2 degrees with both ends included give 181 points, the last of which falls on
        // the first and closes the circle.
        for (int degrees = 0; degrees <= 360; degrees += 2) {
            const float angle = static_cast<float>(degrees) * DegToRad;
            points.push_back({m_radius * std::sin(angle), 0, m_radius * std::cos(angle)});
        }
    }
    for (Vector3& point : points)
        point = Transform().TransformPoint(point);
}

}   // namespace sound
