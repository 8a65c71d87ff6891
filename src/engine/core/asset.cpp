#include "engine/core/asset.h"

#include "engine/core/jobs/threads.h"

namespace engine {

void Asset::Destroy()
{
    if (IsDestroyed())
        return;
    MarkDestroyed();
    Release();
}

void Asset::Drop()
{
    assert(MainThread::IsCurrent() && m_holders > 0);
    if (--m_holders > 0)
        return;
    // Held once more meanwhile, so that a holder that Release makes and drops does not end the asset twice.
    m_holders = 1;
    Destroy();
    delete this;
}

}   // namespace engine
