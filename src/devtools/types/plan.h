#pragma once

#include "engine/core/classes/type_info.h"

#include <unordered_map>

// How values of a type are compared or copied is worked out once, as a plan: a flat list of steps, each with its
// offset in the value.
//
// Records held by value have no plan of their own: their fields' steps stand in the plan of whatever holds them, and
// neighbours of plain bytes become one step. What holds its elements elsewhere (a list, a pointer, a dictionary) is
// one step that names the plan of an element. A type can lead back to itself only that way, so plans are finite, and
// call each other.
namespace devtools {

using engine::TypeInfo;

struct ILCtxItem;
using TypePlan = std::vector<ILCtxItem>;

/// A step of a plan.
struct ILCtxItem
{
    enum class Op
    {
        Bytes,    // `size` of them
        Floats,   // compared as numbers, exactly; `size` bytes of them
        Doubles,
        LongDoubles,
        Text,
        Operator,   // compared by the type's operator
        Equals,     // by its own Equals
        AsSeen,     // by what scripts see of it
        Assign,
        Elements,     // of a list, an array, a pointer or an optional, each by `inner`
        Dictionary,   // its values by `inner`
    };

    Op opCodes = Op::Bytes;
    std::size_t offset = 0;
    std::size_t size = 0;
    const TypeInfo* type = nullptr;
    const TypePlan* inner = nullptr;
};

/// Builds plans and keeps them. Throws std::logic_error for a type that holds a class which isn't described.
class ILGeneratorExtension
{
public:
    /// Any thread. Plans live as long as the process.
    static const TypePlan& ComparePlan(const TypeInfo& type);
    static const TypePlan& ClonePlan(const TypeInfo& type);

private:
    using Plans = std::unordered_map<const TypeInfo*, TypePlan>;
    /// Appends the steps for a value that lies at `offset`.
    using Generate = void (ILGeneratorExtension::*)(TypePlan& plan, const TypeInfo& type, std::size_t offset);

    ILGeneratorExtension(const Plans& kept, Generate generate) : m_kept(kept), m_generate(generate) {}

    static const TypePlan& Keep(Plans& cache, Generate generate, const TypeInfo& type);
    /// May still be growing, when the type leads back to itself.
    const TypePlan& PlanOf(const TypeInfo& type);

    void GenCompareInner(TypePlan& plan, const TypeInfo& type, std::size_t offset);
    void GenCloneInner(TypePlan& plan, const TypeInfo& type, std::size_t offset);
    void GenerateList(TypePlan& plan, const TypeInfo& type, std::size_t offset);
    void GenerateClass(TypePlan& plan, const TypeInfo& type, std::size_t offset);

    const Plans& m_kept;
    const Generate m_generate;
    Plans m_new;   // kept only when all of them are whole
};

/// Objects that lie deeper inside each other than this count as a circle.
inline constexpr int MaxPlanDepth = 2000;

// Both throw std::runtime_error for objects that form a circle; a copy also where it needs a new object of a type that
// can't be made without arguments.
bool RunCompare(const TypePlan& plan, const void* a, const void* b);
void RunClone(const TypePlan& plan, void* target, const void* source);

[[noreturn]] void ThrowCannotMake(const TypeInfo& type);

}   // namespace devtools
