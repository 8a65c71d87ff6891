#pragma once

#include "engine/assets/bundle.h"
#include "resources/loading/file_loader.h"
#include "resources/packaged/ec_asset_bundle_header.h"
#include "resources/task_queue.h"

#include <atomic>

namespace resources {

/// Turns the path of a packaged asset file into an open bundle and its header. It knows nothing of dependencies or of
/// what is loaded already: game code asks ResourceManager.
///
/// Every load ends with exactly one call of its callback, on the main thread.
class ResourceLoader
{
public:
    using BundlePtr = std::shared_ptr<Bundle>;
    using HeaderPtr = std::shared_ptr<const ECAssetBundleHeader>;
    /// The bundle is null after a failure. The flag tells that it was opened from the bundle cache.
    using BundleCallback = std::function<void(BundlePtr, HeaderPtr, bool createfromfile)>;
    using PlainCallback = std::function<void(BundlePtr)>;

    /// The queue "ResourceLoader", on which the main thread does its share of asynchronous loads.
    static TaskQueue& GetTaskQueue();
    // Its budget for a frame, in seconds and in actions.
    static float LoadTimeLimit() { return Queue().ActionTimeLimit; }
    static void SetLoadTimeLimit(float seconds) { Queue().ActionTimeLimit = seconds; }
    static int LoadCountLimit() { return Queue().ActionCountLimit; }
    static void SetLoadCountLimit(int count) { Queue().ActionCountLimit = count; }
    /// Files of fewer bytes become bundles in one action, the others over several frames.
    static int CreateImmidiateThreshold() { return m_CreateImmidiateThreshold; }
    static void SetCreateImmidiateThreshold(int bytes) { m_CreateImmidiateThreshold = bytes; }

    /// `syncIO`: the file is read inside the call. `createImmediate`: one action makes the bundle, whatever its size.
    static void AsyncLoadAssetBundle(const std::string& path, bool syncIO, bool createImmediate,
                                     BundleCallback onFinish);
    /// Calls back before it returns. Neither reads nor fills the bundle cache.
    static void LoadAssetBundleImmediate(const std::string& path, const BundleCallback& onFinish);
    /// For a file that is a bundle without a header.
    static void AsyncLoadOzmicAssetBundle(const std::string& path, PlainCallback onFinish);

    // The steps of these loads. A stream may be null, and its rest is the bundle, which takes the bytes over.

    static FileStream LoadFile(const std::string& path);
    static void CreateBundleImmediate(FileStream stream, HeaderPtr bh, const BundleCallback& onFinish,
                                      const std::string& path);
    static Job AsyncLoadAssetBundleCoroutine(FileStream stream, HeaderPtr bh, BundleCallback onFinish,
                                             std::string path);
    /// Reads the header first.
    static Job LoadAssetBundleCoroutine(FileStream stream, BundleCallback onFinish, std::string path);
    static Job LoadOzmicAssetBundleCoroutine(FileStream stream, PlainCallback onFinish, std::string path);
    static Job LoadMainAssetCoroutine(std::string fileData, PlainCallback onFinish);

    // The bundle cache: a file with the option SepFile is split into two plain files, header and bundle, by its first
    // asynchronous load. Later ones open the bundle there and never have all of it in memory.

    /// Ends with a slash; fixed by its first use.
    static const std::string& CachePath();
    /// Throws for a path that would leave the cache.
    static std::string GetCacheFileAbsPath(const std::string& srcpath);
    /// Reads the header into `bh`. True when the file was split; else the stream stands at the bundle. Throws when
    /// reading or writing fails.
    static bool SaveSepFileToCache(const FileStream& stream, const std::string& sepFilePath,
                                   const std::string& depFilePath, HeaderPtr& bh);
    /// Copies so many bytes from the stream's position into a new file.
    static void WriteStreamToFile(const std::string& filePath, AFileMemoryStream& stream, int length);
    /// When either file is damaged, both are deleted: the next load splits the packaged file again.
    static void LoadAssetBundleFromSepFile(const std::string& path, const std::string& depFilePath,
                                           const BundleCallback& onFinish);

private:
    struct AsyncLoad;

    /// Any thread.
    static TaskQueue& Queue();
    /// Throws when it is damaged.
    static HeaderPtr ReadHeader(AFileMemoryStream& stream);
    static void CreateWithHeader(FileStream stream, const BundleCallback& onFinish, const std::string& path);
    static bool IsInCache(const std::string& path);
    static void NoteInCache(const std::string& path);

    inline static std::atomic<int> m_CreateImmidiateThreshold = 0;
};

}   // namespace resources
