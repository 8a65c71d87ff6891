#pragma once

#include "engine/core/engine_object.h"

namespace engine {

class GameObject;
class UIPanel;
class UIRect;
class UIRoot;
class UIWidget;
struct HierarchyChange;

/// The toolkit's work in the Layout phase. Whoever changes something only sets a mark; then, once a frame:
///
/// 1. roots are fitted to the screen, and widgets without a panel get one,
/// 2. anchors are applied, and the rectangles that ask for it are updated,
/// 3. each panel writes what has changed into its draw calls (panel_content.h), which get their render queues.
///
/// Drawing only uploads those, so sizes and hits are the same whether or not a picture is made.
class ToolkitUpdate
{
public:
    /// All three steps, now. Does nothing while they run.
    static void Run();

    /// An atlas or a font has changed or ended: in the next update all widgets compare their SourceStamp.
    static void NoteSourceChange();
    /// Grows when the glyph cache asks for texts to be laid out again.
    static std::uint32_t GlyphPageStamp();

    // For the module's own classes.
    static void Add(UIRoot& root);
    static void Remove(UIRoot& root);
    static void Add(UIPanel& panel);
    static void Remove(UIPanel& panel);
    static void AddUpdated(UIRect& rect);
    /// Has the panel of the object collect its widgets again; without one, those below the object get one.
    static void MarkTree(GameObject& object);
    static void AddOrphan(UIWidget& widget);
    /// A number for one round of anchors.
    static std::uint32_t NewPass();

private:
    /// Returns whether the screen has another size.
    static bool FitRoots();
    static void UpdateRects();
    static void UpdatePanels();
    static void FollowHierarchy(const HierarchyChange& change);
};

}   // namespace engine
