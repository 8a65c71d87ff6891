#pragma once

#include "engine/core/scene/game_object.h"

namespace engine {
class Collider;
class LineRenderer;
}   // namespace engine

namespace sound {

using namespace engine;

/// An ambient zone: a box or a circle on the ground whose event plays while the listener is inside. EventHostListener
/// watches those in SoundEventMan's list.
class AudioPlantingComponent final : public Component
{
public:
    enum class ShapeType
    {
        Cube,
        Circle
    };

    static void Describe(ClassRecord<AudioPlantingComponent>& c);

    /// Heights don't count; the border is inside.
    bool Contains(const Vector3& position) const;

    bool EventIsPlay() const { return m_bEventIsPlay; }
    void MakeEventPlay();
    void MakeEventStop();
    /// Sets the game parameter `RTPC` on the zone's object.
    void SetRTPCValue(float val);

    /// In 3D its parameter is the listener's distance; else 0, or see `cameraDisInfluence`.
    bool Is3D() const { return m_is3D; }
    void SetIs3D(bool is3D) { m_bDebugShowerIsDirty |= std::exchange(m_is3D, is3D) != is3D; }
    ShapeType Shape() const { return m_shapeType; }
    void SetShape(ShapeType shape) { m_bDebugShowerIsDirty |= std::exchange(m_shapeType, shape) != shape; }
    /// Of a circle, in world units.
    float Radius() const { return m_radius; }
    void SetRadius(float radius) { Resize(m_radius, radius); }
    // Of a box, along its own z, x and y. The height shows in the debug drawing only.
    float Length() const { return m_length; }
    void SetLength(float length) { Resize(m_length, length); }
    float Width() const { return m_width; }
    void SetWidth(float width) { Resize(m_width, width); }
    float Height() const { return m_height; }
    void SetHeight(float height) { Resize(m_height, height); }

    /// In debug mode a 3D zone carries a collider of its shape, and any other a red outline.
    void SwitchDebugMode(bool val) { m_bDebugShowerIsDirty |= std::exchange(m_bDebugMode, val) != val; }
    /// Redraws at once.
    void ForceUpdateDebugRangeShowerInEditorMode();

    std::string eventStartName;
    std::string eventStopName;
    std::string RTPC;
    bool cameraDisInfluence = false;   // a 2D zone's parameter follows the camera's distance when that is set

private:
    void Update(float dt) override;

    void Resize(float& size, float value);
    template <class T>
    T& DebugCollider();
    void ShowCollider();
    void ShowOutline();

    bool m_is3D = true;
    ShapeType m_shapeType = ShapeType::Circle;
    float m_radius = 0;
    float m_length = 0;
    float m_width = 0;
    float m_height = 0;
    bool m_bEventIsPlay = false;

    bool m_bDebugMode = false;
    bool m_bDebugShowerIsDirty = false;
    Vector3 m_stPrePos;   // as last drawn
    Handle<Collider> m_stDebugCollider;
    Handle<LineRenderer> m_stDebugLineDrawer;
};

}   // namespace sound
