/*
 * Registers the canvas module's classes and ties its work to the rest of the engine. After the
 * classes come the subscriptions: rectangles follow changes of the hierarchy, texts follow the
 * glyph cache, and input can ask whether a position is over the UI. Two phases of the frame then
 * drive the module: Events runs the current event system, and Layout advances the fades and
 * updates the canvases.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/controls/button.h"
#include "engine/canvas/controls/dropdown.h"
#include "engine/canvas/controls/input_field.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/slider.h"
#include "engine/canvas/controls/toggle.h"
#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/canvas_renderer.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/canvas/layout/layout_groups.h"
#include "engine/core/classes/stand_in.h"
#include "engine/core/frame.h"
#include "engine/core/scene/hierarchy.h"
#include "engine/input/input.h"
#include "engine/text/glyph_cache.h"

namespace engine {

void DescribeCanvas(Registry& registry)
{
    // Bases stand before the classes that name them as parent, such as CanvasBehaviour before
    // Canvas and Selectable before Button.
    registry.Class<RectTransform>();
    registry.Class<CanvasBehaviour>();
    registry.Class<Canvas>();
    registry.Class<CanvasScaler>();
    // CanvasModifier, the C++ base of this class and the next two, isn't registered; all three
    // name CanvasBehaviour as their parent instead.
    registry.Class<CanvasGroup>();
    registry.Class<GraphicRaycaster>();
    registry.Class<RectMask>();
    AllowStandIn(ClassOf<RectTransform>(), ClassOf<Transform>());
    AllowStandIn(ClassOf<Transform>(), ClassOf<RectTransform>());

    // Graphics.
    registry.Class<Graphic>();
    registry.Class<MeshEffect>();
    registry.Class<CanvasRenderer>();
    registry.Class<SpriteGraphicBase>();
    registry.Class<Image>();
    registry.Class<RawImage>();
    registry.Class<Text>();

    // Events.
    registry.Class<EventBase>();
    registry.Class<BaseEventData>();
    registry.Class<PointerEventData>();
    registry.Class<AxisEventData>();
    registry.Class<EventSystem>();

    // Controls.
    registry.Class<Selectable>();
    registry.Class<Button>();
    registry.Class<Toggle>();
    registry.Class<TrackControl>();
    registry.Class<Slider>();
    registry.Class<ScrollBar>();
    registry.Class<ScrollView>();
    registry.Class<InputField>();
    registry.Class<Dropdown>();
    registry.Class<DropdownItem>();

    // Layout.
    registry.Class<RectOffset>();
    registry.Class<LayoutBehaviour>();
    registry.Class<LayoutElement>();
    registry.Class<ContentSizeFitter>();
    registry.Class<LayoutGroup>();
    registry.Class<HorizontalOrVerticalLayoutGroup>();
    registry.Class<HorizontalLayoutGroup>();
    registry.Class<VerticalLayoutGroup>();
    registry.Class<GridLayoutGroup>();

    HierarchyChanged().Add(&RectTransform::FollowHierarchy);
    GlyphCache::Rebuilt().Add(&Text::FollowGlyphCache);
    // The first argument is ignored: the answer depends on the position alone.
    Input::SetUiTest([](int, Vector2 position) { return EventSystem::IsOverUi(position); });
    Frame::On(Phase::Events, EventSystem::RunCurrent);
    Frame::On(Phase::Layout, [] {
        // Fades go first, so that the update after them writes this frame's state into the lists.
        // Unscaled time keeps them independent of the game's time scale.
        Graphic::StepCrossFades(Time::UnscaledDelta());
        CanvasUpdate::Run();
    });
}

}   // namespace engine
