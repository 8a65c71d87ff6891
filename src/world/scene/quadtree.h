#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/geometry.h"

#include <memory>
#include <unordered_map>

namespace world {

using namespace engine;

/// The settings of streaming; SceneQuadtree::Init sets them.
struct SceneQtreeConfig
{
    inline static float CellSizeThreshold = 32;   // the map is halved until a side is shorter
    // Half the sides of the squares around the focus leaf's centre: what meets the first is wanted, what doesn't meet
    // the second no longer.
    inline static float CellSwapInDist = 150;
    inline static float CellSwapOutDist = 160;
    inline static float SwapTriggerInterval = 2;   // seconds between two looks at the focus
    inline static float SwapProcessInterval = 5;   // seconds between two promotions of the swap-in queue
};

/// An entry of the map's dynamic-load list in the quadtree.
struct SceneQtreeeUserData
{
    static void Describe(ClassRecord<SceneQtreeeUserData>& c);

    Vector3 GetCenter() const { return bounds.center; }
    Vector3 GetExtends() const { return bounds.extents; }
    int GetType() const { return Type; }
    void SwapIn() {}
    void SwapOut() {}

    int gridIndex = 0;   // its place in that list, from 1
    int Type = 0;        // a DYN_OBJ_TYPE
    Bounds bounds;
};

/// Decides which cells of the ground are wanted around a moving focus. The plane's x and y are the world's x and z.
///
/// A leaf goes through three sets: it joins the swap-in queue when the focus comes near, is promoted into the holding
/// set some seconds later, and moves from there to the swap-out queue when the focus has gone. ClearAll takes it out of
/// the queues.
///
/// All leaves lie equally deep, so they are a regular grid and found by arithmetic; there are no inner nodes. Only
/// leaves that own an entry or are in a set exist. A set is a flag in the leaf and a list.
class Quadtree
{
public:
    using UserData = std::shared_ptr<SceneQtreeeUserData>;

    struct Leaf
    {
        int column = 0;
        int row = 0;
        std::vector<UserData> OwnedObjects{};   // their centres lie here
        bool isSwappingIn = false;
        bool isHeld = false;
        bool isSwappingOut = false;
    };
    using Leaves = std::vector<Leaf*>;

    static constexpr float LargestSide = 100000;

    /// Throws for a bound that is not finite or has a longer side than that.
    explicit Quadtree(const Rect& bound);
    Quadtree(const Quadtree&) = delete;

    /// Files the entry under the leaf that contains its centre, if it also overlaps that leaf.
    void Receive(UserData userData);
    /// `now`: game time in seconds.
    void Update(Vector2 focus, float now);
    /// Takes the promoted leaves out of the swap-in queue, and empties the swap-out queue.
    void ClearAll();

    const Leaves& GetHoldingLeaves() const { return _holdingLeaves; }
    const Leaves& GetSwapInQueue() const { return _swapInQueue; }
    const Leaves& GetSwapOutQueue() const { return _swapOutQueue; }
    /// Whether the entry was filed here and overlaps a holding leaf. Searches all entries.
    bool IsHoldingUserData(const SceneQtreeeUserData& userData) const;

    const Rect& SceneBound() const { return m_bound; }
    Vector3 FocusPoint() const { return _focusPoint; }

    bool EnableDebugLines = false;   // only kept

private:
    /// The grid along x or y. A cell's lower edge belongs to it, the upper one doesn't.
    struct Axis
    {
        double min = 0;
        double cellSize = 0;
        int cells = 0;

        /// -1 outside.
        int CellAt(float position) const;
        /// Strictly: touching is not enough.
        bool Overlaps(int cell, float center, float extent) const;
        /// How many cells to either side of one meet the square around its centre; touching is enough.
        int Reach(float halfSize) const;
    };
    struct Cell
    {
        int column;
        int row;

        friend bool operator==(Cell, Cell) = default;
    };
    struct Filed
    {
        UserData userData;
        Bounds bounds;   // as they were then
    };

    std::optional<Cell> CellAt(Vector2 point) const;
    bool Overlaps(Cell cell, const Bounds& bounds) const;
    int KeyOf(Cell cell) const { return cell.row * m_x.cells + cell.column; }
    Leaf& LeafAt(Cell cell);
    void SwapIn(Cell focus);
    void SwapOut(Cell focus);

    Rect m_bound;
    Axis m_x;
    Axis m_y;
    std::unordered_map<int, Leaf> m_leaves;
    std::vector<Filed> m_filed;

    Vector3 _focusPoint;
    std::optional<Cell> _focusLeaf;
    Leaves _holdingLeaves;
    Leaves _swapInQueue;
    Leaves _swapOutQueue;
    float _lastSwapTriggeredTime = 0;
    float _lastSwapProcessedTime = 0;
};

}   // namespace world
