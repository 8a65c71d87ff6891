#pragma once

#include "engine/canvas/canvas.h"
#include "ui/hud/plates/hud_cameras.h"

#include <optional>

namespace ui {

/// Keeps its object over a target in the world, and switches its children off while that is out of sight or too far.
/// Set `target` before its first frame: without one it logs an error and disables itself.
class FollowTarget : public Component
{
public:
    /// So that a crowd that comes into view doesn't activate all its plates in one frame. For each class.
    static constexpr int maxCountActivateInOnFrame = 2;

    /// What the followers of one class share.
    struct Shared : HudCameras
    {
        float cullDistance = 0;   // from the game camera to the target; 0: none is too far

        // Taken by the first follower of a frame.
        std::int64_t frameCount = -1;
        int currentCountActivateInOnFrame = 0;
        Vector3 eye;
        Matrix cameraMatrix;
        Matrix projectMatrix;
        std::optional<Matrix> viewportToUi;   // none where the HUD's camera has a perspective
    };

    /// Switches every child on or off.
    void SetVisible(bool val);

    Handle<engine::Transform> target;
    bool disableIfInvisible = true;   // off: it is shown beyond the screen's edges too, but never behind the camera
    bool enableAll = true;            // off hides it
    Vector3 offset;                   // from the target, in the world

protected:
    explicit FollowTarget(Shared& shared) : m_shared(shared) {}

    template <class Self>
    static void DescribeFollower(ClassRecord<Self>& c);

    void Start() override;
    /// A frame's work. Needs a target; throws when a camera was never set, and does nothing while one is gone.
    void Follow();
    /// `point`: in the world, where the HUD's camera shows the target. `depth`: -1 to 1 from the game camera's near plane
    /// to its far one.
    virtual void Place(const Vector3& point, float depth) = 0;
    /// After each Follow. True also while it waits for its turn to be shown.
    virtual void OnUpdate(bool /*isVisible*/) {}

private:
    void BeginFrame();
    /// x and y in the viewport, z the distance in front of the camera; none when it is to be hidden.
    std::optional<Vector3> Sight(float& depth) const;

    Shared& m_shared;
    bool mIsVisible = false;
};

/// For widgets of the toolkit: in the update phase, on whole units. Does nothing outside a UIRoot.
class HUDFollowTarget : public FollowTarget
{
public:
    static void Describe(ClassRecord<HUDFollowTarget>& c);
    HUDFollowTarget() : FollowTarget(shared) {}

    inline static Shared shared;
    inline static float cullZDepth = 6;   // kept for scripts; it culls nothing

private:
    void Start() override;
    void Update(float) override;
    void Place(const Vector3& point, float depth) override;

    Handle<engine::Transform> mRootTrans;
};

/// For elements of the canvas: in the late phase. It switches its own object off when the target is gone.
class UHUDFollowTarget : public FollowTarget
{
public:
    static void Describe(ClassRecord<UHUDFollowTarget>& c);
    UHUDFollowTarget() : FollowTarget(shared) {}

    inline static Shared shared;
    Handle<Canvas> canvas;   // the main one

private:
    void Created() override;
    void Late(float) override;
    void Place(const Vector3& point, float depth) override;
};

}   // namespace ui
