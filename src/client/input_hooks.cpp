/*
 * Polls keys and mouse once per update and turns what changed into calls of global script
 * functions. One of these has a fixed name, the other takes its name from a field that can be set
 * from outside.
 */
#include "client/input_hooks.h"

#include "engine/core/scene/scene.h"
#include "engine/device/android.h"
#include "engine/input/input.h"
#include "script/lua_callback.h"

namespace client {

void ShowQuitTips::Describe(ClassRecord<ShowQuitTips>& c)
{
    c.Method("ShowQuitHint", [](ShowQuitTips&) { ShowQuitHint(); });
}

void ShowQuitTips::ShowQuitHint()
{
    Android::Call({.name = "showQuitTips"});
}

void ShowQuitTips::Update(float)
{
    // The release is tested first, so a press and release within one frame make a single call,
    // with false.
    if (Input::WentUp(Key::Escape))
        script::CallGlobal("OnReturnFunction", false);
    else if (Input::WentDown(Key::Escape))
        script::CallGlobal("OnReturnFunction", true);
}

void GMObserveInputHdl::Describe(ClassRecord<GMObserveInputHdl>& c)
{
    c.Field("notifyString", &GMObserveInputHdl::notifyString);
}

void GMObserveInputHdl::Update(float)
{
    // The three tests are independent, so one frame can make up to three calls.
    if (const float wheel = Input::Wheel(); wheel != 0)
        NotifyLua(wheel > 0 ? 1 : -1);
    if (Input::WentUp(MouseButton::Left))
        NotifyLua(1);
    if (Input::WentUp(MouseButton::Right))
        NotifyLua(-1);
}

void GMObserveInputHdl::NotifyLua(int num) const
{
    script::CallGlobal(notifyString.c_str(), num);
}

void GameAutomator::Describe(ClassRecord<GameAutomator>& c)
{
    c.StaticProperty("Instance", [] { return &Instance(); });
    c.Method("RegisterCallBack", &GameAutomator::RegisterCallBack);
    c.Method("UnRigisterCallBack", &GameAutomator::UnRigisterCallBack);
}

GameAutomator& GameAutomator::Instance()
{
    if (!m_instance)
        m_instance = Scene::FindComponent<GameAutomator>();
    if (!m_instance)
        m_instance = &GameObject::Create("GameAutomator").Add<GameAutomator>();
    return *m_instance;
}

}   // namespace client
