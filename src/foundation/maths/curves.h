#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/curve.h"

namespace foundation {

using namespace engine;

/// How something moves over time, drawn by a designer, with two numbers that belong to it.
class MotionCurve
{
public:
    float Max_Value = 0;    // the largest value
    float Land_Value = 0;   // the value at which the motion counts as landed
    engine::Curve Curve;
    bool Deprecated = false;   // a mark for whoever looks after the curves

    int length() const { return static_cast<int>(Curve.Keys().size()); }
    float Evaluate(float time) const { return Curve.Evaluate(time); }
    /// Both raise std::out_of_range.
    float GetValue(int index) const { return Curve.KeyAt(index).value; }
    float GetTime(int index) const { return Curve.KeyAt(index).time; }

protected:
    template <class T>
    static void DescribeCurve(ClassRecord<T>& c)
    {
        c.Field("Max_Value", &T::Max_Value).Field("Land_Value", &T::Land_Value);
        c.Field("Curve", &T::Curve).Field("Deprecated", &T::Deprecated);
        c.Property("length", &T::length);
        c.Method("Evaluate", &T::Evaluate).Method("GetValue", &T::GetValue).Method("GetTime", &T::GetTime);
        c.Method("GetMaxValue", &T::Max_Value).Method("GetLandValue", &T::Land_Value);
    }
};

/// As an asset.
class SCurve final : public Asset, public MotionCurve
{
public:
    static void Describe(ClassRecord<SCurve>& c) { DescribeCurve(c); }
};

/// On a scene object.
class XCurve final : public Component, public MotionCurve
{
public:
    static void Describe(ClassRecord<XCurve>& c) { DescribeCurve(c); }
};

}   // namespace foundation
