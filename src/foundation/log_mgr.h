#pragma once

#include "client/lua/entry_point_settings.h"
#include "engine/core/log.h"

namespace foundation {

/// Messages of the categories that the start-up object's log mask lets through.
struct LogMgr
{
    static bool ContainLogType(client::LogMask type)
    {
        return client::EntryPointSettings::logMask >> (static_cast<int>(type) & 31) & 1;
    }
    static void Log(client::LogMask type, std::string_view content)
    {
        if (ContainLogType(type))
            engine::Log::Message(content);
    }
};

}   // namespace foundation
