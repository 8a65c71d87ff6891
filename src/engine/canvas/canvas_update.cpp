/*
 * Fits the root canvases, serves the marks for layouts and meshes in rounds, and brings the
 * display lists up to date. Marked meshes gather in a static list until a run takes them. Between
 * runs m_hasMoved records that places or order have changed; Raycast then updates them before it
 * searches the lists, and UpdateLists clears the flag.
 */
#include "engine/canvas/canvas_update.h"

#include "engine/canvas/display_list.h"
#include "engine/core/log.h"

namespace engine {

namespace {

std::vector<Handle<Graphic>>& MarkedMeshes()
{
    static auto& graphics = *new std::vector<Handle<Graphic>>;
    return graphics;
}

void FitCanvases()
{
    for (Canvas* canvas : CanvasUpdate::Canvases())
        canvas->Fit();
}

}   // namespace

std::vector<Canvas*>& CanvasUpdate::Canvases()
{
    static auto& canvases = *new std::vector<Canvas*>;
    return canvases;
}

void CanvasUpdate::MarkMesh(Graphic& graphic)
{
    MarkedMeshes().push_back(&graphic);
}

void CanvasUpdate::Run()
{
    constexpr int mostRounds = 8;
    static bool isRunning = false;
    if (std::exchange(isRunning, true))
        return;
    FitCanvases();
    for (int round = 0; round < mostRounds && (Layout::HasMarks() || !MarkedMeshes().empty()); ++round) {
        Layout::RebuildMarked();
        // Meshes wait for a round that leaves no layout marked, since sizes may still change. The
        // eighth builds them regardless, so layouts that keep setting marks can't hold them up.
        if (!Layout::HasMarks() || round == mostRounds - 1)
            RebuildMeshes();
    }
    UpdateLists();
    isRunning = false;
}

void CanvasUpdate::RebuildMeshes()
{
    static auto& due = *new std::vector<Handle<Graphic>>;
    // Swapped out first: a Rebuild that marks a graphic adds to the other vector, for a later
    // round, and leaves this loop intact.
    due.swap(MarkedMeshes());
    for (const Handle<Graphic>& graphic : due) {
        if (graphic)
            RunLogged([&] { graphic->Rebuild(); });
    }
    due.clear();
}

void CanvasUpdate::UpdatePlaces()
{
    FitCanvases();
    UpdateLists();
}

void CanvasUpdate::UpdateLists()
{
    for (Canvas* canvas : Canvases()) {
        // Only a root keeps a list; one that has come below another canvas loses it here.
        if (Canvas::RootAbove(canvas->Object()) != canvas) {
            canvas->m_list.reset();
            continue;
        }
        if (!canvas->m_list)
            canvas->m_list = std::make_unique<DisplayList>(*canvas);
        canvas->m_list->Update();
    }
    m_hasMoved = false;
}

void CanvasUpdate::Raycast(Vector2 screenPoint, std::vector<GraphicHit>& hits, std::size_t most)
{
    if (m_hasMoved)
        UpdatePlaces();
    // A graphic's own test may log, and whoever hears that may do anything, also ask for hits.
    static auto& spare = *new std::vector<DisplayList::Candidate>;
    std::vector<DisplayList::Candidate> candidates = std::move(spare);
    candidates.clear();
    for (Canvas* canvas : Canvases()) {
        if (canvas->m_list)
            canvas->m_list->FindCandidates(screenPoint, candidates);
    }
    std::ranges::sort(candidates, std::greater(), &DisplayList::Candidate::order);
    for (std::size_t i = 0; i < candidates.size() && most > 0; ++i) {
        const auto& [graphic, camera] = candidates[i].hit;
        // The handle is tested at its turn, as the test of an earlier graphic may have destroyed
        // this one.
        if (graphic && graphic->IsHitBy(screenPoint, camera.Get())) {
            hits.push_back(candidates[i].hit);
            --most;
        }
    }
    spare = std::move(candidates);
}

}   // namespace engine
