/*
 * Checks how a downloaded server list is unpacked, how the directory client takes it from a
 * server, and how task data reaches a plugged-in task system. The directory client and the task
 * interface are shared by the whole process, so each test sets the state it needs. What the poll
 * thread receives takes effect on the main thread, once the posted work is run there.
 */
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "foundation/time/ec_time_manager.h"
#include "frame_server.h"
#include "net/dir_client.h"
#include "net/game/task_interface.h"
#include "net/loopback.h"

#include <gtest/gtest.h>

#include <sstream>
#include <zlib.h>

namespace net {
namespace {

std::string Compress(const std::string& text)
{
    // Goes in as the room there is and comes back as the number of bytes written, hence the cut
    // below.
    uLongf size = compressBound(text.size());
    std::string data(size, '\0');
    compress(reinterpret_cast<Bytef*>(data.data()), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
    return data.substr(0, size);
}

TEST(DirClient, AServerListIsWholeOrNone)
{
    const std::string list(50000, 's');
    const std::string data = Compress(list);
    std::string damaged = data;
    // The end of zlib data is its checksum, so the text itself still unpacks and only the last
    // check can tell.
    damaged.back() ^= 1;

    const struct
    {
        const char* what;
        std::string data;
        std::uint32_t length;
        bool isThere;
    } cases[] = {{"as it should be", data, 50000, true},
                 {"shorter than announced", data, 50001, false},
                 {"longer than announced", data, 49999, false},
                 {"more than there could be", data, 0xFFFFFFFF, false},
                 {"cut off", data.substr(0, data.size() / 2), 50000, false},
                 {"a wrong checksum", damaged, 50000, false},
                 {"no list yet", "", 0, false},
                 {"an empty one", Compress(""), 0, true}};
    // No data at all means that there is no list, while the compressed empty text is a list of
    // length 0. Any other length than the announced one refuses the whole.
    for (const auto& c : cases) {
        DirInfo& info = DirClient::Instance().Info();
        info.serverList = c.data;
        info.serverListLength = c.length;
        const std::optional<std::string> found = DirClient::Instance().GetServerList();
        EXPECT_EQ(found, c.isThere ? std::optional(list.substr(0, c.length)) : std::nullopt) << c.what;
    }
}

TEST(DirClient, TakesTheServersRecord)
{
    Log::SetEcho(false);
    DirClient& directory = DirClient::Instance();
    // Set by hand as if a request were under way; the record's arrival has to clear it.
    directory.m_requesting = true;

    OctetsStream record;
    marshal(record, DirInfo{.serverList = Compress("servers"), .version = "v", .serverListLength = 7});

    bool isClosed = false;
    FrameServer server;
    server.opened = [&](int client) {
        // Both frames leave in one piece, so the client must pass over the first and still find
        // its record behind it.
        server.Send(client, MakeFrame(1, "other news") + MakeFrame(DirInfo::PROTOCOL_TYPE, record.View()));
    };
    server.closed = [&](int) { isClosed = true; };
    PollIO::Open(std::make_shared<Session>(directory, "127.0.0.1", server.Port(), 5s));
    for (int i = 0; i < 5000 && !isClosed; ++i)
        server.Serve(1ms);
    // Ending the poll thread first makes sure that all it has posted is there to be run.
    PollIO::CloseIO();
    MainThread::RunPosted();
    EXPECT_TRUE(isClosed);
    EXPECT_FALSE(directory.m_requesting);
    EXPECT_EQ(directory.GetServerList(), "servers");
    EXPECT_EQ(directory.Info().version, "v");
}

// Writes each call into one text as it comes, so a comparison shows the arguments and also the
// order of the calls. The views are copied into the stream at once and need not outlive the call.
struct NotingTaskSystem final : TaskSystem
{
    void SetCallBacks(const TaskCallBacks& given) override { callBacks = given; }
    void InitInterface(std::string_view active, std::string_view finished, std::string_view times,
                       std::int32_t timestamp) override
    {
        told << active << '|' << finished << '|' << times << '|' << timestamp << ' ';
    }
    void OnServerNotify(std::string_view notification) override { told << notification << ' '; }

    TaskCallBacks callBacks{};
    std::ostringstream told;
};

TEST(TaskInterface, HandsOnWhatTheServerSends)
{
    NotingTaskSystem tasks;
    // Plugged in before Init, which hands the callbacks to the system that is there.
    TaskInterface::Plug(&tasks);
    TaskInterface::Init();
    // Milliseconds here, seconds from the callback. 3'000'000'000 is beyond a signed 32-bit
    // number, so a narrower type on the way would show.
    foundation::ECTimeManager::Instance().SetServerTime(3'000'000'000'000, 0);
    foundation::ECTimeManager::Instance().SetTimeZoneBias(-480);
    EXPECT_NEAR(tasks.callBacks.GetCurTime(), 3'000'000'000, 5);
    EXPECT_EQ(tasks.callBacks.GetTimeZoneBias(), -480);

    using namespace std::string_literals;
    // Three texts, each behind a length of four bytes, then the timestamp: "ab", an empty one,
    // "cdef" and -1. The notification below has a length of two bytes.
    const std::string state = "\2\0\0\0ab\0\0\0\0\4\0\0\0cdef\xFF\xFF\xFF\xFF"s;
    BinaryReader payload(state + "\3\0xyz!"s);
    TaskInterface::OnCmd_TaskData(payload);
    TaskInterface::OnCmd_HostTaskData(payload);
    EXPECT_EQ(tasks.told.str(), "ab||cdef|-1 xyz ");
    // Asking for 9 bytes gives the one that is left, which shows that the notification took no
    // more than its own.
    EXPECT_EQ(payload.ReadBytes(9), "!");

    // The timestamp lacks a byte, a length goes far beyond the data, or there is nothing at all.
    // Each must throw before the task system hears of it.
    for (const std::string& bytes : {state.substr(0, state.size() - 1), "\xFF\xFF\xFF\xFF\1"s, ""s}) {
        BinaryReader cut(bytes);
        EXPECT_THROW(TaskInterface::OnCmd_TaskData(cut), MarshalException);
    }
    EXPECT_EQ(tasks.told.str(), "ab||cdef|-1 xyz ") << "half a state is none";
    // The task system is a local object, and the interface must not keep a pointer to it.
    TaskInterface::Plug(nullptr);
}

}   // namespace
}   // namespace net
