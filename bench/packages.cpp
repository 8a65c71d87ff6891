// Reading 10,000 small files out of a package, beside the same reads from one open file.

#include "native/file_packages.h"
#include "native/package_writer.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <stdexcept>
#include <string>
#include <unistd.h>
#include <vector>

namespace {

constexpr int FileCount = 10'000;
constexpr int FileSize = 4096;

/// A folder with the package "data", whose file is also open for the baseline.
class TestFiles
{
public:
    TestFiles()
    {
        std::string name = std::filesystem::temp_directory_path() / "packages.XXXXXX";
        if (!mkdtemp(name.data()))
            throw std::runtime_error("no temporary folder: " + name);
        m_folder = name;

        std::string content(FileSize, '\0');
        std::independent_bits_engine<std::mt19937, 8, unsigned> bytes;
        native::PackageWriter writer(m_folder / "data.png", native::PackageWriter::Begin::Empty);
        for (int i = 0; i < FileCount; ++i) {
            paths.push_back("data/tables/record_" + std::to_string(FileCount + i) + ".bin");
            std::ranges::generate(content, bytes);
            writer.Put(paths.back().substr(5), content);
        }
        writer.Commit();

        file = open((m_folder / "data.png").c_str(), O_RDONLY);
        // As installed a while ago: the listing of a folder that changes is not kept.
        std::filesystem::last_write_time(m_folder,
                                         std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    }

    ~TestFiles()
    {
        native::exp_af_Finalize();
        close(file);
        std::filesystem::remove_all(m_folder);
    }

    std::string Folder() const { return m_folder; }

    std::vector<std::string> paths;
    int file = -1;

private:
    std::filesystem::path m_folder;
};

double Seconds(auto&& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// On layer 2 packages come first. On layer 3, that of the shipped ones, two folders of plain files come before.
void ReadFromPackage(benchmark::State& state)
{
    const TestFiles files;
    const std::string folder = files.Folder();
    native::exp_af_SetAlgorithmID(161);
    native::exp_af_InitPackageLayer(0, (folder + "/pck").c_str(), true);
    native::exp_af_InitPackageLayer(1, (folder + "/preview").c_str(), false);
    native::exp_af_InitPackageLayer(2, folder.c_str(), false);
    native::exp_af_InitPackageLayer(3, folder.c_str(), true);
    native::exp_af_InitPackageLayer(4, folder.c_str(), true);
    if (!native::exp_af_OpenFilePackage(static_cast<int>(state.range(0)), "data.png", 9, "data", 5))
        return state.SkipWithError("the package doesn't open");

    double all = 0;
    double allOfBaseline = 0;
    for (auto _ : state) {
        allOfBaseline += Seconds([&] {
            for (int i = 0; i < FileCount; ++i) {
                char* data = static_cast<char*>(std::malloc(FileSize));
                if (pread(files.file, data, FileSize, off_t{i} * FileSize) != FileSize)
                    state.SkipWithError("the open file can't be read");
                benchmark::DoNotOptimize(data);
                std::free(data);
            }
        });
        const double seconds = Seconds([&] {
            for (const std::string& path : files.paths) {
                char* data = nullptr;
                int length = 0;
                if (!native::exp_af_ReadFileAllBytes(path.c_str(), int(path.size()) + 1, &data, &length))
                    state.SkipWithError("a file can't be read");
                benchmark::DoNotOptimize(data);
                native::exp_af_ReleaseFileBuffer(data);
            }
        });
        state.SetIterationTime(seconds);
        all += seconds;
    }
    state.counters["baseline_ms"] = 1000 * allOfBaseline / static_cast<double>(state.iterations());
    state.counters["times_baseline"] = all / allOfBaseline;   // on layer 2 at most 1.5
}
BENCHMARK(ReadFromPackage)->ArgName("layer")->Arg(2)->Arg(3)->UseManualTime()->Unit(benchmark::kMillisecond);

}   // namespace

BENCHMARK_MAIN();
