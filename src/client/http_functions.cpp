#include "client/client.h"
#include "client/entry_point.h"
#include "engine/assets/request.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/web/web_request.h"
#include "net/bytes/byte_array.h"

#include <map>

// Web requests of scripts. A function answers at once whether there could be a request; if so, its callback hears once of
// the outcome, in a later frame: true and what came, or false and what went wrong. Only the end of the start-up object,
// which hosts the jobs, leaves a request unanswered.
namespace client {

namespace {

using SharedRequest = std::shared_ptr<WebRequest>;

// The jobs that wait for an answer. `url` and `name`, of a file or a post, are given back to the script.

/// Never before the function that scripts called has returned.
Job Answered(const WebRequest& request)
{
    co_await NextFrame();
    co_await Done(request);
}

void LogFailure(const std::string& url, const char* what, const WebRequest& request)
{
    Log::Message(url + what + "True  " + request.Error());   // "True": the request is over
}

template <class... Names>
void TellOutcome(LUACALLBACKFUNC& callback, const WebRequest& request, const Names&... names)
{
    if (request.HasFailed())
        callback.CallOnce(false, names..., request.Error());
    else
        callback.CallOnce(true, names..., std::make_shared<net::ByteArray>(request.Body()));
}

/// Downloads are written on another thread, since a disk takes its time, and one after the other: two may go into one
/// file.
WorkQueue& Saver()
{
    static WorkQueue& queue = *new WorkQueue;
    return queue;
}

/// The result is what went wrong, "" for nothing.
Request<std::string> Save(SharedRequest request, std::string file)
{
    Request<std::string> saved;
    Saver().Run([request = std::move(request), file = std::move(file), saved] {
        std::string error;
        try {
            File::Write(file, request->Body());
        } catch (const std::exception& exception) {
            error = exception.what();
        }
        MainThread::Post([saved, error = std::move(error)] { saved.Finish(error); });
    });
    return saved;
}

Job Download(SharedRequest request, std::string url, std::string name, LUACALLBACKFUNC callback)
{
    co_await Answered(*request);
    if (request->HasFailed()) {
        LogFailure(url, "  download error:", *request);
        TellOutcome(callback, *request, url, name);
        co_return;
    }
    const Request<std::string> saved = Save(request, name);
    co_await Done(saved);
    if (const std::string error = saved.Result(); !error.empty()) {
        Log::Message("download exception:" + error);
        callback.CallOnce(false, url, name, error);
    } else {
        TellOutcome(callback, *request, url, name);
    }
}

Job Upload(SharedRequest request, std::string url, std::string name, LUACALLBACKFUNC callback)
{
    co_await Answered(*request);
    callback.CallOnce(!request->HasFailed(), url, name, request->HasFailed() ? request->Error() : request->Text());
}

Job Post(SharedRequest request, std::string url, std::string name, LUACALLBACKFUNC callback)
{
    co_await Answered(*request);
    if (request->HasFailed())
        LogFailure(url, "  httpPost error:", *request);
    TellOutcome(callback, *request, url, name);
}

Job FetchRoleList(SharedRequest request, std::string, std::string, LUACALLBACKFUNC callback)
{
    co_await Answered(*request);
    TellOutcome(callback, *request);
}

// What scripts give.

/// The bytes of a ByteArray; null for anything else.
const std::string* FindBytes(Arguments& in, int position)
{
    const ObjectRef* object = in.Find(position);
    const auto* array = object ? object->As<net::ByteArray>() : nullptr;
    return array ? &array->bytes : nullptr;
}

/// Calls `take` with the key and the position of the value for every pair. A key that is no text reads as "".
template <class F>
void ForEachPair(Arguments& in, int table, F take)
{
    lua_State* L = StateOf(in);
    luaL_checkstack(L, 3, "table");
    for (lua_pushnil(L); lua_next(L, table) != 0; lua_pop(L, 1)) {
        lua_pushvalue(L, -2);   // reading turns a number into a text, with which the walk could not go on
        const auto key = Read<std::string>(L, -1);
        lua_pop(L, 1);
        take(key, lua_gettop(L));
    }
}

WebHeaders ReadHeaders(Arguments& in, int table)
{
    std::map<std::string, std::string> headers;
    ForEachPair(in, table, [&](const std::string& name, int value) { headers[name] = in.Read<std::string>(value); });
    return {headers.begin(), headers.end()};
}

WebForm ReadForm(Arguments& in, int table)
{
    WebForm form;
    ForEachPair(in, table, [&](const std::string& name, int value) {
        if (const std::string* bytes = FindBytes(in, value))
            form.AddBytes(name, *bytes);
        else if (in.Text(value) || in.Kind(value) == ValueKind::Object)
            form.AddText(name, in.Read<std::string>(value));
        else
            throw CheckError("HttpPost: #3 param's item must be ByteArray or string");
    });
    return form;
}

// The functions. Their first texts are tested before they run, the rest here, since it depends on more than its kind.

void Require(bool isRight, const char* text)
{
    if (!isRight)
        throw CheckError(text);
}

/// Makes the request and starts the job that answers it. `callback`: its position.
template <class F>
void Begin(Arguments& in, Results& out, int callback,
           Job (*answer)(SharedRequest, std::string, std::string, LUACALLBACKFUNC), F makeRequest)
{
    const auto url = in.Read<std::string>(1);
    SharedRequest request;
    try {
        request = makeRequest(url);
    } catch (const std::invalid_argument& error) {
        Log::Warning(error.what());
        return out.Flag(false);
    }
    const JobHandle job = StartObject().StartJob(
        answer(std::move(request), url, in.Read<std::string>(2), in.Read<LUACALLBACKFUNC>(callback)));
    out.Flag(job.IsRunning());
}

void downLoadUrl(Arguments& in, Results& out)
{
    auto makeRequest = [&](const std::string& url) {
        SharedRequest request = WebRequest::Get(url);
        // A wrong address is told before a wrong argument.
        Require(in.Text(2).has_value(), "downLoadUrl: #2 param must be string");
        Require(in.Kind(3) == ValueKind::Function, "downLoadUrl: #3 param must be function");
        return request;
    };
    Begin(in, out, 3, Download, makeRequest);
}

void upLoadFile(Arguments& in, Results& out)
{
    const std::string* bytes = FindBytes(in, 3);
    Require(bytes, "upLoadFile: #3 param must be ByteArray");
    Require(in.Kind(4) == ValueKind::Function, "upLoadFile: #4 param must be function");
    WebForm form;
    form.AddText("Name", "uploadfile");
    form.AddBytes("post", *bytes);
    Begin(in, out, 4, Upload, [&](const std::string& url) { return WebRequest::Post(url, form); });
}

void httpPost(Arguments& in, Results& out)
{
    const std::string* bytes = FindBytes(in, 3);
    Require(bytes || in.Text(3), "HttpPost: #3 param must be ByteArray");
    Require(in.Kind(4) == ValueKind::Function, "httpPost: #4 param must be function");
    const std::string body = bytes ? *bytes : in.Read<std::string>(3);
    const WebHeaders headers = in.Kind(5) == ValueKind::Record ? ReadHeaders(in, 5) : WebHeaders();
    Begin(in, out, 4, Post, [&](const std::string& url) { return WebRequest::Post(url, body, headers); });
}

void httpPostForm(Arguments& in, Results& out)
{
    const WebForm form = ReadForm(in, 3);
    Require(in.Kind(4) == ValueKind::Function, "httpPost: #4 param must be function");
    Begin(in, out, 4, Post, [&](const std::string& url) { return WebRequest::Post(url, form); });
}

void RoleListPost(Arguments& in, Results& out)
{
    Begin(in, out, 2, FetchRoleList, [](const std::string& url) { return WebRequest::Get(url); });
}

}   // namespace

void FinishDownloads()
{
    Saver().Finish();
}

void DescribeHttpFunctions(ScriptRegistry& r)
{
    const Demand postText{"string", "HttpPost:#1 #2 must be a string"};
    r.Table("GameUtil")
        .Function("downLoadUrl", downLoadUrl, {"string"}, "downLoadUrl: #{} param must be {word}")
        .Function("upLoadFile", upLoadFile, {"string", "string"}, "upLoadFile: #{} param must be {word}")
        .Function("httpPost", httpPost, {postText, postText})
        .Function("httpPostForm", httpPostForm, {postText, postText, {"table", "HttpPostForm: #3 param must be table"}})
        .Function("RoleListPost", RoleListPost,
                  {{"string", "HttpPost:#1 must be a string"}, {"function", "httpPost: #2 param must be function"}});
}

}   // namespace client
