/*
 * Pastes what hangs below one editor node under another and compares the resulting trees as text,
 * then checks the range of the shader colour presets. Nodes are also found by their place in
 * graph.Nodes(): the fixture's five take 0 to 4, so copies start at 5.
 */
#include "skills/authoring/acts/actor_acts.h"
#include "skills/authoring/editor_nodes.h"

#include <gtest/gtest.h>

namespace skills {
namespace {

/// "to(A(C) B)"
std::string TreeText(const EditorNode& node)
{
    std::string children;
    for (const EditorNode::Knob& knob : node.outputs) {
        for (const EditorNode* child : knob)
            children += (children.empty() ? "" : " ") + TreeText(*child);
    }
    return children.empty() ? node.name : node.name + "(" + children + ")";
}

class PasteTest : public testing::Test
{
protected:
    void Paste(EditorNode& target) { BTNodeUtils::PastSubNodesToTargetNode(graph, from, target, {0, 0}); }

    EditorGraph graph;
    EditorNode& from = graph.Add("from", {100, 100}, 1, 2);
    EditorNode& a = graph.Add("A", {150, 200}, 1, 1);
    EditorNode& b = graph.Add("B", {}, 1, 1);
    EditorNode& c = graph.Add("C", {}, 1, 1);
    EditorNode& to = graph.Add("to", {}, 1, 1);
};

TEST_F(PasteTest, CopiesBreadthFirstAndKeepsTheLayout)
{
    from.Connect(a);
    from.outputs[1].push_back(&b);
    a.Connect(c);
    Paste(to);
    EXPECT_EQ(TreeText(to), "to(A(C) B)");
    EXPECT_EQ(TreeText(from), "from(A(C) B)");
    ASSERT_EQ(graph.Nodes().size(), 8u);
    // A lay (50, 100) away from its old parent, and that offset is kept from the paste position
    // {0, 0}.
    EXPECT_EQ(graph.Nodes()[5].position, Vector2(50, 100));
    EXPECT_EQ(graph.Nodes()[6].name, "B");
}

TEST_F(PasteTest, CopiesSharedNodesOnceForEachPathAndEndsInCycles)
{
    from.Connect(a);
    from.Connect(b);
    a.Connect(c);
    b.Connect(c);
    c.Connect(a);
    c.Connect(from);
    Paste(to);
    // A node already on the path is not entered again: below A, C ends, as A and from are above
    // it; below B, C still gets A.
    EXPECT_EQ(TreeText(to), "to(A(C) B(C(A)))");
}

TEST_F(PasteTest, TheTargetMayLieInTheTreeOrHaveNoOutput)
{
    from.Connect(a);
    Paste(a);
    EXPECT_EQ(TreeText(from), "from(A(A))");

    EditorNode& leaf = graph.Add("leaf", {}, 1, 0);
    Paste(leaf);
    // Node 5 is the copy from the first paste and 6 the leaf.
    EXPECT_EQ(TreeText(graph.Nodes()[7]), "A(A)");
    EXPECT_TRUE(graph.Nodes()[7].inputs[0].empty());
}

TEST(SkillActShaderEffect, HasThePresetsOneToTwelve)
{
    EXPECT_EQ(SkillActShaderEffect::ShaderColor(0), nullptr);
    EXPECT_EQ(SkillActShaderEffect::ShaderColor(13), nullptr);
    EXPECT_EQ(SkillActShaderEffect::ShaderColor(8)->Name, "金");
    EXPECT_EQ(SkillActShaderEffect::ShaderColor(12)->Name, "蓝");
}

}   // namespace
}   // namespace skills
