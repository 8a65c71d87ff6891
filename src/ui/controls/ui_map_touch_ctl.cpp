/*
 * Turns touches into the scale and position of a map rectangle, and answers how far one can walk
 * in a straight line. Each Update first refreshes the list of known fingers, then hands one finger
 * to Pan or the first two to Pinch. Both end in UpdateRect, which limits the scale, then the
 * offset that depends on it, and writes the rectangle. The walk queries don't touch the map; they
 * leave their answer in fields that the caller reads afterwards.
 */
#include "ui/controls/ui_map_touch_ctl.h"

#include "engine/device/device.h"
#include "entities/movement/motion.h"

namespace ui {

namespace {

// Caps the walks that one query may test when each probe gets farther than the last.
constexpr int maxMapProbes = 10000;

const Touch* TouchOfFinger(int fingerId)
{
    const std::span<const Touch> touches = Input::Touches();
    const auto found = std::ranges::find(touches, fingerId, &Touch::fingerId);
    return found == touches.end() ? nullptr : &*found;
}

/// Where the straight walk ends; none when it gets nowhere.
std::optional<Vector3> WalkTowards(const Vector3& start, const Vector3& end)
{
    const Vector3 point = entities::RecastMove::raytest(start, end);
    // A walk that ends where it began counts as no result, so callers needn't compare with the
    // start.
    return entities::IsWalkable(point) && point != start ? std::optional(point) : std::nullopt;
}

}   // namespace

void UIMapTouchCtl::Describe(ClassRecord<UIMapTouchCtl>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Field("m_rectTrans", &UIMapTouchCtl::m_rectTrans);
    c.Field("scaleFactor", &UIMapTouchCtl::scaleFactor);
    c.Field("scaleMax", &UIMapTouchCtl::scaleMax);
    c.Field("scaleMin", &UIMapTouchCtl::scaleMin);
    c.Field("moveScaleMin", &UIMapTouchCtl::moveScaleMin);
    c.Field("scaleDefault", &UIMapTouchCtl::scaleDefault);
    c.Field("IgnoreScaleOffset", &UIMapTouchCtl::IgnoreScaleOffset);
    c.Field("moveFactor", &UIMapTouchCtl::moveFactor);
    c.Field("IgnoreMoveOffset", &UIMapTouchCtl::IgnoreMoveOffset);
    c.Field("_dragBeginPos", &UIMapTouchCtl::_dragBeginPos);
    c.Field("m_targetW", &UIMapTouchCtl::m_targetW);
    c.Field("m_targetH", &UIMapTouchCtl::m_targetH);
    c.Field("_MoveOffset", &UIMapTouchCtl::_MoveOffset);
    c.Field("_CurrScale", &UIMapTouchCtl::_CurrScale);
    c.Field("_bFind", &UIMapTouchCtl::_bFind);
    c.Field("_posX", &UIMapTouchCtl::_posX);
    c.Field("_posY", &UIMapTouchCtl::_posY);
    c.Field("_posZ", &UIMapTouchCtl::_posZ);
    c.Property("_ScaleOffset", &UIMapTouchCtl::m_ScaleOffset);
    c.Method("UpdateRect", &UIMapTouchCtl::UpdateRect);
    c.Method("GetChangeScale", &UIMapTouchCtl::GetChangeScale);
    c.Method("GetScaleOffset", &UIMapTouchCtl::GetScaleOffset);
    c.Method("GetMaxMoveOffset", &UIMapTouchCtl::GetMaxMoveOffset);
    c.Method("AdjustMoveOffset", &UIMapTouchCtl::AdjustMoveOffset);
    c.Method("SetOffsetCenter", &UIMapTouchCtl::SetOffsetCenter);
    c.Method("QueryNearPos", &UIMapTouchCtl::QueryNearPos);
    c.Method("QueryNearPosWithTest", &UIMapTouchCtl::QueryNearPosWithTest);
}

void UIMapTouchCtl::Created()
{
    CanvasBehaviour::Created();
    m_rectTrans = &GetRectTransform();
    m_targetW = m_targetH = static_cast<float>(std::min(Screen::Width(), Screen::Height()));
}

void UIMapTouchCtl::Update(float)
{
    const bool isMobile = Device::platform == PlatformKind::Android || Device::platform == PlatformKind::IPhone;
    // Without touches on other platforms the state is applied again each frame, so a `_CurrScale`
    // or `_MoveOffset` that was set from outside takes effect, within the limits.
    if (!isMobile && Input::Touches().empty())
        return UpdateRect(_CurrScale);
    // Has to come first: it drops the fingers without a touch in this frame, so the lookups below
    // never give null.
    TrackFingers();
    if (_validFinger.size() == 1)
        Pan(*TouchOfFinger(_validFinger[0]));
    else if (_validFinger.size() >= 2)
        Pinch(*TouchOfFinger(_validFinger[0]), *TouchOfFinger(_validFinger[1]));
}

void UIMapTouchCtl::TrackFingers()
{
    for (const Touch& touch : Input::Touches()) {
        // A finger counts from its Began phase on; one that was already down when tracking began
        // is ignored until it is lifted and put down again.
        if (touch.phase == TouchPhase::Began && std::ranges::count(_validFinger, touch.fingerId) == 0)
            _validFinger.push_back(touch.fingerId);
        else if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled)
            std::erase(_validFinger, touch.fingerId);
    }
    // A touch can vanish without an Ended phase having been seen here.
    std::erase_if(_validFinger, [](int finger) { return !TouchOfFinger(finger); });
    IsTouchMove = !_validFinger.empty();
}

void UIMapTouchCtl::Pan(const Touch& touch)
{
    // A finger other than the one that panned last only sets the anchor. When the panning finger
    // leaves a pinch, the map doesn't jump by the distance to the other one.
    if (touch.phase == TouchPhase::Began || touch.fingerId != _preDragFingerId) {
        _dragBeginPos = touch.position;
        _preDragFingerId = touch.fingerId;
    } else if (touch.phase == TouchPhase::Moved) {
        // The anchor follows even while the scale forbids panning, so that movement isn't made up
        // for later.
        const Vector2 way = touch.position - std::exchange(_dragBeginPos, touch.position);
        if (Map().Transform().LocalScale().x <= moveScaleMin)
            return;
        _MoveOffset = _MoveOffset + way;
        UpdateRect(_CurrScale);
    }
}

void UIMapTouchCtl::Pinch(const Touch& first, const Touch& second)
{
    const float distance = Distance(first.position, second.position);
    // The frame in which either finger begins only stores the distance, as the base for the next
    // frame.
    const float before = std::exchange(_lastDis, distance);
    if (first.phase != TouchPhase::Began && second.phase != TouchPhase::Began)
        UpdateRect(GetChangeScale(_CurrScale, before, distance));
}

RectTransform& UIMapTouchCtl::Map() const
{
    if (!m_rectTrans)
        throw std::runtime_error("UIMapTouchCtl: m_rectTrans of " + Object().Name() + " is none");
    return *m_rectTrans;
}

void UIMapTouchCtl::UpdateRect(float scale)
{
    RectTransform& map = Map();
    // Tested after the limits: infinity has become `scaleMax` or `scaleMin` by then, while
    // not-a-number passes through ClampScale unchanged and is refused here.
    if (!std::isfinite(ClampScale(scale)))
        return;
    _CurrScale = ClampScale(scale);
    map.Transform().SetLocalScale(Vector3::One() * _CurrScale);
    m_ScaleOffset = GetScaleOffset(_CurrScale);
    // Needs the new scale: zooming out narrows the limit and pulls the offset back. With a size of
    // 1000 at scale 2 the scale offset is -500 and the move offset lies within -500 to 500, so the
    // position stays within -1000 to 0.
    _MoveOffset = AdjustMoveOffset(_CurrScale, _MoveOffset.x, _MoveOffset.y);
    map.SetAnchoredPosition(_MoveOffset + m_ScaleOffset);
}

float UIMapTouchCtl::GetChangeScale(float scale, float dist1, float dist2) const
{
    // From 100 to 150 pixels at scale 1 and factor 1 gives 1 + 50 / 100 = 1.5. A first distance of
    // 0 would divide by zero and leaves the scale as it is.
    return dist1 == 0 ? scale : ClampScale(scale + (dist2 - dist1) * scaleFactor / dist1);
}

Vector2 UIMapTouchCtl::GetScaleOffset(float scale) const
{
    return Map().Size() * ((1 - ClampScale(scale)) / 2);
}

Vector2 UIMapTouchCtl::GetMaxMoveOffset(float scale) const
{
    // At or below `moveScaleMin` the limit is zero, which puts the map back in the middle. Pan
    // refuses at the same bound.
    return moveScaleMin < scale ? Map().Size() * ((scale - 1) / 2) : Vector2{};
}

Vector2 UIMapTouchCtl::AdjustMoveOffset(float scale, float offsetX, float offsetY) const
{
    // The order of the arguments of std::min matters: an offset that is not-a-number fails both
    // comparisons and comes out as `most`.
    auto within = [](float offset, float most) { return offset < -most ? -most : std::min(most, offset); };
    const Vector2 most = GetMaxMoveOffset(scale);
    return {within(offsetX, most.x), within(offsetY, most.y)};
}

Vector2 UIMapTouchCtl::SetOffsetCenter(Vector2 xzCenter, float scale) const
{
    // With a size of 1000 and scale 2, x = 700 gives (500 - 700) * 2 = -400. UpdateRect adds the
    // scale offset of -500, and the point lands at 1400 - 900 = 500, the middle.
    const Vector2 offset = (Map().Size() / 2 - xzCenter) * scale;
    return AdjustMoveOffset(scale, offset.x, offset.y);
}

void UIMapTouchCtl::QueryNearPos(const Vector3& playerPos, const Vector3& targetPos)
{
    // Reset first, so a failed query reads as 0; the position fields keep their old values.
    _bFind = 0;
    if (const std::optional<Vector3> point = WalkTowards(playerPos, targetPos))
        SetFound(*point);
}

void UIMapTouchCtl::QueryNearPosWithTest(const Vector3& playerPos, const Vector3& targetPos, float pathWidth)
{
    const Vector3 step = foundation::Horizontal(targetPos - playerPos) * (pathWidth / 3);
    Vector3 probe = playerPos;
    std::optional<Vector3> best;
    for (int i = 0; i < maxMapProbes && IsFinite(probe + step); ++i) {
        probe = entities::OnTerrain(probe + step);
        // Each probe is walked to from the player, not from the last probe, so the result is
        // reachable in one straight line.
        const std::optional<Vector3> point = WalkTowards(playerPos, probe);
        // Two walks in a row that end in the same place mean that the way is blocked. If they end
        // at 2, 4, 5 and 5 units, the loop stops with 5.
        if (!point || (best && Distance(*best, *point) < 0.001f))
            break;
        best = point;
    }
    // The origin counts as no answer.
    if (best && *best != Vector3::Zero())
        SetFound(*best);
}

void UIMapTouchCtl::SetFound(const Vector3& point)
{
    _bFind = 1;
    _posX = point.x;
    _posY = point.y;
    _posZ = point.z;
}

}   // namespace ui
