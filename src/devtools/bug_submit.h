#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/web/web_request.h"

#include <variant>

namespace devtools {

/// Sends a bug report, a description and one file, to a report service.
class ZORBBugSubmit
{
public:
    static void Describe(engine::ClassRecord<ZORBBugSubmit>& c);

    static ZORBBugSubmit& Instance();

    /// A start-up setting: the text that the service knows, too. It goes into each report's hash, and is never sent.
    inline static std::string bugReportOrigin;

    /// Holds up the calling thread, which may be any, until the service has answered. False when the file can't be
    /// read; nothing is sent then. Throws like `PostForm`.
    bool submit(const std::string& gameName, const std::string& url, const std::string& filePath,
                const std::string& desc) const;

    /// Posts forms as "multipart/form-data".
    class FormUpload
    {
    public:
        struct FileParameter
        {
            std::string File;                           // its bytes
            std::optional<std::string> FileName{};      // the field's name unless given
            std::optional<std::string> ContentType{};   // "application/octet-stream" unless given
        };
        /// Names with their texts or files, in the order in which they are sent.
        using Parameters = std::vector<std::pair<std::string, std::variant<std::string, FileParameter>>>;

        static std::shared_ptr<engine::WebRequest> MultipartFormDataPost(const std::string& postUrl,
                                                                         const std::string& userAgent,
                                                                         const Parameters& postParameters);
        static std::string GetMultipartFormData(const Parameters& postParameters, const std::string& boundary);
        /// Returns the request once it is done. Throws a WebError without an answer, which includes a service that
        /// stalls for `stallLimit`, and for an answer with status 400 and up; std::invalid_argument for an address that
        /// is not "http" or "https".
        static std::shared_ptr<engine::WebRequest>
        PostForm(const std::string& postUrl, const std::string& userAgent, const std::string& contentType,
                 std::string formData, std::chrono::seconds stallLimit = std::chrono::seconds(100));
    };
};

}   // namespace devtools
