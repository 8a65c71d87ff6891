// Assets out of a package: many small ones in the background, and one that is cached.
#include "engine/assets/asset_library.h"
#include "engine/assets/bundle_writer.h"
#include "engine/core/frame.h"
#include "engine/device/device.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "native/package_writer.h"
#include "resources/loading/resource_loader.h"
#include "resources/loading/resource_manager.h"
#include "resources/resources.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"

#include <ctime>
#include <filesystem>
#include <unistd.h>

using namespace bench;
using namespace resources;

namespace {

// Also the number of successful loads that LoadInBackground insists on.
constexpr int bundleCount = 1000;
// In seconds. The loader gets it as its limit, and MeasureBackground adds the same value to the
// baseline of the longest frame.
constexpr float budget = 0.002f;

// Takes processor time, so sleeping costs nothing. The difference of the nanoseconds may be
// negative and still comes out right: from 1.9 to 2.1 seconds it is 1 - 0.8 = 0.2.
template <class Work>
double ProcessorSeconds(clockid_t clock, Work&& work)
{
    timespec start, end;
    clock_gettime(clock, &start);
    work();
    clock_gettime(clock, &end);
    return static_cast<double>(end.tv_sec - start.tv_sec) + static_cast<double>(end.tv_nsec - start.tv_nsec) * 1e-9;
}

/// Meshes of 200 vertices, 7 KB each, in the package "models".
std::vector<std::string> MakePackage(const std::string& folder)
{
    Value::List vertices, indices;
    for (int i = 0; i < 200; ++i)
        vertices.push_back(Value::List{i * 0.37, i % 7 * 1.1, i % 13 * 0.9});
    // Neighbouring triangles share two vertices: triangle 5 gets 5, 6, 7. The remainder wraps the
    // last one, 199, around to 199, 0, 1, so no index reaches 200.
    for (int i = 0; i < 600; ++i)
        indices.push_back((i / 3 + i % 3) % 200);
    const Value::List subMeshes{Value::Record{{"indices", indices}}};
    const PlainAsset mesh{"mesh", "Mesh", {{"vertices", vertices}, {"normals", vertices}, {"subMeshes", subMeshes}}};

    Folder::Create(folder + "/in/models");
    std::vector<std::string> paths;
    for (int i = 0; i < bundleCount; ++i) {
        // The reference points into the vector and holds until the next emplace_back, so it is
        // used within this round alone.
        const std::string& path = paths.emplace_back("models/rock" + std::to_string(i) + ".mesh.z3kext");
        std::string file;
        ECAssetBundleHeader().Save(file);
        // The header comes before the bundle in each file. LoadPlainly has to skip it again.
        File::Append(folder + "/in/" + path, file + WriteBundle(path, {&mesh, 1}));
    }
    native::WritePackage(folder + "/in/models", folder + "/models.png");
    AFileWrapper::exp_af_SetAlgorithmID(161);
    AFileWrapper::af_InitPackageLayer(0, folder, false);
    // Stops here, since the loads that follow would otherwise measure nothing but failures.
    if (!AFileWrapper::af_OpenFilePackage(0, "models.png", "models"))
        throw std::runtime_error("the package doesn't open");
    return paths;
}

// Drops what the manager holds, then runs frames until the sweep of unused assets is done. Without
// it the next turn would find the meshes in memory and skip the work to be measured.
void Forget()
{
    ResourceManager::UnloadAllResources();
    for (const Request<int> sweep = AssetLibrary::Sweep(); !sweep.IsDone();)
        Frame::Run(0.016);
}

void LoadPlainly(const std::vector<std::string>& paths)
{
    for (const std::string& path : paths) {
        // The data gets the file along with a part of its bytes, so the memory stays alive for as
        // long as the bundle needs it.
        const auto file = std::make_shared<AFileMemoryStream>(AFileWrapper::af_OpenRead(path));
        // Starts 16 bytes in, behind the header that MakePackage wrote.
        Use(Bundle::FromBytes(BundleFile::Data{file, file->Bytes().substr(16)})->Load("mesh"));
    }
}

// Uses the clock of the calling thread, so work on the loader's other threads doesn't count.
double FrameSeconds()
{
    return ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID, [] { Frame::Run(0.016); });
}

/// Returns the longest frame.
double LoadInBackground(const std::vector<std::string>& paths)
{
    // The callbacks hold a reference to this local, so the function must not return before the
    // loading has ended. A callback without an asset adds nothing.
    int loaded = 0;
    for (const std::string& path : paths)
        ResourceManager::AsyncLoadResourceAndCleanUp(path, false, false, [&](auto& asset) { loaded += bool(asset); });
    double longest = 0;
    while (ResourceManager::IsLoadingResource()) {
        // Leaves the other threads time to work between frames. The sleep itself doesn't show on a
        // processor clock.
        std::this_thread::sleep_for(std::chrono::milliseconds(14));
        longest = std::max(longest, FrameSeconds());
    }
    // A run in which some loads failed would look faster than it is.
    if (loaded != bundleCount)
        throw std::runtime_error("not all have loaded");
    return longest;
}

void MeasureBackground(const std::vector<std::string>& paths)
{
    ResourceLoader::SetCreateImmidiateThreshold(102400);
    ResourceLoader::SetLoadTimeLimit(budget);
    Times total, frame;
    double idle = 1;
    for (int turn = 0; turn < 15; ++turn) {
        // One run yields two figures: the outer clock takes the processor time of the whole
        // process, and the return value is the longest frame of this thread.
        total.ours = std::min(total.ours, ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID, [&] {
                                  frame.ours = std::min(frame.ours, LoadInBackground(paths));
                              }));
        // Each side has to start with nothing loaded, hence a Forget after both.
        Forget();
        total.baseline =
            std::min(total.baseline, ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID, [&] { LoadPlainly(paths); }));
        Forget();
        // The same pause as between the frames of LoadInBackground, so that the idle frame is met
        // under like conditions.
        std::this_thread::sleep_for(std::chrono::milliseconds(14));
        idle = std::min(idle, FrameSeconds());
    }
    // A bundle begun just before the budget runs out still has to be finished, so the cost of one
    // is added. With 0.1 ms idle and 50 ms for the plain loop this is 0.1 + 2 + 0.05 = 2.15 ms.
    frame.baseline = idle + budget + total.baseline / bundleCount;
    Report("1,000 small bundles: the longest frame", frame, "an idle one, the budget and one bundle", {.times = 1});
    Report("1,000 small bundles: processor time", total, "a plain loop that reads and decodes them", {.times = 1.5});
}

// Takes the same arguments as AsyncLoad. The function in second place is called with the closure's
// upvalue as its one argument, and Lua gets no results back.
int CallBackByHand(lua_State* L)
{
    lua_pushvalue(L, 2);
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pcall(L, 1, 0, 0);
    return 0;
}

void MeasureCached(const std::string& path)
{
    lua_State* L = StartScripts();
    script::ScriptRegistry::Instance().RegisterTable(L, "GameUtil");
    // Loads the asset beforehand, so the timed calls find it in the cache.
    ResourceManager::LoadResourceAndCleanUp(path);
    // One byte of userdata stands in for an asset. The closure takes it off the stack and keeps it
    // as its upvalue.
    lua_newuserdata(L, 1);
    lua_pushcclosure(L, CallBackByHand, 1);
    lua_setglobal(L, "ByHand");
    luaL_dostring(L, "function Take(asset) taken = asset end");
    const std::string call = "o('" + path + "', Take)";
    const Times times = BestTimes(Calls(L, "GameUtil.AsyncLoad", call), Calls(L, "ByHand", call));
    Report(lua + "AsyncLoad of a cached asset", times / callCount, "a bare function that calls back", {.times = 3});
}

}   // namespace

int main()
{
    KeepFreedHeap();   // as in a client that draws; the baselines have it too
    script::DescribeEngine(script::ScriptRegistry::Instance());
    DescribeResources(script::ScriptRegistry::Instance());
    // The process id keeps the folders of runs at the same time apart.
    const std::string folder = std::filesystem::temp_directory_path() / ("bench-loading-" + std::to_string(getpid()));
    AppFolders::Instance().persistent = folder;
    const std::vector<std::string> paths = MakePackage(folder);
    // Comes before MeasureCached, as its calls to Forget would throw the cached asset out again.
    MeasureBackground(paths);
    MeasureCached(paths.front());
    Folder::Delete(folder);
}
