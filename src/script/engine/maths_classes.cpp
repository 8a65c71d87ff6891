/*
 * Adds to Quaternion, Color and Bounds the operators and constructors that scripts call by name.
 * Multiplication and colour making read their arguments by hand, since these vary in type or
 * number; the other members have fixed parameters.
 */
#include "engine/maths/color.h"
#include "engine/maths/geometry.h"
#include "engine/maths/quaternion.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

void MultiplyQuaternion(Arguments& in, Results& out)
{
    const ObjectRef* left = in.Find(1);
    const Quaternion* a = left ? left->As<Quaternion>() : nullptr;
    if (!a)
        throw std::invalid_argument("Quaternion_mul #1 must be Quaternion");
    // The right side decides the result: a quaternion gives the combined rotation, a table is read
    // as a Vector3 and gives the product with that vector.
    const ObjectRef* right = in.Find(2);
    if (const Quaternion* b = right ? right->As<Quaternion>() : nullptr)
        out.Push(*a * *b);
    else if (in.Kind(2) == ValueKind::Record)
        out.Push(*a * in.Read<Vector3>(2));
    else
        throw std::invalid_argument("Quaternion_mul #2 must be Quaternion or table");
}

void DescribeQuaternion(ClassRecord<Quaternion>& c)
{
    c.Static("Quaternion_mul", MultiplyQuaternion).Static("__mul", MultiplyQuaternion);
    c.Static("LookRotationEx", [](Vector3 forward, Vector3 up) { return Quaternion::LookRotation(forward, up); });
    // Overwrites the quaternion in place, after handing its present value to LookRotation as the
    // third argument.
    c.Method("SetLookRotationEx",
             [](Quaternion& self, Vector3 view, Vector3 up) { self = Quaternion::LookRotation(view, up, self); });
}

/// A copy of a colour, or one of up to four numbers: a missing one repeats the one before, but three give an opaque one.
Color MakeColor(Arguments& in)
{
    if (in.Kind(1) == ValueKind::Object)
        return Required<Color>(in, 1);
    int count = in.Count();
    float values[4] = {};
    // With 0.2 and 0.8 the values become 0.2, 0.8, 0.8, 0.8; a single 0.5 fills all four, and no
    // argument leaves zeros. Arguments after the fourth are not read.
    for (int i = 0; i < 4; ++i)
        values[i] = i < count ? static_cast<float>(in.Number(i + 1)) : i > 0 ? values[i - 1] : 0;
    // Three numbers would otherwise repeat the blue one as alpha.
    return {values[0], values[1], values[2], count == 3 ? 1 : values[3]};
}

void DescribeColor(ClassRecord<Color>& c)
{
    c.Static("Color", [](Arguments& in, Results& out) { out.Push(MakeColor(in)); });
}

void DescribeBounds(ClassRecord<Bounds>& c)
{
    // One comparison serves both equality names, and the inequality below negates the same
    // operator, so the answers can't disagree.
    auto equal = [](const Bounds& a, const Bounds& b) { return a == b; };
    c.Static("op_Equality", equal).Static("__eq", equal);
    c.Static("op_Inequality", [](const Bounds& a, const Bounds& b) { return !(a == b); });
}

}   // namespace

void DescribeMathsClasses(ScriptRegistry& r)
{
    r.Extend<Quaternion>(DescribeQuaternion);
    r.Extend<Color>(DescribeColor);
    r.Extend<Bounds>(DescribeBounds);
}

}   // namespace script
