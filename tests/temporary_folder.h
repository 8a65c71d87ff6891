#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

/// A folder for one test; it goes with everything in it.
class TemporaryFolder
{
public:
    TemporaryFolder() { m_path = mkdtemp(m_path.data()); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(m_path); }

    const std::string& Path() const { return m_path; }
    std::string operator/(const std::string& name) const { return m_path + "/" + name; }

    /// With the folders above it.
    void Write(const std::string& name, std::string_view bytes) const
    {
        std::filesystem::create_directories(std::filesystem::path(*this / name).parent_path());
        std::ofstream(*this / name, std::ios::binary) << bytes;
    }
    /// "(missing)" when there is no such file.
    std::string Read(const std::string& name) const
    {
        std::ifstream file(*this / name, std::ios::binary);
        return file ? std::string(std::istreambuf_iterator<char>(file), {}) : "(missing)";
    }
    bool Has(const std::string& name) const { return std::filesystem::exists(*this / name); }

private:
    std::string m_path = std::filesystem::temp_directory_path() / "test-XXXXXX";
};
