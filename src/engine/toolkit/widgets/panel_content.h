#pragma once

#include "engine/toolkit/widgets/ui_draw_call.h"

namespace engine {

class UIWidget;

/// The widgets of one panel, and the draw calls that hold their vertices in the panel's space.
///
/// It keeps a flat list of nodes, parents first: one for each enabled widget and for each object between a widget and
/// the panel. An update goes down that list and compares local poses and alphas with those it has seen, so it never
/// asks for a world matrix, and a panel that moves as a whole costs no more than one at rest. What has moved, faded or
/// changed is written over its own range of its draw call.
///
/// Two marks ask for more, and are served once an update however often they were set. The tree: nodes are collected
/// anew. The order: widgets are sorted and dealt out to draw calls, which makes new indices but writes only the
/// vertices of widgets that have come into another draw call.
class PanelContent
{
public:
    /// A widget has come or gone, or an object has another parent. Until the next update the nodes may dangle.
    void MarkTree() { m_isTreeDue = true; }
    void MarkOrder() { m_isOrderDue = true; }

    /// `alpha`: the panel's final one. `checkSources`: an atlas or a font may have changed.
    void Update(const GameObject& panel, float alpha, bool checkSources);
    /// Gives the draw calls their view, and the queues from `renderQueue` on.
    void Show(const PanelView& view, int& renderQueue);
    /// Returns the draw calls to their pool.
    void Release();

    std::span<const Handle<UIDrawCall>> DrawCalls() const { return m_drawCalls; }

private:
    struct Pose
    {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
    };
    struct Node
    {
        const Transform* transform;   // null for the panel's own object
        UIWidget* widget;             // null for an object on the way to one
        std::uint32_t parent;
        bool hasMoved = false;   // in this update
        float alpha = -1;
        Pose pose{};
        Matrix toPanel{};
    };
    struct Drawn
    {
        int depth;
        std::uint64_t style;
        std::uint32_t node;

        friend auto operator<=>(const Drawn&, const Drawn&) = default;
    };

    void Collect(const GameObject& object, const Transform* transform, std::uint32_t parent);
    void FollowPose(Node& node, bool isNew) const;
    /// Returns false when the widget needs another place in the order.
    bool Rewrite(const Node& node, bool isRefilled);
    static bool Write(QuadBatch& batch, const Node& node);
    void Sort();
    void Deal();
    UIDrawCall& BeginDrawCall(std::size_t index);
    void ReleaseFrom(std::size_t index);

    std::vector<Node> m_nodes;   // the first stands for the panel
    std::vector<Drawn> m_order;
    std::vector<Handle<UIDrawCall>> m_drawCalls;
    bool m_isTreeDue = true;
    bool m_isOrderDue = true;
};

}   // namespace engine
