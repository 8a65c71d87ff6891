/*
 * Works off, in one run, what the widgets, panels and roots have marked since the last one. The
 * marks gather in a single state behind Toolkit(): enabled roots and panels as raw pointers, which
 * must be removed before the object ends, and waiting rectangles and orphans as handles, which may
 * outlive it. Run takes them in a fixed order, since a widget needs its panel and its final
 * rectangle before the panel writes vertices. Listeners for hierarchy and glyph cache changes feed
 * further marks in between.
 */
#include "engine/toolkit/widgets/toolkit_update.h"

#include "engine/core/log.h"
#include "engine/core/scene/hierarchy.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/text/glyph_cache.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

namespace {

constexpr int firstToolkitQueue = 3000;

struct ToolkitState
{
    // The enabled ones.
    std::vector<UIRoot*> roots;
    std::vector<UIPanel*> panels;

    std::vector<Handle<UIPanel>> drawnPanels;   // kept for its memory
    std::vector<Handle<UIRect>> updated;
    std::vector<Handle<UIWidget>> orphans;
    std::pair<int, int> screenSize;
    std::uint32_t pass = 0;
    std::uint32_t glyphPageStamp = 0;
    bool haveSourcesChanged = false;
    bool isListening = false;
    bool isRunning = false;
};

ToolkitState& Toolkit()
{
    // Never deleted, so components that end while the program exits can still reach it.
    static auto& state = *new ToolkitState;
    return state;
}

}   // namespace

void ToolkitUpdate::Run()
{
    ToolkitState& state = Toolkit();
    // A call from inside a running update finds the flag set and returns, so the lists below are
    // not walked twice at once.
    if (std::exchange(state.isRunning, true))
        return;
    RunLogged([&] {
        const bool isResized = FitRoots();
        // By index, with the size read anew in each round: orphans that CreatePanel appends are
        // served too, and a reallocation does no harm.
        for (std::size_t i = 0; i < state.orphans.size(); ++i) {
            if (UIWidget* widget = state.orphans[i].Get(); widget && widget->IsActiveAndEnabled())
                widget->CreatePanel();
        }
        state.orphans.clear();
        UpdateRects();
        // Listeners hear of the new size when the rectangles already follow it, but before the
        // panels write their draw calls.
        if (isResized)
            RunLogged(UIRoot::ScreenResized());
        UpdatePanels();
    });
    state.isRunning = false;
}

bool ToolkitUpdate::FitRoots()
{
    ToolkitState& state = Toolkit();
    for (UIRoot* root : state.roots)
        root->Fit();
    const std::pair size(Screen::Width(), Screen::Height());
    const std::pair before = std::exchange(state.screenSize, size);
    // (0, 0) is the state before the first run, so going from there to 1280x720 is no resize,
    // while 1280x720 to 1920x1080 is one.
    if (before == size || before == std::pair(0, 0))
        return false;
    NoteSourceChange();   // crisp labels take another size of glyphs
    if (!state.panels.empty())
        Scene::VisitComponents(ClassOf<UIRect>(), [](Component& rect) { static_cast<UIRect&>(rect).AskForUpdates(); });
    return true;
}

void ToolkitUpdate::UpdateRects()
{
    std::vector<Handle<UIRect>>& updated = Toolkit().updated;
    const std::uint32_t pass = NewPass();
    std::size_t kept = 0;
    for (std::size_t i = 0; i < updated.size(); ++i) {   // an update may add others
        // Those that want another update move to the front. Of A, B and C with B finished, C lands
        // in slot 1 and the list shrinks to two. `kept` never passes `i`, so no unread entry is
        // overwritten.
        if (UIRect* rect = updated[i].Get(); rect && rect->RunUpdate(pass))
            updated[kept++] = updated[i];
    }
    updated.resize(kept);
}

void ToolkitUpdate::UpdatePanels()
{
    ToolkitState& state = Toolkit();
    auto isBefore = [](const UIPanel* a, const UIPanel* b) { return a->IsDrawnBefore(*b); };
    if (!std::ranges::is_sorted(state.panels, isBefore))
        std::ranges::sort(state.panels, isBefore);
    // A copy in handles, because an update may disable or destroy panels, and Remove would then
    // change `panels` during the loop.
    state.drawnPanels.assign(state.panels.begin(), state.panels.end());
    // Cleared before the panels run, so a change noted meanwhile is kept for the next run.
    const bool checkSources = std::exchange(state.haveSourcesChanged, false);
    int renderQueue = firstToolkitQueue;
    for (const Handle<UIPanel>& panel : state.drawnPanels) {
        if (panel && panel->IsActiveAndEnabled())
            panel->UpdateDrawCalls(renderQueue, checkSources);
    }
}

void ToolkitUpdate::NoteSourceChange()
{
    Toolkit().haveSourcesChanged = true;
}

std::uint32_t ToolkitUpdate::GlyphPageStamp()
{
    return Toolkit().glyphPageStamp;
}

std::uint32_t ToolkitUpdate::NewPass()
{
    return ++Toolkit().pass;
}

void ToolkitUpdate::Add(UIRoot& root)
{
    Toolkit().roots.push_back(&root);
}

void ToolkitUpdate::Remove(UIRoot& root)
{
    std::erase(Toolkit().roots, &root);
}

void ToolkitUpdate::Add(UIPanel& panel)
{
    Toolkit().panels.push_back(&panel);
    // The first panel registers both listeners, and they stay for good.
    if (std::exchange(Toolkit().isListening, true))
        return;
    HierarchyChanged().Add(FollowHierarchy);
    GlyphCache::Rebuilt().Add([] {
        ++Toolkit().glyphPageStamp;
        NoteSourceChange();
    });
}

void ToolkitUpdate::Remove(UIPanel& panel)
{
    std::erase(Toolkit().panels, &panel);
}

void ToolkitUpdate::AddUpdated(UIRect& rect)
{
    Toolkit().updated.push_back(&rect);
}

void ToolkitUpdate::AddOrphan(UIWidget& widget)
{
    Toolkit().orphans.push_back(&widget);
}

void ToolkitUpdate::MarkTree(GameObject& object)
{
    if (UIPanel* panel = UIPanel::Above(&object))
        return panel->m_content.MarkTree();
    object.VisitInChildren(ClassOf<UIWidget>(), false, [](Component& c) { AddOrphan(static_cast<UIWidget&>(c)); });
}

void ToolkitUpdate::FollowHierarchy(const HierarchyChange& change)
{
    GameObject& moved = change.moved.Object();
    if (!moved.IsActive())
        return;   // its widgets tell their panel when they are enabled
    // The panel that was left has to drop the widgets, and MarkTree then finds them a new one or
    // lists them as orphans. Without a former panel only the one joined, if there is one, collects
    // again.
    UIPanel* left = change.oldParent ? UIPanel::Above(&change.oldParent->Object()) : nullptr;
    if (left) {
        left->m_content.MarkTree();
        MarkTree(moved);
    } else if (UIPanel* joined = UIPanel::Above(&moved)) {
        joined->m_content.MarkTree();
    }
}

}   // namespace engine
