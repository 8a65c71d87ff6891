/*
 * Fills a placeholder with a copy of another template. Copying may create further placeholders,
 * which copy in turn, so a chain of the copies under way is kept to stop a template that contains
 * itself. A placeholder that was itself copied after being filled carries the flag and makes no
 * second copy.
 */
#include "ui/widgets/small/nested_prefab.h"

#include "engine/files/text.h"

namespace ui {

namespace {

/// Lives while a template is being copied. Throws for one that is being copied already: it would nest without end.
class Nesting
{
public:
    explicit Nesting(const GameObject& source) : m_source(&source), m_outer(s_innermost)
    {
        // If A holds B and B holds A, the second A finds the first one here.
        for (const Nesting* outer = m_outer; outer; outer = outer->m_outer) {
            if (outer->m_source == m_source)
                throw std::logic_error("NestedPrefab: " + source.Name() + " contains itself");
        }
        // Comes last: a constructor that throws runs no destructor, and the chain would keep a
        // dead entry.
        s_innermost = this;
    }
    Nesting(const Nesting&) = delete;
    ~Nesting() { s_innermost = m_outer; }

private:
    inline static const Nesting* s_innermost = nullptr;

    const GameObject* m_source;
    const Nesting* m_outer;
};

}   // namespace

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
    // Destroying the old copy may have run steps that destroyed this component as well.
    if (!self)
        return;
    m_isGenerated = true;
    if (!prefab)
        return;
    const Nesting nesting(*prefab);
    const std::string name = LowerCase(prefab->Name());
    m_instance = &Instantiate(*prefab, &Object());
    if (m_instance)
        m_instance->SetName(name);
}

void NestedPrefab::Clear()
{
    m_isGenerated = false;
    // The field is emptied before the destruction starts.
    DestroyNow(std::exchange(m_instance, nullptr).Get());
}

}   // namespace ui
