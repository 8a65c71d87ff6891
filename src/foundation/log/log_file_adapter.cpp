/*
 * Keeps lines in a bounded first-in, first-out queue until they are asked for, then hands them to
 * the log file oldest first.
 */
#include "foundation/log/log_file_adapter.h"

#include "foundation/log/ec_log_file.h"

namespace foundation {

void LogFileAdapter::PushMsg(std::string msg)
{
    m_arrMsgQueue.push_back(std::move(msg));
    if (m_arrMsgQueue.size() > MESSAGE_MAX_SIZE)
        m_arrMsgQueue.pop_front();
}

void LogFileAdapter::LogAllMsgToFile()
{
    if (script::EntryPointSettings::WriteLogFile) {
        // Leaving here skips the clear below.
        if (!ECLogFile::HasBegun())
            return;
        for (const std::string& msg : m_arrMsgQueue)
            ECLogFile::LogFileReport(msg, "", LogKind::Message);
    }
    m_arrMsgQueue.clear();
}

}   // namespace foundation
