#include "startup/sdk/sdk_bridge.h"

#include "engine/assets/json.h"
#include "engine/assets/json_error.h"
#include "engine/device/android.h"
#include "script/same_function.h"

#include <algorithm>

namespace startup {

std::vector<std::string> SdkOperation::ReadTexts(Arguments& in) const
{
    switch (parameters) {
    case OneText:
        return {in.Read<std::string>(1)};
    case TwoTexts:
        return {in.Read<std::string>(1), in.Read<std::string>(2)};
    case TextList:
        return in.Read<std::vector<std::string>>(1);
    case None:
        break;
    }
    return {};
}

void CallActivity(std::string method, const std::vector<std::string>& texts)
{
    Android::Call({"", std::move(method), {texts.begin(), texts.end()}});
}

std::optional<Value> ParseSdkMessage(std::string_view entryPoint, std::string_view message)
{
    std::string fault = "is no JSON object";
    try {
        Value fields = ParseJson(message, LongNumbers::AsTexts);
        if (fields.Kind() == ValueKind::Record)
            return fields;
    } catch (const JsonError& error) {
        fault = "is malformed JSON at byte " + ToText(error.position);
    } catch (const std::invalid_argument&) {
        fault = "is nested too deeply";
    }
    Log::Error(std::string(entryPoint) + ": the message " + fault);
    return std::nullopt;
}

void SetSdkFields(const ClassInfo& type, void* record, const Value& fields)
{
    for (const auto& [name, value] : std::get<Value::Record>(fields.data)) {
        const auto [owner, field] = type.FindField(name);
        if (!field)
            continue;
        const double* number = std::get_if<double>(&value.data);
        SetField(*owner, *field, record, number && field->kind == ValueKind::Text ? Value(ToText(*number)) : value);
    }
}

void LogSdkBanner(const std::string& title, const std::string& line)
{
    Log::Message("***********************" + title + " LOG START***********************");
    if (!line.empty())
        Log::Message(line);
    Log::Message("***********************" + title + " LOG END*************************");
}

void HeadPhotoHandlers::Add(LUACALLBACKFUNC handler)
{
    if (handler)
        m_handlers.push_back(std::make_shared<LUACALLBACKFUNC>(std::move(handler)));
}

void HeadPhotoHandlers::Remove(const LUACALLBACKFUNC& handler)
{
    if (!handler || !wLua::L)
        return;
    const auto found = std::find_if(m_handlers.rbegin(), m_handlers.rend(),
                                    [&](const auto& entry) { return script::IsSameFunction(*entry, handler); });
    if (found != m_handlers.rend())
        m_handlers.erase(std::next(found).base());
}

void HeadPhotoHandlers::operator()(std::string cdnUrl, std::string iscircle) const
{
    // A copy: a handler may change the list.
    for (const auto& handler : std::vector(m_handlers))
        handler->Call(cdnUrl, iscircle);
}

}   // namespace startup
