/*
 * Turns the bytes of a packaged file into an open bundle: the header is read off the front of the
 * stream, and the rest goes to Bundle, in one step or over several frames. An asynchronous load is
 * an AsyncLoad object, handed from the starting call to the reader and on to the main thread; the
 * closures that hold it keep it alive. Files with the option SepFile are split on disk and opened
 * from there. Failures travel as a null stream, so that they reach the callback by the same road
 * as successes.
 */
#include "resources/loading/resource_loader.h"

#include "engine/core/log.h"
#include "native/bundle_cache.h"
#include "resources/loading/resource_log.h"

namespace resources {

namespace {

BundleFile::Data RestOf(FileStream stream)
{
    // The view points into the stream's bytes, so the stream travels with it as owner. Moving the
    // pointer doesn't move the bytes.
    const std::string_view rest = stream->Rest();
    return {std::move(stream), rest};
}

}   // namespace

/// One asynchronous load, from the arrival of the file's bytes on.
struct ResourceLoader::AsyncLoad : std::enable_shared_from_this<AsyncLoad>
{
    /// On the thread that has read them.
    void Arrived(FileStream file)
    {
        stream = std::move(file);
        // An exception that escaped here would leave the callback uncalled. When the split throws,
        // isCached is still false, and the null stream makes Finish report a failure.
        try {
            Examine();
        } catch (const std::exception& exception) {
            Log::Error("Failed to read packaged file " + path + ": " + exception.what());
            stream = nullptr;
        }
        // The length includes the header. With a threshold of 4096, a file of 4095 bytes is
        // finished in one action and one of 4096 goes to the coroutine; at 0, every file that
        // isn't `createImmediate` does. A split file has no stream any more and passes by.
        if (stream && !createImmediate && stream->Length() >= m_CreateImmidiateThreshold) {
            return Queue().AddCoroutineInSubThread(
                AsyncLoadAssetBundleCoroutine(std::move(stream), header, std::exchange(onFinish, nullptr), path));
        }
        // A failure is never told inside the call.
        if (syncIO && (stream || isCached))
            Queue().AddActionInMainThread(Finishing());
        else
            Queue().AddActionInSubThread(Finishing());
    }

    /// Reads the header, and splits the file where that asks for it.
    void Examine()
    {
        if (!stream)
            return;
        header = ReadHeader(*stream);
        if (!header->Has(BundleOption::SepFile))
            return;
        // ReadHeader has moved on to the bundle, but SaveSepFileToCache reads the header itself
        // and copies from where it starts.
        stream->SetPosition(0);
        isCached = SaveSepFileToCache(stream, GetCacheFileAbsPath(path), CacheFiles().header, header);
        // Releases the bytes: from here on the load works with the files on disk.
        stream = nullptr;
    }

    TaskQueue::Action Finishing()
    {
        // The action owns a share of this object, which may have no other holder by the time it
        // runs.
        return [self = shared_from_this()] { self->Finish(); };
    }

    void Finish()
    {
        const BundleCallback callback = std::exchange(onFinish, nullptr);
        // Covers ordinary files and failures alike; a null stream becomes a callback with a null
        // bundle.
        if (!isCached)
            return CreateBundleImmediate(std::move(stream), header, callback, path);
        // Done here and not in Examine, which may run on the reader thread, because the set of
        // cached paths has no lock. Adding a path twice changes nothing.
        NoteInCache(path);
        const native::BundleCachePair files = CacheFiles();
        LoadAssetBundleFromSepFile(files.bundle, files.header, callback);
    }

    native::BundleCachePair CacheFiles() const { return {CachePath(), path}; }

    std::string path;
    bool syncIO = false;
    bool createImmediate = false;
    BundleCallback onFinish;   // leaves before the main thread calls it, so it never ends on the reader
    FileStream stream;
    HeaderPtr header;
    // True when the pair was on disk at the start, or once Examine has written it.
    bool isCached = false;
};

TaskQueue& ResourceLoader::Queue()
{
    static TaskQueue& m_taskQueue = *new TaskQueue("ResourceLoader");
    return m_taskQueue;
}

TaskQueue& ResourceLoader::GetTaskQueue()
{
    // Kept out of Queue(), which the reader thread calls too. The asynchronous loads come through
    // here before they hand anything to the reader.
    Queue().CheckInit();
    return Queue();
}

void ResourceLoader::AsyncLoadAssetBundle(const std::string& path, bool syncIO, bool createImmediate,
                                          BundleCallback onFinish)
{
    TaskQueue& queue = GetTaskQueue();
    auto load = std::make_shared<AsyncLoad>();
    load->path = path;
    load->syncIO = syncIO;
    load->createImmediate = createImmediate;
    load->onFinish = std::move(onFinish);
    load->isCached = IsInCache(path);
    // The packaged file isn't read at all. Should the pair turn out damaged, this load fails, and
    // a later one splits the file again.
    if (load->isCached)
        queue.AddActionInMainThread(load->Finishing());
    else if (syncIO)
        load->Arrived(LoadFile(path));
    else
        FileLoader::AsyncLoadFile(path, [load](FileStream stream) { load->Arrived(std::move(stream)); });
}

void ResourceLoader::LoadAssetBundleImmediate(const std::string& path, const BundleCallback& onFinish)
{
    // SepFile isn't looked at on this road: such a file becomes a bundle from memory like any
    // other.
    CreateWithHeader(LoadFile(path), onFinish, path);
}

void ResourceLoader::AsyncLoadOzmicAssetBundle(const std::string& path, PlainCallback onFinish)
{
    // Called for its CheckInit; the closure below uses Queue().
    GetTaskQueue();
    FileLoader::AsyncLoadFile(path, [path, onFinish = std::move(onFinish)](FileStream stream) mutable {
        if (!stream)
            Log::Warning("Failed to AsyncLoadFile: " + path);
        // A null stream is passed on as well, since the coroutine is what calls back.
        Queue().AddCoroutineInSubThread(
            LoadOzmicAssetBundleCoroutine(std::move(stream), std::exchange(onFinish, nullptr), path));
    });
}

FileStream ResourceLoader::LoadFile(const std::string& path)
{
    FileStream stream = FileLoader::LoadFile(path);
    if (!stream)
        Log::Warning("Failed to LoadFile: " + path);
    return stream;
}

ResourceLoader::HeaderPtr ResourceLoader::ReadHeader(AFileMemoryStream& stream)
{
    auto header = std::make_shared<ECAssetBundleHeader>();
    std::string_view rest = stream.Rest();
    header->Load(rest);
    // Load cuts what it has read off the front of `rest`, so the position follows from what is
    // left: 1000 bytes in all and 880 left give 120. SaveSepFileToCache measures the header by
    // this.
    stream.SetPosition(stream.Length() - static_cast<int>(rest.size()));
    return header;
}

void ResourceLoader::CreateWithHeader(FileStream stream, const BundleCallback& onFinish, const std::string& path)
{
    HeaderPtr header;
    try {
        if (stream)
            header = ReadHeader(*stream);
    } catch (const std::exception& exception) {
        Log::Error("Failed to read packaged file " + path + ": " + exception.what());
        stream = nullptr;
    }
    // Outside the try, so that an exception from the callback isn't taken for a damaged file and
    // answered with a second call.
    CreateBundleImmediate(std::move(stream), std::move(header), onFinish, path);
}

void ResourceLoader::CreateBundleImmediate(FileStream stream, HeaderPtr bh, const BundleCallback& onFinish,
                                           const std::string& path)
{
    // The flag is false on this road, whatever the outcome, because the bundle comes from memory.
    if (!stream)
        return onFinish(nullptr, nullptr, false);
    ResourceLog::LogCreateFromMemoryImmediateBegin();
    BundlePtr bundle = Bundle::FromBytes(RestOf(std::move(stream)));
    if (!bundle)
        Log::Warning("Creating a bundle from memory at once returned nothing: " + path);
    ResourceLog::LogCreateFromMemoryImmediateEnd(path);
    // After the end mark in the log, so the callback's own work isn't counted as creation. The
    // header is passed even when the bundle is null; receivers must go by the bundle.
    onFinish(std::move(bundle), std::move(bh), false);
}

// The parameters are taken by value because the job outlives the call: references could dangle
// once it has been suspended.
Job ResourceLoader::AsyncLoadAssetBundleCoroutine(FileStream stream, HeaderPtr bh, BundleCallback onFinish,
                                                  std::string path)
{
    BundlePtr bundle;
    // Without a stream nothing is awaited, but the callback is still queued, with a null bundle
    // and header.
    if (stream) {
        const Bundle::Opening opening = Bundle::FromBytesAsync(RestOf(std::move(stream)));
        co_await Done(opening);
        bundle = opening.Result();
        if (!bundle)
            Log::Warning("Creating a bundle from memory returned nothing: " + path);
    }
    // The callback makes the asset: work for an action, since jobs have no budget.
    Queue().AddActionInMainThread([bundle, bh = bundle ? bh : nullptr, onFinish] { onFinish(bundle, bh, false); });
}

Job ResourceLoader::LoadAssetBundleCoroutine(FileStream stream, BundleCallback onFinish, std::string path)
{
    CreateWithHeader(std::move(stream), onFinish, path);
    // Nothing is awaited; this only makes the function a coroutine, so that the immediate way can
    // be queued as a job.
    co_return;
}

Job ResourceLoader::LoadOzmicAssetBundleCoroutine(FileStream stream, PlainCallback onFinish, std::string path)
{
    // There is no header to skip, so the bundle starts at the first byte.
    if (stream)
        stream->SetPosition(0);
    // Fits the plain callback to the full signature by dropping the header and the flag. This
    // function is no coroutine itself: it returns the job of the other.
    auto onlyBundle = [onFinish = std::move(onFinish)](BundlePtr bundle, HeaderPtr, bool) {
        onFinish(std::move(bundle));
    };
    return AsyncLoadAssetBundleCoroutine(std::move(stream), nullptr, std::move(onlyBundle), std::move(path));
}

Job ResourceLoader::LoadMainAssetCoroutine(std::string fileData, PlainCallback onFinish)
{
    const Bundle::Opening opening = Bundle::FromBytesAsync(std::move(fileData));
    co_await Done(opening);
    // Called straight from the resumed job, not through an action of the queue, so the callback's
    // work falls outside the queue's budget.
    onFinish(opening.Result());
}

}   // namespace resources
