/*
 * Fetches a file from the first URL of a list that works, on the caller's thread or on its own.
 * Each attempt opens a DownloadData, which knows where to go on, then reads blocks, collects them
 * into larger pieces and stores those. Cancelling sets a flag that is looked at between the reads
 * and handed to the web request; the bytes that have come are stored whether the attempt ends,
 * fails or is cancelled.
 */
#include "resources/download/file_downloader.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "resources/download/download_data.h"

namespace resources {

namespace {

constexpr std::size_t downloadBlockSize = 32768;   // bytes of one read
/// Bytes that are collected for one write; a killed process loses no more.
constexpr std::size_t storedPieceSize = 1 << 20;

}   // namespace

FileDownloader::~FileDownloader()
{
    Cancel();
    if (m_thread.joinable())
        m_thread.join();
}

bool FileDownloader::IsFileInProgress(const std::string& path)
{
    return engine::File::Exists(MakeFingerPrintFilePath(path));
}

void FileDownloader::Download(const std::string& url, const std::string& destFileName)
{
    Download(std::vector{url}, destFileName);
}

void FileDownloader::Download(const std::vector<std::string>& urlList, const std::string& destFileName)
{
    m_canceled = false;
    DownloadAny(urlList, destFileName);
}

void FileDownloader::AsyncDownload(const std::string& url, const std::string& destFileName)
{
    AsyncDownload(std::vector{url}, destFileName);
}

void FileDownloader::AsyncDownload(const std::vector<std::string>& urlList, const std::string& destFileName)
{
    if (m_thread.joinable())
        m_thread.join();
    // Cleared only after the join, or a cancelled earlier download could miss its flag and run on.
    m_canceled = false;
    m_thread = std::thread([=, this] { engine::RunLogged([&] { DownloadAny(urlList, destFileName); }); });
}

bool FileDownloader::IsCanceled()
{
    // A true answer is kept in the flag, so the download stays cancelled even if ShouldStop
    // changes its mind.
    if (ShouldStop && ShouldStop())
        Cancel();
    return m_canceled;
}

void FileDownloader::DownloadAny(const std::vector<std::string>& urlList, const std::string& destFileName)
{
    if (urlList.empty())
        throw std::invalid_argument("Url list empty.");
    for (const std::string& url : urlList) {
        try {
            return DownloadOne(url, destFileName);
        } catch (const std::exception& error) {
            const auto* web = dynamic_cast<const engine::WebError*>(&error);
            // A cancel during a request arrives as an error, but must not lead on to the next URL.
            if (web && web->failure == engine::WebFailure::Canceled)
                return;
            // Compares addresses, not texts, so a URL listed twice is tried twice.
            if (&url == &urlList.back())
                throw;
        }
    }
}

void FileDownloader::DownloadOne(const std::string& url, const std::string& destFileName)
{
    DownloadData data = DownloadData::Create(
        url, destFileName, {.timeout = Timeout, .proxy = Proxy, .isCanceled = [this] { return IsCanceled(); }});
    std::string waiting;
    std::int64_t size = 0;
    try {
        size = Receive(data, waiting);
    } catch (const std::exception&) {
        // Stores what was collected since the last write, so that the next attempt can go on
        // behind it, then passes on the first error.
        engine::RunLogged([&] { data.SaveToFile(waiting); });
        throw;
    }
    data.SaveToFile(waiting);
    // Cancelled: the fingerprint has to stay, as it marks the file as unfinished.
    if (size < 0)
        return;
    ProgressChanged({size, size});
    // Before the event, so that its handlers find the file no longer in progress.
    data.CleanOnFinish();
    DownloadComplete();
}

std::int64_t FileDownloader::Receive(DownloadData& data, std::string& waiting)
{
    std::vector<char> block(downloadBlockSize);
    std::int64_t current = data.StartPoint();
    while (const std::size_t count = data.Read(block.data(), block.size())) {
        current += static_cast<std::int64_t>(count);
        // Checked before the block is collected, so that a surplus never reaches the file.
        if (data.IsProgressKnown() && current > data.FileSize())
            throw engine::WebError("the server sends more than the " + std::to_string(data.FileSize()) +
                                       " bytes that it has announced",
                                   engine::WebFailure::ServerProtocol);
        waiting.append(block.data(), count);
        // With full blocks of 32768 bytes this is reached at every 32nd read.
        if (waiting.size() >= storedPieceSize) {
            data.SaveToFile(waiting);
            waiting.clear();
        }
        if (!m_canceled && data.IsProgressKnown())
            ProgressChanged({data.FileSize(), current});
        else if (!m_canceled)
            ReceivedWithoutSize(current);
        if (IsCanceled())
            return -1;
    }
    // Never true for an unknown size of -1: the end of the answer is then taken as the end of the
    // file.
    if (current < data.FileSize())
        throw engine::WebError("date transfer not completed", engine::WebFailure::ConnectionClosed);
    return current;
}

}   // namespace resources
