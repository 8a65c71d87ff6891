#pragma once

#include "engine/core/classes/arguments.h"

#include <array>
#include <cstddef>
#include <deque>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace engine {

class ClassInfo;
struct TypeInfo;

/// How strictly a member tests the object it is called on. The texts of the errors are the script host's.
enum class Self
{
    None,         // the member belongs to the class as a whole
    Object,       // must be a living object of the class
    Lookup,       // must be known
    LookupLive,   // must be known and living
    Typed,        // every object, also among the arguments, must be known and of its class; the error names the member
};

/// What a member demands of one argument before it starts.
struct ArgumentCheck
{
    int position = 0;
    ValueKind kind = ValueKind::Nil;   // Record: any table
    bool optional = false;             // tested when the call has that many arguments
    bool traced = true;                // the error tells where scripts were
    std::string text;                  // of the error, whole
};

/// A function of a class (or of a table of functions) that scripts, messages and loaded fields call by name.
/// Made by ClassRecord from a C++ function of any signature.
struct Member
{
    using Target = std::array<std::byte, 2 * sizeof(void*)>;   // room for any pointer to a function

    std::string name;
    void (*call)(const Member&, Arguments&, Results&) = nullptr;
    alignas(void*) Target target{};
    const ClassInfo* owner = nullptr;
    Self self = Self::None;
    bool takesDestroyed = false;   // the function is given null for a destroyed object
    bool hidden = false;           // scripts don't see it
    bool fixedTable = false;       // scripts can't name the class table of the result by a further argument
    int part = 0;                  // where in the object the part lies that the function is called on, in bytes
    int arity = 0;   // positions that the signature reads, the object included; -1: the function reads by itself
    std::vector<ArgumentCheck> checks;
};

/// A named value of a class that is stored in files: two members, and what the value is.
struct Field
{
    std::string name;
    ValueKind kind = ValueKind::Nil;
    std::size_t getter = 0;   // indices into ClassInfo::Members()
    std::size_t setter = 0;
    /// Where the bytes lie when they can be copied as they are; size 0 when they can't (text, lists, references).
    std::size_t offset = 0;
    std::size_t size = 0;
    bool mayHoldAssets = false;
    const TypeInfo* type = nullptr;   // of the member at `offset`; null for a property and a static field
};

/// How objects of a class are held, see ObjectRef.
enum class Ownership
{
    Weak,
    Counted,
    Shared,
    Value
};

/// The frame's steps that a component may take part in.
enum class Step
{
    Fixed,
    Update,
    Late
};
inline constexpr int StepCount = 3;

/// One class as data: what scripts see, what files store, what messages reach. Filled through ClassRecord.
class ClassInfo
{
public:
    const std::string& Name() const { return m_name; }           // short, as scripts say it
    const std::string& FullName() const { return m_fullName; }   // with its namespace, joined by dots
    const ClassInfo* Parent() const { return m_parent; }
    /// The first ancestor. Together with an address it tells objects apart, also one that begins with another.
    const ClassInfo& Root() const { return m_parent ? m_parent->Root() : *this; }
    Ownership Held() const { return m_ownership; }
    bool IsDescribed() const { return m_described; }

    bool IsA(const ClassInfo& other) const
    {
        for (const ClassInfo* c = this; c; c = c->m_parent) {
            if (c == &other)
                return true;
        }
        return false;
    }

    /// The class's own members in the order of their description; FindMember asks the ancestors too.
    const std::vector<Member>& Members() const { return m_members; }
    const Member* FindMember(std::string_view name) const;

    const std::vector<Field>& Fields() const { return m_fields; }
    /// The field and the class that described it, this one or an ancestor; null when there is none.
    std::pair<const ClassInfo*, const Field*> FindField(std::string_view name) const;
    /// All fields, those of the first ancestor first.
    void ForEachField(const std::function<void(const ClassInfo&, const Field&)>& visit) const;

    /// Smaller numbers come first within a step; 0 unless described.
    int Order(Step step) const { return m_order[static_cast<std::size_t>(step)]; }

    /// Null for a class that can't be made by name.
    void* New() const { return m_new ? m_new() : nullptr; }
    std::shared_ptr<void> NewShared() const { return m_newShared ? m_newShared() : nullptr; }

    /// Called after an object's fields were set, out of a file or by copying, and before they are read for either.
    void AfterLoad(void* object) const;
    void BeforeStore(void* object) const;

    /// The memory that an object occupies, in bytes, for classes that tell it (ClassRecord::Weight); else 0.
    std::size_t Weight(const void* object) const
    {
        return m_weight ? m_weight(object) : m_parent ? m_parent->Weight(object) : 0;
    }
    bool HasWeight() const { return m_weight || (m_parent && m_parent->HasWeight()); }

    /// Tells a new engine object its class: whoever makes one calls this first.
    void Stamp(EngineObject& object) const { object.m_class = this; }

private:
    template <class T>
    friend class ClassRecord;
    friend class Registry;
    friend class StepLists;

    /// Adding a member twice is an error.
    Member& Add(Member member);
    const Member* FindOwn(std::string_view name) const;

    std::string m_name;
    std::string m_fullName;
    const ClassInfo* m_parent = nullptr;
    Ownership m_ownership = Ownership::Shared;
    bool m_described = false;
    std::vector<Member> m_members;
    std::vector<Field> m_fields;
    std::array<int, StepCount> m_order{};
    mutable int m_steps = -1;   // the frame steps that the class has, a bit each; found out with its first component
    void* (*m_new)() = nullptr;
    std::shared_ptr<void> (*m_newShared)() = nullptr;
    void (*m_afterLoad)(void*) = nullptr;
    void (*m_beforeStore)(void*) = nullptr;
    std::function<std::size_t(const void*)> m_weight;
};

template <class T>
inline ClassInfo classInfoOf;

/// The record of T; empty until T has been described.
template <class T>
const ClassInfo& ClassOf()
{
    return classInfoOf<std::remove_cv_t<T>>;
}

/// The parent of all: "an object of any class".
const ClassInfo& AnyClass();

template <class T>
T* ObjectRef::As() const
{
    return m_class && m_class->IsA(ClassOf<T>()) ? static_cast<T*>(Get()) : nullptr;
}

/// All described classes of the program. Filled once at the start, read from then on.
class Registry
{
public:
    static Registry& Instance();

    /// Describes T through its own `static void Describe(ClassRecord<T>&)`, or through the given function. Describing a
    /// class twice is an error.
    template <class T>
    Registry& Class();
    template <class T, class F>
    Registry& Class(F describe);
    /// Describes one of several classes that are all T's in C++, such as the messages of a schema. `fullName`: with its
    /// namespace, joined by dots. References to its objects are made with what Find gives for this name.
    template <class T, class F>
    Registry& Class(const std::string& fullName, F describe);
    /// Adds members to a class that is described already, by a folder below.
    template <class T, class F>
    Registry& Extend(F describe);

    /// By short or full name; null when there is none.
    const ClassInfo* Find(std::string_view name) const;
    /// The class of exactly this C++ type; null when it isn't described.
    const ClassInfo* Find(std::type_index type) const;
    const std::vector<const ClassInfo*>& All() const { return m_classes; }

    /// From here on describing raises: scripts have been given the members.
    void Close() { m_closed = true; }

private:
    void Enter(ClassInfo& info);
    /// Raises unless the class may be described now, for the first time or further.
    void CheckOpen(const ClassInfo& info, const std::string& name, bool isNew) const;

    std::deque<ClassInfo> m_named;   // classes without a C++ type of their own
    std::vector<const ClassInfo*> m_classes;
    std::unordered_map<std::string_view, const ClassInfo*> m_byName;
    std::unordered_map<std::type_index, const ClassInfo*> m_byType;
    bool m_closed = false;
};

}   // namespace engine
