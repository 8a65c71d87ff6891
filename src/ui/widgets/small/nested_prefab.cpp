#include "ui/widgets/small/nested_prefab.h"

#include "engine/files/text.h"

namespace ui {

void NestedPrefab::Describe(ClassRecord<NestedPrefab>& c)
{
    c.Name("NestedPrefab", "OzmicAssist.NestedPrefab");
    c.Field("prefab", &NestedPrefab::prefab);
    c.Field("generated", &NestedPrefab::m_isGenerated).Hidden();
    c.Field("instance", &NestedPrefab::m_instance).Hidden();
    c.Method("Generate", &NestedPrefab::Generate);
    c.Method("Clear", &NestedPrefab::Clear);
}

void NestedPrefab::Created()
{
    if (!m_isGenerated)
        Generate();
}

void NestedPrefab::Generate()
{
    const Handle<NestedPrefab> self = this;
    Clear();
    m_isGenerated = true;
    if (!self || !prefab)
        return;
    const std::string name = LowerCase(prefab->Name());
    m_instance = &Instantiate(*prefab, &Object());
    if (m_instance)
        m_instance->SetName(name);
}

void NestedPrefab::Clear()
{
    m_isGenerated = false;
    DestroyNow(std::exchange(m_instance, nullptr).Get());
}

}   // namespace ui
