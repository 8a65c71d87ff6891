#pragma once

#include "engine/core/scene/game_object.h"

namespace ui {

using namespace engine;

/// Shows `count` copies of a template, behind it among their siblings. Copies beyond that are kept, switched off.
class UIGmoCache final : public Component
{
public:
    static void Describe(ClassRecord<UIGmoCache>& c);

    Handle<GameObject> parent;   // of the copies
    Handle<GameObject> prefab;   // switched off when this is created

    void SetCount(int count);
    /// Null unless it is shown.
    GameObject* GetByIndex(int index) const;

private:
    void Created() override;

    int m_count = 0;
    std::vector<Handle<GameObject>> m_caches;
};

}   // namespace ui
