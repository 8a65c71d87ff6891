#pragma once

#include <map>
#include <string>
#include <string_view>

namespace ui {

/// The fonts, pictures or clips that scripts have registered for floating texts. `Ref`: a Handle or an AssetRef.
template <class Ref>
class RegisteredNames
{
public:
    /// The first registration of a name stays for as long as its target lives. Returns whether this one counts.
    bool Add(std::string_view name, Ref target)
    {
        if (Find(name))
            return false;
        m_targets[std::string(name)] = std::move(target);
        return true;
    }

    /// Null when there is none, or it was destroyed.
    auto* Find(std::string_view name) const
    {
        const auto found = m_targets.find(name);
        return found == m_targets.end() ? nullptr : found->second.Get();
    }

private:
    std::map<std::string, Ref, std::less<>> m_targets;
};

}   // namespace ui
