/*
 * Gathers objects into groups by name and draws each group in Late with one instanced call, from
 * the matrices taken at registration. Registering switches an object's own renderer off, and
 * unregistering switches it on again. Within a group, keys and _matrixs run in parallel, and the
 * keys stay ascending for the binary search.
 */
#include "effects/environment/instancee_render.h"

#include "engine/render/instancing/draw_queue.h"

namespace effects {

void InstanceeRender::Describe(ClassRecord<InstanceeRender>& c)
{
    c.Method("RegisterToInstnceRender", &InstanceeRender::RegisterToInstnceRender);
    c.Method("UnregisterToInstnceRender", &InstanceeRender::UnregisterToInstnceRender);
}

void InstanceeRender::Late(float)
{
    for (const auto& [name, data] : _instancerender) {
        // A group whose last object has left stays in the map with its mesh and material, and is
        // passed over here until its name is registered again.
        if (data._mesh && data._mat && !data._matrixs.empty() && !data._mesh->SubMeshes().empty())
            DrawQueue::Instanced(*data._mesh, 0, *data._mat, data._matrixs, {.castsShadows = false});
    }
}

bool InstanceeRender::RegisterToInstnceRender(GameObject& _obj, int _id)
{
    auto* renderer = _obj.Get<MeshRenderer>();
    if (!renderer || !renderer->SharedMesh() || !renderer->SharedMaterial()) {
        throw std::invalid_argument("RegisterToInstnceRender: a mesh renderer with mesh and material expected on " +
                                    ToText(&_obj));
    }
    const auto [entry, isNew] = _instancerender.try_emplace(_obj.Name());
    InstanceData& data = entry->second;
    if (isNew) {
        data._mesh = renderer->OwnMesh();
        data._mat = renderer->OwnMaterial();
        data._mat->instancing = true;
    }
    const auto place = std::ranges::lower_bound(data.keys, _id);
    if (place != data.keys.end() && *place == _id) {
        throw std::invalid_argument("RegisterToInstnceRender: " + _obj.Name() + " already has the key " +
                                    std::to_string(_id));
    }
    // With keys 2 and 5, the key 3 goes to index 1 in both vectors. The matrix goes first, since
    // inserting into keys makes place invalid.
    data._matrixs.insert(data._matrixs.begin() + (place - data.keys.begin()), _obj.Transform().LocalToWorld());
    data.keys.insert(place, _id);
    renderer->SetEnabled(false);
    return false;
}

bool InstanceeRender::UnregisterToInstnceRender(GameObject& _obj, int _id)
{
    const auto entry = _instancerender.find(_obj.Name());
    if (entry == _instancerender.end())
        return false;
    InstanceData& data = entry->second;
    if (const auto place = std::ranges::lower_bound(data.keys, _id); place != data.keys.end() && *place == _id) {
        // The matrix goes first here too, while place still tells its index.
        data._matrixs.erase(data._matrixs.begin() + (place - data.keys.begin()));
        data.keys.erase(place);
    }
    if (auto* renderer = _obj.Get<MeshRenderer>())
        renderer->SetEnabled(true);
    return true;
}

}   // namespace effects
