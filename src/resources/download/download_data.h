#pragma once

#include "engine/web/web_stream.h"
#include "native/file.h"

#include <string_view>

namespace resources {

/// One download of FileDownloader: the server's answer, and the target file from where it goes on.
class DownloadData
{
public:
    /// What the server told when the download began; kept beside the target until that is complete.
    struct FingerPrint
    {
        std::string timeStamp;   // its header "Last-Modified"
        std::int64_t fileSize = 0;

        friend bool operator==(const FingerPrint&, const FingerPrint&) = default;
    };

    /// Learns the size, and asks for what the target lacks. A target of another fingerprint is begun afresh.
    static DownloadData Create(const std::string& url, const std::string& destFileName,
                               const engine::WebStreamOptions& options = {});

    /// Bytes of the whole file; -1 when the server doesn't tell.
    std::int64_t FileSize() const { return m_size; }
    bool IsProgressKnown() const { return m_size >= 0; }
    /// Bytes that were on the disk already.
    std::int64_t StartPoint() const { return m_start; }

    /// The next bytes of the answer; 0 at its end, and when the server has closed the connection.
    std::size_t Read(char* to, std::size_t size);
    /// Stores the next bytes of the target. After a failure the same bytes may be given again.
    void SaveToFile(std::string_view bytes);
    /// Marks the target as complete.
    void CleanOnFinish() { DeleteFingerPrint(m_downloadTo); }

    /// ("", 0) when there is none, or a malformed one.
    static FingerPrint LoadFingerPrint(const std::string& destFileName);
    static void SaveFingerPrint(const std::string& destFileName, const std::string& timeStamp, std::int64_t fileSize);
    static void DeleteFingerPrint(const std::string& destFileName);
    /// The target first: without its fingerprint a part of it would pass as the whole.
    static void DeleteDestFile(const std::string& destFileName);

private:
    static std::unique_ptr<engine::WebStream> GetRequest(const std::string& url,
                                                         const engine::WebStreamOptions& options);
    /// Once the size is known; what fails then throws std::invalid_argument.
    static std::unique_ptr<engine::WebStream> GetFtpFile(const std::string& url,
                                                         const engine::WebStreamOptions& options);

    std::unique_ptr<engine::WebStream> m_response;   // none when nothing is left to fetch
    std::string m_downloadTo;
    native::File m_downloadToStream;
    std::int64_t m_size = -1;
    std::int64_t m_start = 0;
    std::int64_t m_written = 0;   // behind `m_start`
};

}   // namespace resources
