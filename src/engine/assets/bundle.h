#pragma once

#include "engine/assets/bundle_file.h"
#include "engine/assets/request.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

/// An open bundle file: makes the assets that are in it, each once as long as it lives.
///
/// References from other bundles are found here while it is open. Assets stay usable when it is closed; loaded out of
/// the same file opened again, they are new ones unless it adopts them. Main thread only.
class Bundle : public std::enable_shared_from_this<Bundle>
{
public:
    using Opening = Request<std::shared_ptr<Bundle>>;
    using Loading = Request<AssetRef<Asset>>;

    // All give none when it is no whole bundle; the log then tells why. The bytes are kept, not copied.
    static std::shared_ptr<Bundle> FromBytes(BundleFile::Data bytes);
    static std::shared_ptr<Bundle> FromBytes(std::string bytes)
    {
        return FromBytes(BundleFile::Data::Of(std::move(bytes)));
    }
    static Opening FromBytesAsync(BundleFile::Data bytes);
    static Opening FromBytesAsync(std::string bytes) { return FromBytesAsync(BundleFile::Data::Of(std::move(bytes))); }
    /// Reads assets from the file as they are loaded.
    static std::shared_ptr<Bundle> FromFile(const std::string& path,
                                            BundleFile::Access access = BundleFile::Access::KeepOpen);

    /// The open bundle that references call by this path, the one opened last if there are several; null for none.
    static Bundle* Find(std::string_view path);

    ~Bundle() { Close(); }
    /// It has no assets any more, whoever still holds it.
    void Close();

    /// In the order of the file.
    std::vector<std::string> AssetNames() const;

    /// None when there is no such asset or it can't be loaded; the log then tells why.
    AssetRef<Asset> Load(std::string_view name);
    /// From here on the file's first asset, which was loaded out of it while it was open before, is this one.
    void Adopt(Asset& asset) { m_loaded.front() = &asset; }
    /// Reads on another thread; a frame makes no more assets than it has time for.
    Loading LoadAsync(std::string_view name);

    /// The part of a frame that makes assets which have been read. While clocks follow the frames, it waits for all.
    static void RunLoads();

private:
    static std::shared_ptr<Bundle> Open(std::shared_ptr<const BundleFile> file);
    /// The asset's place in the file; logs and gives none when there is no such asset.
    std::optional<std::size_t> Place(std::string_view name) const;
    AssetRef<Asset> Make(std::size_t place, const BundleFile::Data& value);

    std::shared_ptr<const BundleFile> m_file;   // null once closed
    std::vector<Handle<Asset>> m_loaded;        // by their places in the file
};

}   // namespace engine
