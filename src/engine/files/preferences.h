#pragma once

#include <string>
#include <unordered_map>

namespace engine {

/// Numbers that are kept over runs, by key. Main thread only.
///
/// The file has a line for each change, "value key", of which the last one holds: a change costs one short write and is
/// safe once Set returns.
class Preferences
{
public:
    explicit Preferences(std::string file);
    /// The client's own, in the settings folder.
    static Preferences& Instance();

    /// 0 for a key that was never set.
    float Get(const std::string& key) const;
    /// Throws std::system_error when the file can't be written; for this run the value holds all the same, and the next
    /// change that gets through stores it too.
    void Set(const std::string& key, float value);

private:
    void WriteAll();

    std::string m_file;
    std::unordered_map<std::string, float> m_values;
    bool m_isFileBehind = false;   // it lacks a change, or ends in a part of one
};

}   // namespace engine
