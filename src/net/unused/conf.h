#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <string>

namespace net {

/// A configuration file of sections. The client's own settings lie elsewhere, see foundation/platform/platform_config.h.
///
///     # a comment; so is a line that begins with ";"
///     [client]
///     port = 29000
///
/// A later section of the same name replaces an earlier one, and a later key of the same name the earlier. Keys above the
/// first section belong to it. Any thread.
class Conf
{
public:
    static Conf& GetInstance();
    /// Loads the file first, if there is one. `charset` is its encoding from now on, "GBK" unless it was ever given.
    static Conf& GetInstance(const std::string& filename, const std::string& charset = {});

    /// "" for what isn't there.
    std::string find(const std::string& section, const std::string& key);
    /// Until the file is loaded again; it is not written.
    void put(const std::string& section, const std::string& key, const std::string& val);

    /// Loads the file again when it has changed. What is wrong with it is logged; the sections before that count.
    void reload();

private:
    using Section = std::map<std::string, std::string>;

    void Load();
    void parse(const std::string& text);

    std::mutex conflock;   // guards all below
    std::filesystem::path conffile;
    std::filesystem::file_time_type mtime;   // of the content in confhash
    std::string charset = "GBK";
    std::map<std::string, Section> confhash;
};

}   // namespace net
