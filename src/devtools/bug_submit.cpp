#include "devtools/bug_submit.h"

#include "engine/core/frame.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/guid.h"
#include "engine/files/text.h"

namespace devtools {

using namespace engine;

namespace {

/// Ten hyphens and a random GUID without its own.
std::string NewBoundary()
{
    std::string guid = NewGUID();
    std::erase(guid, '-');
    return "----------" + guid;
}

}   // namespace

void ZORBBugSubmit::Describe(ClassRecord<ZORBBugSubmit>& c)
{
    c.StaticProperty("Instance", &ZORBBugSubmit::Instance);
    c.Method("submit", &ZORBBugSubmit::submit);
}

ZORBBugSubmit& ZORBBugSubmit::Instance()
{
    static ZORBBugSubmit instance;
    return instance;
}

bool ZORBBugSubmit::submit(const std::string& gameName, const std::string& url, const std::string& filePath,
                           const std::string& desc) const
{
    const std::string ts = std::to_string(Time::WallClock() / 1000);
    const std::string hash = Md5(ts + "-" + gameName + "-" + bugReportOrigin).LowerCase();
    FormUpload::Parameters form = {{"game", gameName}, {"ts", ts}, {"hash", hash}, {"desc", desc}};
    try {
        form.emplace_back("file", FormUpload::FileParameter{File::ReadAll(filePath), "bugs.pck"});
    } catch (const std::system_error&) {
        return false;
    }
    FormUpload::MultipartFormDataPost(url, "ZORBBugsubmitCs", form);
    return true;
}

std::shared_ptr<WebRequest> ZORBBugSubmit::FormUpload::MultipartFormDataPost(const std::string& postUrl,
                                                                             const std::string& userAgent,
                                                                             const Parameters& postParameters)
{
    const std::string boundary = NewBoundary();
    return PostForm(postUrl, userAgent, "multipart/form-data; boundary=" + boundary,
                    GetMultipartFormData(postParameters, boundary));
}

std::string ZORBBugSubmit::FormUpload::GetMultipartFormData(const Parameters& postParameters,
                                                            const std::string& boundary)
{
    std::string body;
    for (const auto& [name, value] : postParameters) {
        if (!body.empty())
            body += "\r\n";
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name + '"';
        if (const auto* file = std::get_if<FileParameter>(&value)) {
            body += "; filename=\"" + file->FileName.value_or(name) + "\"\r\n";
            body += "Content-Type: " + file->ContentType.value_or("application/octet-stream") + "\r\n\r\n";
            body += file->File;
        } else {
            body += "\r\n\r\n" + std::get<std::string>(value);
        }
    }
    body += "\r\n--" + boundary + "--\r\n";
    return body;
}

std::shared_ptr<WebRequest> ZORBBugSubmit::FormUpload::PostForm(const std::string& postUrl,
                                                                const std::string& userAgent,
                                                                const std::string& contentType, std::string formData,
                                                                std::chrono::seconds stallLimit)
{
    const std::string lower = LowerCase(postUrl);
    if (!lower.starts_with("http://") && !lower.starts_with("https://"))
        throw std::invalid_argument("request is not a http request");
    const WebHeaders headers = {{"Content-Type", contentType}, {"User-Agent", userAgent}};
    std::shared_ptr<WebRequest> request = WebRequest::Post(postUrl, std::move(formData), headers, stallLimit);
    request->Wait();
    request->Check();
    return request;
}

}   // namespace devtools
