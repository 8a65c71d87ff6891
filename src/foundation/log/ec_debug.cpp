#include "foundation/log/ec_debug.h"

#include "engine/core/scene/game_object.h"
#include "engine/input/input.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "foundation/start_up_object.h"
#include "script/lua_callback.h"

namespace foundation {

void ECDebug::Describe(ClassRecord<ECDebug>& c)
{
    c.StaticField("IsClientMove", &IsClientMove);
    c.StaticProperty("Instance", &Instance);
}

ECDebug* ECDebug::Instance()
{
    if (!StartUpObject::component)
        return nullptr;
    GameObject& object = StartUpObject::component->Object();
    ECDebug* found = object.Get<ECDebug>();
    return found ? found : &object.Add<ECDebug>();
}

void ECDebug::init()
{
    if (!Instance())
        throw std::runtime_error("failed to initialize");
}

void ECDebug::Created()
{
    ECOzmicHelper::RegisterLogCallback(&ECDebug::ProcessExceptionReport);
}

void ECDebug::Update(float)
{
    if (Input::WentDown(Key::BackQuote) && Input::IsHeld(Key::LeftShift) && Instance() == this)
        script::CallGlobalIfThere("ToggleDebugConsole");
}

void ECDebug::ProcessExceptionReport(const std::string& condition, const std::string& stackTrace, LogKind type)
{
    // What the scripts log while they hear of a message would come back to them without end. It is in the log file.
    if (m_isDelivering)
        return;
    type = ECOzmicHelper::PreprocessLog(condition, type);
    ms_savedLog.push_back({type, condition});
    if (type != LogKind::Message && type != LogKind::Warning)
        ms_savedLog.push_back({type, stackTrace});

    struct AtEnd
    {
        ~AtEnd() { m_isDelivering = false; }
    } atEnd;
    m_isDelivering = true;
    while (!ms_savedLog.empty()) {
        const LogMessage& next = ms_savedLog.front();
        if (!script::CallGlobalIfThere("OnOzmicLog", static_cast<int>(next.type), next.str))
            return;
        ms_savedLog.pop_front();
    }
}

}   // namespace foundation
