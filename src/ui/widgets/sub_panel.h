#pragma once

#include "engine/core/scene/game_object.h"

namespace ui {

using namespace engine;

/// Holds a panel that was made inside another when that was authored.
class SubPanel final : public Component
{
public:
    static void Describe(ClassRecord<SubPanel>& c)
    {
        c.Field("m_panelGUID", &SubPanel::m_panelGUID).Hidden();
        c.Field("m_generated", &SubPanel::m_generated).Hidden();
        c.Field("m_panelInstance", &SubPanel::m_panelInstance).Hidden();
        c.Method("Clear", &SubPanel::Clear);
    }

    std::string m_panelGUID;   // names the template
    bool m_generated = false;
    Handle<GameObject> m_panelInstance;

    /// Destroys the instance at once.
    void Clear()
    {
        m_generated = false;
        if (GameObject* instance = std::exchange(m_panelInstance, {}).Get())
            DestroyNow(instance);
    }
};

}   // namespace ui
