#include "devtools/bug_submit.h"
#include "engine/web/loopback_server.h"
#include "engine/web/web_error.h"
#include "temporary_folder.h"

#include <gmock/gmock.h>

using namespace devtools;
using testing::HasSubstr;

namespace {

std::string Between(const std::string& text, const std::string& before, const std::string& after)
{
    const std::size_t start = text.find(before) + before.size();
    return text.substr(start, text.find(after, start) - start);
}

std::string Md5Sum(const std::string& text)
{
    std::string digits(32, ' ');
    std::FILE* program = popen(("printf %s '" + text + "' | md5sum").c_str(), "r");
    digits.resize(std::fread(digits.data(), 1, digits.size(), program));
    pclose(program);
    return digits;
}

TEST(BugReport, IsRightByteByByte)
{
    std::string head, body;
    const std::string file("\0\r\n\xff", 4);
    {
        LoopbackServer service([&](Connection& connection) {
            for (std::string line; !(line = connection.ReadLine()).empty();)
                head += line + "\n";
            body = connection.ReadBytes(std::stoul(Between(head, "Content-Length: ", "\n")));
            connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
        });
        TemporaryFolder folder;
        folder.Write("report", file);
        ZORBBugSubmit::bugReportOrigin = "our origin";
        EXPECT_TRUE(
            ZORBBugSubmit::Instance().submit("游戏", "http://" + service.Host() + "/new", folder / "report", "a\nb"));
    }
    EXPECT_THAT(head, testing::StartsWith("POST /new "));
    EXPECT_THAT(head, HasSubstr("\nUser-Agent: ZORBBugsubmitCs\n"));
    const std::string boundary = Between(head, "\nContent-Type: multipart/form-data; boundary=", "\n");
    EXPECT_THAT(boundary, testing::MatchesRegex("-{10}[0-9a-f]{32}"));
    const std::string ts = Between(body, "\"ts\"\r\n\r\n", "\r");
    EXPECT_NEAR(std::stod(ts), std::time(nullptr), 300);

    const std::string part = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    EXPECT_EQ(body, part + "\"game\"\r\n\r\n游戏\r\n" + part + "\"ts\"\r\n\r\n" + ts + "\r\n" + part +
                        "\"hash\"\r\n\r\n" + Md5Sum(ts + "-游戏-our origin") + "\r\n" + part +
                        "\"desc\"\r\n\r\na\nb\r\n" + part +
                        "\"file\"; filename=\"bugs.pck\"\r\nContent-Type: application/octet-stream\r\n\r\n" + file +
                        "\r\n--" + boundary + "--\r\n");
}

TEST(BugReport, AServiceThatNeverAnswersIsGivenUp)
{
    LoopbackServer service([](Connection& connection) { connection.WaitForEnd(); });
    auto post = [&] {
        ZORBBugSubmit::FormUpload::PostForm("http://" + service.Host(), "test", "text/plain", "",
                                            std::chrono::seconds(1));
    };
    EXPECT_THAT(post, testing::Throws<engine::WebError>(
                          testing::Field(&engine::WebError::failure, engine::WebFailure::Timeout)));
}

TEST(BugReport, AFileIsNamedAfterItsField)
{
    using Form = ZORBBugSubmit::FormUpload;
    EXPECT_EQ(Form::GetMultipartFormData({{"log", Form::FileParameter{"x", {}, "text/plain"}}}, "B"),
              "--B\r\nContent-Disposition: form-data; name=\"log\"; filename=\"log\"\r\n"
              "Content-Type: text/plain\r\n\r\nx\r\n--B--\r\n");
}

}   // namespace
