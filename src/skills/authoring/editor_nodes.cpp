/*
 * Copies everything below one editor node to below another. A breadth-first walk over the outputs
 * lists the copies, each with its parent's index, and a second pass connects them. A node reached
 * by two paths is copied once for each.
 */
#include "skills/authoring/editor_nodes.h"

namespace skills {

namespace {

struct PastedNode
{
    const EditorNode* source;
    EditorNode* copy;
    std::size_t parent;   // in the same list; the first entry is its own
};

// Climbs from an entry to the first one, looking for the source. This cuts loops: with A to B and
// back to A, the climb from B meets A, so A isn't copied again.
bool IsOnPath(const std::vector<PastedNode>& pasted, std::size_t last, const EditorNode* source)
{
    while (last != 0 && pasted[last].source != source)
        last = pasted[last].parent;
    return pasted[last].source == source;
}

}   // namespace

void EditorNode::Connect(EditorNode& child)
{
    // Both directions are stored, on the first knob of each side, so the caller must make sure
    // that both knobs exist.
    outputs.front().push_back(&child);
    child.inputs.front().push_back(this);
}

EditorNode& EditorGraph::Add(std::string name, engine::Vector2 position, std::size_t inputs, std::size_t outputs)
{
    using Knobs = std::vector<EditorNode::Knob>;
    m_nodes.push_back({std::move(name), position, Knobs(inputs), Knobs(outputs)});
    return m_nodes.back();
}

EditorNode& EditorGraph::Clone(const EditorNode& node, engine::Vector2 position)
{
    return Add(node.name, position, node.inputs.size(), node.outputs.size());
}

void BTNodeUtils::PastSubNodesToTargetNode(EditorGraph& graph, const EditorNode& from, EditorNode& to,
                                           engine::Vector2 pos)
{
    std::vector<PastedNode> pasted{{&from, &to, 0}};
    for (std::size_t visited = 0; visited < pasted.size(); ++visited) {
        for (const EditorNode::Knob& knob : pasted[visited].source->outputs) {
            for (const EditorNode* child : knob) {
                if (!IsOnPath(pasted, visited, child))
                    pasted.push_back({child, &graph.Clone(*child, pos + (child->position - from.position)), visited});
            }
        }
    }

    // Only now: `to` may lie below `from`, and the walk must not meet its own copies.
    for (std::size_t i = 1; i < pasted.size(); ++i) {
        EditorNode& parent = *pasted[pasted[i].parent].copy;
        if (!parent.outputs.empty() && !pasted[i].copy->inputs.empty())
            parent.Connect(*pasted[i].copy);
    }
}

}   // namespace skills
