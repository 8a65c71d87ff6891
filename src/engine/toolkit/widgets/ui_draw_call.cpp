/*
 * Lends draw calls to panels and keeps the returned ones in a pool of inactive objects. Take
 * revives the last pooled one or creates another, and PutBack empties and deactivates it. The pool
 * holds handles, so an entry may have ended while it waited.
 */
#include "engine/toolkit/widgets/ui_draw_call.h"

#include "engine/toolkit/widgets/ui_root.h"

namespace engine {

namespace {

std::vector<Handle<UIDrawCall>>& InactiveDrawCalls()
{
    static auto& pool = *new std::vector<Handle<UIDrawCall>>;
    return pool;
}

}   // namespace

void UIDrawCall::Describe(ClassRecord<UIDrawCall>& c)
{
    c.Property("renderQueue", &UIDrawCall::RenderQueue);
    c.Static("ReleaseInactive", &ReleaseInactive);
    c.StaticProperty("inactiveCount", &InactiveCount);
}

void UIDrawCall::ReleaseInactive(int keep)
{
    // A negative `keep` counts as 0; otherwise the loop would go on with an empty pool and call
    // back() on it.
    while (InactiveCount() > std::max(keep, 0)) {
        UIDrawCall* last = InactiveDrawCalls().back().Get();
        InactiveDrawCalls().pop_back();
        DestroyNow(last ? &last->Object() : nullptr);
    }
}

int UIDrawCall::InactiveCount()
{
    return static_cast<int>(InactiveDrawCalls().size());
}

void UIDrawCall::SetRenderQueue(int queue)
{
    if (std::exchange(m_batch.renderQueue, queue) != queue && particleData)
        particleData->SetRenderQueue(queue);
}

UIDrawCall& UIDrawCall::Take()
{
    // Entries whose draw call has ended are dropped on the way to one that is alive.
    for (auto& pool = InactiveDrawCalls(); !pool.empty();) {
        UIDrawCall* last = pool.back().Get();
        pool.pop_back();
        if (last) {
            last->Object().SetActive(true);
            return *last;
        }
    }
    GameObject& object = GameObject::Create("UIDrawCall");
    object.KeepOverSceneLoads();
    return object.Add<UIDrawCall>();
}

void UIDrawCall::PutBack()
{
    m_batch.Begin();   // lets go of its materials and textures
    // Deactivating leads to Disabled, which resets the view; `isShown` is then false and PlaceFor
    // gives no place.
    Object().SetActive(false);
    InactiveDrawCalls().push_back(this);
}

void UIDrawCall::Destroyed()
{
    std::erase(InactiveDrawCalls(), Handle(this));
    // The pointer is emptied first, so a follower that looks back from its Destroy no longer finds
    // itself here.
    if (const auto follower = std::exchange(particleData, nullptr))
        follower->Destroy();
}

std::optional<Sheet::Place> UIDrawCall::Batch::PlaceFor(const Camera* camera) const
{
    if (!view.isShown || !camera || !UIViewer::Draws(*camera, view.layer))
        return {};
    return Place{.renderQueue = renderQueue};
}

void UIDrawCall::Batch::Draw()
{
    view.clips.Begin();
    DrawWithin(view.scissor);
    view.clips.End();
}

}   // namespace engine
