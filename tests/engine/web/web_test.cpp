/*
 * Runs the engine's web requests, streams and FTP calls against small servers on the loopback
 * address, so that answers, breaks and silences come on demand. The fixtures own a server for each
 * test, and what a client sent is checked through the "/echo" page or through the notes of the FTP
 * server. WebRequest reports failures through its state after Wait, while WebStream and the FTP
 * functions throw; malformed input throws std::invalid_argument from either kind. Handles of
 * libcurl are made through a wrapper here, which lets the self-made certificate of the secure
 * server pass.
 */
#include "engine/core/frame.h"
#include "engine/core/jobs/job.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/web/ftp.h"
#include "engine/web/web_request.h"
#include "engine/web/web_stream.h"
#include "loopback_ftp_server.h"
#include "loopback_http_server.h"
#include "loopback_secure_server.h"

#include <chrono>
#include <curl/curl.h>
#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// With the linker's --wrap option for curl_easy_init, calls to it land in the __wrap_ function,
// and the __real_ name leads to the library's own.
extern "C" CURL* __real_curl_easy_init();
/// The certificate of LoopbackSecureServer is nobody's.
extern "C" CURL* __wrap_curl_easy_init()
{
    CURL* easy = __real_curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_SSL_VERIFYPEER, 0L);
    curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, 0L);
    return easy;
}

namespace {

class WebTest : public testing::Test
{
protected:
    std::string Url(const std::string& path) const { return "http://" + m_server.Host() + path; }

    LoopbackHttpServer m_server;
};

// An error is noted as a test failure but doesn't stop the test, so the caller's check of the body
// still runs.
std::string BodyOf(const std::shared_ptr<WebRequest>& request)
{
    request->Wait();
    EXPECT_EQ(request->Error(), "");
    return request->Body();
}

/// The port of a server that is gone.
std::string NobodyThere()
{
    // The temporary server lives until the end of this statement: Host() has made its string by
    // then, and the destructor closes the port before the caller can use it.
    return LoopbackServer([](Connection&) {}).Host();
}

TEST_F(WebTest, RequestsSayWhatTheyWereTold)
{
    // The space becomes "+" and U+4E0B its three UTF-8 bytes e4 b8 8b, while ":" and "=" stay as
    // they are.
    EXPECT_THAT(BodyOf(WebRequest::Get(Url("/echo?time=12:01 \u4e0b"))), StartsWith("GET /echo?time=12:01+%e4%b8%8b "));
    EXPECT_THAT(BodyOf(WebRequest::Get(Url("/moved"))), StartsWith("GET /echo "));

    // The length is given because the literal would otherwise end at its zero byte.
    const std::string bytes("a\0b", 3);
    std::string answer = BodyOf(WebRequest::Post(Url("/echo"), bytes, {{"X-A", "1"}, {"X-Empty", ""}}));
    EXPECT_THAT(answer, StartsWith("POST /echo "));
    EXPECT_THAT(answer, HasSubstr("Content-Type: application/x-www-form-urlencoded\n"));
    // libcurl takes "Name:" without a value as an order to leave that header out, so an empty
    // header is a case of its own.
    EXPECT_THAT(answer, HasSubstr("\nX-A: 1\nX-Empty:\n"));
    EXPECT_THAT(answer, testing::EndsWith("\n\n" + bytes));
    // The caller's content type replaces the default one even when its name is written in another
    // case.
    answer = BodyOf(WebRequest::Post(Url("/echo"), "{}", {{"content-type", "application/json"}}));
    EXPECT_THAT(answer, testing::Not(HasSubstr("urlencoded")));
}

TEST_F(WebTest, FormsAreSentAsTheirFieldsNeed)
{
    WebForm form;
    form.AddText("a b", "1&2");
    form.AddText("c", "\u4f60");
    // Texts alone go out URL-encoded: "&" inside a value becomes %26, so it can't be taken for the
    // "&" between fields.
    EXPECT_THAT(BodyOf(WebRequest::Post(Url("/echo"), form)), testing::EndsWith("\n\na+b=1%262&c=%E4%BD%A0"));

    // A field of bytes turns the whole form into multipart, the earlier texts included. Without a
    // name and type of its own, it gets the field's name with an ending that suits the content:
    // the PNG signature makes "shot.png", unknown bytes "blob.dat".
    form.AddBytes("blob", std::string("\0\xff", 2));
    form.AddBytes("shot", "\x89PNG\r\n\x1a\n...");
    form.AddBytes("log", "x", "bugs.pck", "text/plain");
    const std::string answer = BodyOf(WebRequest::Post(Url("/echo"), form));
    EXPECT_THAT(answer, HasSubstr("Content-Type: multipart/form-data; boundary="));
    for (const char* part : {"name=\"a b\"\r\n\r\n1&2\r\n",
                             "name=\"blob\"; filename=\"blob.dat\"\r\nContent-Type: application/octet-stream\r\n",
                             "name=\"shot\"; filename=\"shot.png\"\r\nContent-Type: image/png\r\n",
                             "name=\"log\"; filename=\"bugs.pck\"\r\nContent-Type: text/plain\r\n"})
        EXPECT_THAT(answer, HasSubstr(part));
    // Eight bytes: the blank line's four, the two of the blob, and the line end after them.
    EXPECT_THAT(answer, HasSubstr(std::string("\r\n\r\n\0\xff\r\n", 8)));
}

TEST_F(WebTest, FailuresAreToldApart)
{
    // A 404 is a failure, but an answer did come, so it is no network error and the body stays
    // readable.
    const auto missing = WebRequest::Get(Url("/missing"));
    missing->Wait();
    EXPECT_TRUE(missing->HasFailed() && !missing->HasNetworkError());
    EXPECT_EQ(missing->Status(), 404);
    EXPECT_EQ(missing->Body(), "no such page");
    EXPECT_THAT(missing->Error(), HasSubstr("404"));

    // Three ways to get no whole answer: broken off after 10 of 100 bytes, nobody listening, and
    // no such file.
    for (const std::string& url : {Url("/cut"), "http://" + NobodyThere() + "/", std::string("file:///no/such/file")}) {
        const auto request = WebRequest::Get(url);
        request->Wait();
        EXPECT_TRUE(request->HasFailed() && request->HasNetworkError()) << url;
        EXPECT_EQ(request->Body(), "") << "nobody takes half an answer for a whole one";
        EXPECT_NE(request->Error(), "");
    }

    // These throw from Get itself, so there is no request to wait for.
    for (const char* malformed : {"", "no address", "http://", "http://h:99999/", "gopher://h/", "http:/\r\n/h"})
        EXPECT_THROW(WebRequest::Get(malformed), std::invalid_argument) << malformed;
    // The line break in the value would begin a second header, "Y: 2".
    EXPECT_THROW(WebRequest::Post(Url("/echo"), "", {{"X", "1\r\nY: 2"}}), std::invalid_argument);
}

TEST_F(WebTest, FilesAndAssetsAreReadToo)
{
    // The space and the "#" must reach the file system as they are, though "#" begins a fragment
    // in a web address. The process id keeps parallel runs apart.
    const std::string name = "/web #1 " + std::to_string(getpid()) + ".txt";
    const std::string content = "\ufeffcontent\xff";
    AppFolders::Instance().assets = testing::TempDir();
    File::Write(testing::TempDir() + name, content);
    for (const std::string& url : {"file://" + testing::TempDir() + name, AppFolders::Instance().streaming + name}) {
        const auto request = WebRequest::Get(url);
        request->Wait();
        EXPECT_EQ(request->Status(), 200);
        EXPECT_EQ(request->Body(), content);
        // Text() keeps the byte order mark and replaces the stray byte 0xff with U+FFFD; Body()
        // leaves the bytes alone.
        EXPECT_EQ(request->Text(), "\ufeffcontent\ufffd");
    }
    File::Delete(testing::TempDir() + name);
}

// The address is taken by value because a coroutine keeps its own copy of such a parameter, while
// `result` is a reference and must outlive the job.
Job Fetch(std::string url, std::string& result)
{
    const std::shared_ptr<WebRequest> request = WebRequest::Get(url);
    co_await Done(*request);
    result = request->Text();
}

TEST_F(WebTest, AJobWaitsAndAStalledBodyHoldsNobodyUp)
{
    std::string stalled = "nothing";
    std::string fetched;
    {
        // Both jobs are stepped in turn on this thread, so a wait that blocked in the stalled one
        // would hold up the other. Leaving the block destroys the stalled job in the middle of its
        // wait, and its result is never written.
        Job stalling = Fetch(Url("/stalls"), stalled);
        Job fetching = Fetch(Url("/file"), fetched);
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        while (fetching.Step() && std::chrono::steady_clock::now() < deadline) {
            EXPECT_TRUE(stalling.Step());
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    EXPECT_EQ(fetched, LoopbackHttpServer::wholeFile);
    EXPECT_EQ(stalled, "nothing");

    const auto request = WebRequest::Get(Url("/stalls"));
    while (request->Progress() == 0)
        std::this_thread::yield();
    // 10 of the announced 100 bytes have come.
    EXPECT_FLOAT_EQ(request->Progress(), 0.1f);
    EXPECT_EQ(request->Body(), "") << "not before it is done";
}

TEST(WebDeathTest, QuittingWaitsForNoServer)
{
    // The child process then runs the test binary afresh up to this test, instead of going on from
    // a fork, which copies only the calling thread.
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    const auto start = std::chrono::steady_clock::now();
    // The request is never deleted and the server is static, so the transfer is still waiting for
    // 90 bytes when std::exit runs. The code 7 tells this exit from other endings.
    EXPECT_EXIT(
        {
            static LoopbackHttpServer server;
            const auto& request = *new auto(WebRequest::Get("http://" + server.Host() + "/stalls"));
            while (request->Progress() == 0)
                std::this_thread::yield();
            std::exit(7);
        },
        testing::ExitedWithCode(7), "");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

// Reads in pieces of at most 4 bytes, so that the ten of "/file" take several calls; a count of 0
// is the end.
std::string ReadToEnd(WebStream& stream)
{
    std::string all;
    char piece[4];
    while (const std::size_t count = stream.Read(piece, sizeof(piece)))
        all.append(piece, count);
    return all;
}

TEST_F(WebTest, AStreamBeginsWhereItIsTold)
{
    WebStream whole(Url("/file"));
    EXPECT_EQ(whole.Status(), 200);
    EXPECT_EQ(whole.Length(), 10);
    EXPECT_EQ(whole.LastModified(), "some day");
    EXPECT_EQ(ReadToEnd(whole), LoopbackHttpServer::wholeFile);

    // Length() counts what is still to come: 10 - 7 = 3.
    WebStream rest(Url("/file"), {.start = 7});
    EXPECT_EQ(rest.Status(), 206);
    EXPECT_EQ(rest.Length(), 3);
    EXPECT_EQ(ReadToEnd(rest), "789");

    WebStream moved(Url("/moved"));
    EXPECT_THAT(ReadToEnd(moved), StartsWith("GET /echo"));
}

TEST_F(WebTest, AStreamTellsWhyItFailed)
{
    // The constructor is what throws in these cases. The status is 0 where no answer came. A start
    // of 10 lies just behind the last byte of the ten in "/file", hence 416. In the last case the
    // server itself is there, so the failure shows that the proxy was tried.
    const struct
    {
        std::string url;
        WebStreamOptions options;
        WebFailure failure;
        int status;
    } cases[] = {{Url("/missing"), {}, WebFailure::Protocol, 404},
                 {Url("/file"), {.start = 10}, WebFailure::Protocol, 416},
                 {Url("/silent"), {.timeout = 50}, WebFailure::Timeout, 0},
                 {"http://" + NobodyThere() + "/", {}, WebFailure::Connect, 0},
                 {"http://" + m_server.Host() + "/", {.proxy = NobodyThere()}, WebFailure::Connect, 0}};
    for (const auto& c : cases) {
        try {
            WebStream stream(c.url, c.options);
            ADD_FAILURE() << c.url;
        } catch (const WebError& error) {
            EXPECT_EQ(error.failure, c.failure) << c.url << ": " << error.what();
            EXPECT_EQ(error.status, c.status) << c.url;
        }
    }

    WebStream cut(Url("/cut"));
    char piece[100];
    EXPECT_EQ(cut.Read(piece, sizeof(piece)), 10u) << "what came before the break is delivered";
    try {
        // Only this second call meets the break, as the first returned the 10 bytes it had instead
        // of waiting for 100.
        cut.Read(piece, sizeof(piece));
        ADD_FAILURE();
    } catch (const WebError& error) {
        EXPECT_EQ(error.failure, WebFailure::ConnectionClosed);
    }
}

TEST_F(WebTest, WhatMustStaySecureIsNotTakenFromAPlainAddress)
{
    // A chain of redirects: toSecure leads to toPlain, still over TLS, and toPlain to the plain
    // "/file".
    const LoopbackSecureServer toPlain(Url("/file"));
    const LoopbackSecureServer toSecure(toPlain.Url());
    WebStream stream(toSecure.Url());
    EXPECT_EQ(ReadToEnd(stream), LoopbackHttpServer::wholeFile);
    EXPECT_EQ(BodyOf(WebRequest::Get(toSecure.Url())), LoopbackHttpServer::wholeFile);

    // The first redirect is allowed, the second isn't, so the body stays empty.
    const auto refused = WebRequest::Get(toSecure.Url(), {.staysSecure = true});
    refused->Wait();
    EXPECT_TRUE(refused->HasNetworkError());
    EXPECT_EQ(refused->Body(), "");
    EXPECT_THROW(WebStream(toSecure.Url(), {.staysSecure = true}), WebError);

    // The option binds only what began secure: from a plain address, a redirect to a plain one is
    // still followed.
    EXPECT_THAT(BodyOf(WebRequest::Get(Url("/moved"), {.staysSecure = true})), StartsWith("GET /echo"));
}

TEST(WebStreamTest, StreamsOneAfterAnotherShareAConnection)
{
    // Declared before the server, whose threads count in it until its destructor has joined them.
    std::atomic<int> connections = 0;
    LoopbackServer server([&](Connection& connection) {
        ++connections;
        while (!connection.ReadLine().empty()) {
            // Skips the headers up to the blank line. The answer has a length and no "Connection:
            // close", so the client may send its next request here; the outer loop ends when it
            // closes.
            while (!connection.ReadLine().empty())
                ;
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nbank");
        }
    });
    const std::string url = "http://" + server.Host();
    auto read = [&] {
        WebStream stream(url);
        EXPECT_EQ(ReadToEnd(stream), "bank");
    };
    // Each stream has a thread of its own, finished before the next begins, so the connection must
    // outlast the thread that opened it.
    for (int i = 0; i < 3; ++i)
        std::thread(read).join();
    EXPECT_EQ(connections, 1);
}

class FtpTest : public testing::Test
{
protected:
    LoopbackFtpServer m_server;
    // Needs m_server to be declared first, as its port is known only once it runs.
    FtpServer m_ftp{m_server.Host(), "ann", "log@1"};
    std::string m_file = testing::TempDir() + "ftp-" + std::to_string(getpid());   // tests run side by side
};

TEST_F(FtpTest, MakesFoldersAndStoresFiles)
{
    // The server answers 550 to a name ending in "there", which arrives as a WebError. The name
    // with a line break is refused before anything is sent, so the notes lack it.
    MakeFtpFolder(m_ftp, "client/logs/new");
    EXPECT_THROW(MakeFtpFolder(m_ftp, "client/logs/there"), WebError);
    EXPECT_THROW(MakeFtpFolder(m_ftp, "x\r\nDELE y"), std::invalid_argument);
    EXPECT_THAT(m_server.Asked(), ElementsAre("MKD client/logs/new", "MKD client/logs/there"));

    // Ten bytes with a line end and a zero, which must all arrive unchanged.
    const std::string content("line\r\n\0end", 10);
    File::Write(m_file, content);
    StoreFtpFile(m_ftp, "client/logs/new/1.log", m_file);
    EXPECT_THAT(m_server.Asked(), ElementsAre("STOR client/logs/new/1.log\n" + content));
    File::Delete(m_file);
}

TEST_F(FtpTest, AFileThatIsRefusedInTheEndIsNotStored)
{
    File::Write(m_file, "content");
    // Sent only after the content has been received, so success can't be concluded from the
    // sending alone.
    m_server.storeReply = "552 disk full";
    EXPECT_THROW(StoreFtpFile(m_ftp, "x.log", m_file), WebError);
    EXPECT_THAT(m_server.Asked(), ElementsAre("STOR x.log\ncontent")) << "all of it was sent";
    EXPECT_THROW(StoreFtpFile(m_ftp, "x", "/no/such/file"), std::system_error);
    m_ftp.host = NobodyThere();
    EXPECT_THROW(StoreFtpFile(m_ftp, "x", m_file), WebError);
    // With no host, the folder "localhost" would be the first name in the address and could be
    // taken for one.
    m_ftp.host.clear();
    EXPECT_THROW(StoreFtpFile(m_ftp, "localhost/x", m_file), std::invalid_argument) << "a folder is no host";
    File::Delete(m_file);
}

}   // namespace
