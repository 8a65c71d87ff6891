#include "ui/routing/qgui_msg_handler.h"

#include "engine/canvas/controls/button.h"
#include "engine/canvas/controls/input_field.h"
#include "engine/canvas/controls/scroll_bar.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/slider.h"
#include "engine/toolkit/tweens/ui_tweener.h"
#include "ui/routing/small_components.h"
#include "ui/widgets/toggle_ext.h"

#include <bit>

namespace ui {

namespace {

/// An event: the function that it calls, and the listener's list that it comes from. The list's arguments are the
/// function's further ones, a vector as its two numbers.
template <class Listener, class... A>
struct Route
{
    const Message& message;
    Delegate<A...> Listener::*list;
};

template <script::Literal Name, class Listener, class... A>
constexpr Route<Listener, A...> To(Delegate<A...> Listener::*list)
{
    return {ObjectMessage<Name>, list};
}

constexpr auto clickRoute = To<"onClick">(&QGUIEventListenner::onClick);   // then "onGuideClick", then the tips
constexpr std::tuple pointerRoutes{
    To<"onDown">(&QGUIEventListenner::onDown),
    To<"onDownDetail">(&QGUIEventListenner::onDownDetail),
    To<"onUp">(&QGUIEventListenner::onUp),
    To<"onUpDetail">(&QGUIEventListenner::onUpDetail),
    To<"onEnter">(&QGUIEventListenner::onEnter),
    To<"onExit">(&QGUIEventListenner::onExit),
    To<"onSelect">(&QGUIEventListenner::onSelect),
    To<"onDeSelect">(&QGUIEventListenner::onDeSelect),
    To<"onMove">(&QGUIEventListenner::onMove),
    To<"onSubmit">(&QGUIEventListenner::onSubmit),
    To<"onCancel">(&QGUIEventListenner::onCancel),
    To<"onBeginDrag">(&QGUIEventListenner::onBeginDrag),
    To<"onDrag">(&QGUIEventListenner::onDrag),
    To<"onEndDrag">(&QGUIEventListenner::onEndDrag),
    To<"onDrop">(&QGUIEventListenner::onDrop),
    To<"onScroll">(&QGUIEventListenner::onScroll),
    To<"onUpdateSelected">(&QGUIEventListenner::onUpdateSelected),
    To<"onInitializePotentialDrag">(&QGUIEventListenner::onInitializePotentialDrag),
};
constexpr auto scrollViewRoute = To<"onRectValueChanged">(&OtherEventListenner::scrollrectvalueChangeAction);
constexpr std::tuple valueRoutes{
    To<"onStrValueChanged">(&OtherEventListenner::inputvalueChangeAction),
    To<"onEditEnd">(&OtherEventListenner::inputeditEndAction),
    To<"onBoolValueChanged">(&OtherEventListenner::togglevalueChangeAction),
    To<"onFloatValueChanged">(&OtherEventListenner::slidervalueChangeAction),
    To<"onFloatValueChanged">(&OtherEventListenner::scrollbarvalueChangeAction),
    To<"onIntValueChanged">(&OtherEventListenner::dropdownvalueChangeAction),
    scrollViewRoute,
    To<"onPlayTweenFinish">(&OtherEventListenner::OnPlayTweenHandle),
};

template <class T>
std::tuple<const T&> Spread(const T& value)
{
    return {value};
}
std::tuple<float, float> Spread(const Vector2& value)
{
    return {value.x, value.y};
}

template <class Listener, class... A>
void Subscribe(QGUIMsgHandler& router, Listener& listener, const Route<Listener, A...>& route)
{
    auto dispatch = [self = Handle(&router), message = &route.message](GameObject& widget, A... arguments) {
        if (const QGUIMsgHandler* living = self.Get()) {
            std::apply([&](const auto&... each) { living->OprLuaCall(*message, widget, each...); },
                       std::tuple_cat(Spread(arguments)...));
        }
    };
    (listener.*route.list).Subscribe(router, dispatch);
}

template <class Listener, class... Routes>
void SubscribeAll(QGUIMsgHandler& router, Listener& listener, const std::tuple<Routes...>& routes)
{
    std::apply([&](const Routes&... route) { (Subscribe(router, listener, route), ...); }, routes);
}

template <class Listener, class... Routes>
void UnsubscribeAll(QGUIMsgHandler& router, Listener& listener, const std::tuple<Routes...>& routes)
{
    std::apply([&](const Routes&... route) { ((listener.*route.list).Unsubscribe(router), ...); }, routes);
}

/// Each of the three calls may destroy the router or the widget.
void DispatchClick(const Handle<QGUIMsgHandler>& router, GameObject& widget)
{
    if (!router)
        return;
    router->OprLuaCall(clickRoute.message, widget);
    if (router && !widget.IsDestroyed())
        router->OprLuaCall(ObjectMessage<"onGuideClick">, widget);
    const CommonTips* tips = widget.IsDestroyed() ? nullptr : widget.Get<CommonTips>();
    if (tips && !tips->tips_string.empty() && script::wLua::L)
        script::CallGlobal("ShowCommonTips", tips->tips_string);
}

template <class T>
bool Is(const Selectable& control)
{
    return dynamic_cast<const T*>(&control) != nullptr;
}

bool TakesDrags(const Selectable& control)
{
    if (Is<Button>(control))   // inside a scroll view, drags are the view's
        return !control.Object().GetInParents(ClassOf<ScrollView>(), true);
    if (const auto* toggle = dynamic_cast<const ToggleExt*>(&control))
        return toggle->useDrag;
    return Is<ScrollBar>(control) || Is<InputField>(control) || Is<Slider>(control);
}

}   // namespace

void QGUIMsgHandler::Describe(ClassRecord<QGUIMsgHandler>& c)
{
    DescribeRouter(c, &QGUIMsgHandler::setMsgTable);
    c.Method("AddLuaEventHandler", &QGUIMsgHandler::AddLuaEventHandler);
    c.Method("AddCustomClickEventHandler", &QGUIMsgHandler::AddCustomClickEventHandler);
}

void QGUIMsgHandler::Update(float)
{
    m_table.Send(PlainMessage<"tick">, Object());
}

void QGUIMsgHandler::setMsgTable(script::LuaReference msgTable, script::LuaReference instance)
{
    m_table.Set(std::move(msgTable), std::move(instance));
}

void QGUIMsgHandler::Touch(GameObject& obj)
{
    for (ScrollView* view : obj.GetAllInChildren<ScrollView>(true))
        Subscribe(*this, view->Object().GetOrAdd<OtherEventListenner>(), scrollViewRoute);
    for (Selectable* control : obj.GetAllInChildren<Selectable>(true))
        AddEventHandler(*control);
    for (UITweener* tweener : obj.GetAllInChildren<UITweener>())
        SubscribeAll(*this, tweener->Object().GetOrAdd<OtherEventListenner>(), valueRoutes);
}

void QGUIMsgHandler::UnTouch(GameObject& obj)
{
    for (Selectable* control : obj.GetAllInChildren<Selectable>(true))
        RemoveEventHandler(control->Object());
}

void QGUIMsgHandler::AddEventHandler(Selectable& control)
{
    GameObject& object = control.Object();
    QGUIEventListenner* listener = object.Get<QGUIEventListenner>();
    if (!listener)
        listener = TakesDrags(control) ? &object.Add<QGUIDragEventListenner>() : &object.Add<QGUIEventListenner>();
    listener->mCurSelectableComponent = &control;

    QGUIMsgHandler* owner = listener->TouchedMsgHandler.Get();
    if (owner == this)
        return;
    if (owner)
        owner->RemoveEventHandler(object);
    listener->TouchedMsgHandler = this;
    listener->onClick.Subscribe(*this, [self = Handle(this)](GameObject& widget) { DispatchClick(self, widget); });
    SubscribeAll(*this, *listener, pointerRoutes);
    SubscribeAll(*this, object.GetOrAdd<OtherEventListenner>(), valueRoutes);
}

void QGUIMsgHandler::RemoveEventHandler(GameObject& object)
{
    QGUIEventListenner* listener = object.Get<QGUIEventListenner>();
    if (!listener || listener->TouchedMsgHandler.Get() != this)
        return;
    listener->onClick.Unsubscribe(*this);
    UnsubscribeAll(*this, *listener, pointerRoutes);
    if (OtherEventListenner* relay = object.Get<OtherEventListenner>())
        UnsubscribeAll(*this, *relay, valueRoutes);
    m_luaOprFuncDic.erase(&object);
    listener->TouchedMsgHandler = nullptr;
}

void QGUIMsgHandler::AddLuaEventHandler(GameObject* obj, std::string eventName, std::string func)
{
    if (!obj)
        return;
    // The rows of a list come and go for as long as its panel lives.
    if (std::has_single_bit(m_luaOprFuncDic.size()))
        std::erase_if(m_luaOprFuncDic, [](const auto& entry) { return !entry.first; });
    m_luaOprFuncDic[obj][std::move(eventName)] = std::move(func);
    Touch(*obj);
}

void QGUIMsgHandler::AddCustomClickEventHandler(GameObject* obj, script::LUACALLBACKFUNC func)
{
    if (!obj)
        return;
    QGUIEventListenner& listener = obj->GetOrAdd<QGUIEventListenner>();
    listener.mCurSelectableComponent = obj->Get<Selectable>();
    listener.onClick.Clear();
    auto kept = std::make_shared<script::LUACALLBACKFUNC>(std::move(func));
    listener.onClick.Subscribe(listener, [kept](GameObject&) { kept->Call(); });
}

const std::string* QGUIMsgHandler::FindOverride(GameObject& widget, std::string_view eventName) const
{
    const auto entry = m_luaOprFuncDic.find(&widget);
    if (entry == m_luaOprFuncDic.end())
        return nullptr;
    const auto found = entry->second.find(eventName);
    return found == entry->second.end() ? nullptr : &found->second;
}

}   // namespace ui
