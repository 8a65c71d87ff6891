#pragma once

#include "engine/core/scene/transform.h"

namespace engine {

/// Whether the scale in the world is 0. Systems and trails then rest: they are neither stepped nor drawn.
inline bool IsResting(const Transform& transform)
{
    const Matrix& matrix = transform.LocalToWorld();
    return Identical(matrix.TransformVector(Vector3::Right()), {}) &&
           Identical(matrix.TransformVector(Vector3::Up()), {}) &&
           Identical(matrix.TransformVector(Vector3::Forward()), {});
}

/// The components of a class that have something to do in a frame. Each has one of these as its member `m_listed`, and
/// a `Step(dt)` that takes no other one off the list.
template <class T>
class StepList
{
public:
    static std::size_t Count() { return All().size(); }

    static void Set(T& component, bool listed)
    {
        std::size_t& place = component.m_listed.m_place;
        if (listed && place == 0) {
            All().push_back(&component);
            place = All().size();
        } else if (!listed && place != 0) {
            // The last one takes its place.
            All().back()->m_listed.m_place = place;
            All()[place - 1] = All().back();
            All().pop_back();
            place = 0;
        }
    }

    static void StepAll(float dt)
    {
        for (std::size_t i = Count(); i-- > 0;) {
            if (T& component = *All()[i]; !IsResting(component.Transform()))
                component.Step(dt);
        }
    }

private:
    static std::vector<T*>& All()
    {
        static auto& all = *new std::vector<T*>;
        return all;
    }

    std::size_t m_place = 0;   // from 1
};

}   // namespace engine
