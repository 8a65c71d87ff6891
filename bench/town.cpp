// A crowded town in the whole client: what a frame costs the main thread, and in which phase. town.lua builds the town
// and plays its server. With a file name as its argument, the program also writes the town's picture there.

#include "accounts.h"
#include "bench.h"
#include "sample_client.h"

#include "client/entry_point.h"
#include "engine/audio/mixer/mixer.h"
#include "engine/core/frame.h"
#include "frame_server.h"
#include "net/game/ec_game_session.h"

#include <numeric>

namespace {

using namespace bench;
using namespace engine;

constexpr double frameTime = 1.0 / 60;
constexpr const char* phaseNames[PhaseCount] = {"Messages",  "Input", "Fixed", "Events",  "Update", "Jobs", "Tweens",
                                                "Animation", "Late",  "Sound", "Destroy", "Layout", "Draw", "End"};

/// The baseline: every bone between two frames of a table, and its world matrix.
class PlainPoses
{
public:
    PlainPoses(int characters, int bones) : m_bones(bones), m_times(characters), m_matrices(characters * bones)
    {
        for (int i = 0; i < frames * bones; ++i) {
            const float swing = std::sin(static_cast<float>(i));
            m_table.push_back({{0, 0.2f + swing / 100, 0}, Quaternion::Euler(swing * 20, swing * 5, 0)});
        }
        for (int i = 0; i < characters; ++i)
            m_times[i] = static_cast<float>(i) / static_cast<float>(characters);
    }

    void Step()
    {
        Matrix* world = m_matrices.data();
        for (float& time : m_times) {
            time = std::fmod(time + static_cast<float>(frameTime), 1.0f);
            const int at = std::min(static_cast<int>(time * (frames - 1)), frames - 2);
            const float t = time * (frames - 1) - static_cast<float>(at);
            for (int bone = 0; bone < m_bones; ++bone) {
                // Five chains below the first bone.
                const Matrix& parent = bone == 0 ? m_root : world[std::max(bone - 5, 0)];
                world[bone] = parent * Mix(m_table[at * m_bones + bone], m_table[(at + 1) * m_bones + bone], t);
            }
            world += m_bones;
        }
        Use(m_matrices.front());
    }

private:
    static constexpr int frames = 31;

    struct Pose
    {
        Vector3 position;
        Quaternion rotation;
    };

    static Matrix Mix(const Pose& from, const Pose& to, float t)
    {
        const Quaternion &a = from.rotation, &b = to.rotation;
        const float s = 1 - t, u = Dot(a, b) < 0 ? -t : t;
        const Quaternion q{a.x * s + b.x * u, a.y * s + b.y * u, a.z * s + b.z * u, a.w * s + b.w * u};
        const float n = 1 / std::sqrt(Dot(q, q));
        return Matrix::TRS(from.position * s + to.position * t, {q.x * n, q.y * n, q.z * n, q.w * n}, Vector3::One());
    }

    int m_bones;
    std::vector<Pose> m_table;
    std::vector<float> m_times;
    std::vector<Matrix> m_matrices;
    Matrix m_root;
};

struct MeasuredFrame
{
    double Client() const { return std::accumulate(phases.begin(), phases.end(), 0.0); }

    std::array<double, PhaseCount> phases{};   // the client's seconds
    Accounts::Sums accounts{}, allocations{};
    double baseline = 0;
    std::size_t drawCalls = 0;
};

FrameServer* server;
int player = 0;   // the server's number of the client
std::optional<PlainPoses> plainPoses;
MeasuredFrame running;
std::vector<MeasuredFrame> measured;

double ClientPart(const Accounts::Sums& sums)
{
    return sums[std::size_t(Account::Client)] + sums[std::size_t(Account::ClientForScripts)];
}

template <class Figure>
double Median(Figure figure)
{
    std::vector<double> values;
    for (const MeasuredFrame& frame : measured)
        values.push_back(static_cast<double>(std::invoke(figure, frame)));
    std::ranges::sort(values);
    return values[values.size() / 2];
}

void PrintShare(const std::string& what, double seconds, double whole)
{
    std::printf("    %-46s %8s %14.0f%%\n", what.c_str(), ToText(seconds, Unit::Seconds).c_str(),
                100 * seconds / whole);
}

/// bench.connected(): whether the client has reached the server.
int Connected(lua_State* L)
{
    server->Serve({});
    lua_pushboolean(L, player != 0);
    return 1;
}

/// bench.send(id, frames): returns when the client's network thread has them, so that each frame gets its own messages.
int Send(lua_State* L)
{
    const auto id = static_cast<std::uint32_t>(lua_tointeger(L, 1));
    server->Send(player, {lua_tostring(L, 2), lua_objlen(L, 2)});
    while (net::ECGameSession::Instance().ProtoCreateTime(id) < static_cast<double>(Time::WallClock()))
        server->Serve(std::chrono::milliseconds(1));
    return 0;
}

/// bench.start(characters, bones): once the town stands, when every module has added its parts to the phases.
int Start(lua_State* L)
{
    Mixer::Instance().mixed.Clear();   // the driver's meter would record it all
    plainPoses.emplace(lua_tointeger(L, 1), lua_tointeger(L, 2));
    for (int phase = 0; phase < PhaseCount; ++phase) {
        Frame::On(static_cast<Phase>(phase), [phase] {
            const Accounts::Sums sums = Accounts::Take();
            running.phases[phase] += ClientPart(sums);
            std::ranges::transform(running.accounts, sums, running.accounts.begin(), std::plus());
        });
    }
    return 0;
}

/// bench.measure(): runs a frame, then the baseline.
int Measure(lua_State*)
{
    const Charged charged(Account::Client);
    running = {};
    Accounts::allocations = {};
    drawCalls = 0;
    Accounts::Take();
    Frame::Run(frameTime);
    running.allocations = Accounts::allocations;
    running.drawCalls = drawCalls;

    Accounts::Take();
    plainPoses->Step();
    running.baseline = ClientPart(Accounts::Take());
    measured.push_back(running);
    return 0;
}

/// bench.reportTimes(n): of the frames that were measured since the last report, in which the same n come again and again.
int ReportTimes(lua_State* L)
{
    const double median = Median(&MeasuredFrame::Client);
    Report("a frame of the crowded town", {median, Median(&MeasuredFrame::baseline)},
           "a plain loop that poses the same bones", {.times = 7, .amount = 2e-3});
    for (int phase = 0; phase < PhaseCount; ++phase) {
        const double seconds = Median([&](const MeasuredFrame& frame) { return frame.phases[phase]; });
        if (seconds >= median / 200)
            PrintShare(phaseNames[phase], seconds, median);
    }
    for (const auto& [account, what] : {std::pair{Account::ClientForScripts, "of all these, called by scripts"},
                                        {Account::Scripts, "not counted: the scripts"},
                                        {Account::Driver, "not counted: the graphics driver"},
                                        {Account::Mixing, "not counted: the sound library's mixing"}}) {
        const auto index = static_cast<std::size_t>(account);
        PrintShare(what, Median([&](const MeasuredFrame& frame) { return frame.accounts[index]; }), median);
    }
    std::printf("    %-46s %8.0f\n", "draw calls", Median(&MeasuredFrame::drawCalls));

    // A virtual machine's clock counts what its host takes away, too: the best turn counts, and all are printed.
    const auto count = static_cast<std::size_t>(lua_tointeger(L, 1));
    const std::span all(measured);
    std::vector<MeasuredFrame> slowest;   // of each turn
    for (std::size_t first = 0; first < all.size(); first += count)
        slowest.push_back(std::ranges::max(all.subspan(first, count), {}, &MeasuredFrame::Client));
    const MeasuredFrame counted = std::ranges::min(slowest, {}, &MeasuredFrame::Client);
    Report("the slowest of " + std::to_string(count) + ", in the best turn", {counted.Client(), median}, "the median",
           {.times = 4});
    const auto greatest = std::ranges::max_element(counted.phases);
    PrintShare(phaseNames[greatest - counted.phases.begin()], *greatest, counted.Client());
    for (std::size_t turn = 0; turn < slowest.size(); ++turn)
        PrintShare("the slowest of turn " + std::to_string(turn + 1), slowest[turn].Client(), median);

    // Tells a busy machine from a slow frame of the client's, which comes at the same place in every turn.
    std::vector<double> best(count, INFINITY);
    for (std::size_t i = 0; i < all.size(); ++i)
        best[i % count] = std::min(best[i % count], all[i].Client());
    PrintShare("the slowest that comes in every turn", std::ranges::max(best), median);
    measured.clear();
    return 0;
}

/// bench.reportAllocations(): the same.
int ReportAllocations(lua_State*)
{
    Accounts::Sums counts{};
    for (const MeasuredFrame& frame : measured)
        std::ranges::transform(counts, frame.allocations, counts.begin(), std::plus());
    Report("allocations of " + std::to_string(measured.size()) + " frames without news", {.ours = ClientPart(counts)},
           "", {}, Unit::Pieces);
    for (const auto& [account, what] : {std::pair{Account::Driver, "not counted: in the graphics driver"},
                                        {Account::Mixing, "not counted: in the sound library"}})
        std::printf("    %-46s %8.0f\n", what, counts[static_cast<std::size_t>(account)]);
    measured.clear();
    return 0;
}

/// bench.rasterize(flag)
int Rasterize(lua_State* L)
{
    isRasterizing = lua_toboolean(L, 1);
    return 0;
}

void Register(lua_State* L)
{
    const luaL_Reg functions[] = {{"connected", Connected},
                                  {"send", Send},
                                  {"start", Start},
                                  {"measure", Measure},
                                  {"rasterize", Rasterize},
                                  {"reportTimes", ReportTimes},
                                  {"reportAllocations", ReportAllocations},
                                  {}};
    luaL_register(L, "bench", functions);
    lua_pop(L, 1);
    // The town takes the place of the sample's game.
    (void)luaL_dostring(
        L, "package.loaded.game = {} function StartGame() end TickGame, LateTickGame = StartGame, StartGame");
}

}   // namespace

int main(int argc, char** argv)
{
    setenv("SDL_VIDEODRIVER", "offscreen", true);   // with a window, each frame is drawn once

    FrameServer frames;
    frames.opened = [](int client) { player = client; };
    server = &frames;
    client::EntryPoint::ScriptsMade().Add(Register);

    std::vector<std::string> words{"--drive", TOWN};
    words.insert(words.end(), {"--set", "ServerIP=127.0.0.1", "--set", "ServerPort=" + std::to_string(frames.Port())});
    if (argc > 1)
        words.insert(words.end(), {"--picture", argv[1]});
    const int exitCode = RunSampleClient(words);
    net::ECGameSession::Instance().Close();   // before its server
    return exitCode;
}
