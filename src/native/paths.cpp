#include "native/paths.h"

#include <algorithm>
#include <ctime>
#include <dirent.h>
#include <fcntl.h>
#include <map>
#include <mutex>
#include <set>
#include <sys/stat.h>

namespace native {
namespace {

char LowerCaseLetter(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

bool IsSlash(char letter)
{
    return letter == '/' || letter == '\\';
}

/// "lua" of the clean path "/lua/types/vector2.lua".
std::string_view FirstComponent(std::string_view path)
{
    path.remove_prefix(std::min<std::size_t>(1, path.size()));
    return path.substr(0, path.find('/'));
}

struct LessWithoutCase
{
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const
    {
        return std::ranges::lexicographical_compare(a, b, {}, LowerCaseLetter, LowerCaseLetter);
    }
};

/// The names in a folder, and when the folder had last changed.
struct Listing
{
    std::multiset<std::string, LessWithoutCase> names;
    std::int64_t changed = 0;   // ns since 1970
};

std::int64_t Nanoseconds(const timespec& time)
{
    return std::int64_t{time.tv_sec} * 1'000'000'000 + time.tv_nsec;
}

/// The folder's own spelling of a name: the same, else one that differs in case only, or "" when it has neither. The
/// listings are kept, since this is asked for every shipped file in each layer that comes before its own.
std::string NameIn(const std::string& folder, std::string_view name)
{
    static std::mutex mutex;
    static auto& listings = *new std::map<std::string, Listing>;   // never destroyed, as the layers

    struct stat status;
    timespec now;
    if (stat(folder.c_str(), &status) != 0 || clock_gettime(CLOCK_REALTIME, &now) != 0)
        return {};
    const std::int64_t changed = Nanoseconds(status.st_mtim);

    const std::lock_guard lock(mutex);
    Listing& listing = listings[folder];
    if (listing.changed != changed) {
        listing.names.clear();
        const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.c_str()), closedir);
        while (const dirent* entry = entries ? readdir(entries.get()) : nullptr)
            listing.names.insert(entry->d_name);
        // The clock of file times may tick slowly: a folder that changed just now can change again at the same time.
        constexpr std::int64_t tick = 2'000'000'000;
        listing.changed = Nanoseconds(now) - changed > tick ? changed : 0;
    }
    const auto [first, last] = listing.names.equal_range(name);
    const auto same = std::find(first, last, name);
    return same != last ? *same : first != last ? *first : std::string();
}

}   // namespace

void AppendPath(std::string& folder, std::string_view path)
{
    folder.reserve(folder.size() + path.size() + 1);
    for (auto at = path.begin(); at != path.end();) {
        const auto end = std::find_if(at, path.end(), IsSlash);
        const std::string_view component(at, end);
        at = end == path.end() ? end : end + 1;
        if (component == "..") {
            folder.resize(std::min(folder.rfind('/'), folder.size()));
        } else if (!component.empty() && component != ".") {
            folder += '/';
            folder += component;
        }
    }
}

void LowerCase(std::string& text)
{
    std::ranges::transform(text, text.begin(), LowerCaseLetter);
}

bool IsBelow(std::string_view path, std::string_view folder)
{
    return path.size() > folder.size() && path[folder.size()] == '/' &&
           std::ranges::equal(path.substr(0, folder.size()), folder, {}, LowerCaseLetter, LowerCaseLetter);
}

std::string SpelledAsOnDisk(std::string folder, std::string_view path)
{
    while (!path.empty()) {
        const std::string_view component = FirstComponent(path);
        const std::string name = NameIn(folder.empty() ? "/" : folder, component);
        if (name.empty())
            return folder.append(path);   // nothing can lie below it
        (folder += '/') += name;
        path.remove_prefix(1 + component.size());
    }
    return folder;
}

File OpenPlainFile(const std::string& folder, std::string_view path)
{
    // Most of what is asked for in a layer isn't there, not even its first component.
    if (!folder.empty() && NameIn(folder, FirstComponent(path)).empty())
        return {};
    if (File exact(folder + std::string(path), O_RDONLY); exact)
        return exact;
    return File(SpelledAsOnDisk(folder, path), O_RDONLY);
}

}   // namespace native
