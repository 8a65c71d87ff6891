/*
 * Keeps a pool of template copies that grows on demand and never shrinks. SetCount fills missing
 * slots, orders the copies behind the template and switches on the first `count`: going from 5 to
 * 2 leaves three switched off, and going back to 4 uses two of them again.
 */
#include "ui/controls/toolkit/ui_gmo_cache.h"

#include "ui/controls/toolkit/copy_count.h"

namespace ui {

void UIGmoCache::Describe(ClassRecord<UIGmoCache>& c)
{
    c.Field("parent", &UIGmoCache::parent);
    c.Field("prefab", &UIGmoCache::prefab);
    c.Computed("count", &UIGmoCache::m_count, &UIGmoCache::SetCount);
    c.Method("GetByIndex", &UIGmoCache::GetByIndex);
}

void UIGmoCache::Created()
{
    if (prefab)
        prefab->SetActive(false);
}

void UIGmoCache::SetCount(int count)
{
    CheckCopyCount("UIGmoCache.count", count);
    if (count > 0 && !prefab)
        throw std::invalid_argument("UIGmoCache.count: there is no prefab to copy");
    // Copies placed inside the template would themselves be copied with the next one.
    if (count > 0 && parent && (parent == prefab || parent->Transform().IsChildOf(prefab->Transform())))
        throw std::invalid_argument("UIGmoCache.parent: an object outside the prefab expected");
    m_count = std::max(count, 0);
    m_caches.resize(std::max<std::size_t>(m_caches.size(), m_count));
    for (int i = 0; !IsDestroyed() && i < std::ssize(m_caches); ++i) {
        // A copy destroyed by others is replaced only when its slot is shown again.
        if (!m_caches[i] && i < m_count && prefab) {
            const Handle<GameObject> copy = &Instantiate(*prefab, parent.Get());
            m_caches[i] = copy;
            if (copy) {
                copy->Transform().SetLocalPosition({});
                copy->Transform().SetLocalRotation(Quaternion::Identity());
            }
        }
        // A template at sibling index 2 gets its copies at 3, 4, 5 and so on.
        if (m_caches[i] && prefab)
            m_caches[i]->Transform().SetSiblingIndex(prefab->Transform().SiblingIndex() + 1 + i);
        if (m_caches[i])
            m_caches[i]->SetActive(i < m_count);
    }
}

GameObject* UIGmoCache::GetByIndex(int index) const
{
    return index >= 0 && index < m_count ? m_caches[index].Get() : nullptr;
}

}   // namespace ui
