/*
 * Brings the draw calls of a panel up to date with its widgets. Update collects the nodes if the
 * tree is marked, then goes down them for pose, alpha and geometry, and rewrites a changed widget
 * in place. When that isn't enough, Sort orders the widgets and Deal hands them to draw calls
 * again. Each widget remembers its draw call and the matrix and alpha last written, so Deal can
 * skip vertices that still hold.
 */
#include "engine/toolkit/widgets/panel_content.h"

#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

namespace {

// Unlike with ==, a NaN equals itself here, so a broken pose isn't taken for a new one in each
// update; 0 and -0 differ, which costs no more than a rewrite.
template <class T>
bool HasSameBits(const T& a, const T& b)
{
    return std::memcmp(&a, &b, sizeof(T)) == 0;
}

/// What the widgets of one draw call have in common.
class StyleRun
{
public:
    /// Returns false when the style needs a draw call of its own.
    bool Join(const QuadStyle& style)
    {
        // A run has one material and at most one picture. Without materials, glyphs and untextured
        // quads fit beside any picture: A, text, A is one run, but B after A starts another.
        const bool needsPicture = style.material || (style.texture && !style.isGlyphs);
        if (style.material != m_style.material || (needsPicture && m_hasPicture && style != m_style))
            return false;
        if (needsPicture)
            m_style = style;
        m_hasPicture |= needsPicture;
        return true;
    }
    void Restart(const QuadStyle& style)
    {
        // Set before Join, which compares materials with it; with m_hasPicture false Join can't
        // refuse.
        m_style = style;
        m_hasPicture = false;
        Join(style);
    }

private:
    QuadStyle m_style;
    bool m_hasPicture = false;
};

/// Brings equal styles together, text after pictures.
std::uint64_t SortKeyOf(const QuadStyle& style)
{
    const std::uint64_t material = style.material ? style.material->InstanceId() & 0x7fffffff : 0;
    const std::uint64_t picture = style.texture && !style.isGlyphs ? style.texture->InstanceId() : 0;
    // Bit 63 says glyphs, and the mask above keeps the material to bits 32 to 62, so it can't
    // reach that one.
    return std::uint64_t(style.isGlyphs) << 63 | material << 32 | picture;
}

}   // namespace

void PanelContent::Collect(const GameObject& object, const Transform* transform, std::uint32_t parent)
{
    // This object's first node, which its children take as their parent. An index, since push_back
    // may move the nodes.
    const auto own = static_cast<std::uint32_t>(m_nodes.size());
    for (Component* component : object.Components()) {
        if (component->IsEnabled() && component->Class().IsA(ClassOf<UIWidget>()))
            m_nodes.push_back({transform, static_cast<UIWidget*>(component), parent});
    }
    const bool hasWidget = m_nodes.size() > own;
    if (!hasWidget)
        m_nodes.push_back({transform, nullptr, parent});
    for (const Transform* child : object.Transform().Children()) {
        if (child->Object().IsActive() && !child->Object().Get<UIPanel>())
            Collect(child->Object(), child, own);
    }
    // Nothing below has a widget, so the node added for the way there goes again.
    if (!hasWidget && m_nodes.size() == own + 1)
        m_nodes.pop_back();
}

void PanelContent::FollowPose(Node& node, bool isNew) const
{
    if (!node.transform)
        return;
    const Node& parent = m_nodes[node.parent];
    // References: a comparison of a fresh copy would wait for its stores.
    const Vector3 &position = node.transform->LocalPosition(), &scale = node.transform->LocalScale();
    const Quaternion& rotation = node.transform->LocalRotation();
    const bool hasOtherPose = isNew || !HasSameBits(position, node.pose.position) ||
                              !HasSameBits(rotation, node.pose.rotation) || !HasSameBits(scale, node.pose.scale);
    // Parents stand first in the list, so parent.hasMoved is already that of this update.
    node.hasMoved = hasOtherPose || parent.hasMoved;
    if (!node.hasMoved)
        return;
    if (hasOtherPose)
        node.pose = {position, rotation, scale};

    static constexpr Pose neutral{{}, Quaternion::Identity(), Vector3::One()};
    Vector3 probe;
    // A mere shift needs no matrix product: the parent's matrix is kept and only its fourth column
    // changes. With a parent at 10 and a scale of 2, a position of 3 gives 16.
    if (HasSameBits(rotation, neutral.rotation) && HasSameBits(scale, neutral.scale)) {
        probe = parent.toPanel.TransformPoint(position);
        node.toPanel = parent.toPanel;
        node.toPanel(0, 3) = probe.x;
        node.toPanel(1, 3) = probe.y;
        node.toPanel(2, 3) = probe.z;
    } else {
        node.toPanel = parent.toPanel * Matrix::TRS(position, rotation, scale);
        probe = node.toPanel.TransformPoint(Vector3::One());
    }
    // An infinity or NaN in one coordinate survives the sum, so one test finds it; the node then
    // lies at the panel's origin.
    if (!IsFinite(probe.x + probe.y + probe.z))
        node.toPanel = Matrix::TRS({}, Quaternion::Identity(), {});
}

void PanelContent::Update(const GameObject& panel, float alpha, bool checkSources)
{
    const bool isNew = std::exchange(m_isTreeDue, false);
    if (isNew) {
        m_nodes.assign(1, {nullptr, nullptr, 0});
        Collect(panel, nullptr, 0);
    }
    m_isOrderDue |= isNew || std::ranges::any_of(m_drawCalls, [](const Handle<UIDrawCall>& call) { return !call; });

    m_nodes.front().alpha = alpha;
    for (Node& node : std::span(m_nodes).subspan(1)) {
        FollowPose(node, isNew);
        UIWidget* widget = node.widget;
        const float faded = m_nodes[node.parent].alpha * (widget ? widget->Alpha() : 1);
        const bool hasFaded = std::exchange(node.alpha, faded) != faded;
        if (!widget)
            continue;
        if (checkSources || isNew)
            widget->CheckSources();
        const bool isRefilled = widget->m_isFillDue;
        if (isRefilled)
            m_isOrderDue |= widget->Refill();
        // Once the order is due, Deal compares matrix and alpha itself, so a rewrite here would be
        // lost work.
        if ((node.hasMoved || hasFaded || isRefilled) && !m_isOrderDue)
            m_isOrderDue = !Rewrite(node, isRefilled);
    }
    if (std::exchange(m_isOrderDue, false)) {
        Sort();
        Deal();
    }
}

bool PanelContent::Write(QuadBatch& batch, const Node& node)
{
    UIWidget& widget = *node.widget;
    widget.m_writtenMatrix = node.toPanel;
    const bool hasOnlyMoved = std::exchange(widget.m_writtenAlpha, node.alpha) == node.alpha;
    const auto write = hasOnlyMoved ? &QuadBatch::Move : &QuadBatch::Write;
    return !(batch.*write)(widget.m_slot, widget.m_geometry, widget.Style(), node.toPanel, {1, 1, 1, node.alpha});
}

bool PanelContent::Rewrite(const Node& node, bool isRefilled)
{
    UIWidget& widget = *node.widget;
    UIDrawCall* call = widget.m_drawCall.Get();
    // An empty widget without a draw call has nothing to write; one that now has vertices returns
    // false and gets its place from Sort and Deal.
    if (!call)
        return widget.m_geometry.vertices.empty();
    return Write(call->m_batch, node) &&
           (!isRefilled || call->m_batch.ReplaceTriangles(widget.m_slot, widget.m_geometry));
}

void PanelContent::Sort()
{
    m_order.clear();
    for (std::uint32_t i = 0; i < m_nodes.size(); ++i) {
        UIWidget* widget = m_nodes[i].widget;
        if (widget && !widget->m_geometry.vertices.empty())
            m_order.push_back({widget->Depth(), SortKeyOf(widget->Style()), i});
        else if (widget)
            widget->m_drawCall = nullptr;
    }
    // Equal depths go by style, then by node index, so no two entries are equal and the unstable
    // sort has just one result.
    if (!std::ranges::is_sorted(m_order))
        std::ranges::sort(m_order);
}

void PanelContent::Deal()
{
    std::size_t count = 0;
    UIDrawCall* call = nullptr;
    StyleRun run;
    for (const Drawn& drawn : m_order) {
        const Node& node = m_nodes[drawn.node];
        UIWidget& widget = *node.widget;
        const QuadStyle style = widget.Style();
        if (!call || !run.Join(style)) {
            call = &BeginDrawCall(count++);
            run.Restart(style);
        }
        QuadBatch& batch = call->m_batch;
        if (!batch.Holds(widget.m_slot) || widget.m_writtenAlpha != node.alpha ||
            !HasSameBits(widget.m_writtenMatrix, node.toPanel))
            Write(batch, node);
        batch.Add(widget.m_slot, widget.m_geometry, style, {});
        widget.m_drawCall = call;
    }
    ReleaseFrom(count);
}

UIDrawCall& PanelContent::BeginDrawCall(std::size_t index)
{
    if (index == m_drawCalls.size())
        m_drawCalls.emplace_back();
    // Empty when just added, or when its draw call has been destroyed.
    if (!m_drawCalls[index])
        m_drawCalls[index] = &UIDrawCall::Take();
    m_drawCalls[index]->m_batch.Begin();
    return *m_drawCalls[index];
}

void PanelContent::ReleaseFrom(std::size_t index)
{
    for (; m_drawCalls.size() > index; m_drawCalls.pop_back()) {
        if (UIDrawCall* call = m_drawCalls.back().Get())
            call->PutBack();
    }
}

void PanelContent::Show(const PanelView& view, int& renderQueue)
{
    for (std::size_t i = 0; i < m_drawCalls.size(); ++i) {
        if (UIDrawCall* call = m_drawCalls[i].Get()) {
            call->m_batch.view = view;
            call->SetRenderQueue(renderQueue++);
        }
    }
}

void PanelContent::Release()
{
    ReleaseFrom(0);
    // The list is now empty, which alone would not make the order due; the mark has the next
    // Update collect and deal anew.
    MarkTree();
}

}   // namespace engine
