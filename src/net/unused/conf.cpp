/*
 * Keeps one process-wide table of sections and keys, filled from a text file and read under a
 * single lock. The public methods take the lock, while Load and parse expect it to be held
 * already. Load compares the file's write time with the remembered one, so reloading an unchanged
 * file costs no parsing and keeps values that were put by hand.
 */
#include "net/unused/conf.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/files/text_pieces.h"

#include <optional>
#include <sstream>
#include <utility>

namespace net {

Conf& Conf::GetInstance()
{
    static Conf& instance = *new Conf;
    return instance;
}

Conf& Conf::GetInstance(const std::string& filename, const std::string& charset)
{
    Conf& conf = GetInstance();
    std::lock_guard lock(conf.conflock);
    if (!charset.empty())
        conf.charset = charset;
    if (engine::File::Exists(filename)) {
        // Another file may carry the same write time as the last one, and Load would then skip it;
        // the reset prevents that.
        if (conf.conffile != filename)
            conf.mtime = {};
        conf.conffile = filename;
        conf.Load();
    }
    return conf;
}

std::string Conf::find(const std::string& section, const std::string& key)
{
    std::lock_guard lock(conflock);
    const auto keys = confhash.find(section);
    if (keys == confhash.end())
        return {};
    const auto value = keys->second.find(key);
    return value == keys->second.end() ? std::string() : value->second;
}

void Conf::put(const std::string& section, const std::string& key, const std::string& val)
{
    std::lock_guard lock(conflock);
    confhash[section][key] = val;
}

void Conf::reload()
{
    std::lock_guard lock(conflock);
    Load();
}

void Conf::Load()
{
    if (conffile.empty())
        return;
    try {
        // A file that changes while it is read is read once more.
        for (auto changed = last_write_time(conffile); changed != mtime; changed = last_write_time(conffile)) {
            // Stored before parsing, so a file with an error is reported once and not tried again
            // until it changes.
            mtime = changed;
            parse(engine::DecodeText(engine::File::ReadAll(conffile), charset));
        }
    } catch (const std::exception& error) {
        engine::Log::Error(conffile.string() + ": " + error.what());
    }
}

void Conf::parse(const std::string& text)
{
    confhash.clear();
    std::optional<std::string> name;   // of the section that is being read
    Section section;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        line = std::string(engine::Trim(line));
        if (line.empty() || line[0] == '#' || line[0] == ';')
            continue;
        if (line[0] == '[') {
            // A section is stored when the next header arrives. At the first header there is no
            // name yet, so keys read so far stay in `section` and go to the one that begins here.
            if (name)
                confhash[*name] = std::exchange(section, {});
            // For "[client]" the bracket is found at 7, so 6 characters from index 1 give
            // "client". Without a closing bracket the count is huge and substr takes the rest of
            // the line.
            name = engine::Trim(std::string_view(line).substr(1, line.find(']') - 1));
            continue;
        }
        const std::size_t equals = line.find('=');
        if (equals == std::string::npos)
            throw std::runtime_error("key = value expected, found \"" + line + '"');
        section[std::string(engine::Trim(std::string_view(line).substr(0, equals)))] =
            engine::Trim(std::string_view(line).substr(equals + 1));
    }
    if (name)
        confhash[*name] = std::move(section);
}

}   // namespace net
