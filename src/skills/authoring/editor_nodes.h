#pragma once

#include "engine/maths/vector.h"

#include <deque>
#include <string>
#include <vector>

namespace skills {

/// A node of a behaviour tree in the editor. Its graph owns it.
struct EditorNode
{
    /// The nodes at the other ends of a knob's connections, in the order of connecting.
    using Knob = std::vector<EditorNode*>;

    /// Connects this node's first output knob to the child's first input knob. Both must have one.
    void Connect(EditorNode& child);

    std::string name;
    engine::Vector2 position;
    std::vector<Knob> inputs;
    std::vector<Knob> outputs;
};

class EditorGraph
{
public:
    EditorNode& Add(std::string name, engine::Vector2 position, std::size_t inputs, std::size_t outputs);
    /// With the same knobs, and no connections.
    EditorNode& Clone(const EditorNode& node, engine::Vector2 position);

    const std::deque<EditorNode>& Nodes() const { return m_nodes; }

private:
    std::deque<EditorNode> m_nodes;
};

struct BTNodeUtils
{
    /// Copies all that hangs below `from`, breadth first, and hangs it below `to`, laid out as if `from` were at `pos`. A
    /// node that two paths lead to is copied twice; a connection back to an ancestor is not followed.
    static void PastSubNodesToTargetNode(EditorGraph& graph, const EditorNode& from, EditorNode& to,
                                         engine::Vector2 pos);
};

}   // namespace skills
