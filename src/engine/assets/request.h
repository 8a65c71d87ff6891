#pragma once

#include <memory>
#include <optional>

namespace engine {

/// The outcome of work that goes on over several frames; a job waits for it with `co_await Done(request)`.
/// Main thread only.
template <class T>
class Request
{
public:
    bool IsDone() const { return m_outcome->has_value(); }
    /// What came of it; the same as a failure until it is done.
    T Result() const { return m_outcome->value_or(T()); }

    /// Called once, by whoever does the work.
    void Finish(T result) const { *m_outcome = std::move(result); }

private:
    std::shared_ptr<std::optional<T>> m_outcome = std::make_shared<std::optional<T>>();
};

}   // namespace engine
