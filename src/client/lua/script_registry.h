#pragma once

#include "client/lua/script_values.h"

#include <deque>
#include <memory>
#include <vector>

namespace client {

/// What a host function demands of an argument before it starts. The word is the one that the error text uses.
struct Check
{
    enum class Kind
    {
        Any,
        Object,
        Vector,
        Number,
        Text,
        Flag,
        Function,
        Table
    };

    Kind kind = Kind::Any;
    const char* word = "";
    bool optional = false;   // tested when the call has that many arguments
};

inline Check Object(const char* word)
{
    return {Check::Kind::Object, word};
}
inline Check Vector(const char* word)
{
    return {Check::Kind::Vector, word};
}
inline Check Number(const char* word)
{
    return {Check::Kind::Number, word};
}
inline Check Text(const char* word)
{
    return {Check::Kind::Text, word};
}
inline Check Flag(const char* word)
{
    return {Check::Kind::Flag, word};
}
inline Check Callback(const char* word)
{
    return {Check::Kind::Function, word};
}
inline Check List(const char* word)
{
    return {Check::Kind::Table, word};
}
inline Check Unchecked()
{
    return {};
}
inline Check Optional(Check check)
{
    check.optional = true;
    return check;
}

/// A table of host functions among the scripts' globals, such as GameUtil.
class FunctionTable
{
public:
    explicit FunctionTable(std::string name) : m_name(std::move(name)) {}

    /// A function that reads its arguments as they come.
    template <class F>
    FunctionTable& Function(std::string name, F function)
    {
        return Add(std::move(name), MakeFunction(function), nullptr, {});
    }
    /// A function that tests its arguments first, in order. The first "{}" of the text stands for the position, the
    /// second for the check's word: "AddMoveBehavior: param {} must be {}".
    template <class F>
    FunctionTable& Function(std::string name, F function, const char* errorText, std::vector<Check> checks)
    {
        return Add(std::move(name), MakeFunction(function), errorText, std::move(checks));
    }

    const std::string& Name() const { return m_name; }

    /// Stores every function in the global table, which is made when there is none. Other fields stay.
    void SetFuncs(lua_State* L) const;

private:
    struct CheckedMember
    {
        Member function;   // what scripts call: the checks, then `body`
        Member body;
        const char* errorText;
        std::vector<Check> checks;
    };

    static void RunChecked(const Member& member, Arguments& in, Results& out);
    FunctionTable& Add(std::string name, Member body, const char* errorText, std::vector<Check> checks);

    std::string m_name;
    std::deque<CheckedMember> m_functions;   // scripts keep pointers to them
};

/// Everything that scripts see of the client. Each folder adds its part in one function:
///
///     void DescribeEntities(ScriptRegistry& r)
///     {
///         r.Class<RelatedModelComponent>().Class<ActionComponent>();
///         r.Table("GameUtil").Function("AddMoveBehavior", AddMoveBehavior, "AddMoveBehavior: param {} must be {}",
///                                      {Object("gameobject"), Vector("vector3"), Optional(Callback("function"))});
///     }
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
    ScriptRegistry& Extend(F describe)
    {
        Registry::Instance().Extend<T>(describe);
        return *this;
    }

    FunctionTable& Table(std::string_view name);

    /// The global table of an enumeration: name to number.
    ScriptRegistry& Enumeration(std::string name, std::vector<std::pair<const char*, int>> values);

    /// Method and link tables of all classes, then the enumerations, then the class tables.
    void RegisterClasses(lua_State* L) const;
    void RegisterTable(lua_State* L, std::string_view name) const;

private:
    struct EnumerationTable
    {
        std::string name;
        std::vector<std::pair<const char*, int>> values;
    };

    std::deque<FunctionTable> m_tables;
    std::vector<EnumerationTable> m_enumerations;
};

}   // namespace client
