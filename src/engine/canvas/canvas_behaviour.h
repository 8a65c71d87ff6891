#pragma once

#include "engine/canvas/rect_transform.h"

namespace engine {

/// The base of the canvas UI's components: has a rectangle, and hears what happens to it.
///
/// The hooks are called inside the change, on enabled components of active objects. They set marks or sizes; they never
/// call scripts, or add, switch or destroy anything. Every override of a hook or step calls its base's.
class CanvasBehaviour : public Component
{
public:
    static void Describe(ClassRecord<CanvasBehaviour>& c);

    /// That of its object, added when there is none.
    RectTransform& GetRectTransform() const { return m_rectTransform ? *m_rectTransform : FindRectTransform(); }

protected:
    void Created() override { GetRectTransform(); }

    /// The size or the pivot.
    virtual void RectChanged() {}
    virtual void ParentChanged() {}
    /// A child came, or moved away or among its siblings. Not called for one that is switched or destroyed.
    virtual void ChildrenChanged() {}
    /// It lies below another root canvas, or that has another scale factor.
    virtual void CanvasChanged() {}

    /// For setters: stores the value, and returns whether it differs from the one before.
    template <class T>
    static bool Assign(T& field, std::type_identity_t<T> value)
    {
        if (field == value)
            return false;
        field = std::move(value);
        return true;
    }

private:
    friend class RectTransform;
    friend class Canvas;

    static void Tell(GameObject& object, void (CanvasBehaviour::*hook)());
    static void TellAllBelow(GameObject& object, void (CanvasBehaviour::*hook)());
    RectTransform& FindRectTransform() const;

    mutable Handle<RectTransform> m_rectTransform;
};

}   // namespace engine
