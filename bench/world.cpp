// What the sample's world takes of a player's device, counted, so that a busy machine measures the same: the work until it
// stands, and the memory with all its windows open.

#include "bench.h"
#include "sample_client.h"

#include "client/entry_point.h"

#include <cstring>
#include <fstream>
#include <map>
#include <regex>
#include <set>

namespace {

/// Sums up what callgrind has written of each thread, but for the code of the graphics driver.
double SumInstructions(const std::set<std::filesystem::path>& profiles)
{
    const std::regex driver(R"(_dri|LLVM|GL|expat|drm|\?\?\?)");
    std::map<std::string, bool> isDriver;   // by the number of a library, which has its name only where it comes first
    double sum = 0;
    for (const std::filesystem::path& path : profiles) {
        std::ifstream profile(path);
        bool isCounted = true;
        for (std::string line; std::getline(profile, line);) {
            if (line.starts_with("calls=")) {
                std::getline(profile, line);   // the callee's instructions, which stand with the callee, too
            } else if (line.starts_with("ob=") || line.starts_with("cob=")) {
                const std::size_t number = line.find('('), end = line.find(')');
                bool& is = isDriver[line.substr(number, end - number)];
                if (end + 1 < line.size())
                    is = std::regex_search(line, driver);
                if (line.starts_with("ob="))
                    isCounted = !is;
            } else if (isCounted && !line.empty() && std::strchr("+-*0123456789", line[0])) {
                sum += std::stod(line.substr(line.rfind(' ')));
            }
        }
    }
    return sum;
}

void Start()
{
    bench::MakeSampleScratch();
    const std::filesystem::path folder = bench::SampleScratch() / "profiles";
    std::filesystem::create_directory(folder);
    // Some processors fill memory with an instruction that callgrind counts once for each byte.
    const std::string command =
        "GLIBC_TUNABLES=glibc.cpu.x86_rep_stosb_threshold=100000000:glibc.cpu.x86_rep_movsb_threshold=100000000 "
        "valgrind -q --tool=callgrind --separate-threads=yes --callgrind-out-file=" +
        (folder / "thread").string() + " " BUILD "/client --headless --early --drive " SCRIPTS "/world_start.lua >&2";
    if (std::system(command.c_str()) != 0)
        throw std::runtime_error("failed: " + command);
    std::set<std::filesystem::path> profiles;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        profiles.insert(entry.path());
    bench::Report("start until the world stands", {.ours = SumInstructions(profiles)}, "", {.amount = 1.03e9},
                  bench::Unit::Instructions);
    std::filesystem::remove_all(bench::SampleScratch());
}

/// bench.heap(bytes)
int ReportHeap(lua_State* L)
{
    const double megabytes = lua_tonumber(L, 1) / (1 << 20);
    bench::Report("heap in a window, with all panels open", {.ours = megabytes}, "", {.amount = 150},
                  bench::Unit::Megabytes);
    return 0;
}

}   // namespace

int main()
{
    Start();

    setenv("SDL_VIDEODRIVER", "offscreen", true);
    client::EntryPoint::ScriptsMade().Add([](lua_State* L) {
        const luaL_Reg functions[] = {{"heap", ReportHeap}, {}};
        luaL_register(L, "bench", functions);
        lua_pop(L, 1);
    });
    return bench::RunSampleClient({"--drive", SCRIPTS "/world_heap.lua"});
}
