/*
 * Flattens the objects below a root canvas into entries in drawing order and keeps their quads in
 * batches up to date. Update walks the hierarchy again when the order was marked or a canvas
 * changed its layer, then settles groups and masks, then the entries that differ, and last refills
 * the batches that asked for it. The walk decides which batch, group and mask an entry uses, by
 * index. FindCandidates reads the hit boxes that the last Update left, so it answers for that
 * state.
 */
#include "engine/canvas/display_list.h"

namespace engine {

/// Of the root, or of a nested canvas with an order of its own.
class DisplayList::Batch final : public QuadBatch
{
public:
    Batch(const Canvas& root, std::size_t number) : m_root(root), m_number(number) {}

    std::optional<Place> PlaceFor(const Camera* camera) const override
    {
        // Without a camera the layer isn't tested.
        if (camera != m_root.m_camera.Get() || (camera && !(camera->layerMask >> layer & 1)))
            return {};
        // The canvas's number fills the upper 32 bits and the batch's the lower, so the batches of
        // one canvas have consecutive numbers in the order of the walk.
        return Place{.sortingOrder = sortingOrder,
                     .distance = Canvas::PlaneDistance,
                     .sequence = std::uint64_t(m_root.InstanceId()) << 32 | m_number};
    }

    int sortingOrder = 0;
    int layer = 0;   // of the nearest canvas above its graphics
    bool needsRefill = true;

private:
    Matrix ToWorld() const override { return m_root.Transform().LocalToWorld(); }

    const Canvas& m_root;
    std::size_t m_number;
};

DisplayList::DisplayList(Canvas& root) : m_root(root) {}

DisplayList::~DisplayList() = default;

std::uint32_t DisplayList::AddBatch(int sortingOrder, int layer)
{
    // Batches of an earlier walk are used again, so m_batches may be longer than m_batchCount
    // until Update trims it. A reused one still has its former contents, hence the refill.
    if (m_batchCount == m_batches.size())
        m_batches.push_back(std::make_unique<Batch>(m_root, m_batchCount));
    m_batches[m_batchCount]->sortingOrder = sortingOrder;
    m_batches[m_batchCount]->layer = layer;
    m_batches[m_batchCount]->needsRefill = true;
    return static_cast<std::uint32_t>(m_batchCount++);
}

// Goes depth first, an object before its children. The context is passed by value, so what an
// object sets reaches its descendants but not its siblings; only the batch is handed on, through
// the return value.
std::uint32_t DisplayList::Walk(GameObject& object, Context context)
{
    const std::uint32_t outer = context.batch;
    bool sortsApart = false, showsApart = false;
    const RectMask* mask = nullptr;
    // Settles the whole context before a graphic is listed, so the order of components on an
    // object doesn't matter. A disabled canvas leaves out its object and everything below.
    for (const Component* component : object.Components()) {
        const ClassInfo* type = &component->Class();
        if (type == &ClassOf<Canvas>() && !component->IsDestroyed()) {
            const auto* canvas = static_cast<const Canvas*>(component);
            if (!canvas->IsEnabled())
                return outer;
            m_canvases.emplace_back(canvas, object.Layer());
            sortsApart = canvas == &m_root || canvas->m_overrideSorting;
            // A nested canvas that was given no layer shows with the one around it.
            const int layer = canvas == &m_root || object.Layer() != 0 ? object.Layer() : m_batches[outer]->layer;
            showsApart = !sortsApart && layer != m_batches[outer]->layer;
            if (sortsApart) {
                context.batch = AddBatch(canvas->m_sortingOrder, layer);
                // Masks further out don't clip a canvas that sorts apart. Its group stays, so it
                // still fades with its surroundings.
                context.mask = 0;
            } else if (showsApart) {
                context.batch = AddBatch(m_batches[outer]->sortingOrder, layer);
            }
        } else if (type == &ClassOf<GraphicRaycaster>()) {
            context.takesHits = component->IsEnabled();
        } else if (type == &ClassOf<CanvasGroup>() && component->IsEnabled()) {
            m_groups.push_back({static_cast<const CanvasGroup*>(component), context.group});
            context.group = static_cast<std::uint32_t>(m_groups.size() - 1);
        } else if (type == &ClassOf<RectMask>() && component->IsEnabled()) {
            mask = static_cast<const RectMask*>(component);
        }
    }
    for (Component* component : object.Components()) {
        if (component->IsEnabled() && component->Class().IsA(ClassOf<Graphic>()))
            m_entries.push_back({static_cast<Graphic*>(component), &object.Transform(), context});
    }
    // Set only after the object's own graphics are listed: a mask clips what is below it, not its
    // own object.
    if (mask) {
        m_masks.push_back({mask, context.mask});
        context.mask = static_cast<std::uint32_t>(m_masks.size() - 1);
    }
    for (Transform* child : object.Transform().Children()) {
        if (child->Object().IsActive())
            context.batch = Walk(child->Object(), context);
    }
    // If the outer batch is 0 and this canvas got 1, the later siblings need a 2, since going on
    // in 0 would put them beneath it.
    if (showsApart)
        return AddBatch(m_batches[outer]->sortingOrder, m_batches[outer]->layer);   // what follows lies on top of it
    return sortsApart ? outer : context.batch;
}

void DisplayList::Update()
{
    const auto hasNewLayer = [](const auto& entry) { return entry.first->Object().Layer() != entry.second; };
    // The mark is tested first: while it is set, the pointers in m_canvases may be stale and must
    // not be followed.
    if (std::exchange(m_isOrderMarked, false) || std::ranges::any_of(m_canvases, hasNewLayer)) {
        m_canvases.clear();
        m_entries.clear();
        // Index 0 means no group and no mask: an alpha of 1 and no clip.
        m_groups.assign(1, {});
        m_masks.assign(1, {});
        m_batchCount = 0;
        Walk(m_root.Object(), {});
        m_batches.resize(m_batchCount);
        m_hitBoxes.resize(m_entries.size());
    }
    m_fromWorld = m_root.Transform().WorldToLocal();
    m_scaleFactor = m_root.m_scaleFactor;
    const Vector2 corner = Box2::Of(m_root.GetRectTransform().LocalRect()).min;
    if (!Identical(std::exchange(m_corner, corner), corner)) {
        for (const Entry& entry : m_entries)
            entry.graphic->m_drawn.hasChanged = true;   // the screen's pixels lie elsewhere
    }
    // Must come before the entries, which read the alphas, the clips and their hasChanged flags.
    UpdateGroupsAndMasks();
    for (std::size_t i = 0; i < m_entries.size(); ++i) {
        const Entry& entry = m_entries[i];
        if (entry.isNew || entry.version != entry.transform->Version() || entry.graphic->m_drawn.hasChanged ||
            m_groups[entry.context.group].hasChanged || m_masks[entry.context.mask].hasChanged)
            UpdateEntry(i);
    }
    for (std::uint32_t batch = 0; batch < m_batches.size(); ++batch) {
        if (std::exchange(m_batches[batch]->needsRefill, false))
            Refill(batch);
    }
}

void DisplayList::UpdateGroupsAndMasks()
{
    // A parent stands before its children in the list, so one pass forward is enough: 0.5 within
    // 0.5 gives 0.25.
    for (Group& group : std::span(m_groups).subspan(1)) {
        const float alpha = group.group->Alpha() * m_groups[group.parent].alpha;
        group.hasChanged = std::exchange(group.alpha, alpha) != alpha;
    }
    for (Mask& mask : std::span(m_masks).subspan(1)) {
        Box2 clip = Box2::Of(mask.mask->GetRectTransform().LocalRect())
                        .Transformed(m_fromWorld * mask.mask->Transform().LocalToWorld());
        if (const std::optional<Box2>& above = m_masks[mask.parent].clip)
            clip = clip.Intersection(*above);
        mask.hasChanged = std::exchange(mask.clip, clip) != clip;
    }
}

Matrix DisplayList::MatrixOf(const Entry& entry) const
{
    return m_fromWorld * entry.transform->LocalToWorld();
}

void DisplayList::UpdateEntry(std::size_t index)
{
    Entry& entry = m_entries[index];
    Graphic& graphic = *entry.graphic;
    Graphic::Drawn& drawn = graphic.m_drawn;
    const Mask& mask = m_masks[entry.context.mask];
    const Matrix matrix = MatrixOf(entry);
    Box2 hitBox = Box2::Of(graphic.GetRectTransform().LocalRect()).Transformed(matrix);
    Box2 bounds = drawn.bounds.Transformed(matrix);
    if (mask.clip) {
        hitBox = hitBox.Intersection(*mask.clip);
        bounds = bounds.Intersection(*mask.clip);
    }
    // An empty box keeps the place of a graphic that takes no hits, so that both lists share their
    // indices.
    m_hitBoxes[index] = entry.context.takesHits ? hitBox : Box2::Empty();

    const float alpha = m_groups[entry.context.group].alpha;
    // Half a step of an 8-bit channel, about 0.002: an alpha below it would round to nothing.
    // Graphics clipped away entirely aren't shown either.
    const bool isShown = bounds.HasArea() && drawn.hasInk && alpha * graphic.m_tint.a >= 0.5f / 255;
    // A clip reaches the batch only through Add, so a changed mask needs a refill even when the
    // vertices stay as they are.
    bool needsRefill = isShown != entry.isShown || (isShown && (drawn.hasNewStyle || mask.hasChanged));
    entry.version = entry.transform->Version();
    entry.isShown = isShown;
    entry.isNew = false;
    Batch& batch = *m_batches[entry.context.batch];
    // Compares with what was last written, not last seen. A hidden graphic isn't written; its
    // alpha is set to -1 instead, so that it counts as outdated when it is shown again.
    if (drawn.hasChanged || drawn.writtenVersion != entry.version || drawn.writtenAlpha != alpha) {
        if (isShown)
            needsRefill |= Write(entry, matrix);
        else
            drawn.writtenAlpha = -1;
    }
    // Tries to swap the triangles in place, which spares the batch a refill when it succeeds.
    if (isShown && drawn.hasNewTriangles && !needsRefill)
        needsRefill = !batch.ReplaceTriangles(drawn.slot, drawn.mesh);
    drawn.hasChanged = drawn.hasNewTriangles = drawn.hasNewStyle = false;
    batch.needsRefill |= needsRefill;
}

bool DisplayList::Write(const Entry& entry, Matrix matrix)
{
    Graphic& graphic = *entry.graphic;
    Graphic::Drawn& drawn = graphic.m_drawn;
    // Glyphs are made for the screen's pixels, and blur between them.
    constexpr float slack = 1e-3f;
    // Only text that is neither scaled nor turned is snapped. At a scale factor of 2 with the
    // corner at 0, a position of 10.3 is pixel 20.6 and becomes 21, or 10.5. The extra 0.01 pixel
    // keeps small errors around a half from tipping the result either way.
    if (drawn.isGlyphs && std::abs(matrix(0, 0) - 1) < slack && std::abs(matrix(1, 1) - 1) < slack) {
        auto snap = [&](float& value, float from) {
            value = from + std::floor((value - from) * m_scaleFactor + 0.5f + 10 * slack) / m_scaleFactor;
        };
        snap(matrix(0, 3), m_corner.x);
        snap(matrix(1, 3), m_corner.y);
    }
    drawn.writtenVersion = entry.version;
    drawn.writtenAlpha = m_groups[entry.context.group].alpha;
    Color tint = graphic.m_tint;
    tint.a *= drawn.writtenAlpha;
    return m_batches[entry.context.batch]->Write(drawn.slot, drawn.mesh, drawn.Style(), matrix, tint);
}

void DisplayList::Refill(std::uint32_t number)
{
    Batch& batch = *m_batches[number];
    batch.Begin();
    for (const Entry& entry : m_entries) {
        if (!entry.isShown || entry.context.batch != number)
            continue;
        Graphic::Drawn& drawn = entry.graphic->m_drawn;
        // An entry may be unchanged and yet new to this batch, for instance after a walk that
        // numbered the batches differently; then UpdateEntry had no cause to write it.
        if (!batch.Holds(drawn.slot))
            Write(entry, MatrixOf(entry));
        batch.Add(drawn.slot, drawn.mesh, drawn.Style(), m_masks[entry.context.mask].clip);
    }
}

void DisplayList::FindCandidates(Vector2 screenPoint, std::vector<Candidate>& candidates) const
{
    Camera* camera = m_root.m_camera.Get();
    // The first batch is the root's own, so its layer decides for the whole canvas.
    if (m_batches.empty() || !m_batches.front()->PlaceFor(camera))
        return;
    const Rect view = camera ? camera->PixelRect() : Rect();
    if (camera && (!camera->IsActiveAndEnabled() || !view.Contains(screenPoint)))
        return;
    // The canvas fills the view.
    const Vector2 point = m_corner + (screenPoint - Vector2{view.x, view.y}) / m_scaleFactor;
    // Without a camera the canvas ranks above every finite depth. NaN is replaced too, as it would
    // break the ordering of candidates.
    const float depth = camera && !std::isnan(camera->depth) ? camera->depth : std::numeric_limits<float>::infinity();
    for (const Box2& box : m_hitBoxes) {
        if (!box.Contains(point))
            continue;
        // The position in m_hitBoxes is also the entry's index, and as the last part of the order
        // it puts later graphics on top within a batch.
        const auto index = static_cast<std::size_t>(&box - m_hitBoxes.data());
        const std::size_t batch = m_entries[index].context.batch;
        candidates.push_back({{depth, camera ? camera->InstanceId() : 0, m_batches[batch]->sortingOrder,
                               m_root.InstanceId(), batch, index},
                              {m_entries[index].graphic, camera}});
    }
}

}   // namespace engine
