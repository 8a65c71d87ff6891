/*
 * Reads an answer over HTTP, HTTPS or FTP on the caller's own thread, by driving a curl multi
 * handle that holds this one transfer. The constructor lets it run until the headers, or over FTP
 * the first bytes, are there; Read then hands out what has been buffered and drives the transfer
 * on when the buffer is used up. The multi handles come from a shared, locked pool and go back to
 * it after a good end, which is how connections are used again.
 */
#include "engine/web/web_stream.h"

#include "engine/web/curl_handle.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <mutex>
#include <optional>
#include <vector>

namespace engine {

bool IsFtpAddress(const std::string& url)
{
    return curl_strnequal(url.c_str(), "ftp:", 4);
}

namespace {

/// Each holds the connections that its last transfers have left open, for the next stream on whatever thread.
class IdleMultis
{
public:
    CURLM* Take()
    {
        const std::lock_guard lock(m_mutex);
        // The pool starts empty and gains a handle when a stream ends well, so streams alive at
        // the same time each have their own.
        if (m_multis.empty())
            return curl_multi_init();
        CURLM* multi = m_multis.back();
        m_multis.pop_back();
        return multi;
    }
    void Return(CURLM* multi)
    {
        const std::lock_guard lock(m_mutex);
        m_multis.push_back(multi);
    }

private:
    std::mutex m_mutex;
    std::vector<CURLM*> m_multis;
};

IdleMultis& Idle()
{
    static IdleMultis& idle = *new IdleMultis;
    return idle;
}

}   // namespace

struct WebStream::State
{
    explicit State(const std::string& url) : handle(url, "http,https,ftp"), isFtp(IsFtpAddress(url)) {}
    ~State()
    {
        // The transfer has to leave the multi handle before that is passed on or freed. An answer
        // not read to its end has no `end` yet, which isn't equal to CURLE_OK, so its connection
        // is closed as after a failure.
        curl_multi_remove_handle(multi, handle.Get());
        // After a failure the next try gets a connection of its own.
        if (end == CURLE_OK)
            Idle().Return(multi);
        else
            curl_multi_cleanup(multi);
    }

    /// Lets the transfer go on until `ready` answers true or it has ended. A failure shows only once there is nothing
    /// left that came before it.
    template <class F>
    void Advance(int milliseconds, F ready)
    {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        // `end` is tested for being there, not for its value: a transfer that went well ends with
        // CURLE_OK, which is 0, and has to stop the loop too.
        while (!ready() && !end) {
            int running = 0;
            curl_multi_perform(multi, &running);
            int left = 0;
            if (const CURLMsg* message = curl_multi_info_read(multi, &left))
                end = message->data.result;
            if (ready() || end)
                continue;
            // Rounded up, so that a rest of 0.4 ms still counts as 1 ms and not as a timeout.
            const auto rest = std::chrono::ceil<std::chrono::milliseconds>(deadline - std::chrono::steady_clock::now());
            if (rest.count() <= 0)
                throw WebError("no answer within " + std::to_string(milliseconds) + " ms", WebFailure::Timeout);
            if (isCanceled && isCanceled())
                throw WebError("the request was cancelled", WebFailure::Canceled);
            curl_multi_poll(multi, nullptr, 0, std::min(static_cast<int>(rest.count()), 100), nullptr);
        }
        if (!ready())
            handle.Check(*end);
    }

    /// FTP has no headers: its answer begins with the file, or is over without one.
    bool HasAnswer() const { return hasHeaders || (isFtp && (!received.empty() || end)); }

    static std::size_t Receive(const char* bytes, std::size_t, std::size_t count, State* state)
    {
        state->received.append(bytes, count);
        return count;
    }

    /// Called with each line. The last headers are the answer's: those before belong to redirections.
    static std::size_t ReceiveHeader(const char* bytes, std::size_t, std::size_t count, State* state)
    {
        const std::string_view line(bytes, count);
        if (line.starts_with("HTTP/"))
            state->isRedirection = false;
        const int status = state->handle.Status();
        // The line isn't zero-terminated, so no more than its own length is compared.
        if (status >= 300 && status < 400 && curl_strnequal(bytes, "location:", std::min<std::size_t>(count, 9)))
            state->isRedirection = true;
        // A blank line closes a block of headers; below 200 the answer is an interim one and
        // another block follows. A 302 with a location leaves `hasHeaders` false, the next status
        // line clears the mark, and the blank line after a 200 then sets it. A 304 without a
        // location counts at once.
        if (line == "\r\n" && status >= 200)
            state->hasHeaders = !state->isRedirection;
        return count;
    }

    CurlHandle handle;
    const bool isFtp;
    CURLM* multi = Idle().Take();
    std::function<bool()> isCanceled;
    bool isRedirection = false;
    bool hasHeaders = false;
    std::optional<CURLcode> end;
    std::string lastModified;
    std::string received;
    std::size_t taken = 0;   // of `received`
};

WebStream::WebStream(const std::string& url, const WebStreamOptions& options) : m_state(std::make_unique<State>(url))
{
    m_state->isCanceled = options.isCanceled;
    CurlHandle& handle = m_state->handle;
    handle.Set(CURLOPT_WRITEFUNCTION, &State::Receive);
    handle.Set(CURLOPT_WRITEDATA, m_state.get());
    handle.Set(CURLOPT_HEADERFUNCTION, &State::ReceiveHeader);
    handle.Set(CURLOPT_HEADERDATA, m_state.get());
    handle.Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    if (options.staysSecure)
        handle.StaySecure();
    // A start of 500 becomes the range "500-", which means from that byte to the end.
    if (options.start > 0 && !m_state->isFtp)
        handle.Set(CURLOPT_RANGE, (std::to_string(options.start) + "-").c_str());
    if (!options.proxy.empty()) {
        handle.Set(CURLOPT_PROXY, options.proxy.c_str());
        handle.Set(CURLOPT_NOPROXY, "");   // whoever names a proxy means it
        // The proxy's reply to CONNECT would else reach ReceiveHeader, and its 200 would pass for
        // the answer's headers.
        handle.Set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    }
    curl_multi_add_handle(m_state->multi, handle.Get());
    m_state->Advance(options.timeout > 0 ? options.timeout : 100'000, [this] { return m_state->HasAnswer(); });
    // With neither headers nor a byte the wait can only be over because the transfer ended, so
    // `end` is set where it is read below. Once bytes of an FTP file are there, its status isn't
    // judged here.
    const bool isBare = !m_state->hasHeaders && m_state->received.empty();
    if (Status() >= 400 && (m_state->hasHeaders || isBare)) {
        throw WebError((m_state->isFtp ? "FTP status " : "HTTP status ") + std::to_string(Status()),
                       WebFailure::Protocol, Status());
    }
    if (isBare)
        handle.Check(*m_state->end);

    curl_header* header = nullptr;
    // The -1 asks for the last answer after redirections. The text is copied because the header
    // belongs to curl.
    if (curl_easy_header(handle.Get(), "Last-Modified", 0, CURLH_HEADER, -1, &header) == CURLHE_OK)
        m_state->lastModified = header->value;
}

// Defined here because State is incomplete in the header, where the pointer couldn't delete it.
WebStream::~WebStream() = default;

int WebStream::Status() const
{
    return m_state->handle.Status();
}

std::int64_t WebStream::Length() const
{
    curl_off_t length = -1;
    curl_easy_getinfo(m_state->handle.Get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length;
}

const std::string& WebStream::LastModified() const
{
    return m_state->lastModified;
}

std::size_t WebStream::Read(char* to, std::size_t size)
{
    State& state = *m_state;
    // The transfer goes on only when the buffer is used up. With 10,000 bytes there, reads of 4096
    // return 4096, 4096 and 1808, and the next one waits for more. A failure that came after those
    // bytes shows in that last call.
    if (state.taken == state.received.size()) {
        state.received.clear();
        state.taken = 0;
        state.Advance(10'000, [&] { return !state.received.empty(); });
    }
    const std::size_t count = std::min(size, state.received.size() - state.taken);
    std::memcpy(to, state.received.data() + state.taken, count);
    state.taken += count;
    return count;
}

}   // namespace engine
