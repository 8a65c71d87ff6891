/*
 * Opens a download and decides how much of an earlier attempt can be kept. Create compares the
 * server's time stamp and size with a fingerprint file stored for the destination, then either
 * starts afresh or asks for the remaining bytes only. Afterwards the caller alternates Read and
 * SaveToFile, which writes behind what was already there. The start offset, the count of written
 * bytes and the open file tie these steps together.
 */
#include "resources/download/download_data.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/xml.h"
#include "resources/download/file_downloader.h"

#include <charconv>
#include <fcntl.h>
#include <system_error>

namespace resources {

using engine::WebError;
using engine::WebFailure;
using engine::WebStream;
using engine::WebStreamOptions;

std::unique_ptr<WebStream> DownloadData::GetRequest(const std::string& url, const WebStreamOptions& options)
{
    engine::Log::Warning("GetRequest url:" + url);
    try {
        return std::make_unique<WebStream>(url, options);
    } catch (const std::invalid_argument& error) {
        engine::Log::Exception(error);
        throw std::invalid_argument("Could not parse the URL \"" + url +
                                    "\" - it's either malformed or is an unknown protocol.");
    }
}

std::unique_ptr<WebStream> DownloadData::GetFtpFile(const std::string& url, const WebStreamOptions& options)
{
    try {
        return GetRequest(url, options);
    } catch (const WebError& error) {
        // Cancellation passes through unchanged, so callers can still tell it from a failed
        // download.
        if (error.failure == WebFailure::Canceled)
            throw;
        if (error.status == 426)
            throw std::invalid_argument("Could not download \"" + url + "\" - FTP server closed the connection.");
        throw std::invalid_argument("Error downloading \"" + url + "\": " + error.what());
    }
}

DownloadData DownloadData::Create(const std::string& url, const std::string& destFileName,
                                  const WebStreamOptions& options)
{
    DownloadData data;
    data.m_downloadTo = destFileName;
    if (engine::IsFtpAddress(url)) {
        // For FTP the size comes from a request of its own, which is closed at the end of this
        // statement, before the transfer itself is opened.
        data.m_size = GetRequest(url, options)->Length();
        data.m_response = GetFtpFile(url, options);
    } else {
        data.m_response = GetRequest(url, options);
        data.m_size = data.m_response->Length();
    }

    const FingerPrint print{data.m_response->LastModified(), data.m_size};
    const std::int64_t onDisk = engine::File::Exists(destFileName) ? engine::File::Size(destFileName) : 0;
    const bool canResume = data.IsProgressKnown() && !engine::IsFtpAddress(url);
    // Old bytes are kept only if the size is known, the address isn't FTP, the fingerprint matches
    // and the file isn't longer than the whole. With 400 of 1000 bytes on disk and a matching
    // fingerprint, m_start becomes 400.
    if (!canResume || LoadFingerPrint(destFileName) != print || onDisk > data.m_size)
        DeleteDestFile(destFileName);
    else
        data.m_start = onDisk;
    // Saving must follow the deletion above, which removes the fingerprint as well. It precedes
    // the data, so an interrupted transfer leaves a fingerprint to compare next time.
    SaveFingerPrint(destFileName, print.timeStamp, print.fileSize);

    // Nothing is left to fetch, also for an empty file of size 0. Without a response Read gives 0
    // at once, yet the file is still opened below and so created if absent.
    if (data.m_start == data.m_size) {
        data.m_response.reset();
    } else if (data.m_start > 0) {
        WebStreamOptions rest = options;
        rest.start = data.m_start;
        data.m_response.reset();
        data.m_response = GetRequest(url, rest);
        // 206 is HTTP's Partial Content. With another status the body can't be appended, so the
        // old file goes and writing starts at 0.
        if (data.m_response->Status() != 206) {   // it sends all again; the fingerprint still holds
            engine::File::Delete(destFileName);
            data.m_start = 0;
        }
    }
    // The file is opened without truncation, since a resumed download needs the bytes already in
    // it.
    data.m_downloadToStream = native::File(destFileName, O_WRONLY | O_CREAT);
    if (!data.m_downloadToStream)
        throw std::system_error(errno, std::generic_category(), "open \"" + destFileName + '"');
    return data;
}

std::size_t DownloadData::Read(char* to, std::size_t size)
{
    try {
        return m_response ? m_response->Read(to, size) : 0;
    } catch (const WebError& error) {
        // A connection closed early looks like the end of the data when the size is known, so a
        // result of 0 doesn't prove that all bytes came; that takes a comparison with the size.
        if (error.failure == WebFailure::ConnectionClosed && IsProgressKnown())
            return 0;
        throw;
    }
}

void DownloadData::SaveToFile(std::string_view bytes)
{
    // The offset is absolute: after resuming at 400 and writing 100 bytes, the next block goes to
    // 500.
    if (!m_downloadToStream.WriteAt(static_cast<std::uint64_t>(m_start + m_written), bytes.data(), bytes.size())) {
        // errno is read at once, before another call can change it.
        const std::error_code code(errno, std::generic_category());
        if (code == std::errc::invalid_argument)
            throw std::invalid_argument("Error trying to save file \"" + m_downloadTo + "\": " + code.message());
        throw std::system_error(code, "write \"" + m_downloadTo + '"');
    }
    // The count moves only after a successful write, so it covers stored bytes alone.
    m_written += std::ssize(bytes);
}

DownloadData::FingerPrint DownloadData::LoadFingerPrint(const std::string& destFileName)
{
    const std::string path = FileDownloader::MakeFingerPrintFilePath(destFileName);
    try {
        pugi::xml_document document;
        const pugi::xml_node root = engine::ParseXml(document, engine::File::ReadAll(path));
        FingerPrint print{engine::RequireAttribute(root, "time_stamp")};
        const std::string size = engine::RequireAttribute(root, "file_size");
        const auto [end, error] = std::from_chars(size.data(), size.data() + size.size(), print.fileSize);
        // The whole attribute must be a number: "12x" stops before its end and gives the default
        // fingerprint.
        return error == std::errc() && end == size.data() + size.size() ? print : FingerPrint();
    } catch (const std::runtime_error&) {
        // A runtime error while reading or parsing the fingerprint, such as one for a damaged
        // file, isn't passed on; Create then compares with a default one.
        return {};
    }
}

void DownloadData::SaveFingerPrint(const std::string& destFileName, const std::string& timeStamp, std::int64_t fileSize)
{
    // The time stamp is text from the server, so it is escaped to keep the XML readable for
    // LoadFingerPrint.
    engine::File::Write(FileDownloader::MakeFingerPrintFilePath(destFileName),
                        "<finger_print time_stamp=\"" + engine::EscapeXml(timeStamp) + "\"\nfile_size=\"" +
                            std::to_string(fileSize) + "\"/>\n");
}

void DownloadData::DeleteFingerPrint(const std::string& destFileName)
{
    engine::File::Delete(FileDownloader::MakeFingerPrintFilePath(destFileName));
}

void DownloadData::DeleteDestFile(const std::string& destFileName)
{
    // File and fingerprint go together, so that no fingerprint outlives the bytes it describes.
    engine::File::Delete(destFileName);
    DeleteFingerPrint(destFileName);
}

}   // namespace resources
