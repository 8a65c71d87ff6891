#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/graphics/graphic.h"

namespace engine {

/// The enabled graphics below a root canvas in the order of drawing, each with the group, the mask and the batch that
/// it belongs to. Private to this module.
///
/// The hierarchy is walked only after MarkOrder, which everything in the list calls before it ends; until the next
/// Update the pointers in here are not followed. Otherwise an Update compares a few numbers for each graphic, and
/// writes those that differ into their batch. Vertices, clips and hit boxes lie in the root canvas's space.
class DisplayList
{
public:
    struct Candidate
    {
        /// Camera depth and number, sorting order, canvas, batch, place in the list: the greatest is drawn last.
        std::tuple<float, std::uint32_t, int, std::uint32_t, std::size_t, std::size_t> order;
        GraphicHit hit;
    };

    explicit DisplayList(Canvas& root);
    ~DisplayList();

    void MarkOrder() { m_isOrderMarked = true; }
    void Update();
    /// Appends the graphics whose boxes hold the point.
    void FindCandidates(Vector2 screenPoint, std::vector<Candidate>& candidates) const;

private:
    class Batch;

    /// What an object inherits; the numbers index the lists below, where 0 is the root's own.
    struct Context
    {
        std::uint32_t batch = 0;
        std::uint32_t group = 0;
        std::uint32_t mask = 0;
        bool takesHits = false;
    };
    struct Entry
    {
        Graphic* graphic;
        const Transform* transform;
        Context context;
        std::uint32_t version = 0;   // the transform's, when it was last looked at
        bool isShown = false;
        bool isNew = true;
    };
    struct Group
    {
        const CanvasGroup* group;
        std::uint32_t parent;
        float alpha = 1;
        bool hasChanged = false;
    };
    struct Mask
    {
        const RectMask* mask;
        std::uint32_t parent;
        std::optional<Box2> clip;
        bool hasChanged = false;
    };

    /// Returns the batch in which its later siblings go on.
    std::uint32_t Walk(GameObject& object, Context context);
    std::uint32_t AddBatch(int sortingOrder, int layer);
    void UpdateGroupsAndMasks();
    void UpdateEntry(std::size_t index);
    /// From the entry's space into the canvas's.
    Matrix MatrixOf(const Entry& entry) const;
    bool Write(const Entry& entry, Matrix matrix);
    void Refill(std::uint32_t batch);

    Canvas& m_root;
    Matrix m_fromWorld;
    float m_scaleFactor = 1;
    Vector2 m_corner;   // the canvas's lower left
    bool m_isOrderMarked = true;
    std::vector<Entry> m_entries;
    std::vector<Box2> m_hitBoxes;   // of the entries, clipped
    std::vector<std::pair<const Canvas*, int>> m_canvases;   // each with its layer at the last walk
    std::vector<Group> m_groups;
    std::vector<Mask> m_masks;
    std::vector<std::unique_ptr<Batch>> m_batches;
    std::size_t m_batchCount = 0;
};

}   // namespace engine
