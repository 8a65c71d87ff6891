#pragma once

#include "engine/core/log.h"
#include "script/entry_point_settings.h"

namespace foundation {

/// Messages of the categories that the start-up object's log mask lets through.
struct LogMgr
{
    static bool ContainLogType(script::LogMask type)
    {
        return script::EntryPointSettings::logMask >> (static_cast<int>(type) & 31) & 1;
    }
    static void Log(script::LogMask type, std::string_view content)
    {
        if (ContainLogType(type))
            engine::Log::Message(content);
    }
};

}   // namespace foundation
