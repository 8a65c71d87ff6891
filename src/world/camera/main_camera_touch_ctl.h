#pragma once

#include "engine/core/scene/component.h"
#include "engine/device/screen.h"

namespace world {

using namespace engine;

class MainCameraController;

/// What the two components below have in common: the one created last is `instance`, and the drag flags.
template <class T>
class CameraDragState : public Component
{
public:
    static constexpr float SPEED_SCALE = 5;
    static constexpr float DEGREE_PER_UNIT = 400;
    static constexpr float X_SCALE = 1;
    static constexpr float Y_SCALE = 0.25f;

    static void Describe(ClassRecord<T>& c)
    {
        c.StaticProperty("instance", &instance);
        c.Property("isDrag", &CameraDragState::isDrag);
        c.StaticProperty("SPEED_SCALE", [] { return SPEED_SCALE; });
        c.StaticProperty("DEGREE_PER_UNIT", [] { return DEGREE_PER_UNIT; });
        c.StaticProperty("X_SCALE", [] { return X_SCALE; });
        c.StaticProperty("Y_SCALE", [] { return Y_SCALE; });
    }

    /// Null when there is none, or the last one is destroyed.
    static T* instance() { return s_instance.Get(); }
    /// From pixels to fractions of the screen.
    static Vector2 Mouse2Normal(Vector2 mousePos)
    {
        return {mousePos.x / static_cast<float>(Screen::Width()), mousePos.y / static_cast<float>(Screen::Height())};
    }

    bool isDrag() const { return isMouseDrag || isTouchDrag; }

    // The client itself sets neither: its drags reach the rig through the input filter.
    bool isMouseDrag = false;
    bool isTouchDrag = false;

private:
    void Created() final { s_instance = static_cast<T*>(this); }

    inline static Handle<T> s_instance;
};

/// While `isDrag` is true, the follow controller doesn't turn by itself.
class MainCameraTouchCtl final : public CameraDragState<MainCameraTouchCtl>
{};

/// Parks the follow controller's rig over a place that the player chose on the minimap. The controller stays frozen
/// after `DetectState` is cleared, until scripts clear its `minimapViewState`.
class MainCameraMinimapViewer final : public CameraDragState<MainCameraMinimapViewer>
{
public:
    static void Describe(ClassRecord<MainCameraMinimapViewer>& c);

    /// Takes the game's follow controller as the one to drive.
    void GetCameraCtl();
    /// Freezes that controller and moves its rig; the rig keeps its height.
    void MoveMainCamView(float desX, float desY, float desZ);

    bool DetectState = false;      // while set, it does both in every frame
    Vector3 dragBeginPosToWorld;   // the place to show
    float pixelRate = 4.0f / 15;   // stored only

private:
    void Update(float dt) override;

    std::shared_ptr<MainCameraController> m_controller;
};

}   // namespace world
