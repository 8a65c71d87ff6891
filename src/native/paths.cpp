#include "native/paths.h"

#include <algorithm>
#include <cerrno>
#include <dirent.h>
#include <fcntl.h>
#include <unistd.h>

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

bool EqualWithoutCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, LowerCaseLetter, LowerCaseLetter);
}

/// The name in the folder that differs from the given one in case only, or "".
std::string NameWithoutCase(const std::string& folder, std::string_view name)
{
    const std::unique_ptr<DIR, int (*)(DIR*)> listing(opendir(folder.c_str()), closedir);
    while (const dirent* entry = listing ? readdir(listing.get()) : nullptr) {
        if (EqualWithoutCase(entry->d_name, name))
            return entry->d_name;
    }
    return {};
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

std::string LowerCase(std::string_view text)
{
    std::string result(text);
    std::ranges::transform(result, result.begin(), LowerCaseLetter);
    return result;
}

bool IsBelow(std::string_view path, std::string_view folder)
{
    return path.size() > folder.size() && path[folder.size()] == '/' &&
           EqualWithoutCase(path.substr(0, folder.size()), folder);
}

File OpenPlainFile(const std::string& folder, std::string_view path)
{
    std::string found = folder;
    found += path;
    File exact(found, O_RDONLY);
    if (exact || (errno != ENOENT && errno != ENOTDIR))
        return exact;

    found = folder;
    while (!path.empty()) {
        const std::size_t end = std::min(path.find('/', 1), path.size());
        const std::string_view component = path.substr(1, end - 1);
        path.remove_prefix(end);
        const std::size_t length = found.size();
        (found += '/') += component;
        if (access(found.c_str(), F_OK) == 0)
            continue;
        found.resize(length);
        const std::string name = NameWithoutCase(found.empty() ? "/" : found, component);
        if (name.empty())
            return {};
        (found += '/') += name;
    }
    return File(found, O_RDONLY);
}

}   // namespace native
