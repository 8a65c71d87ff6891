#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

/// Handlers called in order of subscription.
///
/// A handler may add and remove handlers, clear the list or destroy its owner while it is called: the call goes through
/// the handlers that were there when it began, less those removed meanwhile.
template <class... A>
class EventList
{
public:
    using Handler = std::function<void(A...)>;
    using Token = std::uint64_t;

    template <class F, class = std::enable_if_t<std::is_class_v<F>>>
    Token Add(F handler)
    {
        return Insert(std::move(handler), {});
    }

    /// A function, or a method on an object, that may be removed by naming it again.
    Token Add(void (*function)(A...)) { return Insert(function, Key(nullptr, function)); }
    template <class T>
    Token Add(T* object, void (T::*method)(A...))
    {
        return Insert([object, method](A... a) { (object->*method)(a...); }, Key(object, method));
    }

    void Remove(Token token)
    {
        RemoveIf([&](const Entry& entry) { return entry.token == token; });
    }
    /// The first subscription of this function.
    void Remove(void (*function)(A...)) { RemoveKey(Key(nullptr, function)); }
    template <class T>
    void Remove(T* object, void (T::*method)(A...))
    {
        RemoveKey(Key(object, method));
    }

    void Clear()
    {
        RemoveIf([](const Entry&) { return true; }, true);
    }

    bool IsEmpty() const { return !m_entries || m_entries->empty(); }

    void operator()(A... arguments) const
    {
        // Holds the present list for the length of the call; a change meanwhile makes a new one.
        std::shared_ptr<const Entries> entries = m_entries;
        if (!entries)
            return;
        for (const std::shared_ptr<Entry>& entry : *entries) {
            if (!entry->removed)
                entry->handler(arguments...);
        }
    }

private:
    using Identity = std::array<std::byte, 3 * sizeof(void*)>;
    struct Entry
    {
        Token token;
        Handler handler;
        Identity key{};
        bool removed = false;
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    template <class F>
    static Identity Key(void* object, F function)
    {
        Identity key{};
        std::memcpy(key.data(), &object, sizeof(object));
        std::memcpy(key.data() + sizeof(object), &function, sizeof(function));
        return key;
    }

    Entries& Change()
    {
        if (!m_entries)
            m_entries = std::make_shared<Entries>();
        else if (m_entries.use_count() > 1)
            m_entries = std::make_shared<Entries>(*m_entries);
        return *m_entries;
    }

    Token Insert(Handler handler, Identity key)
    {
        Token token = ++m_lastToken;
        Change().push_back(std::make_shared<Entry>(Entry{token, std::move(handler), key}));
        return token;
    }

    template <class Test>
    void RemoveIf(Test test, bool all = false)
    {
        if (IsEmpty())
            return;
        Entries& entries = Change();
        for (std::size_t i = 0; i < entries.size();) {
            if (!test(*entries[i])) {
                ++i;
                continue;
            }
            entries[i]->removed = true;
            entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(i));
            if (!all)
                return;
        }
    }
    void RemoveKey(const Identity& key)
    {
        RemoveIf([&](const Entry& entry) { return entry.key == key; });
    }

    std::shared_ptr<Entries> m_entries;
    Token m_lastToken = 0;
};

}   // namespace engine
