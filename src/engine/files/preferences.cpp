/*
 * Keeps numbers in memory and in a file that grows by a line for each change. The constructor
 * replays the lines in order, so that later ones win, and rewrites the file when it is damaged at
 * its end or holds many outdated lines. Set changes the memory first, then appends, or writes
 * everything anew if an earlier write failed.
 */
#include "engine/files/preferences.h"

#include "engine/files/app_folders.h"
#include "engine/files/file.h"

#include <charconv>
#include <filesystem>
#include <system_error>
#include <utility>

namespace engine {

namespace {

/// Keys may hold any bytes, line ends too.
std::string LineOf(const std::string& key, float value)
{
    // The shortest digits that read back as the same float, which fit easily.
    char number[32];
    std::string line(number, std::to_chars(number, std::end(number), value).ptr);
    line += ' ';
    for (char c : key) {
        if (c == '\n' || c == '\\')
            line += '\\';
        line += c == '\n' ? 'n' : c;
    }
    return line + '\n';
}

}   // namespace

Preferences::Preferences(std::string file) : m_file(std::move(file))
{
    if (!File::Exists(m_file))
        return;
    const std::string text = File::ReadAll(m_file);
    std::size_t lines = 0;
    std::size_t start = 0;
    for (std::size_t end; (end = text.find('\n', start)) != std::string::npos; start = end + 1, ++lines) {
        float value = 0;
        const char* at = std::from_chars(text.data() + start, text.data() + end, value).ptr;
        // A line without a number and a space after it is passed over, but still counted below.
        if (at == text.data() + start || *at != ' ')
            continue;
        std::string key;
        for (++at; at < text.data() + end; ++at) {
            const bool escaped = *at == '\\';
            // Steps over the backslash to the letter it protects: "\n" in the file is a line end,
            // "\\" one backslash.
            at += escaped;
            key += escaped && *at == 'n' ? '\n' : *at;
        }
        m_values[key] = value;
    }

    m_isFileBehind = start < text.size();   // a part of a line
    // With 10 keys the file is rewritten from 121 lines on.
    if (m_isFileBehind || lines > 2 * m_values.size() + 100) {
        try {
            WriteAll();
        } catch (const std::system_error&) {
            // There is enough to read; the next change tries again.
        }
    }
}

void Preferences::WriteAll()
{
    std::string lines;
    for (const auto& [key, value] : m_values)
        lines += LineOf(key, value);
    File::Write(m_file, lines);
    m_isFileBehind = false;
}

Preferences& Preferences::Instance()
{
    static Preferences& preferences = *new Preferences(AppFolders::Instance().settings + "/preferences");
    return preferences;
}

float Preferences::Get(const std::string& key) const
{
    auto found = m_values.find(key);
    return found == m_values.end() ? 0 : found->second;
}

void Preferences::Set(const std::string& key, float value)
{
    auto [entry, isNew] = m_values.try_emplace(key, value);
    if (!isNew && entry->second == value && !m_isFileBehind)
        return;
    entry->second = value;
    // Set before anything can throw. After a failed append the file may end in a part of a line,
    // and another append would be glued to it; the next Set therefore writes all.
    const bool wasBehind = std::exchange(m_isFileBehind, true);
    Folder::Create(std::filesystem::path(m_file).parent_path().string());
    if (wasBehind)
        return WriteAll();
    File::Append(m_file, LineOf(key, value));
    m_isFileBehind = false;
}

}   // namespace engine
