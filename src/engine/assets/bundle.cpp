/*
 * Opens bundles and makes assets out of their entries, at once or with the reading done on a
 * worker thread. An asynchronous call queues a part that RunLoads later runs on the main thread,
 * where the asset is built and the request finished. Load and LoadAsync meet in Make, which enters
 * an asset in its bundle before filling its fields and may come back to Load for those it refers
 * to. Failures are logged and come out as null, so an asynchronous request is finished either way.
 */
#include "engine/assets/bundle.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"

#include <algorithm>
#include <cassert>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>

namespace engine {

namespace {

// These pointers own nothing; Close takes a bundle off the list.
std::vector<Bundle*>& OpenBundles()
{
    // Never freed, so it can still be used while other static objects are ending.
    static std::vector<Bundle*>& bundles = *new std::vector<Bundle*>;
    return bundles;
}

/// What has been read on other threads and waits for its turn on the main one.
struct ReadParts
{
    // Guards both the queue and the count, which worker threads change too.
    std::mutex mutex;
    std::deque<std::function<void()>> parts;
    int reading = 0;   // parts that are still to come
    std::condition_variable arrived;
};

ReadParts& WaitingParts()
{
    static ReadParts& waiting = *new ReadParts;
    return waiting;
}

// Looked at between parts only, so a single long part can take a frame beyond it.
constexpr auto loadTimePerFrame = std::chrono::milliseconds(4);

void LogFailure(const std::string& what, const std::string& reason)
{
    Log::Error("bundle " + what + ": " + reason);
}

/// Calls `read` on another thread, then `use` with its result on the main one. When it raises, the reason is logged and
/// `use` gets an empty result.
template <class Read, class Use>
void ReadAside(std::string what, Read read, Use use)
{
    {
        std::lock_guard lock(WaitingParts().mutex);
        // Counted before the work is handed over, so RunLoads can't find the count at zero while a
        // reading is about to start.
        ++WaitingParts().reading;
    }
    WorkerPool::Run([what = std::move(what), read = std::move(read), use = std::move(use)]() mutable {
        // What `use` gets when reading fails: a null file, or data without an owner.
        decltype(read()) result{};
        std::string failure;
        try {
            result = read();
        } catch (const std::exception& exception) {
            failure = exception.what();
        }
        // Moved, so that nothing that belongs to the main thread ends on this one.
        auto part = [what = std::move(what), use = std::move(use), result = std::move(result), failure]() {
            // Logged from within the part, and so on the main thread.
            if (!failure.empty())
                LogFailure(what, failure);
            use(result);
        };
        ReadParts& waiting = WaitingParts();
        std::lock_guard lock(waiting.mutex);
        waiting.parts.push_back(std::move(part));
        // Under the same lock as the push: whoever sees the count at zero also finds the part in
        // the queue.
        --waiting.reading;
        waiting.arrived.notify_one();
    });
}

/// Assets refer to others that refer to others; a damaged file must not do so without end.
class ReferenceDepth
{
public:
    ReferenceDepth()
    {
        // Tested before counting, as a constructor that throws gets no destructor call to count
        // down again. A hundred may be nested; the next one throws.
        if (m_depth == 100)
            throw std::runtime_error("more than 100 assets refer to each other in a row");
        ++m_depth;
    }
    ~ReferenceDepth() { --m_depth; }

private:
    // One count for all bundles, as references cross from one to another. It has no lock, so
    // assets must be made on one thread.
    inline static int m_depth = 0;
};

}   // namespace

std::shared_ptr<Bundle> Bundle::Open(std::shared_ptr<const BundleFile> file)
{
    if (!file)
        return nullptr;
    auto bundle = std::make_shared<Bundle>();
    // Sized before `file` is moved from. From here on m_loaded has one place for each entry, in
    // the same order.
    bundle->m_loaded.resize(file->Entries().size());
    bundle->m_file = std::move(file);
    OpenBundles().push_back(bundle.get());
    return bundle;
}

std::shared_ptr<Bundle> Bundle::FromBytes(BundleFile::Data bytes)
{
    try {
        return Open(BundleFile::InMemory(std::move(bytes)));
    } catch (const std::exception& exception) {
        LogFailure("in memory", exception.what());
        return nullptr;
    }
}

std::shared_ptr<Bundle> Bundle::FromFile(const std::string& path, BundleFile::Access access)
{
    try {
        return Open(BundleFile::OnDisk(path, access));
    } catch (const std::exception& exception) {
        LogFailure(path, exception.what());
        return nullptr;
    }
}

Bundle::Opening Bundle::FromBytesAsync(BundleFile::Data bytes)
{
    Opening request;
    ReadAside(
        "in memory", [bytes = std::move(bytes)]() mutable { return BundleFile::InMemory(std::move(bytes)); },
        [request](std::shared_ptr<const BundleFile> file) { request.Finish(Open(std::move(file))); });
    return request;
}

Bundle* Bundle::Find(std::string_view path)
{
    std::vector<Bundle*>& open = OpenBundles();
    // Searched from the back: of two open bundles with the same path, the one opened last is
    // found.
    auto found = std::find_if(open.rbegin(), open.rend(), [&](Bundle* b) { return b->m_file->Path() == path; });
    return found == open.rend() ? nullptr : *found;
}

void Bundle::Close()
{
    assert(MainThread::IsCurrent());
    // Off the list before the file goes, as Find looks into the file of each bundle on it.
    std::erase(OpenBundles(), this);
    m_file = nullptr;
    // With no places left, AssetNames and Place loop over nothing and don't touch the missing
    // file.
    m_loaded.clear();
}

std::vector<std::string> Bundle::AssetNames() const
{
    std::vector<std::string> names;
    for (std::size_t i = 0; i < m_loaded.size(); ++i)
        names.push_back(m_file->Entries()[i].name);
    return names;
}

std::optional<std::size_t> Bundle::Place(std::string_view name) const
{
    for (std::size_t i = 0; i < m_loaded.size(); ++i) {
        if (m_file->Entries()[i].name == name)
            return i;
    }
    LogFailure(m_file ? m_file->Path() : "that is closed", "there is no asset " + std::string(name));
    return std::nullopt;
}

AssetRef<Asset> Bundle::Load(std::string_view name)
{
    std::optional<std::size_t> place = Place(name);
    if (!place)
        return nullptr;
    // While an asset lives, its name leads to the same object. Once it has ended, it is read and
    // made anew.
    if (Asset* loaded = m_loaded[*place].Get())
        return loaded;
    try {
        return Make(*place, m_file->Read(m_file->Entries()[*place]));
    } catch (const std::exception& exception) {
        LogFailure(m_file->Path(), exception.what());
        return nullptr;
    }
}

Bundle::Loading Bundle::LoadAsync(std::string_view name)
{
    Loading request;
    std::optional<std::size_t> place = Place(name);
    // An unknown name, or an asset that is already there, finishes the request before it is
    // returned.
    if (!place || m_loaded[*place]) {
        request.Finish(place ? m_loaded[*place].Get() : nullptr);
        return request;
    }
    // The worker holds the file itself and the part holds the bundle, so both outlast a Close or
    // the caller's last reference.
    ReadAside(
        m_file->Path(), [file = m_file, place] { return file->Read(file->Entries()[*place]); },
        [request, bundle = shared_from_this(), place](const BundleFile::Data& value) {
            // Stays null if the bundle was closed in the meantime or the reading failed.
            AssetRef<Asset> asset;
            if (bundle->m_file && value.owner)
                asset = bundle->Make(*place, value);
            request.Finish(asset);
        });
    return request;
}

AssetRef<Asset> Bundle::Make(std::size_t place, const BundleFile::Data& value)
{
    // Two requests for one asset may both have read it before either is made; the second gets the
    // object of the first.
    if (Asset* loaded = m_loaded[place].Get())
        return loaded;
    // A hold of its own, as `entry` refers into the file and m_file would be let go by a Close
    // during the making.
    std::shared_ptr<const BundleFile> file = m_file;
    const BundleFile::Entry& entry = file->Entries()[place];
    try {
        // Inside the try, so going too deep costs just the asset at that depth, which the one
        // referring to it receives as null.
        ReferenceDepth deeper;
        const std::string& className = file->Names()[entry.className];
        const ClassInfo* type = Registry::Instance().Find(className);
        // An unknown class, one that isn't counted and one that New makes nothing of all end in
        // the exception below.
        void* made = type && type->Held() == Ownership::Counted ? type->New() : nullptr;
        if (!made)
            throw std::runtime_error("no asset can be made of the class " + className);
        AssetRef<Asset> asset = static_cast<Asset*>(made);
        asset->SetName(std::filesystem::path(entry.name).stem());   // "stone" out of "stone.png"
        // Before its fields are set, as it may be referred to by what it refers to.
        m_loaded[place] = asset.Get();

        // An empty path means this bundle. Others are looked for among the open ones first, then
        // through Resources. If A refers to B and B back to A, this second Load of A finds it in
        // m_loaded, still unfinished, and the circle closes.
        StoredValues::Finder find = [&](std::string_view path, std::string_view name) -> AssetRef<Asset> {
            Bundle* bundle = path.empty() ? this : Find(path);
            if (!bundle)
                bundle = Resources::FindBundle(path);
            return bundle ? bundle->Load(name) : nullptr;
        };
        StoredValues values(value.bytes, file->Names(), find);
        if (auto* source = dynamic_cast<Template*>(asset.Get())) {
            source->Build(values, 1);
        } else {
            // A field the class doesn't have is logged, but the asset is still used.
            std::string unknown = SetFields(*type, asset.Get(), values, 1);
            if (!unknown.empty())
                LogFailure(file->Path(), "asset " + entry.name + ": there is no field " + unknown);
        }
        type->AfterLoad(asset.Get());
        // Last, so that an asset whose making raised an exception never enters the library.
        AssetLibrary::Hold(asset);
        return asset;
    } catch (const std::exception& exception) {
        LogFailure(file->Path(), "asset " + entry.name + ": " + exception.what());
        return nullptr;
    }
}

void Bundle::RunLoads()
{
    ReadParts& waiting = WaitingParts();
    // In this mode a frame waits for all outstanding readings and runs every part, whatever the
    // time.
    const bool takesAll = Time::IsFollowingFrames();
    auto end = std::chrono::steady_clock::now() + loadTimePerFrame;
    do {
        std::function<void()> part;
        {
            std::unique_lock lock(waiting.mutex);
            // Otherwise the condition holds at once and nothing is waited for.
            waiting.arrived.wait(lock, [&] { return !takesAll || waiting.reading == 0; });
            if (waiting.parts.empty())
                return;
            part = std::move(waiting.parts.front());
            waiting.parts.pop_front();
        }
        // Run without the lock, as a part may start another load, which locks the same mutex. The
        // test comes after it, so each frame gets at least one waiting part done.
        part();
    } while (takesAll || std::chrono::steady_clock::now() < end);
}

}   // namespace engine
