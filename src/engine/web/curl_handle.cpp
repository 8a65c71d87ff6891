/*
 * Wraps one libcurl handle with the settings that transfers share, and turns the library's result
 * codes into the engine's failures. The constructor starts libcurl, checks and normalises the
 * address, and only then makes the handle. Headers and a form can be added next; the transfer
 * itself isn't run here but through Get(). Check then turns a bad result into a WebError with
 * text, kind and status.
 */
#include "engine/web/curl_handle.h"

#include "engine/files/digest.h"

#include <memory>
#include <stdexcept>

namespace engine {

WebFailure FailureOf(CURLcode code)
{
    switch (code) {
    case CURLE_OK:
        return WebFailure::None;
    case CURLE_COULDNT_RESOLVE_HOST:
        return WebFailure::NameResolution;
    case CURLE_COULDNT_RESOLVE_PROXY:
        return WebFailure::ProxyNameResolution;
    case CURLE_COULDNT_CONNECT:
        return WebFailure::Connect;
    case CURLE_RECV_ERROR:
        return WebFailure::Receive;
    case CURLE_SEND_ERROR:
        return WebFailure::Send;
    case CURLE_GOT_NOTHING:
    case CURLE_PARTIAL_FILE:
        return WebFailure::ConnectionClosed;
    case CURLE_PEER_FAILED_VERIFICATION:
        return WebFailure::Trust;
    case CURLE_SSL_CONNECT_ERROR:
        return WebFailure::SecureChannel;
    case CURLE_WEIRD_SERVER_REPLY:
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_BAD_CONTENT_ENCODING:
        return WebFailure::ServerProtocol;
    case CURLE_OPERATION_TIMEDOUT:
        return WebFailure::Timeout;
    default:
        return WebFailure::Unknown;
    }
}

namespace {

struct Address
{
    std::string url;
    bool isLoopback = false;
    bool isSecure = false;
};

/// Spaces and letters beyond ASCII are escaped: scripts write them as they are.
Address ReadAddress(const std::string& url, std::string_view protocols)
{
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    auto get = [&](CURLUPart part) {
        // Stays null if the address lacks the part. Otherwise the library allocates the text, and
        // curl_free must release it.
        char* text = nullptr;
        curl_url_get(parts.get(), part, &text, 0);
        std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    };
    const CURLUcode code = curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_ALLOW_SPACE | CURLU_URLENCODE);
    if (code != CURLUE_OK)
        throw std::invalid_argument("web address \"" + url + "\": " + curl_url_strerror(code));
    const std::string scheme = get(CURLUPART_SCHEME);
    if (protocols.find(scheme) == std::string_view::npos)
        throw std::invalid_argument("web address \"" + url + "\": " + std::string(protocols) + " expected");
    // The library gives an IPv6 host with its brackets, hence "[::1]".
    const std::string host = get(CURLUPART_HOST);
    return {get(CURLUPART_URL), host == "localhost" || host.starts_with("127.") || host == "[::1]", scheme == "https"};
}

}   // namespace

void StartCurl()
{
    // Runs once, even with several threads. A failing code is kept, so every later call throws
    // too.
    static const CURLcode started = [] {
        StartCrypto();
        return curl_global_init(CURL_GLOBAL_DEFAULT);
    }();
    if (started != CURLE_OK)
        throw std::runtime_error("web: the transfer library doesn't start");
}

CurlHandle::CurlHandle(const std::string& url, const char* protocols)
{
    StartCurl();
    // Before the handle exists: this may throw, and the destructor doesn't run for a half-built
    // object, so the handle would leak.
    const Address address = ReadAddress(url, protocols);
    m_easy = curl_easy_init();
    m_isSecure = address.isSecure;

    Set(CURLOPT_URL, address.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, protocols);
    // The library writes into this member during transfers, so the object must stay where it is;
    // copying is deleted.
    Set(CURLOPT_ERRORBUFFER, m_error);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);   // a name that is still being looked up holds nobody up
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    // One redirect more ends in CURLE_TOO_MANY_REDIRECTS, which FailureOf reports as
    // ServerProtocol.
    Set(CURLOPT_MAXREDIRS, 20L);
    // Mobile networks forget idle connections without a word; a request on such a one would wait for its whole time limit.
    Set(CURLOPT_MAXAGE_CONN, 20L);   // seconds
    // A proxy would take a loopback address for its own machine. "*" turns proxies off for every
    // host, those of redirects included.
    if (address.isLoopback)
        Set(CURLOPT_NOPROXY, "*");
}

CurlHandle::~CurlHandle()
{
    // The handle goes first, as it still points to the headers and the form. Both of these may be
    // null.
    curl_easy_cleanup(m_easy);
    curl_slist_free_all(m_headers);
    curl_mime_free(m_form);
}

void CurlHandle::StaySecure()
{
    // A transfer that starts with http keeps the default and may be redirected to either.
    if (m_isSecure)
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
}

void CurlHandle::SetHeaders(const std::vector<std::pair<std::string, std::string>>& headers)
{
    for (const auto& [name, value] : headers) {
        // A line break would begin another header, and a zero would cut the line short. The
        // explicit length of 3 keeps that zero in the searched set.
        if (name.empty() || (name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
            throw std::invalid_argument("web request: a header is a name and one line, found \"" + name + "\"");
        // The library leaves out a header without a value unless it is written this way.
        const std::string line = value.empty() ? name + ";" : name + ": " + value;
        m_headers = curl_slist_append(m_headers, line.c_str());
    }
    // The library keeps the pointer and doesn't copy the list, so m_headers has to outlive the
    // transfer.
    Set(CURLOPT_HTTPHEADER, m_headers);
}

curl_mime* CurlHandle::MakeForm()
{
    m_form = curl_mime_init(m_easy);
    Set(CURLOPT_MIMEPOST, m_form);
    return m_form;
}

int CurlHandle::Status() const
{
    // Remains 0 when no response has arrived, as after a failed connection.
    long status = 0;
    curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

void CurlHandle::Check(CURLcode code) const
{
    // Concerns the transfer only: an answer such as 404 is CURLE_OK unless CURLOPT_FAILONERROR is
    // set.
    if (code != CURLE_OK)
        throw WebError(ErrorText(code), FailureOf(code), Status());
}

std::string CurlHandle::ErrorText(CURLcode code) const
{
    // The buffer has the details of this transfer; if the library wrote none, the general text for
    // the code serves.
    return *m_error ? m_error : curl_easy_strerror(code);
}

}   // namespace engine
