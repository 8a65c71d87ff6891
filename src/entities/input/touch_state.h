#pragma once

#include "entities/input/input2.h"

namespace entities {

/// A touch made of a mouse button.
struct MouseTouch
{
    int fingerId = 0;
    Vector2 position;
    Vector2 deltaPosition;
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Began;

    friend bool operator==(const MouseTouch&, const MouseTouch&) = default;
};

/// A sampled touch, of a finger or of a mouse button.
struct Touch3
{
    bool isMoushTouch = false;
    bool isUITouch = false;
    MouseTouch mouseTouch;
    Touch2 touch2;

    int fingerId() const { return isMoushTouch ? mouseTouch.fingerId : touch2.fingerId(); }
    Vector2 position() const { return isMoushTouch ? mouseTouch.position : touch2.position(); }
    Vector2 deltaPosition() const { return isMoushTouch ? mouseTouch.deltaPosition : touch2.deltaPosition(); }
    float deltaTime() const { return isMoushTouch ? mouseTouch.deltaTime : touch2.deltaTime(); }
    int tapCount() const { return isMoushTouch ? mouseTouch.tapCount : touch2.tapCount(); }
    TouchPhase phase() const { return isMoushTouch ? mouseTouch.phase : touch2.phase(); }

    /// Ended or canceled.
    bool IsOver() const { return phase() == TouchPhase::Ended || phase() == TouchPhase::Canceled; }
    friend bool operator==(const Touch3&, const Touch3&) = default;
};

/// A slot for a touch. Slots are filled in order each frame, so the last touch may be another finger's.
struct TouchState
{
    /// Makes room for this frame's touch.
    void Switch() { std::swap(ThisTouch, LastTouch); }
    /// After ThisTouch was set. `wasEmpty`: the slot held no touch in the last frame.
    bool Update(bool wasEmpty);

    bool IsPhaseChanged() const
    {
        return ThisTouch.phase() == TouchPhase::Began || ThisTouch.phase() != LastTouch.phase();
    }
    /// Whether a finger that went from one to the other still counts as resting.
    static bool IsInScope(Vector2 origin, Vector2 pos) { return Distance(origin, pos) <= 10; }

    Touch3 ThisTouch;
    Touch3 LastTouch;
    Touch3 BeginTouch;   // the first one seen: its phase is not Began when it began over the UI
    Touch3 EndTouch;
    bool HasMoved = false;   // it has left the scope of BeginTouch
    bool IsNew = false;      // BeginTouch is of this frame
};

}   // namespace entities
