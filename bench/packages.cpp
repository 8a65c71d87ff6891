// Reading 10,000 small files out of a package, beside the same reads from one open file.

#include "bench.h"
#include "native/file_packages.h"
#include "native/package_writer.h"

#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <stdexcept>
#include <string>
#include <unistd.h>
#include <vector>

namespace {

constexpr int fileCount = 10'000;
constexpr int fileSize = 4096;

/// Writes the package "data" into a folder and answers the paths of its files.
std::vector<std::string> WritePackage(const std::string& folder)
{
    std::vector<std::string> paths;
    std::string content(fileSize, '\0');
    std::independent_bits_engine<std::mt19937, 8, unsigned> bytes;
    native::PackageWriter writer(folder + "/data.png", native::PackageWriter::Begin::Empty);
    for (int i = 0; i < fileCount; ++i) {
        paths.push_back("data/tables/record_" + std::to_string(fileCount + i) + ".bin");
        std::ranges::generate(content, bytes);
        writer.Put(paths.back().substr(5), content);
    }
    writer.Commit();
    // As installed a while ago: the listing of a folder that changes is not kept.
    std::filesystem::last_write_time(folder, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    return paths;
}

void Check(bool success)
{
    if (!success)
        throw std::runtime_error("the package can't be read");
}

void Run(const std::string& folder)
{
    const std::vector<std::string> paths = WritePackage(folder);
    auto readPackage = [&] {
        for (const std::string& path : paths) {
            char* data = nullptr;
            int length = 0;
            Check(native::exp_af_ReadFileAllBytes(path.c_str(), int(path.size()) + 1, &data, &length));
            bench::Use(*data);
            native::exp_af_ReleaseFileBuffer(data);
        }
    };
    const int file = open((folder + "/data.png").c_str(), O_RDONLY);
    auto readFile = [&] {
        for (int i = 0; i < fileCount; ++i) {
            char* data = static_cast<char*>(std::malloc(fileSize));
            Check(pread(file, data, fileSize, off_t{i} * fileSize) == fileSize);
            bench::Use(*data);
            std::free(data);
        }
    };

    // On layer 2 packages come first. On layer 3, that of the shipped ones, two folders of plain files come before.
    for (auto [layer, limit] : {std::pair(2, 1.5), std::pair(3, 5.0)}) {
        native::exp_af_SetAlgorithmID(161);
        native::exp_af_InitPackageLayer(0, (folder + "/pck").c_str(), true);
        native::exp_af_InitPackageLayer(1, (folder + "/preview").c_str(), false);
        native::exp_af_InitPackageLayer(2, folder.c_str(), false);
        native::exp_af_InitPackageLayer(3, folder.c_str(), true);
        native::exp_af_InitPackageLayer(4, folder.c_str(), true);
        Check(native::exp_af_OpenFilePackage(layer, "data.png", 9, "data", 5));
        bench::Report("10,000 files of 4 KB out of a package, layer " + std::to_string(layer),
                      bench::BestTimes(readPackage, readFile), "reads from one open file", {.times = limit});
        native::exp_af_Finalize();
    }
    close(file);
}

}   // namespace

int main()
{
    std::string folder = std::filesystem::temp_directory_path() / "packages.XXXXXX";
    if (!mkdtemp(folder.data()))
        throw std::runtime_error("no temporary folder: " + folder);
    Run(folder);
    std::filesystem::remove_all(folder);
}
