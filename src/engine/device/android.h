#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/core/classes/value.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace engine {

/// What the client asks of the Android side.
struct AndroidCall
{
    std::string className;          // "" for the application's activity
    std::string name;               // of a method, static where there is a class, or of a static field
    std::vector<Value> arguments;   // texts, numbers and flags
};

/// The Android side of the application. Where there is none, as here, calls do nothing and answer with their fallback:
///
///     std::string channel = Android::Ask({.name = "getChannelId"}, std::string("100001"));
///
/// Main thread only, but for SendMessage.
class Android
{
public:
    /// Nil: nobody there, or no answer.
    static Value Call(const AndroidCall& call);
    /// The type of the fallback is the type of the answer. Java's flags are bytes, so a number will do for a flag.
    template <class T>
    static T Ask(const AndroidCall& call, T fallback)
    {
        Value answer = Call(call);
        if (const double* number = std::get_if<double>(&answer.data); std::is_same_v<T, bool> && number)
            answer = *number != 0;
        ValueArguments reader(nullptr, {&answer, 1});
        return Marshal<std::optional<T>>::Read(reader, 1).value_or(std::move(fallback));
    }

    /// What the Android side sends: calls the method of that name on the scene object of that name, with one text, at
    /// the start of the next frame. An unknown object or method is no error. Any thread.
    static void SendMessage(std::string object, std::string method, std::string text);

    using Side = std::function<Value(const AndroidCall&)>;
    static void SetSide(Side side);
};

/// For tests: stands in for the Android side while it lives, notes all calls and gives the answers it was told.
class AndroidRecorder
{
public:
    AndroidRecorder();
    AndroidRecorder(const AndroidRecorder&) = delete;
    ~AndroidRecorder();

    /// The calls since the last time.
    std::vector<AndroidCall> TakeCalls() { return std::exchange(m_calls, {}); }

    std::map<std::string, Value> answers;   // by the call's name

private:
    std::vector<AndroidCall> m_calls;
};

}   // namespace engine
