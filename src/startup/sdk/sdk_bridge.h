#pragma once

#include "engine/core/scene/scene.h"
#include "script/lua_callback.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// What the bridges to the Android side's SDKs have in common:
//
//     script --- facade (XXSDKPlatform) --- Android::Call ----------------------> the activity
//     script <-- record (XXCallbackObj) <-- receiver (XXSDKCallback) <-- message with a JSON text, a frame or more later
//
// Answers carry tokens, so no message's text is ever logged. Main thread only.
namespace startup {

using namespace script;

/// A row of a facade's table: an operation for scripts that has no result, and the activity's method behind it.
struct SdkOperation
{
    enum Parameters
    {
        None,
        OneText,
        TwoTexts,
        TextList   // each of its texts becomes one argument
    };

    const char* name;
    const char* method = nullptr;   // null: Android has nothing to do for it
    Parameters parameters = None;

    /// The script's arguments, as the method takes them.
    std::vector<std::string> ReadTexts(Arguments& in) const;
};

/// Calls a method of the activity with each text as one argument.
void CallActivity(std::string method, const std::vector<std::string>& texts);

/// Parses a message that holds a JSON object. Anything else logs the entry point and the position, and returns none.
std::optional<Value> ParseSdkMessage(std::string_view entryPoint, std::string_view message);

/// Sets the fields that a parsed message names; unknown keys are ignored. A number in a text field becomes its digits,
/// since `"code": -1` would otherwise read as no code, which means success.
void SetSdkFields(const ClassInfo& type, void* record, const Value& fields);

/// A message as a new record; missing keys leave "" or 0. Null for a malformed message.
template <class Record>
std::shared_ptr<Record> ReadSdkRecord(std::string_view entryPoint, std::string_view message)
{
    const std::optional<Value> fields = ParseSdkMessage(entryPoint, message);
    if (!fields)
        return nullptr;
    auto record = std::make_shared<Record>();
    SetSdkFields(ClassOf<Record>(), record.get(), *fields);
    return record;
}

/// Logs the two starred lines that mark an answer in the log, with `line` between them unless it is empty.
void LogSdkBanner(const std::string& title, const std::string& line = {});

/// Returns the object of this name, to which the Android side sends its messages. When there is none, makes it with
/// the component T; it survives scene loads.
template <class T>
GameObject& EnsureSdkReceiver(const char* name)
{
    if (GameObject* existing = Scene::Find(name))
        return *existing;
    GameObject& object = GameObject::Create(name);
    object.KeepOverSceneLoads();
    object.Add<T>();
    return object;
}

/// The base of the receivers that hand each answer to one script function.
class SdkReceiver : public Component
{
public:
    /// Releases the function before it.
    void RegisterSDKCallback(LUACALLBACKFUNC function) { sdkCallbackInLua = std::move(function); }

protected:
    LUACALLBACKFUNC sdkCallbackInLua;
};

/// Script functions that take a head photo's `cdnUrl` and `iscircle`.
class HeadPhotoHandlers
{
public:
    /// What is no function is ignored.
    void Add(LUACALLBACKFUNC handler);
    /// Removes the last entry that is this function.
    void Remove(const LUACALLBACKFUNC& handler);
    /// Calls those that are in the list now, in the order of adding.
    void operator()(std::string cdnUrl, std::string iscircle) const;

private:
    std::vector<std::shared_ptr<LUACALLBACKFUNC>> m_handlers;
};

}   // namespace startup
