#pragma once

#include "engine/core/classes/enumeration.h"
#include "script/script_values.h"

#include <deque>
#include <initializer_list>
#include <string>
#include <vector>

namespace script {

/// What a host function demands of an argument before it starts: the word that the error text uses, which also says what
/// is tested. In brackets: tested only when the call has that many arguments. "-": anything will do.
///
///     gameobject, userdata    int, float, double, number    string    bool, boolean    vector3, table    function
///
/// An error text that doesn't follow the function's pattern is given whole, behind the word.
struct Demand
{
    Demand(const char* word, const char* text = nullptr) : word(word), text(text) {}
    const char* word;
    const char* text;
};

/// A table of host functions among the scripts' globals, such as GameUtil.
class FunctionTable
{
public:
    explicit FunctionTable(std::string name) : m_name(std::move(name)) {}

    /// A function that reads its arguments as they come, or tests them first, in order:
    ///
    ///     .Function("AddMoveBehavior", AddMoveBehavior, {"gameobject", "vector3", "float", "[function]"})
    ///
    /// `errorText` says how the errors are put: {} stands for the position, {nth} for "first", "second", ..., {word} for
    /// the word. The usual pattern is "AddMoveBehavior: param {} must be {word}".
    template <class F>
    FunctionTable& Function(std::string name, F function, std::initializer_list<Demand> demands = {},
                            std::string errorText = {})
    {
        return Add(std::move(name), MakeFunction(function), demands, std::move(errorText));
    }

    const std::string& Name() const { return m_name; }
    const std::deque<Member>& Functions() const { return m_functions; }

    /// Stores every function in the global table, which is made when there is none. Other fields stay.
    void SetFuncs(lua_State* L) const;

private:
    FunctionTable& Add(std::string name, Member function, std::initializer_list<Demand> demands, std::string errorText);

    std::string m_name;
    std::deque<Member> m_functions;   // scripts keep pointers to them
};

/// Everything that scripts see of the client. Each folder adds its part in one function:
///
///     void DescribeEntities(ScriptRegistry& r)
///     {
///         r.Class<RelatedModelComponent>().Class<ActionComponent>();
///         r.Enumeration<TouchPhase>();
///         r.Table("GameUtil").Function("AddMoveBehavior", AddMoveBehavior, {"gameobject", "vector3", "[function]"});
///     }
///
/// A name that is given twice is an error at the start.
class ScriptRegistry
{
public:
    static ScriptRegistry& Instance();

    /// See engine::Registry.
    template <class T>
    ScriptRegistry& Class()
    {
        Registry::Instance().Class<T>();
        return *this;
    }
    template <class T, class F>
    ScriptRegistry& Class(F describe)
    {
        Registry::Instance().Class<T>(describe);
        return *this;
    }
    template <class T, class F>
    ScriptRegistry& Class(const std::string& fullName, F describe)
    {
        Registry::Instance().Class<T>(fullName, describe);
        return *this;
    }
    template <class T, class F>
    ScriptRegistry& Extend(F describe)
    {
        Registry::Instance().Extend<T>(describe);
        return *this;
    }

    FunctionTable& Table(std::string_view name);

    /// The global table of an enumeration, from names to numbers. Scripts and files store the numbers.
    template <class E>
    ScriptRegistry& Enumeration()
    {
        return Enumeration(TypeName<E>(), Enumerators<E>());
    }
    ScriptRegistry& Enumeration(std::string name, std::vector<std::pair<const char*, int>> constants);

    /// Method and link tables of all classes, then the enumerations, then the class tables.
    void RegisterClasses(lua_State* L) const;
    void RegisterTable(lua_State* L, std::string_view name) const;

private:
    struct EnumerationTable
    {
        std::string name;
        std::vector<std::pair<const char*, int>> constants;
    };

    /// Raises when two classes or tables share a global name, or a parent class is missing.
    void CheckNames() const;

    std::deque<FunctionTable> m_tables;
    std::vector<EnumerationTable> m_enumerations;
};

}   // namespace script
