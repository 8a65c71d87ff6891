/*
 * Turns the description of a type into a flat list of steps for comparing or cloning its values.
 * ComparePlan and ClonePlan differ in the cache and in the generating method they hand to Keep;
 * PlanOf runs that method, and GenerateList and GenerateClass come back to it for elements and
 * fields. Records held by value dissolve into the steps of their holder, while elements get a plan
 * of their own, to which the step points.
 */
#include "devtools/types/plan.h"
#include "devtools/types/type_extension.h"

#include <mutex>

namespace devtools {

using engine::TypeKind;
using Op = ILCtxItem::Op;

namespace {

/// Plain numbers go on where the step before ends, when that is of their kind.
void GenerateBasicType(TypePlan& plan, Op op, const TypeInfo& type, std::size_t offset)
{
    // Two 4-byte ints at offsets 0 and 4 become one step of 8 bytes. A char at 0 and an int at 4
    // stay two steps, since 0 + 1 is not 4, so padding between fields is never compared.
    if (!plan.empty() && plan.back().opCodes == op && plan.back().offset + plan.back().size == offset)
        plan.back().size += type.size;
    else
        plan.push_back({op, offset, type.size});
}

void GenerateWhole(TypePlan& plan, Op op, const TypeInfo& type, std::size_t offset)
{
    plan.push_back({&type == &engine::TypeOf<std::string>() ? Op::Text : op, offset, type.size, &type});
}

Op FloatsOf(const TypeInfo& type)
{
    return type.size == sizeof(float) ? Op::Floats : type.size == sizeof(double) ? Op::Doubles : Op::LongDoubles;
}

}   // namespace

const TypePlan& ILGeneratorExtension::ComparePlan(const TypeInfo& type)
{
    // Never deleted, so the plan references that callers hold stay good even while static objects
    // are destroyed.
    static Plans& m_mapTypeCmpCache = *new Plans;
    return Keep(m_mapTypeCmpCache, &ILGeneratorExtension::GenCompareInner, type);
}

const TypePlan& ILGeneratorExtension::ClonePlan(const TypeInfo& type)
{
    static Plans& m_mapTypeCloneCache = *new Plans;
    return Keep(m_mapTypeCloneCache, &ILGeneratorExtension::GenCloneInner, type);
}

const TypePlan& ILGeneratorExtension::Keep(Plans& cache, Generate generate, const TypeInfo& type)
{
    static std::mutex mutex;
    std::lock_guard lock(mutex);
    ILGeneratorExtension builder(cache, generate);
    builder.PlanOf(type);
    // Building writes to m_new alone, so a throw on the way leaves no half-built plan in the
    // cache.
    cache.merge(builder.m_new);   // plans stay where they are
    return cache.at(&type);
}

const TypePlan& ILGeneratorExtension::PlanOf(const TypeInfo& type)
{
    if (auto kept = m_kept.find(&type); kept != m_kept.end())
        return kept->second;
    // The entry is made before its steps, so a type that holds itself through a list or a pointer
    // finds its own unfinished plan and the recursion ends. Just the address of that plan is
    // needed then.
    auto [entry, isNew] = m_new.try_emplace(&type);
    TypePlan& plan = entry->second;
    if (isNew)
        (this->*m_generate)(plan, type, 0);
    return plan;
}

void ILGeneratorExtension::GenCompareInner(TypePlan& plan, const TypeInfo& type, std::size_t offset)
{
    // Containers are taken before equalOperator, so that their elements are compared by the
    // element's plan.
    if (type.element)
        GenerateList(plan, type, offset);
    else if (type.kind == TypeKind::Float)
        GenerateBasicType(plan, FloatsOf(type), type, offset);
    else if (type.kind == TypeKind::Integer || type.kind == TypeKind::Enumeration)
        GenerateBasicType(plan, Op::Bytes, type, offset);
    else if (type.equalOperator)
        GenerateWhole(plan, Op::Operator, type, offset);
    else if (type.ownEquals)
        GenerateWhole(plan, Op::Equals, type, offset);
    else if (type.push)
        GenerateWhole(plan, Op::AsSeen, type, offset);
    else
        GenerateClass(plan, type, offset);
}

void ILGeneratorExtension::GenCloneInner(TypePlan& plan, const TypeInfo& type, std::size_t offset)
{
    if (type.assign)
        GenerateWhole(plan, Op::Assign, type, offset);
    else if (type.element)
        GenerateList(plan, type, offset);
    else if (TypeExtension::IsBasicType(type) || type.kind == TypeKind::Enumeration)
        GenerateBasicType(plan, Op::Bytes, type, offset);
    else
        GenerateClass(plan, type, offset);
}

void ILGeneratorExtension::GenerateList(TypePlan& plan, const TypeInfo& type, std::size_t offset)
{
    const Op op = type.kind == TypeKind::Dictionary ? Op::Dictionary : Op::Elements;
    plan.push_back({op, offset, type.size, &type, &PlanOf(*type.element)});
}

void ILGeneratorExtension::GenerateClass(TypePlan& plan, const TypeInfo& type, std::size_t offset)
{
    // Offsets add up through nested records: a field at 4 in a record at 16 gives a step at 20.
    auto add = [&](std::size_t inside, const TypeInfo& field) { (this->*m_generate)(plan, field, offset + inside); };
    if (type.forEachField) {
        using Add = decltype(add);
        type.forEachField([](void* f, std::size_t at, const TypeInfo& field) { (*static_cast<Add*>(f))(at, field); },
                          &add);
        return;
    }
    if (!type.record || !type.record->IsDescribed())
        throw std::logic_error("type tools: a described class expected, found one without a class record");
    type.record->ForEachField([&](const engine::ClassInfo&, const engine::Field& field) {
        if (field.type)
            add(field.offset, *field.type);
    });
}

}   // namespace devtools
