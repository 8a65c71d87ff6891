/*
 * Checks the quadtree that streams scenery around a moving point against a slow model that is
 * simple enough to trust by reading. Both get the same positions and times, and after each step
 * their swap-in, holding and swap-out sets must agree. Leaves are matched through numbered
 * entries, since the tree's leaves carry no index that the model knows. The distances and the
 * interval are static settings, so a test sets those it relies on before it updates a tree.
 */
#include "engine/maths/random.h"
#include "world/scene/quadtree.h"

#include <gtest/gtest.h>

#include <set>

namespace world {
namespace {

using Numbers = std::multiset<int>;

Numbers OwnedBy(const Quadtree::Leaves& leaves)
{
    // A multiset keeps duplicates, so an entry owned by two leaves shows up twice and breaks the
    // comparison.
    Numbers numbers;
    for (const Quadtree::Leaf* leaf : leaves) {
        for (const Quadtree::UserData& entry : leaf->OwnedObjects)
            numbers.insert(entry->gridIndex);
    }
    return numbers;
}

Quadtree::UserData Entry(int number, Vector2 center, float extent)
{
    // The plane of the tree is x and z: the second coordinate of the centre goes into z, and the
    // height stays 0.
    return std::make_shared<SceneQtreeeUserData>(
        SceneQtreeeUserData{number, 0, {{center.x, 0, center.y}, {extent, 0, extent}}});
}

/// The three sets over a list of rectangles, each of which is tested in turn.
struct PlainModel
{
    void Split(const Rect& r)
    {
        const float w = r.width / 2, h = r.height / 2;
        for (const Rect& part :
             {Rect{r.x, r.y, w, h}, {r.x + w, r.y, w, h}, {r.x, r.y + h, w, h}, {r.x + w, r.y + h, w, h}})
            w >= 32 && h >= 32 ? Split(part) : leaves.push_back(part);
    }
    bool Meets(int leaf, float d) const
    {
        const Rect& r = leaves[leaf];
        const Vector2 c = leaves[focus].Center();
        // Measured from the centre of the focused leaf, not from the viewer, and an edge that is
        // just touched counts. Needs a valid focus.
        return !(r.x > c.x + d || r.x + r.width < c.x - d || r.y > c.y + d || r.y + r.height < c.y - d);
    }
    void Focus(Vector2 at)
    {
        // Outside the map the focus becomes -1 and the sets stay as they are. Coming back, even to
        // the same leaf, then counts as a change and runs the loop again.
        const int before = std::exchange(focus, -1);
        for (int i = 0; i < std::ssize(leaves); ++i)
            focus = leaves[i].Contains(at) ? i : focus;
        for (int i = 0; focus >= 0 && focus != before && i < std::ssize(leaves); ++i) {
            // A leaf stays in this set after it is held, until ClearAll drops it. If it is swapped
            // out before that, the next processing holds it again.
            if (Meets(i, SceneQtreeConfig::CellSwapInDist) && !held.contains(i))
                in.insert(i);
            if (!Meets(i, SceneQtreeConfig::CellSwapOutDist) && held.erase(i))
                out.insert(i);
        }
    }
    void Update(Vector2 at, float now)
    {
        // Focus goes first, so a leaf found now can be held in the same call. Both comparisons are
        // strict: in half-second steps they pass every 2.5 and 3.5 seconds.
        if (now - triggered > 2) {
            Focus(at);
            triggered = now;
        }
        if (now - processed > 3) {
            held.insert(in.begin(), in.end());
            processed = now;
        }
    }
    void ClearAll()
    {
        // Leaves that are still waiting to be held must survive this, or they would be lost until
        // the focus changes.
        std::erase_if(in, [&](int leaf) { return held.contains(leaf); });
        out.clear();
    }

    std::vector<Rect> leaves;
    std::set<int> in, held, out;
    int focus = -1;
    float triggered = 0, processed = 0;
};

TEST(Quadtree, ALongWalkKeepsTheSetsOfAPlainModel)
{
    const Rect bound{-200, -100, 400, 640};     // leaves of 25 x 40
    SceneQtreeConfig::CellSwapInDist = 37.5f;   // touches the second leaf along x
    SceneQtreeConfig::CellSwapOutDist = 60;     // and along y
    SceneQtreeConfig::SwapProcessInterval = 3;
    Quadtree tree(bound);
    PlainModel model;
    model.Split(bound);
    // Two of three leaves own an entry on their lower corner; the others come and go.
    for (int i = 0; const Rect& leaf : model.leaves) {
        tree.Receive(Entry(i, {leaf.x, leaf.y}, i % 3 ? 30 : 0));
        ++i;
    }
    auto same = [](const Quadtree::Leaves& leaves, const std::set<int>& wanted) {
        Numbers numbers(wanted.begin(), wanted.end());
        // Numbers divisible by three have entries of extent 0, which no leaf is expected to own.
        // Their leaves are still covered by the comparison of sizes.
        std::erase_if(numbers, [](int i) { return i % 3 == 0; });
        return leaves.size() == wanted.size() && OwnedBy(leaves) == numbers;
    };

    Random random(1);
    Vector2 at;
    for (int step = 0; step < 20000; ++step) {
        // The walk may go 20 beyond each side of the map, so that losing and regaining the focus
        // is covered too.
        at = {std::clamp(at.x + 5.0f * random.Int(-4, 5), -220.0f, 220.0f),
              std::clamp(at.y + 5.0f * random.Int(-4, 5), -120.0f, 560.0f)};
        tree.Update(at, step / 2.0f);
        model.Update(at, step / 2.0f);
        ASSERT_TRUE(same(tree.GetSwapInQueue(), model.in) && same(tree.GetHoldingLeaves(), model.held) &&
                    same(tree.GetSwapOutQueue(), model.out))
            << step;
        if (random.Int(0, 8) == 0) {
            tree.ClearAll();
            model.ClearAll();
        }
    }
}

TEST(Quadtree, AnEntryIsHeldByEveryLeafThatItOverlaps)
{
    // With distance 0 the leaf under the viewer is the one swapped in. Time 10 exceeds both
    // intervals, so a single Update also holds it.
    SceneQtreeConfig::CellSwapInDist = 0;
    Quadtree tree({0, 0, 100000, 100000});
    // Along x the first spans -5 to 1 and enters the corner leaf; the second spans -4 to 0 and
    // merely touches its edge, which isn't enough.
    const auto reaching = Entry(1, {-2, 5}, 3), touching = Entry(2, {-2, 5}, 2);
    tree.Receive(reaching);
    tree.Receive(touching);
    tree.Update({1, 1}, 10);
    EXPECT_TRUE(tree.IsHoldingUserData(*reaching));
    EXPECT_FALSE(tree.IsHoldingUserData(*touching));
    EXPECT_EQ(OwnedBy(tree.GetHoldingLeaves()), Numbers()) << "their centres lie outside the map";
}

}   // namespace
}   // namespace world
