/*
 * Runs HTTP requests and file reads on one background thread and lets the caller poll or wait for
 * the results. Get and Post fill a Transfer and hand it to WebThread, which takes it from a locked
 * list, drives it through a curl multi handle shared with the other transfers and writes the
 * outcome. From the hand-over on, the handle and the outcome belong to that thread; once `isDone`
 * is set the outcome no longer changes, and the request reads it without a lock. Dropping a
 * request sets a flag that the thread picks up.
 */
#include "engine/web/web_request.h"

#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/web/curl_handle.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

namespace engine {

/// Shared by the request and the web thread, which writes the results before it sets `isDone`.
struct WebRequest::Transfer
{
    std::optional<CurlHandle> handle;   // none for a file
    std::string path;
    // curl is given a pointer to these bytes, not a copy, so they are kept beside the handle.
    std::string upload;

    std::atomic<bool> isDone = false;
    std::atomic<bool> isDropped = false;
    std::atomic<float> progress = 0;

    struct Outcome
    {
        int status = 0;
        WebFailure networkFailure = WebFailure::None;
        std::string error;
        std::string body;
    } outcome;

    // Until the transfer is done this answers with an empty outcome, so a caller doesn't read
    // strings that the web thread is still writing.
    const Outcome& Result() const
    {
        static const Outcome& nothing = *new Outcome;
        return isDone ? outcome : nothing;
    }

    void End()
    {
        // Progress comes first: whoever sees `isDone` then also sees 1, even for a file or an
        // answer of unknown length.
        progress = 1;
        isDone = true;
        isDone.notify_all();
    }
};

namespace {

using Transfer = WebRequest::Transfer;

/// The one thread that serves all requests. It is left alone when the process ends: nobody waits for a server then.
class WebThread
{
public:
    static WebThread& Instance()
    {
        static WebThread& thread = *new WebThread;
        return thread;
    }

    void Add(std::shared_ptr<Transfer> transfer)
    {
        {
            std::lock_guard lock(m_mutex);
            m_added.push_back(std::move(transfer));
        }
        Wake();
    }

    // A wake that comes while the thread isn't polling makes its next poll return at once, so a
    // transfer added in between doesn't wait for other traffic.
    void Wake() { curl_multi_wakeup(m_multi); }

private:
    WebThread()
    {
        StartCurl();
        m_multi = curl_multi_init();
        std::thread([this] { Serve(); }).detach();
    }

    void Serve()
    {
        for (;;) {
            std::vector<std::shared_ptr<Transfer>> added;
            {
                std::lock_guard lock(m_mutex);
                // Taken out in one go, so that Begin, which may read a whole file, doesn't hold
                // the lock against Add.
                added.swap(m_added);
            }
            for (std::shared_ptr<Transfer>& transfer : added)
                Begin(std::move(transfer));

            int running = 0;
            curl_multi_perform(m_multi, &running);
            int left = 0;
            while (const CURLMsg* message = curl_multi_info_read(m_multi, &left))
                End(message->easy_handle, message->data.result);
            // An hour at the longest; traffic, curl's own timers and Wake end it sooner.
            curl_multi_poll(m_multi, nullptr, 0, 3600'000, nullptr);
        }
    }

    void Begin(std::shared_ptr<Transfer> transfer)
    {
        if (!transfer->handle)
            return ReadFile(*transfer);
        CurlHandle& handle = *transfer->handle;
        handle.Set(CURLOPT_WRITEFUNCTION, &Receive);
        handle.Set(CURLOPT_WRITEDATA, transfer.get());
        handle.Set(CURLOPT_XFERINFOFUNCTION, &Report);
        handle.Set(CURLOPT_XFERINFODATA, transfer.get());
        // Progress calls are off by default in curl; without them Report wouldn't run, and a
        // dropped request would go on to its end.
        handle.Set(CURLOPT_NOPROGRESS, 0L);
        curl_multi_add_handle(m_multi, handle.Get());
        // The map keeps the transfer alive while curl holds bare pointers to it, even when the
        // request is gone.
        m_running.emplace(handle.Get(), std::move(transfer));
    }

    void End(CURL* easy, CURLcode code)
    {
        curl_multi_remove_handle(m_multi, easy);
        const std::shared_ptr<Transfer> transfer = std::move(m_running.extract(easy).mapped());
        Transfer::Outcome& outcome = transfer->outcome;
        outcome.status = transfer->handle->Status();
        // A broken transfer loses its status and whatever part of the body came: cut off in the
        // middle of a 200 answer, it ends with status 0 and an empty body. A 404 that arrived
        // whole keeps its body and gets the error "HTTP status 404", without a network failure.
        if (code != CURLE_OK)
            outcome = {.networkFailure = FailureOf(code), .error = transfer->handle->ErrorText(code)};
        else if (outcome.status >= 400)
            outcome.error = "HTTP status " + std::to_string(outcome.status);
        transfer->handle.reset();
        transfer->End();
    }

    static void ReadFile(Transfer& transfer)
    {
        try {
            transfer.outcome.body = File::ReadAll(transfer.path);
            transfer.outcome.status = 200;
        } catch (const std::exception& exception) {
            transfer.outcome = {.networkFailure = WebFailure::Unknown, .error = exception.what()};
        }
        transfer.End();
    }

    static std::size_t Receive(const char* bytes, std::size_t, std::size_t count, Transfer* transfer)
    {
        transfer->outcome.body.append(bytes, count);
        return count;
    }

    /// Called whenever the thread wakes; anything but 0 ends the transfer.
    static int Report(Transfer* transfer, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
    {
        // The total is 0 while the length is unknown, and can't be divided by. With 300 of 1200
        // bytes there, progress is 0.25.
        if (total > 0)
            transfer->progress = static_cast<float>(static_cast<double>(received) / static_cast<double>(total));
        return transfer->isDropped;
    }

    CURLM* m_multi = nullptr;
    std::mutex m_mutex;
    std::vector<std::shared_ptr<Transfer>> m_added;
    std::unordered_map<CURL*, std::shared_ptr<Transfer>> m_running;
};

// Having a handle or not decides the way from here: a file address gets just a path, and Begin
// then reads it without curl.
std::shared_ptr<Transfer> MakeTransfer(const std::string& url)
{
    auto transfer = std::make_shared<Transfer>();
    if (url.starts_with("file://") || url.starts_with("assets://"))
        transfer->path = PathOf(url);
    else
        transfer->handle.emplace(url, "http,https");
    return transfer;
}

// The options have to be set by now, since the web thread may begin the transfer before this
// returns.
std::shared_ptr<WebRequest> Start(std::shared_ptr<Transfer> transfer)
{
    WebThread::Instance().Add(transfer);
    return std::make_shared<WebRequest>(std::move(transfer));
}

}   // namespace

void WebForm::AddText(std::string name, std::string value)
{
    m_fields.push_back({std::move(name), std::move(value), {}, {}});
}

void WebForm::AddBytes(std::string name, std::string bytes, std::string fileName, std::string type)
{
    const bool isPicture = bytes.size() > 8 && bytes.starts_with("\x89PNG\r\n\x1a\n");
    // A PNG added as "shot" becomes "shot.png". The name made here can't be empty, and by that
    // Post tells a file from a text.
    if (fileName.empty())
        fileName = name + (isPicture ? ".png" : ".dat");
    if (type.empty())
        type = isPicture ? "image/png" : "application/octet-stream";
    m_fields.push_back({std::move(name), std::move(bytes), std::move(fileName), std::move(type)});
}

// The field "a b" with the value "1&2" gives "a+b=1%262". It works byte by byte, so a UTF-8 letter
// of two bytes becomes two escapes.
std::string WebForm::UrlEncoded() const
{
    std::string text;
    auto append = [&](const std::string& part) {
        for (char c : part) {
            if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                std::string_view("-._*").find(c) != std::string_view::npos) {
                text += c;
            } else if (c == ' ') {
                text += '+';
            } else {
                text += '%' + EncodeHex({&c, 1});
            }
        }
    };
    for (const Field& field : m_fields) {
        if (!text.empty())
            text += '&';
        append(field.name);
        text += '=';
        append(field.value);
    }
    return text;
}

std::shared_ptr<WebRequest> WebRequest::Get(const std::string& url, const WebGetOptions& options)
{
    std::shared_ptr<Transfer> transfer = MakeTransfer(url);
    if (transfer->handle && options.staysSecure)
        transfer->handle->StaySecure();
    return Start(std::move(transfer));
}

std::shared_ptr<WebRequest> WebRequest::Post(const std::string& url, std::string body, const WebHeaders& headers,
                                             std::chrono::seconds stallLimit)
{
    std::shared_ptr<Transfer> transfer = MakeTransfer(url);
    if (transfer->handle) {
        CurlHandle& handle = *transfer->handle;
        // Moved before its address is taken, as curl must point into the string that stays. The
        // size is passed on its own because a body may hold zero bytes.
        transfer->upload = std::move(body);
        handle.Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer->upload.size()));
        handle.Set(CURLOPT_POSTFIELDS, transfer->upload.data());
        handle.SetHeaders(headers);
        if (const long seconds = stallLimit.count(); seconds > 0) {
            handle.Set(CURLOPT_CONNECTTIMEOUT, seconds);
            handle.Set(CURLOPT_LOW_SPEED_LIMIT, 1L);   // bytes a second
            handle.Set(CURLOPT_LOW_SPEED_TIME, seconds);
        }
    }
    return Start(std::move(transfer));
}

std::shared_ptr<WebRequest> WebRequest::Post(const std::string& url, const WebForm& form)
{
    const bool hasFiles = std::any_of(form.m_fields.begin(), form.m_fields.end(),
                                      [](const WebForm::Field& field) { return !field.fileName.empty(); });
    if (!hasFiles)
        return Post(url, form.UrlEncoded());

    std::shared_ptr<Transfer> transfer = MakeTransfer(url);
    if (transfer->handle) {
        curl_mime* parts = transfer->handle->MakeForm();
        for (const WebForm::Field& field : form.m_fields) {
            curl_mimepart* part = curl_mime_addpart(parts);
            curl_mime_name(part, field.name.c_str());
            // curl copies the bytes, so the form may be gone by the time the transfer runs.
            curl_mime_data(part, field.value.data(), field.value.size());
            if (!field.fileName.empty()) {
                curl_mime_filename(part, field.fileName.c_str());
                curl_mime_type(part, field.type.c_str());
            }
        }
    }
    return Start(std::move(transfer));
}

WebRequest::WebRequest(std::shared_ptr<Transfer> transfer) : m_transfer(std::move(transfer)) {}

WebRequest::~WebRequest()
{
    if (IsDone())
        return;
    // The flag is set before the wake, so that Report finds it when the thread comes round.
    m_transfer->isDropped = true;
    WebThread::Instance().Wake();
}

bool WebRequest::IsDone() const
{
    return m_transfer->isDone;
}

void WebRequest::Wait() const
{
    m_transfer->isDone.wait(false);
}

float WebRequest::Progress() const
{
    return m_transfer->progress;
}

bool WebRequest::HasNetworkError() const
{
    return m_transfer->Result().networkFailure != WebFailure::None;
}

void WebRequest::Check() const
{
    if (HasFailed())
        throw WebError(Error(), HasNetworkError() ? m_transfer->Result().networkFailure : WebFailure::Protocol,
                       Status());
}

const std::string& WebRequest::Error() const
{
    return m_transfer->Result().error;
}

int WebRequest::Status() const
{
    return m_transfer->Result().status;
}

const std::string& WebRequest::Body() const
{
    return m_transfer->Result().body;
}

std::string WebRequest::Text() const
{
    return DecodeText(Body());
}

}   // namespace engine
