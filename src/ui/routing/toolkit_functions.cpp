#include "ui/routing/toolkit_functions.h"

#include "engine/toolkit/widgets/ui_draw_call.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "script/known_object.h"

namespace ui {

using namespace engine;

namespace {

/// (object, value, maximum, [fill direction])
void SetProgress(Arguments& in, Results&)
{
    GameObject& object = Required<GameObject>(in, 1);
    auto* sprite = object.Get<UISprite>();
    if (!sprite)
        throw script::CheckError("SetProgress: gameobject must have UISprite Component");
    const float ratio = in.Read<float>(2) / in.Read<float>(3);
    sprite->SetType(UISpriteType::Filled);
    sprite->SetFillDirection(in.Count() == 4 ? in.Read<FillMethod>(4) : FillMethod::Horizontal);
    sprite->SetFillAmount(ratio);
    object.SetActive(ratio > 0);
}

void GetMaxKGUIDepthRecursively(Arguments& in, Results& out)
{
    if (const auto* object = script::ObjectIfAny<GameObject>(in, 1))
        out.Push(UITools::MaxDepth(*object, 0));
}

void AddKGUIDepthRecursively(Arguments& in, Results&)
{
    const auto* object = script::ObjectIfAny<GameObject>(in, 1);
    if (!object)
        return;
    if (!lua_isnumber(script::StateOf(in), 2))
        throw script::CheckError("AddKGUIDepthRecursively: param 2 must be number");
    UITools::AdjustDepth(*object, in.Read<int>(2));
}

}   // namespace

void DescribeToolkitFunctions(script::FunctionTable& util)
{
    util.Function("SetProgress", SetProgress, {"gameobject", "float", "float"});
    util.Function("GetMaxKGUIDepthRecursively", GetMaxKGUIDepthRecursively);
    util.Function("AddKGUIDepthRecursively", AddKGUIDepthRecursively);
    util.Function("UIReleaseInactive", UIDrawCall::ReleaseInactive);
}

}   // namespace ui
