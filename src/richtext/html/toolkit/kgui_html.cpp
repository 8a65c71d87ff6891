/*
 * Draws a component's HTML text as child objects and redraws it when the text changes. Setting a
 * text only marks it; Update or one of the Force calls leads to UpdateHTML, which compiles the
 * text, removes the old children, draws the new ones and destroys kept objects whose id was not
 * drawn. The static `current` carries the settings to the device meanwhile. Scripts can run in the
 * midst and destroy the component, so a handle to it is checked before its members are used again.
 */
#include "richtext/html/toolkit/kgui_html.h"

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/text/utf16.h"
#include "engine/toolkit/scrolling/ui_scroll_view.h"
#include "richtext/chat/ec_chat_utility.h"

#include <set>

namespace richtext {

namespace {

/// For scripts only: neither stored nor copied.
template <auto Member>
void DescribeState(ClassRecord<KGUIHTML>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(std::declval<KGUIHTML>().*Member)>;
    c.Computed(
        name, [](KGUIHTML& self) { return self.*Member; }, [](KGUIHTML& self, T value) { self.*Member = value; });
}

// The settings are static, so what a script writes lasts only until the next drawing of any
// KGUIHTML sets its own.
template <auto Member>
void DescribeCurrent(ClassRecord<KGUIHTML>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(KGUIHTML::current.*Member)>;
    c.StaticProperty(
        name, [] { return KGUIHTML::current.*Member; }, [](T value) { KGUIHTML::current.*Member = value; });
}

void ReportLinkClick(GameObject* clicked, std::optional<std::string> param)
{
    if (const auto* link = clicked ? clicked->Get<KGUILinkText>() : nullptr)
        ECChatUtility::OnClickHTML(*clicked, param.value_or(link->linkText));
    else
        Log::Warning("ECTextItemComponent OnClick: no KGUILinkText");
}

}   // namespace

void KGUIHTML::Describe(ClassRecord<KGUIHTML>& c)
{
    c.Property("_html", &KGUIHTML::Html, &KGUIHTML::SetHtml);
    c.Computed("html", &KGUIHTML::Html, &KGUIHTML::SetHtml);
    c.Field("maxLineWidth", &KGUIHTML::maxLineWidth);
    c.Field("autoScroll", &KGUIHTML::autoScroll);
    c.Field("depth", &KGUIHTML::depth);
    c.Field("labelOverflow", &KGUIHTML::labelOverflow);
    c.Field("labelCrispness", &KGUIHTML::labelCrispness);
    c.Field("defaultFont", &KGUIHTML::defaultFont);
    c.Field("target", &KGUIHTML::target);
    c.Field("forceUpdateNow", &KGUIHTML::forceUpdateNow);
    DescribeState<&KGUIHTML::NeedUpdate>(c, "NeedUpdate");
    DescribeState<&KGUIHTML::height>(c, "height");
    DescribeState<&KGUIHTML::width>(c, "width");
    DescribeState<&KGUIHTML::gameobjs>(c, "gameobjs");
    DescribeState<&KGUIHTML::gameobjinuse>(c, "gameobjinuse");
    DescribeCurrent<&Settings::root>(c, "currentRoot");
    DescribeCurrent<&Settings::defaultFont>(c, "currentDefaultFont");
    DescribeCurrent<&Settings::depth>(c, "currentDepth");
    DescribeCurrent<&Settings::labelOverflow>(c, "currentLabelOverflow");
    DescribeCurrent<&Settings::labelCrispness>(c, "currentLabelCrispness");
    c.Method("ForceHtmlText", &KGUIHTML::ForceHtmlText);
    c.Method("ForceUpdate", &KGUIHTML::ForceUpdate);
    c.Method("TotlaHeight", &KGUIHTML::TotlaHeight);
    c.Method("TotalWidth", &KGUIHTML::TotalWidth);
    c.Method("onLinkClicked", &KGUIHTML::onLinkClicked);
}

void KGUIHTML::Update(float)
{
    // The exchange comes first so that it runs even when NeedUpdate is set; the other way round
    // the flag would survive and cause a second update.
    if (std::exchange(forceUpdateNow, false) || NeedUpdate)
        UpdateHTML();
}

void KGUIHTML::SetHtml(std::optional<std::string> text)
{
    // An earlier request must not be lost: going from A to B and back to A still draws. The
    // comparison has to come before the move.
    NeedUpdate |= text != _html;
    _html = std::move(text);
}

void KGUIHTML::ForceHtmlText(std::optional<std::string> text)
{
    _html = std::move(text);
    UpdateHTML();
}

void KGUIHTML::ForceUpdate()
{
    UpdateHTML();
}

int KGUIHTML::TotlaHeight()
{
    // A text whose height really is 0 is drawn again at each call. During an update this returns
    // the old value.
    if (height == 0)
        UpdateHTML();
    return height;
}

int KGUIHTML::TotalWidth()
{
    if (width == 0)
        UpdateHTML();
    return width;
}

void KGUIHTML::UpdateHTML()
{
    // Scripts hear what is logged meanwhile: they may ask for an update, which waits, or destroy this.
    NeedUpdate = m_isUpdating;
    if (m_isUpdating || !_html)
        return;
    const Handle<KGUIHTML> self = this;
    // Destroyed clears `compiler`, so the layout in use is held here, where it outlives the
    // component.
    Pooled<HtCompiler> layout = compiler ? std::move(compiler) : HtEngine::GetCompiler();
    m_isUpdating = true;
    RunLogged([&] { CompileAndDraw(*layout); });
    if (!self)
        return;
    m_isUpdating = false;
    height = layout->Height();
    width = layout->Width();
    compiler = std::move(layout);
    if (autoScroll != AutoScrollType::MANUAL && IsActiveAndEnabled()) {
        const UIPivot pivot = autoScroll == AutoScrollType::AUTO_BOTTOM ? UIPivot::BottomLeft : UIPivot::TopLeft;
        StartJob(UIScrollView::ResetAtFrameEnds(&Object(), pivot));
    }
}

void KGUIHTML::CompileAndDraw(HtCompiler& layout)
{
    const Handle<KGUIHTML> self = this;
    // If another KGUIHTML is drawn during Compile, it overwrites `current`; hence this copy, which
    // is set again before Draw.
    const Settings own{UIRoot::Above(Object()), defaultFont.Get(), depth, labelOverflow, labelCrispness};
    current = own;
    layout.Compile(ToUtf16(*_html), maxLineWidth < 1 ? Screen::Width() : maxLineWidth);
    if (!self)
        return;
    const Handle<engine::Transform> root = &Transform();
    // Comes after Compile, so that a compile that throws leaves the old children, and before Draw,
    // so that no new child is taken for an old one.
    DestroyDrawnChildren();
    current = own;
    layout.Draw(Time::Delta(), root);
    if (self)
        DestroyUnusedGameObjects();
}

void KGUIHTML::DestroyDrawnChildren()
{
    std::set<const GameObject*> kept;
    for (const auto& [id, object] : gameobjs)
        kept.insert(object.Get());
    // A copy, as SetParent below changes the list of children, and of handles, as a child may be
    // gone by its turn.
    const std::vector<Handle<engine::Transform>> children(Transform().Children().rbegin(),
                                                          Transform().Children().rend());
    for (const auto& child : children) {
        if (!child || kept.contains(&child->Object()))
            continue;
        Destroy(&child->Object());
        // The object can outlive Destroy, so it is this that takes it out of the children before
        // Draw.
        child->SetParent(nullptr, false);
    }
}

void KGUIHTML::DestroyUnusedGameObjects()
{
    for (const auto& [id, object] : gameobjs) {
        if (object && !gameobjinuse.contains(id))
            Destroy(object.Get());
    }
    // With a and b kept and b and c drawn, a is destroyed, and b and c are kept for the next
    // update, which begins with nothing in use.
    gameobjs = std::exchange(gameobjinuse, {});
}

GameObject* KGUIHTML::Reuse(std::string_view id)
{
    const auto found = gameobjs.find(std::string(id));
    if (found == gameobjs.end() || !found->second || Scene::IsDestroyPending(*found->second))
        return nullptr;
    gameobjinuse.insert(*found);
    return found->second.Get();
}

void KGUIHTML::Keep(std::string_view id, GameObject& object)
{
    // In gameobjs a second tag with this id finds it during the same update; in gameobjinuse it
    // survives DestroyUnusedGameObjects.
    gameobjs[std::string(id)] = gameobjinuse[std::string(id)] = &object;
}

void KGUIHTML::onLinkClicked(GameObject* clicked)
{
    ReportLinkClick(clicked, std::nullopt);
}

void ECTextItemComponent::Describe(ClassRecord<ECTextItemComponent>& c)
{
    c.Parent<KGUIHtmlComponent>();
    c.Method("OnClick", &ECTextItemComponent::OnClick);
}

void ECTextItemComponent::OnClick()
{
    ReportLinkClick(&Object(), param);
}

}   // namespace richtext
