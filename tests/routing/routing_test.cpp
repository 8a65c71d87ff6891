// What driver scripts can't reach: events that no control has, and the conversion of world points.

#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "script_chunks.h"
#include "ui/routing/gui_root.h"
#include "ui/routing/lua_ozmic_event_listener.h"
#include "ui/ui.h"
#include "world/camera/effects/camera_adapter.h"

namespace ui {
namespace {

// Scripts are started once for the suite, since the Lua state is shared, while the scene is
// emptied after each test to remove the listener objects that Heard creates.
class RoutingTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        script::StartScripts([](script::ScriptRegistry& r) {
            DescribeUi(r);
            r.Class<world::CameraAdapter>();
        });
    }
    void TearDown() override { Scene::Clear(); }

    /// Adds the same function twice, and fires. Returns what it got each time, or the error of adding it.
    template <class... A>
    static std::string Heard(A... arguments)
    {
        lua_State* L = script::wLua::L->L();
        // The argument types select the event type, so callers name them where deduction would
        // lose a reference, as in Heard<PointerEventData&>.
        const EventRef<A...> event = MakeEvent<A...>();
        script::Push(L, event);
        lua_setglobal(L, "event");
        // The chunk returns nothing, which reads as "nil" when adding worked. The listener joins
        // its arguments with commas, so a vector must arrive as separate numbers: a table would
        // print as its address.
        const std::string added = script::RunChunk(R"lua(
            heard = ""
            local function listener(first, ...)
                if type(first) == "userdata" then
                    first = getmetatable(first).name .. " " .. (first.pointerId or first.moveDir)
                end
                heard = heard .. "(" .. table.concat({ first == nil and "" or tostring(first), ... }, ",") .. ")"
            end
            local object = GameObject.New("listener")
            object:AddOzmicEventListener(event, listener)
            object:AddOzmicEventListener(event, listener))lua");
        event->Invoke(arguments...);
        // Neither adding nor firing may leave values on the Lua stack.
        EXPECT_EQ(lua_gettop(L), 0);
        return added == "nil" ? script::RunChunk("return heard") : added;
    }
};

TEST_F(RoutingTest, EveryKindOfEventReachesScripts)
{
    PointerEventData pointer;
    pointer.pointerId = 7;
    AxisEventData axis;
    axis.moveDir = MoveDirection::Down;
    const std::pair<std::string, std::string> cases[] = {
        {Heard(), "()"},
        {Heard(false), "(false)"},
        {Heard<const std::string&>("剑"), "(剑)"},
        {Heard(-5), "(-5)"},
        {Heard(u'\uff21'), "(65313)"},
        {Heard(std::uint8_t{200}), "(200)"},
        {Heard(0.5f), "(0.5)"},
        {Heard(1e100), "(1e+100)"},
        {Heard(Vector2{1, 2}), "(1,2)"},
        {Heard(Vector3{1, 2, 3}), "(1,2,3)"},
        {Heard(Color{0, 0.25f, 0.5f, 1}), "(0,0.25,0.5,1)"},
        {Heard<PointerEventData&>(pointer), "(PointerEventData 7)"},
        {Heard<AxisEventData&>(axis), "(AxisEventData 3)"},
    };
    // The function was added twice and must be called twice, so false is heard as
    // "(false)(false)".
    for (const auto& [heard, once] : cases)
        EXPECT_EQ(heard, once + once);
    // No handler exists for two ints, so the error of adding comes back and `heard` isn't read.
    EXPECT_EQ(Heard(1, 2), "error: LuaOzmicEventHandler got unknown ozmicEvent type: engine::Event<int, int> +");
}

TEST_F(RoutingTest, APointOfTheWorldIsFoundOnTheCanvas)
{
    // The screen height differs from the canvas height on purpose: a result in pixels would be 36
    // per unit instead of 54.
    Screen::Resize(1280, 720);
    Camera& camera = GameObject::Create("camera").Add<Camera>();
    camera.fieldOfView = 90;

    // 10 units away the view is 20 high, and the canvas 1080.
    const Vector2 point = GUITools::WorldToUIPoint(camera, GUIRoot::GetQGUIRoot(), {5, -10, 10});
    // 1080 / 20 gives 54 canvas units per world unit, so 5 becomes 270 and -10 becomes -540, the
    // lower edge.
    EXPECT_NEAR(point.x, 270, 0.1);
    EXPECT_NEAR(point.y, -540, 0.1);
}

}   // namespace
}   // namespace ui
