#pragma once

#include "engine/core/scene/game_object.h"

namespace grid {

using namespace engine;

/// Objects and materials that end with the grid at the latest. It keeps none of them alive.
class DisposalManager
{
public:
    void MarkForDisposal(EngineObject* object)
    {
        if (m_objects.size() == m_objects.capacity())
            std::erase(m_objects, nullptr);
        if (object)
            m_objects.emplace_back(object);
    }

    void DisposeAll()
    {
        for (const Handle<EngineObject>& object : std::exchange(m_objects, {}))
            DestroyNow(object.Get());
    }

private:
    std::vector<Handle<EngineObject>> m_objects;
};

}   // namespace grid
