#include "engine/assets/asset_library.h"

#include "engine/assets/template.h"

#include <algorithm>
#include <unordered_map>

// The sweep
// =========
// Every holder of an asset counts. What is left of an asset's count after taking off the library's own hold and those
// of other assets in the library is held from outside. From the assets with such holders all that they refer to is
// reached, and the rest ends, also where its members hold each other in a circle.
//
// An object that refers to an asset several times is counted once, as two fields may show one and the same hold. The
// error is on the safe side: the asset then lasts until that object has ended, and is found by the next pass. So passes
// go on, one a frame, until one finds nothing.
namespace engine {

namespace {

struct Library
{
    std::vector<AssetRef<Asset>> assets;
    std::vector<Request<int>> asked;
    int ended = 0;
};

Library& TheLibrary()
{
    static Library& library = *new Library;
    return library;
}

struct Node
{
    int outside = 0;   // holders other than assets of the library
    bool isReached = false;
    std::vector<std::size_t> refersTo;
};

using Places = std::unordered_map<const void*, std::size_t>;

/// Takes the values of an object's fields and notes the library's assets among them.
class ReferenceFinder final : public Results
{
public:
    explicit ReferenceFinder(const Places& places) : m_places(places) {}

    void Visit(const ClassInfo& type, void* object)
    {
        type.ForEachField([&](const ClassInfo& owner, const Field& field) {
            const Member& getter = owner.Members()[field.getter];
            if (!field.mayHoldAssets || getter.self == Self::None)
                return;
            ValueArguments in(object, {});
            getter.call(getter, in, *this);
        });
    }
    /// What was found since the last time, each once.
    std::vector<std::size_t> Take()
    {
        std::ranges::sort(m_found);
        m_found.erase(std::unique(m_found.begin(), m_found.end()), m_found.end());
        return std::exchange(m_found, {});
    }

    bool Known(const void* identity, const ClassInfo&) override
    {
        auto place = m_places.find(identity);
        if (place != m_places.end())
            m_found.push_back(place->second);
        return true;
    }
    void Object(const ObjectRef& value) override
    {
        if (value.Class()->Held() == Ownership::Value)
            Visit(*value.Class(), value.Get());
    }
    void Nil() override {}
    void Flag(bool) override {}
    void Number(double) override {}
    void Text(std::string_view) override {}
    void Vector(const Vector4&, int) override {}
    void Rectangle(const Rect&) override {}
    void Open(int) override {}
    void Put(int) override {}
    void Put(const char*) override {}

private:
    const Places& m_places;
    std::vector<std::size_t> m_found;
};

void Reach(std::vector<Node>& nodes, std::size_t first)
{
    std::vector<std::size_t> next{first};
    while (!next.empty()) {
        Node& node = nodes[next.back()];
        next.pop_back();
        if (std::exchange(node.isReached, true))
            continue;
        next.insert(next.end(), node.refersTo.begin(), node.refersTo.end());
    }
}

/// Ends an asset that only others of its kind may still hold, and lets go of what it refers to.
void End(Asset& asset)
{
    asset.Class().ForEachField([&](const ClassInfo& owner, const Field& field) {
        if (field.mayHoldAssets && owner.Members()[field.setter].self != Self::None)
            SetField(owner, field, &asset, Value());
    });
    asset.Destroy();
}

int SweepOnce(std::vector<AssetRef<Asset>>& assets)
{
    std::erase_if(assets, [](const AssetRef<Asset>& asset) { return !asset; });

    Places places;
    std::vector<Node> nodes(assets.size());
    for (std::size_t i = 0; i < assets.size(); ++i) {
        places[assets[i].Get()] = i;
        nodes[i].outside = assets[i]->HolderCount() - 1;
    }

    ReferenceFinder finder(places);
    auto visit = [&](Node& node, EngineObject& object) {
        finder.Visit(object.Class(), &object);
        for (std::size_t place : finder.Take()) {
            node.refersTo.push_back(place);
            --nodes[place].outside;
        }
    };
    for (std::size_t i = 0; i < assets.size(); ++i) {
        visit(nodes[i], *assets[i]);
        if (auto* source = dynamic_cast<Template*>(assets[i].Get()))
            source->VisitComponents([&](Component& component) { visit(nodes[i], component); });
    }
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i].outside > 0)
            Reach(nodes, i);
    }

    std::vector<AssetRef<Asset>> kept;
    std::vector<AssetRef<Asset>> unreached;
    for (std::size_t i = 0; i < assets.size(); ++i)
        (nodes[i].isReached ? kept : unreached).push_back(std::move(assets[i]));
    assets = std::move(kept);
    for (const AssetRef<Asset>& asset : unreached)
        End(*asset);
    return static_cast<int>(unreached.size());
}

}   // namespace

void AssetLibrary::Hold(AssetRef<Asset> asset)
{
    TheLibrary().assets.push_back(std::move(asset));
}

int AssetLibrary::Count()
{
    return static_cast<int>(std::ranges::count_if(TheLibrary().assets, [](const auto& asset) { return bool(asset); }));
}

Request<int> AssetLibrary::Sweep()
{
    return TheLibrary().asked.emplace_back();
}

void AssetLibrary::RunSweep()
{
    Library& library = TheLibrary();
    if (library.asked.empty())
        return;
    int ended = SweepOnce(library.assets);
    library.ended += ended;
    if (ended > 0)
        return;
    for (const Request<int>& request : std::exchange(library.asked, {}))
        request.Finish(library.ended);
    library.ended = 0;
}

}   // namespace engine
