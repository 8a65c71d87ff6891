#pragma once

#include "engine/core/log.h"
#include "engine/core/scene/component.h"

#include <deque>

namespace foundation {

using namespace engine;

/// Passes the engine's log on to the scripts' "OnOzmicLog", and opens their debug console by its key. A part of the
/// start-up object; the log is passed on to the end of the process.
class ECDebug final : public Component
{
public:
    static void Describe(ClassRecord<ECDebug>& c);

    /// The one on the start-up object, which gets it when it has none; null when that object is gone.
    static ECDebug* Instance();
    /// Makes it. Throws when there is no start-up object.
    static void init();

    /// Set by scripts: the host's moves are not reported to the server.
    inline static bool IsClientMove = false;

private:
    struct LogMessage
    {
        LogKind type;
        std::string str;
    };

    void Created() override;
    void Update(float dt) override;

    static void ProcessExceptionReport(const std::string& condition, const std::string& stackTrace, LogKind type);

    // Shared, since a script that hears of a message may end the start-up object.
    inline static std::deque<LogMessage> ms_savedLog;   // oldest first; waits until scripts have their function
    inline static bool m_isDelivering = false;
};

}   // namespace foundation
