#pragma once

#include "engine/assets/template.h"

namespace ui {

using namespace engine;

/// A template inside a template: when it is created, it puts a copy of `prefab` below its object.
class NestedPrefab final : public Component
{
public:
    static void Describe(ClassRecord<NestedPrefab>& c);

    StoredObject prefab;

    /// Replaces the copy, which has the template's name in lower case.
    void Generate();
    void Clear();

private:
    void Created() override;

    // Copied with the object, which brings the instance along.
    bool m_isGenerated = false;
    Handle<GameObject> m_instance;
};

}   // namespace ui
