#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

using WebHeaders = std::vector<std::pair<std::string, std::string>>;

/// Fields to post, in their order. With bytes among them the form is sent as "multipart/form-data", else URL-encoded.
class WebForm
{
public:
    void AddText(std::string name, std::string value);
    /// Without a file name and type of their own, bytes are "<name>.png" of type "image/png" when they are one, else
    /// "<name>.dat" of type "application/octet-stream".
    void AddBytes(std::string name, std::string bytes, std::string fileName = {}, std::string type = {});

private:
    friend class WebRequest;
    struct Field
    {
        std::string name;
        std::string value;
        std::string fileName;   // "" for a text
        std::string type;
    };

    std::string UrlEncoded() const;

    std::vector<Field> m_fields;
};

struct WebGetOptions
{
    /// For what only the server of an https address may say: it isn't taken over plain http, where that redirects to.
    bool staysSecure = false;
};

/// A request that goes on by itself, whether or not frames run. A job waits for it like this:
///
///     std::shared_ptr<WebRequest> request = WebRequest::Get(url);
///     co_await Done(*request);
///     if (request->HasFailed())
///         Log::Warning(request->Error());
///
/// Reads http, https, "file://" and "assets://". It has no time limit unless it is given one; dropping it ends it.
/// Addresses that are none, and headers of more than a line, throw std::invalid_argument.
class WebRequest
{
public:
    static std::shared_ptr<WebRequest> Get(const std::string& url, const WebGetOptions& options = {});
    /// The body's type is "application/x-www-form-urlencoded" unless a header says another. With a `stallLimit` above 0
    /// it fails when for about so long the server neither takes nor sends a byte.
    static std::shared_ptr<WebRequest> Post(const std::string& url, std::string body, const WebHeaders& headers = {},
                                            std::chrono::seconds stallLimit = {});
    static std::shared_ptr<WebRequest> Post(const std::string& url, const WebForm& form);

    struct Transfer;   // private to the module
    explicit WebRequest(std::shared_ptr<Transfer> transfer);
    WebRequest(const WebRequest&) = delete;
    ~WebRequest();

    bool IsDone() const;
    /// Holds up the calling thread until it is done.
    void Wait() const;
    /// How much of the answer is there, 0 to 1; 0 while its length isn't known.
    float Progress() const;

    // The rest is empty until the request is done.

    /// No whole answer came.
    bool HasNetworkError() const;
    /// The same, or the answer is an error: status 400 and up.
    bool HasFailed() const { return !Error().empty(); }
    /// Throws a WebError when it has failed.
    void Check() const;
    /// "" unless it has failed.
    const std::string& Error() const;
    /// Of HTTP; 200 for a file, 0 when no answer came.
    int Status() const;
    /// Without a whole answer there is none.
    const std::string& Body() const;
    /// The body read as UTF-8.
    std::string Text() const;

private:
    std::shared_ptr<Transfer> m_transfer;
};

}   // namespace engine
