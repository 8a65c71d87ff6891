/*
 * Keeps split packaged files on disk as a header file beside a bundle file, and opens bundles from
 * there. IsInCache consults a set of paths in memory before it touches the disk. After a miss,
 * SaveSepFileToCache writes the pair, NoteInCache records the path, and LoadAssetBundleFromSepFile
 * opens the pair or deletes it when that fails. The set has no lock, so it must stay on one
 * thread.
 */
#include "native/bundle_cache.h"

#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "foundation/start_up_object.h"
#include "resources/loading/resource_loader.h"

#include <filesystem>
#include <fstream>
#include <unordered_set>

namespace resources {

namespace {

/// The resource paths that have ever had files in the cache. For all others, the most, the disk isn't asked.
std::unordered_set<std::string>& CachedPaths()
{
    static auto& paths = *[] {
        auto* found = new std::unordered_set<std::string>;
        const std::string& root = ResourceLoader::CachePath();
        RunLogged([&] {
            if (!Folder::Exists(root))
                return;
            // Keys are relative to the root: a file "<root>ui/a" is found as "ui/a", the form in
            // which loads name it. A surplus key costs only a look at the disk, since IsInCache
            // checks the files as well.
            for (const std::string& file : Folder::Files(root, true))
                found->insert(std::filesystem::path(file).lexically_relative(root));
        });
        return found;
    }();
    return paths;
}

// The final name appears only after the whole content is written, so an interrupted write leaves
// no truncated file under it. The stream moves on by `length`.
void WriteByRename(const std::string& path, AFileMemoryStream& stream, int length)
{
    const std::string temporary = path + ".tmp";
    try {
        ResourceLoader::WriteStreamToFile(temporary, stream, length);
        std::filesystem::rename(temporary, path);
    } catch (const std::exception&) {
        // On a full disk it would hold the last free bytes.
        RunLogged([&] { File::Delete(temporary); });
        throw;
    }
}

}   // namespace

// The folder is chosen once: a first call while StartUpObject::component is null settles on the
// persistent folder for good.
const std::string& ResourceLoader::CachePath()
{
    using namespace foundation;
    static const std::string& m_CachePath = *new std::string(
        (StartUpObject::component ? EntryPointParam::AssetsPath() : AppFolders::Instance().persistent) + "/cache/");
    return m_CachePath;
}

std::string ResourceLoader::GetCacheFileAbsPath(const std::string& srcpath)
{
    // Checked before the path is joined to the root. AsyncLoad::Examine makes this call before
    // anything is written, and its caller turns the exception into a failed load.
    if (!IsSafePath(srcpath))
        throw std::invalid_argument("bundle cache: a path below the cache expected, found " + srcpath);
    return native::BundleCachePair(CachePath(), srcpath).bundle;
}

bool ResourceLoader::IsInCache(const std::string& path)
{
    if (!CachedPaths().contains(path))
        return false;
    const native::BundleCachePair pair(CachePath(), path);
    return File::Exists(pair.bundle) && File::Exists(pair.header);   // a patch may have deleted them
}

void ResourceLoader::NoteInCache(const std::string& path)
{
    CachedPaths().insert(path);
}

bool ResourceLoader::SaveSepFileToCache(const FileStream& stream, const std::string& sepFilePath,
                                        const std::string& depFilePath, HeaderPtr& bh)
{
    // Cleared first, so that a null stream or a damaged header doesn't leave the caller with an
    // earlier header.
    bh = nullptr;
    if (!stream)
        return false;
    const int start = stream->Position();
    bh = ReadHeader(*stream);
    if (!bh->Has(BundleOption::SepFile))
        return false;

    // ReadHeader has moved the position to the bundle: with a start of 0 and a position of 120 in
    // a file of 1000 bytes, 120 go to the header file and 880 to the bundle file.
    const int headerLength = stream->Position() - start;
    Folder::Create(std::filesystem::path(sepFilePath).parent_path());
    // Both old files go before either new one is written. A split that breaks off then can't pair
    // a new header with an old bundle, and IsInCache wants both.
    File::Delete(sepFilePath);
    File::Delete(depFilePath);
    stream->SetPosition(start);
    WriteByRename(depFilePath, *stream, headerLength);
    WriteByRename(sepFilePath, *stream, stream->Length() - stream->Position());
    return true;
}

void ResourceLoader::WriteStreamToFile(const std::string& filePath, AFileMemoryStream& stream, int length)
{
    // The write below copies straight from memory and checks no bounds, so the length must fit
    // what is left.
    if (length < 0 || length > stream.Length() - stream.Position())
        throw std::runtime_error("some thing is wrong");
    std::ofstream file(filePath, std::ios::binary);
    file.write(stream.Rest().data(), length);
    // Closing flushes the buffer, and a full disk may show only then; hence the test comes after
    // it.
    file.close();
    if (!file)
        throw std::system_error(errno, std::generic_category(), "can't write " + filePath);
    stream.SetPosition(stream.Position() + length);
}

void ResourceLoader::LoadAssetBundleFromSepFile(const std::string& path, const std::string& depFilePath,
                                                const BundleCallback& onFinish)
{
    auto header = std::make_shared<ECAssetBundleHeader>();
    try {
        const std::string bytes = File::ReadAll(depFilePath);
        std::string_view stream = bytes;
        header->Load(stream);
    } catch (const std::exception& exception) {
        Log::Warning("LoadAssetBundleFromSepFile failed to read header from " + depFilePath + ": " + exception.what());
        header = nullptr;
    }
    // A damaged header leaves the bundle null too, so one test covers both failures.
    BundlePtr bundle = header ? Bundle::FromFile(path) : nullptr;
    // Before the callback, which may try again.
    if (!bundle) {
        RunLogged([&] {
            File::Delete(path);
            File::Delete(depFilePath);
        });
    }
    onFinish(std::move(bundle), header, header != nullptr);
}

}   // namespace resources
