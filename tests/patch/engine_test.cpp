/*
 * Runs the patch engine against a temporary folder, with a map in place of the server. Each test
 * begins with a client that a real update has brought to version 1.0.2, then publishes or installs
 * archives and compares the version, the files a client sees and what was asked of the server or
 * the player. The callbacks capture nothing, so they share the global client, which SetUp resets.
 * Wrapped system calls can fail or end the process at a chosen write, which shows what an
 * interrupted update leaves behind.
 */
#include "archives.h"
#include "engine/files/file.h"
#include "fuzz.h"
#include "patch/overlays.h"
#include "patch/patch_engine.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

// Every call with which the engine changes the disk passes through here (see the linker's options), so that a test can
// end the process before any of them, or have it fail.
namespace {

// Negative means that no fault is due, either because none was set or because it has happened.
int writesUntilFault = -1;
bool faultKills = false;

// Counts one disk call. With 2 set, two calls pass and the third meets the fault. The counter is
// then -1, so later calls succeed again, and the test can tell from it that the fault was reached.
bool MeetsFault()
{
    if (writesUntilFault < 0 || writesUntilFault-- > 0)
        return false;
    // Ends the process as a kill would: no destructors run and no buffers are flushed.
    if (faultKills)
        _exit(9);
    errno = ENOSPC;
    return true;
}

}   // namespace

// For a wrapped name the linker sends callers to __wrap_ and keeps the system's function as
// __real_. Each of these calls reports failure as -1 with errno set.
#define WRAP(Result, name, parameters, arguments)                                                                      \
    extern "C" Result __real_##name parameters;                                                                        \
    extern "C" Result __wrap_##name parameters                                                                         \
    {                                                                                                                  \
        return MeetsFault() ? -1 : __real_##name arguments;                                                            \
    }
WRAP(ssize_t, pwrite, (int file, const void* bytes, size_t size, off_t offset), (file, bytes, size, offset))
WRAP(int, rename, (const char* from, const char* to), (from, to))
WRAP(int, unlink, (const char* path), (path))
// No power is lost here, and waiting for the disk would take most of the time.
extern "C" int __wrap_fsync(int)
{
    // Still counted as a step, so a fault can also fall between writing a file and renaming it.
    return MeetsFault() ? -1 : 0;
}
extern "C" int __wrap_fdatasync(int)
{
    return MeetsFault() ? -1 : 0;
}

namespace patch {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

/// A client whose server is a map.
struct FakeClient
{
    // Contents by URL, without the query.
    Files server;
    // URLs, questions and some of the callbacks, in the order in which the engine came to them.
    std::vector<std::string> asked;
    std::string errorText;
    // Lets a test act in the middle of an update, for example to cancel it.
    std::function<void(double)> onProgress = [](double) {};
    bool isOnCarrier = false;
    MessageBoxResult answer = MessageBoxResult::YES;

    static bool Download(const std::string& url, const std::string& path);
};
FakeClient client;

bool FakeClient::Download(const std::string& url, const std::string& path)
{
    // Cuts off the query. Without a "?" find gives npos and the whole URL stays.
    client.asked.push_back(url.substr(0, url.find('?')));
    const auto file = client.server.find(client.asked.back());
    // An unknown URL fails before the stream is opened, so it leaves no empty file behind.
    return file != client.server.end() && std::ofstream(path, std::ios::binary) << file->second;
}

// The resumable download takes a file that is already there as complete and doesn't ask the
// server. A stale file thus reaches the engine, whose own checks have to catch it.
const PatcherCallbacks callbacks{
    .setTotalProgress = [](double progress) { client.onProgress(progress); },
    .setCurrentProgress = [](double) {},
    .setStatusText = [](const std::string&) {},
    .setErrorText = [](const std::string& text) { client.errorText = text; },
    .forEachFile =
        [](const std::string& dir, void* userdata, FileVisitor visit) {
            for (const std::string& file : engine::Folder::Files(dir))
                visit(userdata, file);
        },
    .deleteDirectory = engine::Folder::Delete,
    .downloadFile = [](auto& url, auto& path, int, void*, auto) { return FakeClient::Download(url, path); },
    .downloadFileResumable = [](auto& url, auto& path, auto&, void*,
                                auto) { return fs::exists(path) || FakeClient::Download(url, path); },
    .checkDiskFreeSpace = [](const std::string&, std::uint64_t) { return true; },
    .popMessageBox = [](const std::string& text,
                        MessageBoxType) { return client.asked.push_back(text), client.answer; },
    .needConfirmWirelessDownloading = [](bool& canDownload) { return canDownload = true, client.isOnCarrier; },
    .setConfirmWirelessDownloadingResult = [](bool yes) { client.asked.push_back(yes ? "yes" : "no"); },
    .clearInstalledExpansionPack = [] { return client.asked.push_back("clear packs"), true; },
    .copyResBaseFiles = [] { return client.asked.push_back("copy"), true; }};

/// A client at version 1.0.2, whose next patch changes two packages and two plain files.
class PatchEngine : public testing::Test
{
protected:
    void SetUp() override
    {
        // The client is global, so hooks, answers and files of the test before would otherwise
        // stay.
        client = {};
        Patcher_init_callbacks(callbacks);
        // The configuration starts at 1.0.1, so this patch is what brings the client to 1.0.2 with
        // the files of `before`.
        Publish({{"1.0.1-1.0.2", SevenZip(PatchOf("1.0.1-1.0.2", before))}});
        ASSERT_EQ(Update(), ErrorCode::OK) << client.errorText;
        ASSERT_EQ(Sees(), before);
        client.asked.clear();
    }
    void TearDown() override { Patcher_release(); }

    void Publish(const Files& archives)
    {
        // Replaces all that was published earlier, the index included. The index is computed from
        // the given bytes, so even a broken archive has the right length and MD5.
        client.server = {{"server/version.txt", IndexOf(archives)}};
        for (const auto& [range, bytes] : archives)
            client.server["server/patches/Q7-" + range + ".zp"] = bytes;
    }
    void PublishNext(const std::string& archive) { Publish({{"1.0.2-1.0.3", archive}}); }
    ErrorCode Update()
    {
        // Every update begins like a start of the client, so changes a test made to `config` take
        // effect here.
        Patcher_init(config);
        const ErrorCode result = Patcher_initresource();
        return result == ErrorCode::OK ? Patcher_autoupdate() : result;
    }
    ErrorCode Install(const Files& files, const std::optional<std::string>& id = {})
    {
        folder.Write("local", SevenZip(files));
        return Patcher_localupdate(folder / "local", id, 0, 1);
    }
    // Asks for the paths of `after`, which include those of `before`. A new file that shows up too
    // early is therefore noticed as well.
    Files Sees() const { return ClientSees(config.resourcePath, after); }
    /// Of what updates have brought.
    std::uintmax_t Size() const
    {
        std::uintmax_t size = 0;
        for (const std::string& file : engine::Folder::Files(folder / "a", true))
            size += file.starts_with(folder / "a/patcher/") ? 0 : fs::file_size(file);
        return size;
    }
    static std::string Version() { return Patcher_loadLocalVersion().ToString(); }

    // The 300,000 equal bytes compress to very little, so the size of its block comes from the
    // first 20,000. Members are built in the order they are declared, and several use earlier
    // ones: `before` needs `big`, `next` needs `after`, and `config` needs `folder`.
    const std::string big = Fuzz(1).Bytes(20'000) + std::string(300'000, 'b');
    const Files before = {{"lua/a.lua", "old"}, {"models/m", big}, {"ui/u.png", "old"}};
    // Covers a new file with capitals in its path, one that shrinks, one that grows and an empty
    // one.
    const Files after = {
        {"lua/a.lua", "new"}, {"lua/Deep/B.lua", big}, {"models/m", "new"}, {"ui/u.png", big}, {"video/v/empty", ""}};
    const Files next = PatchOf("1.0.2-1.0.3", after);
    TemporaryFolder folder;
    PatcherConfig config{.minimumVersion = VersionInfo::MakeInvalid(),
                         .resBaseVersion = {1, 0, 1},
                         .resBasePath = "assets://res_base",
                         .resourcePath = folder / "a",
                         .cachePath = folder / "a/cache",
                         .packext = ".zp",
                         .project = "game",
                         .address = "server"};
};

TEST_F(PatchEngine, FetchesWhatIsMissingAndInstallsWhatIsListed)
{
    Files withMore = next;
    // Isn't a valid block, which must not matter because the list doesn't name it.
    withMore["top/element/lua/unlisted.lua"] = "no block";
    // The client is past 1.0.2, so the first archive must not even be fetched; its content would
    // fail.
    Publish({{"1.0.1-1.0.2", "not needed"},
             {"1.0.2-1.0.3", SevenZip(withMore, "lzma2")},
             {"1.0.3-1.0.4", SevenZip(PatchOf("1.0.3-1.0.4", {}))}});
    for (const char* file : {"cache/lua/deep/b.lua", "cache/lua/deep/b.lua.dep", "cache/other", "patcher/download/old"})
        folder.Write(std::string("a/") + file, "");
    // Has the name of the archive to be fetched but other content. The download callback would
    // accept it, so the URL appears in `asked` only if the engine throws the old file away first.
    folder.Write("a/patcher/download/Q7-1.0.2-1.0.3.zp", "as it was first published");

    ASSERT_EQ(Update(), ErrorCode::OK) << client.errorText;
    EXPECT_THAT(client.asked, ElementsAre("server/version.txt", "server/patches/Q7-1.0.2-1.0.3.zp",
                                          "server/patches/Q7-1.0.3-1.0.4.zp"));
    EXPECT_EQ(Sees(), after);
    EXPECT_EQ(ClientSees(folder / "a", {{"lua/unlisted.lua", ""}}), Files());
    // The commit counts installed patches: one in SetUp and two here.
    EXPECT_EQ(folder.Read("a/patcher/config/game_ver.sw"), "project:game\nres:1.0.4\ncommit:3\n");
    // Cached copies of a changed file go, although the patch spells the path "lua/Deep/B.lua".
    // Those of other files stay.
    EXPECT_THAT(engine::Folder::Files(folder / "a/cache", true), ElementsAre(folder / "a/cache/other"));
    EXPECT_TRUE(fs::is_empty(folder / "a/patcher/download"));
    // models/m went from `big` to three bytes. A package that still held the old block would be
    // larger than its 20,000 bytes from Fuzz.
    EXPECT_LT(fs::file_size(folder / "a/package/models.png"), 5000u) << "most of it was dead";
    EXPECT_EQ(Patcher_fullcheck(), ErrorCode::OK);
}

TEST_F(PatchEngine, AKillOrAFullDiskAtAnyWriteLeavesTheOldVersionOrTheNew)
{
    PublishNext(SevenZip(next));
    // Every round starts from this copy, so that rounds differ only in where the fault falls.
    fs::copy(folder / "a", folder / "start", fs::copy_options::recursive);
    const std::uintmax_t size = Size();
    for (const bool kills : {true, false}) {
        std::set<std::string> versions;
        // Moves the fault one call further each round, until an update ends without reaching it
        // and the child exits with 0. Starting `code` at 1 lets the first round begin.
        for (int writes = 0, code = 1; code != 0 && !HasFailure(); ++writes) {
            SCOPED_TRACE(std::to_string(writes) + (kills ? " writes, killed" : " writes, disk full"));
            fs::remove_all(folder / "a");
            fs::copy(folder / "start", folder / "a", fs::copy_options::recursive);
            // The fault is armed in the child alone; the parent's counter stays negative, so its
            // own checks and repairs run undisturbed.
            if (fork() == 0) {
                writesUntilFault = writes, faultKills = kills;
                const bool isDone = Update() == ErrorCode::OK;
                // 2 is a false success: OK was reported without the new version. Otherwise 1 says
                // that the fault was met and 0 that the update made fewer calls than that. A
                // killed child ends with 9 before it gets here.
                _exit(isDone && Version() != "1.0.3" ? 2 : writesUntilFault < 0);
            }
            wait(&code);
            ASSERT_TRUE(WIFEXITED(code) && WEXITSTATUS(code) != 2);
            versions.insert(Version());
            // Looked at before any repair, as a client would find the folder right after the
            // fault.
            EXPECT_TRUE(Sees() == (Version() == "1.0.2" ? before : after));

            // The next start frees what was left before it asks for space.
            if (writes % 3 == 0) {
                EXPECT_EQ(Patcher_initresource(), ErrorCode::OK);
                // If the update didn't take hold, the folder must be back to its exact size, with
                // no half-written package left over.
                EXPECT_TRUE(Version() == "1.0.3" || Size() == size) << Size() << " bytes, not " << size;
                EXPECT_FALSE(folder.Has("a/package/models.png.new"));
            }

            // Another update with the same number doesn't wake up the one that was cut short.
            EXPECT_EQ(Install(PatchOf("0.0.0-0.0.0", {{"maps/x", "x"}, {"ui/x", "x"}}), "pack"), ErrorCode::OK);
            EXPECT_TRUE(Sees() == (Version() == "1.0.2" ? before : after));
            EXPECT_EQ(Update(), ErrorCode::OK) << client.errorText;
            EXPECT_TRUE(Sees() == after);
            EXPECT_EQ(Patcher_fullcheck(), ErrorCode::OK);
            EXPECT_FALSE(folder.Has("a/ui/u.png.waiting"));
        }
        // Both outcomes have to occur, or the faults didn't cover the moment at which the new
        // version takes over.
        EXPECT_THAT(versions, ElementsAre("1.0.2", "1.0.3"));
    }
    EXPECT_THAT(client.asked, testing::Not(testing::Contains("clear packs"))) << "nothing looked damaged";
}

TEST_F(PatchEngine, PlainFilesReplaceThoseOfAnotherSpelling)
{
    // One patch spells the same folder "Video" and "video", and replaces ui/u.png under other
    // capitals.
    PublishNext(SevenZip(PatchOf("1.0.2-1.0.3", {{"UI/U.png", "new"}, {"Video/A", "a"}, {"video/b", "b"}})));
    ASSERT_EQ(Update(), ErrorCode::OK) << client.errorText;
    // Each file is asked for in a spelling other than its published one, and UI/U.png in both;
    // neither may give the old content.
    const Files wanted = {{"ui/u.png", "new"}, {"UI/U.png", "new"}, {"video/a", "a"}, {"Video/b", "b"}};
    EXPECT_EQ(ClientSees(folder / "a", wanted), wanted);
}

TEST_F(PatchEngine, RefusesAnArchiveThatFailsACheckAndDeletesIt)
{
    // The good patch with one file added or replaced.
    const auto with = [&](const std::string& name, const std::string& content) {
        Files files = next;
        files[name] = content;
        return SevenZip(files);
    };
    // Changes the first place where `from` stands in the list. The text must occur there, since
    // replace throws for a position of npos.
    const auto inList = [&](const std::string& from, const std::string& to) {
        std::string list = next.at("top/inc");
        return with("top/inc", list.replace(list.find(from), from.size(), to));
    };
    // Flips the lowest bit of one byte, which keeps the length.
    const auto changed = [](std::string bytes, std::size_t place) { return bytes[place] ^= 1, bytes; };
    const std::string good = SevenZip(next);
    // Comes last in the list, so the engine has already dealt with the other files when this one
    // fails, and has to undo that.
    const std::string last = "top/element/video/v/empty";

    // Each archive breaks one rule, and the text beside it has to appear in the error. Archives
    // are stored uncompressed, which is why the list's "# 1.0.2" can be found in the bytes and
    // damaged. "LUA/a.lua" counts as a second lua/a.lua, because case is ignored. "game 6"
    // announces one file more than the five that are listed.
    const std::pair<std::string, const char*> cases[] = {
        {"no archive", "7z archive"},
        {good.substr(0, good.size() - 1), "7z archive"},
        {changed(good, good.find("# 1.0.2")), "CRC"},
        {with("top/../../../escaped", "x"), "is not allowed"},
        {with(folder / "escaped", "x"), "is not allowed"},
        {with("top/link", "-> /etc"), "neither a file nor a folder"},
        {SevenZip({{"element/a", BlockOf("a")}}), "no file \"inc\""},
        {inList("game", "other"), "project \"game\" expected"},
        {inList("game 5", "game 6"), "6 files expected"},
        {inList("1.0.3", "1.0.4"), "versions 1.0.2-1.0.3 expected"},
        {inList("video/v/empty", "../inc"), "a path inside the folder"},
        {inList("video/v/empty", "LUA/a.lua"), "listed twice"},
        {inList("video/v/empty", "Package/lua.png"), "belongs to the client"},
        {inList("video/v/empty", "video/other"), "is missing"},
        {SevenZip(PatchOf("1.0.2-1.0.3", {{"lua/a.lua", "new"}, {"ui", "a file now"}})), "is a folder"},
        {with(last, "as it is"), "is no data block"},
        {with(last, changed(BlockOf("abc"), 21)), "has a wrong CRC"},
        {with(last, BlockOf("abc") + "d"), "is longer"},
        {with("top/element/models/m", changed(BlockOf(big), 9)), "than its block says"},
        {with("top/element/models/m", BlockOf(big).substr(0, 1000)), "is cut short"}};
    for (const auto& [archive, reason] : cases) {
        SCOPED_TRACE(reason);
        // The index carries the MD5 of the bad archive itself, so that check passes and the one
        // named by the reason has to act.
        PublishNext(archive);
        EXPECT_EQ(Update(), ErrorCode::Fail);
        EXPECT_THAT(client.errorText, HasSubstr(reason));
        EXPECT_EQ(Version(), "1.0.2");
        EXPECT_TRUE(Sees() == before);
        // The archives of all cases share one name. A file left here would be taken for the next
        // case's download.
        EXPECT_TRUE(fs::is_empty(folder / "a/patcher/download"));
        // Neither a path with ".." nor an absolute one may write outside, and files prepared
        // before the failure are gone.
        EXPECT_FALSE(folder.Has("escaped") || folder.Has("a/escaped") || folder.Has("a/ui/u.png.waiting"));
    }
}

TEST_F(PatchEngine, RefusesWhatTheIndexDoesNotVouchFor)
{
    const std::string good = SevenZip(next);
    // In lower case, while IndexOf writes upper case; the last update of this test shows that both
    // are accepted.
    const std::string md5 = engine::Md5(good).LowerCase();
    const std::string length = std::to_string(good.size());
    const std::string head = "Version:    1.0.3/1.0.2\r\nProject:    game\r\n";
    PublishNext(good);
    // The archive on the server is good throughout, and only the index text differs. Being a map,
    // the cases run in the order of their texts, not as written here.
    for (const auto& [index, reason] :
         Files{{head + "1.0.2-1.0.3 " + std::string(32, '0') + " " + length, "MD5 0000"},
               {head + "1.0.2-1.0.3 " + md5 + " 5", "5 bytes expected"},
               {head + "1.0.2-1.0.3 " + md5 + " 999999999999999999", "No space"},
               {head + "1.0.2-1.0.3 " + length, "expected in line 3"},
               {head + "../1.0.2-1.0.3 " + md5 + " " + length, "two versions expected"},
               {head, "no archive leads from version 1.0.2"},
               {"Version: 1.0.3/1.0.2\nProject: other\n1.0.2-1.0.3 " + md5 + " " + length, "found \"other\""},
               {"<html>", "expected in line 1"}}) {
        // Takes the place of the version.txt on the server.
        config.newVersionFromDirInfo = index;
        EXPECT_EQ(Update(), ErrorCode::Fail) << reason;
        EXPECT_THAT(client.errorText, HasSubstr(reason));
        EXPECT_TRUE(Sees() == before);
        EXPECT_TRUE(fs::is_empty(folder / "a/patcher/download"));
    }

    config.newVersionFromDirInfo = head + "1.0.2-1.0.3 " + md5 + " " + length;
    // Moves "server" to the download address and leaves an address for which the map has nothing.
    // The update succeeds only if the index comes from the configuration and the archive from
    // packdownloadurl.
    config.packdownloadurl = std::exchange(config.address, "elsewhere");
    Patcher_init(config);
    EXPECT_EQ(Patcher_getServerVersion().ToString(), "1.0.3");
    EXPECT_EQ(Update(), ErrorCode::OK) << client.errorText;
}

TEST_F(PatchEngine, AsksOnceOnACarriersNetworkAndStopsWhenCancelled)
{
    Publish({{"1.0.2-1.0.3", SevenZip(next)}, {"1.0.3-1.0.4", SevenZip(PatchOf("1.0.3-1.0.4", {}))}});
    // The question is looked up in this table, so it reaches the message box as "mobile?".
    config.stringTableContent = "<t><a origin='confirm download via wireless network' translation='mobile?'/></t>";
    client.isOnCarrier = true;
    client.answer = MessageBoxResult::NO;
    EXPECT_EQ(Update(), ErrorCode::Cancel);
    // After a "no" not a single archive is requested.
    EXPECT_THAT(client.asked, ElementsAre("server/version.txt", "mobile?", "no"));

    client.answer = MessageBoxResult::YES;
    client.onProgress = [&](double) {
        // The file waits here while the first patch is being installed, so the cancel falls after
        // its download and before the new version takes over.
        if (folder.Has("a/ui/u.png.waiting"))
            Patcher_cancelOperation();
    };
    EXPECT_EQ(Update(), ErrorCode::Cancel);
    EXPECT_TRUE(Sees() == before);

    client.onProgress = [](double) {};
    client.asked.clear();
    EXPECT_EQ(Update(), ErrorCode::OK);
    // The first archive is kept from the cancelled run and not fetched again. One question covers
    // the whole update, although it has two patches.
    EXPECT_THAT(client.asked, ElementsAre("server/version.txt", "mobile?", "yes", "server/patches/Q7-1.0.3-1.0.4.zp"));
}

TEST_F(PatchEngine, FallsBackToTheShippedResources)
{
    const PatcherConfig usual = config;
    const std::string package = folder / "a/package/lua.png";
    // No version file, an installed 1.0.2 below the minimum of 1.0.3, shipped resources at 1.1.0
    // that are newer, a missing package, and a package that is one byte short.
    const std::function<void()> causes[] = {
        [&] { fs::remove(folder / "a/patcher/config/game_ver.sw"); },
        [&] {
            config.minimumVersion = {1, 0, 3};
        },
        [&] {
            config.resBaseVersion = {1, 1, 0};
        },
        [&] { fs::remove(package); },
        [&] { fs::resize_file(package, fs::file_size(package) - 1); }};   // it opens, with the content from before
    for (const auto& cause : causes) {
        folder.Write("a/cache/models/m", "");
        folder.Write("a/ui/own.png", "");
        // Two of the causes change `config`, so Patcher_init has to come after them.
        cause();
        client.asked.clear();
        Patcher_init(config);
        EXPECT_EQ(Patcher_initresource(), ErrorCode::OK);
        EXPECT_EQ(Patcher_getLocalVersion(), config.resBaseVersion);
        // An empty result also means that every package opened, since ClientSees would report one
        // that didn't.
        EXPECT_EQ(Sees(), Files());
        EXPECT_THAT(client.asked, ElementsAre("clear packs"));
        // The cache is dropped as a whole, but a file that no update has brought stays.
        EXPECT_TRUE(!folder.Has("a/cache") && folder.Has("a/ui/own.png"));

        config = usual;
        // Builds 1.0.2 again from nothing, so that the next cause meets an undamaged client.
        fs::remove_all(folder / "a");
        ASSERT_EQ(Update(), ErrorCode::OK);
    }

    std::string bytes = folder.Read("a/package/lua.png");
    // The length stays the same, so it takes the full check, which looks at contents, to notice
    // the change.
    folder.Write("a/package/lua.png", bytes.replace(bytes.find("old"), 3, "bad"));
    config.resBasePath = folder / "copy";
    Patcher_init(config);
    EXPECT_EQ(Patcher_fullcheck(), ErrorCode::Restart);
    EXPECT_EQ(Version(), "1.0.1");
    EXPECT_EQ(client.asked.back(), "copy");
}

TEST_F(PatchEngine, InstallsALocalArchiveThatFits)
{
    // The client is at 1.0.2: the first archive starts beyond it, and the second ends there and
    // has nothing new. One from 1.0.1 to 1.0.3 fits, as it starts earlier and ends later.
    EXPECT_EQ(Install(PatchOf("1.0.3-1.0.4", after)), ErrorCode::Fail);
    EXPECT_EQ(Install(PatchOf("1.0.1-1.0.2", after)), ErrorCode::Fail);
    EXPECT_TRUE(Sees() == before);

    // Made by hand of the tool's version folder, without a folder on top; onto a version file without a commit.
    for (const auto& [path, content] : after)
        folder.Write("Q7-1.0.1-1.0.3/element/" + path, content);
    // Needs the 7z program. The steps are joined by "&&", so a failure in one of them gives a
    // result other than 0.
    ASSERT_EQ(std::system(("cd " + folder.Path() +
                           " && " PACK " patch . 1.0.1 1.0.3 game && cd Q7-1.0.1-1.0.3 && "
                           "7z a -bso0 ../hand.7z element inc")
                              .c_str()),
              0);
    folder.Write("a/patcher/config/game_ver.sw", "project:game\r\nres:1.0.2\r\n");
    EXPECT_TRUE(Sees() == before);
    std::vector<double> progress;
    client.onProgress = [&](double done) { progress.push_back(done); };
    EXPECT_EQ(Patcher_localupdate(folder / "hand.7z", {}, 0.25, 0.5), ErrorCode::OK) << client.errorText;
    // The two numbers are the part of the progress bar this installation may use: it starts at
    // 0.25, never goes back and ends at 0.5.
    EXPECT_TRUE(std::ranges::is_sorted(progress) && progress.front() == 0.25 && progress.back() == 0.5);
    EXPECT_TRUE(Sees() == after);

    Patcher_release();
    // With the engine released, the version can still be read once the package layer knows the
    // folder. TearDown then releases a second time, which has to be harmless.
    native::exp_af_InitPackageLayer(4, config.resourcePath.c_str(), true);
    EXPECT_EQ(Version(), "1.0.3");
    native::exp_af_Finalize();
}

}   // namespace
}   // namespace patch
