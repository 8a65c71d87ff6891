#pragma once

#include "engine/core/engine_object.h"

#include <utility>

namespace engine {

class ObjectRef;

/// Base of everything that is loaded from a file or made for drawing and sound: textures, meshes, materials,
/// templates, clips.
///
/// An asset lives as long as an AssetRef holds it. What came out of a bundle is held by the asset library too, until a
/// sweep finds that nobody else does; what code makes has no such holder and ends with its last one.
/// Main thread only.
class Asset : public EngineObject
{
public:
    /// Ends the asset at once, whoever still holds it: every holder then reads as none.
    void Destroy();

    int HolderCount() const { return m_holders; }

    /// What scripts and files mean when they pass this asset where another class is wanted; null for nothing.
    virtual const ObjectRef* StandIn(const ClassInfo& /*wanted*/) const { return nullptr; }

protected:
    ~Asset() override = default;
    /// Frees what the asset occupies; called once.
    virtual void Release() {}

private:
    template <class T>
    friend class AssetRef;

    void Hold() { ++m_holders; }
    void Drop();

    int m_holders = 0;
};

/// A counted holder of an asset; reads as none when the asset was destroyed.
template <class T>
class AssetRef
{
public:
    AssetRef() = default;
    AssetRef(std::nullptr_t) {}
    AssetRef(T* asset) : m_asset(asset) { Hold(); }
    AssetRef(const AssetRef& other) : m_asset(other.m_asset) { Hold(); }
    AssetRef(AssetRef&& other) noexcept : m_asset(std::exchange(other.m_asset, nullptr)) {}
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    AssetRef(const AssetRef<U>& other) : m_asset(other.m_asset) { Hold(); }
    ~AssetRef() { Drop(); }

    AssetRef& operator=(AssetRef other) noexcept
    {
        std::swap(m_asset, other.m_asset);
        return *this;
    }

    T* Get() const { return m_asset && !m_asset->IsDestroyed() ? m_asset : nullptr; }
    T* operator->() const
    {
        assert(m_asset);
        return m_asset;
    }
    T& operator*() const
    {
        assert(m_asset);
        return *m_asset;
    }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const AssetRef& a, const AssetRef& b) { return a.m_asset == b.m_asset; }
    friend bool operator==(const AssetRef& a, std::nullptr_t) { return !a; }

private:
    template <class U>
    friend class AssetRef;

    void Hold()
    {
        if (m_asset)
            static_cast<Asset*>(m_asset)->Hold();
    }
    void Drop()
    {
        if (m_asset)
            static_cast<Asset*>(m_asset)->Drop();
    }

    T* m_asset = nullptr;
};

}   // namespace engine
