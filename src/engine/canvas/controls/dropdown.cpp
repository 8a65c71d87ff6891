/*
 * Shows the chosen option in a caption, and all options in a list that exists only while it is
 * open. Show copies the template, puts a blocker over the root canvas and the list above that, and
 * fills the list with one item per option. DropdownItem::Choose closes the list and then sets the
 * value. Many steps can run scripts that destroy or close things, so the code tests its handles
 * again after them.
 */
#include "engine/canvas/controls/dropdown.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/toggle.h"
#include "engine/canvas/events/event_system.h"

namespace engine {

namespace {

constexpr int DropdownListOrder = 30000;

void PutOnTop(GameObject& object, int sortingOrder)
{
    auto& canvas = object.GetOrAdd<Canvas>();
    // Overriding also frees the object from the masks above it, so a dropdown below a RectMask
    // opens uncut.
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(sortingOrder);
    object.GetOrAdd<GraphicRaycaster>();
}

void Dismiss(GameObject& object)
{
    // The object can still be used after Destroy; switching it off takes it from sight and hits at
    // once.
    Destroy(&object);
    object.SetActive(false);
}

/// The upper edge stays where it is.
void GrowDownwards(RectTransform& rect, float height)
{
    // From 20 to 100 units the growth is 80, and the lower edge falls by 80. With no options the
    // height is 0, the growth negative, and the rectangle shrinks.
    const float growth = height - rect.Size().y;
    rect.SetOffsetMin(rect.OffsetMin() - Vector2{0, growth});
}

}   // namespace

void Dropdown::Describe(ClassRecord<Dropdown>& c)
{
    c.Parent<Selectable>();
    c.Field("template", &Dropdown::listTemplate);
    c.Field("itemText", &Dropdown::itemText);
    c.Property("caption", &Dropdown::Caption, &Dropdown::SetCaption);
    c.Property("options", &Dropdown::Options, &Dropdown::SetOptions);
    c.Property("value", &Dropdown::Value, &Dropdown::SetValue);
    c.Property("onValueChanged", &Dropdown::onValueChanged);
    c.Method("Show", &Dropdown::Show);
    c.Method("Hide", &Dropdown::Hide);
}

void Dropdown::Created()
{
    Selectable::Created();
    // Until here m_value is kept as given, so a value of 3 may be set before the options it refers
    // to. From now on the setters cut it to the range.
    m_isCreated = true;
    m_value = Value();
    if (listTemplate)
        listTemplate->Object().SetActive(false);
}

void Dropdown::Enabled()
{
    Selectable::Enabled();
    ShowCaption();
}

void Dropdown::Disabled()
{
    Selectable::Disabled();
    // The list lies beside the template and the blocker below the root canvas, so neither need
    // vanish with the dropdown.
    Hide();
}

int Dropdown::Value() const
{
    // With three options 7 gives 2 and -4 gives 0. Without options the inner minimum is -1 and the
    // result 0, so 0 doesn't prove that an option exists.
    return std::max(std::min(m_value, static_cast<int>(m_options.size()) - 1), 0);
}

void Dropdown::SetValue(int value)
{
    const int before = Value();
    m_value = value;
    if (m_isCreated)
        m_value = Value();
    // Compares what Value returns: with three options and the last chosen, setting 9 changes
    // nothing and fires nothing.
    if (Value() == before)
        return;
    ShowCaption();
    onValueChanged->Invoke(Value());
}

void Dropdown::SetOptions(std::vector<std::string> options)
{
    // The items of an open list stand for the old options.
    Hide();
    const int before = Value();
    m_options = std::move(options);
    if (m_isCreated)
        m_value = Value();
    ShowCaption();
    // Only the index counts: going from five options to three with 4 chosen gives 2 and fires,
    // while other texts at the same index don't.
    if (Value() != before)
        onValueChanged->Invoke(Value());
}

void Dropdown::SetCaption(Text* caption)
{
    m_caption = caption;
    ShowCaption();
}

void Dropdown::ShowCaption()
{
    if (m_caption)
        m_caption->SetText(m_options.empty() ? std::string_view() : m_options[static_cast<std::size_t>(Value())]);
}

void Dropdown::OnPointerClick(PointerEventData& data)
{
    if (data.button == MouseButton::Left)
        Show();
}

void Dropdown::OnMove(AxisEventData& data)
{
    if (!m_list)
        Selectable::OnMove(data);
}

void Dropdown::Show()
{
    // While CreateDropdownList runs, m_list is still empty; m_isOpening keeps scripts called from
    // there from opening a second list.
    if (m_list || m_isOpening || !IsUsable() || !listTemplate || !Canvas::RootAbove(Object()))
        return;
    const Toggle* item = listTemplate->Object().GetInChildren<Toggle>(true);
    // The item must lie below the template, because AddItems puts the copies under the item's
    // parent. Were it the template itself, they would land outside the list.
    if (!item || &item->Object() == &listTemplate->Object())
        throw std::invalid_argument("Dropdown: a child with a Toggle was expected in the template of " +
                                    Object().Name());
    // The copy starts out inactive too, and is filled before SetActive(true) enables it.
    listTemplate->Object().SetActive(false);
    Hide();   // a list that somebody else destroyed has left its blocker
    if (!listTemplate)
        return;

    // An override may call scripts, and those may do anything.
    m_isOpening = true;
    RunLogged([&] { m_list = CreateDropdownList(listTemplate->Object()); });
    m_isOpening = false;
    Canvas* root = IsDestroyed() ? nullptr : Canvas::RootAbove(Object());
    // Hide also dismisses a list that was made but can't be shown any more.
    if (!root || !m_list || !IsUsable())
        return Hide();
    m_blocker = CreateBlocker(*root);
    PutOnTop(*m_list, DropdownListOrder);
    const Handle<GameObject> chosen = AddItems(*m_list);
    // Comes after AddItems to reach the new items, and includes inactive controls because the list
    // is still off.
    for (Selectable* control : m_list->GetAllInChildren<Selectable>(true))
        control->navigationScope = m_list;
    m_list->SetActive(true);
    if (m_list)
        PlaceList(m_list->GetOrAdd<RectTransform>());
    if (chosen && EventSystem::Current())
        EventSystem::Current()->SetSelected(chosen.Get());
}

Handle<GameObject> Dropdown::AddItems(GameObject& list)
{
    Toggle* model = list.GetInChildren<Toggle>(true);
    if (!model || !listTemplate)
        return {};
    // A copy has its texts in the same order as the template's item.
    const Toggle* original = listTemplate->Object().GetInChildren<Toggle>(true);
    const std::vector<Text*> texts = (original ? original : model)->Object().GetAllInChildren<Text>(true);
    // When itemText isn't in the item, this is texts.size(), and the test in the loop leaves the
    // copies' texts alone.
    const auto textIndex = static_cast<std::size_t>(std::ranges::find(texts, itemText.Get()) - texts.begin());

    GameObject& content = *model->Object().Parent();
    const float height = model->GetRectTransform().Size().y;
    Handle<GameObject> chosen;
    for (int i = 0; i < std::ssize(m_options); ++i) {
        const std::string& option = m_options[static_cast<std::size_t>(i)];
        GameObject& object = Instantiate(model->Object(), &content);
        object.SetName("Item " + std::to_string(i));
        object.SetActive(true);
        object.Get<Toggle>()->SetOn(i == Value());
        if (const std::vector<Text*> own = object.GetAllInChildren<Text>(true); textIndex < own.size())
            own[textIndex]->SetText(option);
        auto& item = object.Add<DropdownItem>();
        item.dropdown = this;
        item.option = i;
        auto& rect = *object.Get<RectTransform>();
        // Hung from the content's upper edge, one below the other: with a height of 20, item 2
        // reaches from -60 to -40. The horizontal anchors and offsets stay those of the model.
        rect.SetAnchors({rect.AnchorMin().x, 1}, {rect.AnchorMax().x, 1});
        rect.SetOffsets({rect.OffsetMin().x, -height * float(i + 1)}, {rect.OffsetMax().x, -height * float(i)});
        if (i == Value())
            chosen = &object;
    }
    model->Object().SetActive(false);
    GrowDownwards(content.GetOrAdd<RectTransform>(), height * float(m_options.size()));
    return chosen;
}

void Dropdown::ScrollTo(int option)
{
    // Of five options, the first gives 1, the second 0.75 and the last 0. A single option is left
    // out, as it would divide by 0.
    if (auto* view = m_list ? m_list->GetInChildren<ScrollView>() : nullptr; view && m_options.size() > 1)
        view->SetNormalizedPositionAlong(Axis::Vertical, 1 - float(option) / float(m_options.size() - 1));
}

void Dropdown::PlaceList(RectTransform& list)
{
    ScrollTo(Value());

    // One that would stick out of the canvas opens on the other side, if it sticks out less there.
    const Canvas* root = Canvas::RootAbove(list.Object());
    if (!root)
        return;
    auto excess = [&] {
        const Box2 whole = Box2::Of(root->GetRectTransform().LocalRect());
        const Box2 box =
            Box2::Of(list.LocalRect()).Transformed(root->Transform().WorldToLocal() * list.Transform().LocalToWorld());
        // How far the list sticks out below or above, whichever is more, in the root's units: in a
        // canvas from -540 to 540, a list from -600 to -400 gives 60.
        return std::max({whole.min.y - box.min.y, box.max.y - whole.max.y, 0.f});
    };
    auto flip = [&] {
        const Vector2 min = list.AnchorMin(), max = list.AnchorMax(), position = list.AnchoredPosition();
        // Mirrors the list vertically within its parent: anchors at 0, pivot at 1 and position -2
        // become 1, 0 and 2. A second flip restores all of them, which the way back below relies
        // on.
        list.SetAnchors({min.x, 1 - max.y}, {max.x, 1 - min.y});
        list.SetPivot({list.Pivot().x, 1 - list.Pivot().y});
        list.SetAnchoredPosition({position.x, -position.y});
    };
    if (const float before = excess(); before > 0.5f) {
        flip();
        // On a tie the list returns to the template's side.
        if (excess() >= before)
            flip();
    }
}

void Dropdown::Hide()
{
    // Emptied before anything is destroyed, so a Hide called again from there finds nothing to do.
    const Handle<GameObject> list = std::exchange(m_list, {}), blocker = std::exchange(m_blocker, {});
    if (list)
        DestroyDropdownList(*list);
    if (blocker)
        DestroyBlocker(*blocker);
}

GameObject* Dropdown::CreateDropdownList(GameObject& source)
{
    // Under the same parent, so that the copied anchors and offsets mean the same place.
    GameObject& list = Instantiate(source, source.Parent());
    list.SetName("Dropdown List");
    return &list;
}

void Dropdown::DestroyDropdownList(GameObject& list)
{
    Dismiss(list);
}

GameObject* Dropdown::CreateBlocker(Canvas& root)
{
    GameObject& blocker = GameObject::Create("Blocker", &root.Object());
    blocker.SetLayer(root.Object().Layer());
    auto& graphic = blocker.Add<Graphic>();
    // Invisible, yet still a graphic that can be hit.
    graphic.SetColor({0, 0, 0, 0});
    graphic.GetRectTransform().SetAnchors(Vector2::Zero(), Vector2::One());
    graphic.GetRectTransform().SetOffsets({}, {});
    // One below the list: it covers the rest of the canvas, but not the items.
    PutOnTop(blocker, DropdownListOrder - 1);
    blocker.Add<DropdownItem>().dropdown = this;
    return &blocker;
}

void Dropdown::DestroyBlocker(GameObject& blocker)
{
    Dismiss(blocker);
}

void DropdownItem::OnMove(AxisEventData&)
{
    // Scrolls to the item that is selected by now, which need not be this one.
    const GameObject* selected = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    const auto* item = selected ? selected->Get<DropdownItem>() : nullptr;
    if (dropdown && item && item->option)
        dropdown->ScrollTo(*item->option);
}

void DropdownItem::Choose(std::optional<int> value)
{
    // Held locally, since Hide dismisses the list with this item in it. The dropdown may go as
    // well, hence the test before each step.
    const Handle<Dropdown> owner = dropdown;
    if (owner)
        owner->Hide();
    if (owner && owner->IsUsable())
        owner->Select();
    // Set last, so handlers of onValueChanged find the list closed. Without a value the choice
    // only closes it.
    if (owner && value)
        owner->SetValue(*value);
}

}   // namespace engine
