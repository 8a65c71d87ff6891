#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"

namespace ui {

using namespace engine;

/// On the rectangle of the world map, whose pivot is its lower left corner: one finger pans it, two pinch it, wherever
/// on the screen they are. Its edges never come into view while it is larger than at scale 1.
///
/// The anchored position is `_MoveOffset` + `m_ScaleOffset`. Offsets are units of the canvas; a pixel pans by one.
class UIMapTouchCtl final : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<UIMapTouchCtl>& c);

    Handle<RectTransform> m_rectTrans;   // its own from its creation on
    float scaleFactor = 1;               // of the pinch
    float scaleMax = 2;
    float scaleMin = 0.75f;
    float moveScaleMin = 1;       // it pans only above this scale
    float scaleDefault = 0.75f;   // at the start
    float _CurrScale = 0.8f;
    Vector2 _MoveOffset;
    Vector2 _dragBeginPos;      // pixels: where the panning finger was last
    bool IsTouchMove = false;   // a finger that it saw begin is down

    // Held for scripts. The target sizes are both the screen's shorter side at its creation.
    float IgnoreScaleOffset = 0;
    float moveFactor = 0;
    float IgnoreMoveOffset = 0;
    float m_targetW = static_cast<float>(Screen::Width());
    float m_targetH = static_cast<float>(Screen::Height());

    /// Applies a scale and `_MoveOffset`, both kept within their limits. Nothing for not-a-number.
    void UpdateRect(float scale);
    /// The scale after a pinch from one distance of the fingers to another.
    float GetChangeScale(float scale, float dist1, float dist2) const;
    /// What keeps the middle in place.
    Vector2 GetScaleOffset(float scale) const;
    Vector2 GetMaxMoveOffset(float scale) const;
    Vector2 AdjustMoveOffset(float scale, float offsetX, float offsetY) const;
    /// Returns the `_MoveOffset` that brings a point of the rectangle as near to the middle as it can. Stores nothing.
    Vector2 SetOffsetCenter(Vector2 xzCenter, float scale) const;

    // The queries answer in these four.
    int _bFind = 0;
    float _posX = 0;
    float _posY = 0;
    float _posZ = 0;

    /// How far the straight walk to the target gets.
    void QueryNearPos(const Vector3& playerPos, const Vector3& targetPos);
    /// How far the straight walk in its direction gets, past the target too, probed in steps of a third of `pathWidth`.
    /// Leaves the last answer when it finds nothing.
    void QueryNearPosWithTest(const Vector3& playerPos, const Vector3& targetPos, float pathWidth);

private:
    void Created() override;
    void Start() override { UpdateRect(scaleDefault); }
    void Update(float dt) override;

    void TrackFingers();
    void Pan(const Touch& touch);
    void Pinch(const Touch& first, const Touch& second);
    /// Throws when `m_rectTrans` is none.
    RectTransform& Map() const;
    float ClampScale(float scale) const { return scale < scaleMin ? scaleMin : std::min(scale, scaleMax); }
    void SetFound(const Vector3& point);

    Vector2 m_ScaleOffset;
    std::vector<int> _validFinger;   // in the order in which they came
    int _preDragFingerId = -1;
    float _lastDis = 0;   // pixels between the fingers in the last frame of a pinch
};

}   // namespace ui
