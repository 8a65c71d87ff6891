#pragma once

#include <cstdint>
#include <mutex>
#include <string>

namespace startup {

/// What a worker thread tells the update screen.
struct WorkStatus
{
    std::string statusText;
    std::string errorText;
    double totalProgress = 0;       // 0 to 1
    double currentProgress = 0;     // 0 to 1
    std::int64_t totalSize = 0;     // bytes
    std::int64_t currentSize = 0;   // bytes of the files that are complete
};

/// A WorkStatus that any thread may write and read:
///
///     board.Set(&WorkStatus::statusText, "downloading");
class StatusBoard
{
public:
    template <class T>
    void Set(T WorkStatus::*field, std::type_identity_t<T> value)
    {
        const std::lock_guard lock(m_mutex);
        m_status.*field = std::move(value);
    }
    template <class T>
    T Get(T WorkStatus::*field) const
    {
        const std::lock_guard lock(m_mutex);
        return m_status.*field;
    }

private:
    mutable std::mutex m_mutex;
    WorkStatus m_status;
};

}   // namespace startup
