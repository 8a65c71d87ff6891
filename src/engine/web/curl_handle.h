#pragma once

#include "engine/web/web_error.h"

#include <curl/curl.h>
#include <string>
#include <utility>
#include <vector>

// Private to the module.
namespace engine {

/// Prepares libcurl; before any other use of it.
void StartCurl();

WebFailure FailureOf(CURLcode code);

/// A handle of libcurl with what all transfers of the client have in common.
class CurlHandle
{
public:
    /// Throws std::invalid_argument unless `url` is a whole address of one of the protocols ("http,https").
    CurlHandle(const std::string& url, const char* protocols);
    CurlHandle(const CurlHandle&) = delete;
    ~CurlHandle();

    template <class T>
    void Set(CURLoption option, T value)
    {
        curl_easy_setopt(m_easy, option, value);
    }
    /// Lets an https address lead on to https addresses only.
    void StaySecure();
    void SetHeaders(const std::vector<std::pair<std::string, std::string>>& headers);
    /// The form to post, which lives as long as the handle.
    curl_mime* MakeForm();

    CURL* Get() const { return m_easy; }
    int Status() const;
    /// What went wrong, in the library's words.
    std::string ErrorText(CURLcode code) const;
    /// Throws a WebError unless all is well.
    void Check(CURLcode code) const;

private:
    CURL* m_easy;
    bool m_isSecure;
    curl_slist* m_headers = nullptr;
    curl_mime* m_form = nullptr;
    char m_error[CURL_ERROR_SIZE] = "";
};

}   // namespace engine
