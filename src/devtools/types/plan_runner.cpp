/*
 * Runs plans over raw memory, to compare two values or to copy one into another. RunCompare and
 * RunClone start with a single value at depth 0; CompareRows and CloneRows apply the steps at
 * their offsets, and the steps for containers call them again with the inner plan, one level
 * deeper. Comparing stops at the first difference. Both sides must be of the type the plan was
 * made for, since steps reach their values by offset and cast alone.
 */
#include "devtools/types/plan.h"
#include "devtools/types/type_extension.h"
#include "engine/core/classes/value.h"

#include <algorithm>
#include <cstring>

namespace devtools {

namespace {

using engine::Value;

/// Values of one type in a row, on both sides.
template <class First>
struct Rows
{
    First* a;
    const std::byte* b;
    std::size_t count = 1;
    // A lone value keeps stride 0, which matches no step size in IsOneRun, so it goes through the
    // loop once and the stride doesn't matter.
    std::size_t stride = 0;
};

/// For the values of a dictionary.
struct InnerRun
{
    const TypePlan& plan;
    int depth;
};

void CheckDepth(int depth)
{
    // A depth equal to MaxPlanDepth still passes. Only steps with an inner plan add a level;
    // records held by value are already flattened into their holder's plan.
    if (depth > MaxPlanDepth)
        throw std::runtime_error("type tools: objects form a circle, or lie more than " + std::to_string(MaxPlanDepth) +
                                 " deep inside each other");
}

template <class T>
const T& ValueAt(const std::byte* place)
{
    return *reinterpret_cast<const T*>(place);
}

bool SameValue(const Value& a, const Value& b)
{
    auto same = [&]<class T>(const T& first) {
        const T& second = std::get<T>(b.data);
        if constexpr (std::is_same_v<T, Value::List>)
            return std::ranges::equal(first, second, SameValue);
        else if constexpr (std::is_same_v<T, Value::Record>)
            return std::ranges::equal(first, second, [](const Value::Entry& x, const Value::Entry& y) {
                // Entries are compared in order, so the same names in another order make two
                // records differ.
                return x.name == y.name && SameValue(x.value, y.value);
            });
        else if constexpr (std::is_same_v<T, Value::Components>)
            return first.size == second.size && first.value == second.value;
        else if constexpr (std::is_same_v<T, engine::ObjectRef>)
            return first.Get() == second.Get();
        else
            return first == second;
    };
    // The index test must come first: the visitor takes from b the alternative that a holds, and
    // std::get would throw for another one.
    return a.data.index() == b.data.index() && std::visit(same, a.data);
}

[[gnu::noinline]] bool LookTheSame(const TypeInfo& type, const void* a, const void* b)
{
    engine::ValueResults first, second;
    type.push(first, a);
    type.push(second, b);
    return SameValue(first.Take(), second.Take());
}

template <class Number>
bool SameNumbers(const std::byte* a, const std::byte* b, std::size_t size)
{
    for (std::size_t at = 0; at < size; at += sizeof(Number)) {
        // Compared as numbers and not as bits: 0.0 equals -0.0, and a NaN differs even from
        // itself.
        if (ValueAt<Number>(a + at) != ValueAt<Number>(b + at))
            return false;
    }
    return true;
}

// Most runs of bytes are a number or two, which need no call.

bool SameBytes(const std::byte* a, const std::byte* b, std::size_t size)
{
    return (size == 4 ? std::memcmp(a, b, 4) : size == 8 ? std::memcmp(a, b, 8) : std::memcmp(a, b, size)) == 0;
}

void CopyBytes(std::byte* target, const std::byte* source, std::size_t size)
{
    // Unlike memcpy, memmove allows both places to be the same, as when a value is cloned onto
    // itself.
    size == 4   ? std::memmove(target, source, 4)
    : size == 8 ? std::memmove(target, source, 8)
                : std::memmove(target, source, size);
}

/// Whether the plan takes a whole element as plain numbers, so that a row of them is one run.
bool IsOneRun(const TypePlan& plan, std::size_t stride)
{
    // A row of three 4-byte ints is one run of 12 bytes. A step as large as the stride leaves no
    // room for padding; a step with a type has to go through that type's functions, element by
    // element.
    return plan.size() == 1 && !plan.front().type && plan.front().size == stride;
}

bool CompareRows(const TypePlan& plan, Rows<const std::byte> rows, int depth);
void CloneRows(const TypePlan& plan, Rows<std::byte> rows, int depth);

bool CompareElements(const ILCtxItem& step, const std::byte* a, const std::byte* b, int depth)
{
    const TypeInfo::Elements first = step.type->elements(a);
    const TypeInfo::Elements second = step.type->elements(b);
    if (first.count != second.count)
        return false;
    // Two empty containers are equal without a look at their element addresses, and so are two
    // null pointers, which count no elements.
    return first.count == 0 ||
           CompareRows(*step.inner, {first.first, second.first, first.count, step.type->element->size}, depth + 1);
}

bool CompareDictionaries(const ILCtxItem& step, const std::byte* a, const std::byte* b, int depth)
{
    InnerRun run{*step.inner, depth + 1};
    auto compare = [](void* context, void* first, const void* second) {
        const auto& [plan, depth] = *static_cast<InnerRun*>(context);
        return CompareRows(plan, {static_cast<std::byte*>(first), static_cast<const std::byte*>(second)}, depth);
    };
    // The cast serves the signature of everyPair, which cloning uses too; the callback here only
    // reads from the first side.
    return step.type->everyPair(const_cast<std::byte*>(a), b, compare, &run);
}

[[gnu::noinline]] bool CompareRareStep(const ILCtxItem& step, const std::byte* a, const std::byte* b, std::size_t size,
                                       int depth)
{
    using enum ILCtxItem::Op;
    switch (step.opCodes) {
    case Doubles:
        return SameNumbers<double>(a, b, size);
    case LongDoubles:
        return SameNumbers<long double>(a, b, size);
    case Equals:
        return step.type->ownEquals(a, b);
    case AsSeen:
        return LookTheSame(*step.type, a, b);
    case Elements:
        return CompareElements(step, a, b, depth);
    case Dictionary:
        return CompareDictionaries(step, a, b, depth);
    default:
        // CompareStep has dealt with Bytes, Floats and Text before, so Operator is what remains.
        return step.type->equalOperator(a, b);
    }
}

[[gnu::always_inline]] inline bool CompareStep(const ILCtxItem& step, const std::byte* a, const std::byte* b,
                                               std::size_t size, int depth)
{
    using enum ILCtxItem::Op;
    if (step.opCodes == Bytes)
        return SameBytes(a, b, size);
    if (step.opCodes == Floats)
        return size == sizeof(float) ? ValueAt<float>(a) == ValueAt<float>(b) : SameNumbers<float>(a, b, size);
    if (step.opCodes == Text)
        return ValueAt<std::string>(a) == ValueAt<std::string>(b);
    return CompareRareStep(step, a, b, size, depth);
}

bool CompareRows(const TypePlan& plan, Rows<const std::byte> rows, int depth)
{
    CheckDepth(depth);
    if (IsOneRun(plan, rows.stride))
        return CompareStep(plan.front(), rows.a, rows.b, rows.count * rows.stride, depth);
    const std::span steps(plan);
    for (; rows.count > 0; --rows.count, rows.a += rows.stride, rows.b += rows.stride) {
        for (const ILCtxItem& step : steps) {
            if (!CompareStep(step, rows.a + step.offset, rows.b + step.offset, step.size, depth))
                return false;
        }
    }
    return true;
}

void CloneElements(const ILCtxItem& step, std::byte* target, const std::byte* source, int depth)
{
    const TypeInfo& type = *step.type;
    const TypeInfo::Elements from = type.elements(source);
    TypeInfo::Elements to = type.elements(target);
    // With equal counts the target keeps its own elements and they are filled in place; for a
    // shared pointer this means that its object is reused.
    if (to.count != from.count) {
        if (!type.resize(target, from.count))
            ThrowCannotMake(*type.element);
        // The resize may have moved or made the elements, so the address from before it must not
        // be used.
        to = type.elements(target);
    }
    if (from.count > 0)
        CloneRows(*step.inner, {to.first, from.first, from.count, type.element->size}, depth + 1);
}

void CloneDictionary(const ILCtxItem& step, std::byte* target, const std::byte* source, int depth)
{
    InnerRun run{*step.inner, depth + 1};
    auto clone = [](void* context, void* to, const void* from) {
        const auto& [plan, depth] = *static_cast<InnerRun*>(context);
        CloneRows(plan, {static_cast<std::byte*>(to), static_cast<const std::byte*>(from)}, depth);
        return true;
    };
    // The keys have to be taken over first, because the walk over the pairs then fills the values
    // that belong to them.
    step.type->takeKeys(target, source);
    step.type->everyPair(target, source, clone, &run);
}

void CloneRows(const TypePlan& plan, Rows<std::byte> rows, int depth)
{
    using enum ILCtxItem::Op;
    CheckDepth(depth);
    // GenCloneInner makes no step without a type other than Bytes, so such a run can be copied as
    // it lies, floats included.
    if (IsOneRun(plan, rows.stride))
        return CopyBytes(rows.a, rows.b, rows.count * rows.stride);
    const std::span steps(plan);
    for (; rows.count > 0; --rows.count, rows.a += rows.stride, rows.b += rows.stride) {
        for (const ILCtxItem& step : steps) {
            std::byte* target = rows.a + step.offset;
            const std::byte* source = rows.b + step.offset;
            // A clone plan holds Bytes, Text, Elements, Dictionary or Assign steps; the last
            // branch is for Assign. A new kind of step in GenCloneInner needs a branch of its own
            // here.
            if (step.opCodes == Bytes)
                CopyBytes(target, source, step.size);
            else if (step.opCodes == Text)
                *reinterpret_cast<std::string*>(target) = ValueAt<std::string>(source);
            else if (step.opCodes == Elements)
                CloneElements(step, target, source, depth);
            else if (step.opCodes == Dictionary)
                CloneDictionary(step, target, source, depth);
            else
                step.type->assign(target, source);
        }
    }
}

}   // namespace

bool RunCompare(const TypePlan& plan, const void* a, const void* b)
{
    return CompareRows(plan, {static_cast<const std::byte*>(a), static_cast<const std::byte*>(b)}, 0);
}

void RunClone(const TypePlan& plan, void* target, const void* source)
{
    CloneRows(plan, {static_cast<std::byte*>(target), static_cast<const std::byte*>(source)}, 0);
}

void ThrowCannotMake(const TypeInfo& type)
{
    throw std::runtime_error("type tools: a new " + TypeExtension::NameOf(type) + " can't be made without arguments");
}

}   // namespace devtools
