/*
 * Places an element of the HUD over its target in the world, frame by frame. In Follow, the first
 * follower of a frame copies the cameras' matrices into the state that its class shares; Sight
 * then projects the target into the viewport or rejects it, and the subclass's Place moves the
 * element. HUDFollowTarget runs in the update phase and UHUDFollowTarget in the late phase, each
 * with its own Shared, so their matrices and counts don't mix.
 */
#include "ui/hud/plates/follow_target.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "ui/routing/gui_root.h"

namespace ui {

namespace {

/// Camera::ViewportToWorld as a matrix, where there is one.
std::optional<Matrix> ViewportToWorldMatrix(const Camera& camera)
{
    // With perspective, x and y spread with the distance, which this affine matrix can't express;
    // Follow then calls ViewportToWorld for each point.
    if (!camera.orthographic || camera.projection)
        return std::nullopt;
    // orthographicSize is half the height: with 5 and an aspect of 2, viewport x from 0 to 1
    // becomes -10 to 10, and y becomes -5 to 5. The scale of -1 is there because the view looks
    // along negative z.
    const float height = camera.orthographicSize, width = height * camera.Aspect();
    return camera.View().AffineInverse() *
           Matrix::TRS({-width, -height, 0}, Quaternion::Identity(), {2 * width, 2 * height, -1});
}

}   // namespace

template <class Self>
void FollowTarget::DescribeFollower(ClassRecord<Self>& c)
{
    Self::shared.Describe(c);
    c.StaticField("cullDistance", &Self::shared.cullDistance);
    c.Field("target", &Self::target);
    c.Field("disableIfInvisible", &Self::disableIfInvisible);
    c.Field("enableAll", &Self::enableAll);
    c.Field("offset", &Self::offset);
    c.Method("SetVisible", [](Self& self, bool val) { self.SetVisible(val); });
}

void FollowTarget::Start()
{
    // The children begin hidden, so that Follow shows them under its limit for a frame.
    if (target)
        return SetVisible(false);
    Log::Error("Expected to have 'target' set to a valid transform");
    SetEnabled(false);
}

void FollowTarget::SetVisible(bool val)
{
    mIsVisible = val;
    // Tested before each child, because switching one can run code that destroys this object.
    for (int i = 0; !IsDestroyed() && i < Transform().ChildCount(); ++i)
        Transform().Child(i)->Object().SetActive(val);
}

void FollowTarget::BeginFrame()
{
    const Camera& game = m_shared.Game();
    m_shared.viewportToUi = ViewportToWorldMatrix(m_shared.Ui());
    m_shared.eye = game.Transform().Position();
    m_shared.cameraMatrix = game.View();
    m_shared.projectMatrix = game.Projection();
    m_shared.currentCountActivateInOnFrame = 0;
    // Set last: when a camera is missing, the lines above throw, and the next follower tries again
    // instead of using old matrices.
    m_shared.frameCount = Frame::Number();
}

std::optional<Vector3> FollowTarget::Sight(float& depth) const
{
    if (!enableAll)
        return std::nullopt;
    const Vector3 position = target->Position();
    const Vector3 way = position - m_shared.eye;
    // Compares squares to save the root. With a cullDistance of 30, a target 18 and 24 units away
    // along two axes gives 324 + 576 = 900, which is not above 900, so it stays.
    if (m_shared.cullDistance > 0 && way.SquaredLength() > m_shared.cullDistance * m_shared.cullDistance)
        return std::nullopt;

    const Vector3 seen = m_shared.cameraMatrix.TransformPoint(position + offset);
    // At or behind a perspective camera, the division by depth would mirror the point back into
    // view.
    if (seen.z >= 0 && !m_shared.Game().orthographic)
        return std::nullopt;
    const Vector3 clip = m_shared.projectMatrix.ProjectPoint(seen);
    if (!IsFinite(clip) || (disableIfInvisible && (std::abs(clip.x) >= 1 || std::abs(clip.y) >= 1)))
        return std::nullopt;
    depth = clip.z;
    // Maps -1 to 1 onto 0 to 1: a clip x of -0.5 becomes 0.25.
    return Vector3{clip.x / 2 + 0.5f, clip.y / 2 + 0.5f, -seen.z};
}

void FollowTarget::Follow()
{
    // Comes before BeginFrame, which would throw for a destroyed camera.
    if (m_shared.IsCameraGone())
        return;
    if (m_shared.frameCount != Frame::Number())
        BeginFrame();
    float depth = 0;
    const std::optional<Vector3> viewport = Sight(depth);
    if (!viewport) {
        if (mIsVisible)
            SetVisible(false);
        return OnUpdate(false);
    }
    // Only hidden followers raise the count. The third one in a frame stays hidden and tries again
    // in the next, after BeginFrame has reset the count.
    if (!mIsVisible && ++m_shared.currentCountActivateInOnFrame <= maxCountActivateInOnFrame)
        SetVisible(true);
    if (IsDestroyed())   // by what was switched on
        return;
    if (mIsVisible) {
        Place(m_shared.viewportToUi ? m_shared.viewportToUi->TransformPoint(*viewport)
                                    : m_shared.Ui().ViewportToWorld(*viewport),
              depth);
        if (!Identical(Transform().LocalScale(), Vector3::One()))
            Transform().SetLocalScale(Vector3::One());
    }
    OnUpdate(true);
}

void HUDFollowTarget::Describe(ClassRecord<HUDFollowTarget>& c)
{
    DescribeFollower(c);
    c.StaticField("cullZDepth", &cullZDepth);
}

void HUDFollowTarget::Start()
{
    if (UIRoot* root = UIRoot::Above(Object()))
        mRootTrans = &root->Transform();
    FollowTarget::Start();
}

void HUDFollowTarget::Update(float)
{
    if (mRootTrans && target)
        Follow();
}

void HUDFollowTarget::Place(const Vector3& point, float depth)
{
    const engine::Transform* parent = Transform().Parent();
    const Vector3 local = parent ? parent->InverseTransformPoint(point) : point;
    // Rounds to the nearest whole unit, halves upwards: 2.5 becomes 3 and -2.5 becomes -2. Under a
    // root scaled to 0.01, a depth of 0.5 becomes a local z of 50.
    const Vector3 snapped{std::floor(local.x + 0.5f), std::floor(local.y + 0.5f),
                          mRootTrans ? depth / mRootTrans->LocalScale().z : 0};
    if (IsFinite(snapped))
        Transform().SetLocalPosition(snapped);
}

void UHUDFollowTarget::Describe(ClassRecord<UHUDFollowTarget>& c)
{
    DescribeFollower(c);
}

void UHUDFollowTarget::Created()
{
    canvas = &GUIRoot::GetQGUIRoot();
}

void UHUDFollowTarget::Late(float)
{
    // Without a game camera it waits quietly, where Follow could throw.
    if (!target)
        Object().SetActive(false);
    else if (shared.gameCamera)
        Follow();
}

void UHUDFollowTarget::Place(const Vector3& point, float)
{
    if (IsFinite(point))
        Transform().SetPosition({point.x, point.y, 0});
}

}   // namespace ui
