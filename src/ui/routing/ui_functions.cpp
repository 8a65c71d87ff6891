/*
 * Gives scripts a set of GameUtil functions for dropdowns, scroll and drag listeners, searches by
 * name and a few single calls on controls, fonts and layers. DescribeUiFunctions enters each one
 * in the function table under its script name. Most take typed parameters; the two that take raw
 * arguments check them by hand, because they walk a table or accept several optional functions.
 * Scroll listeners share one piece of state, a map from numbers to living callbacks: OnScrolling
 * hands out the number and UnRefLuaCallback takes it back.
 */
#include "ui/routing/ui_functions.h"

#include "engine/canvas/controls/dropdown.h"
#include "engine/core/scene/subtree.h"
#include "engine/files/text_pieces.h"
#include "engine/text/font.h"
#include "ui/routing/drag_components.h"
#include "ui/routing/gui_root.h"
#include "ui/widgets/small/flash_window.h"

#include <unordered_map>

namespace ui {

namespace {

// The options are collected in full before the dropdown is touched, so a bad element leaves its
// old options in place.
void SetDropdownOptions(Arguments& in, Results&)
{
    Dropdown& dropdown = Required<Dropdown>(in, 1);
    lua_State* L = script::StateOf(in);
    if (!lua_istable(L, 2))
        throw script::CheckError("SetDropdownOptions: param 2 must be table");
    std::vector<std::string> options;
    // lua_next needs the previous key on top of the stack, so each round pops only the value. The
    // last call pops the key itself. The order is that of lua_next, which Lua doesn't define.
    for (lua_pushnil(L); lua_next(L, 2); lua_pop(L, 1)) {
        // lua_isstring is true for numbers too, so {"a", 2} passes, while a boolean or a nested
        // table throws.
        if (!lua_isstring(L, -1))
            throw std::invalid_argument("Lua traceback:");
        options.push_back(script::Read<std::string>(L, -1));
    }
    dropdown.SetOptions(std::move(options));
}

/// A callback of OnScrolling, which ends with its scroll view or when scripts release it by its number. No number is
/// given out twice, as those of references are: a late or second release must not silence another view's callback.
class ScrollCallback
{
public:
    explicit ScrollCallback(script::LUACALLBACKFUNC function) : m_function(std::move(function))
    {
        // Enters this object's address in the map, which is why it can't be copied: a copy would
        // share the number, and its destructor would remove the entry of the original.
        Living()[m_number] = this;
    }
    ScrollCallback(const ScrollCallback&) = delete;
    // Does nothing if Release has already taken the entry out.
    ~ScrollCallback() { Living().erase(m_number); }

    int Number() const { return m_number; }
    void Call(Vector2 position) const { m_function.CallNamed(position); }

    static void Release(int number)
    {
        // The entry leaves the map before the function is released, so a second call with the same
        // number finds nothing. The object itself stays with its scroll view's listener.
        if (auto found = Living().extract(number))
            found.mapped()->m_function.unRef();
    }

private:
    static std::unordered_map<int, ScrollCallback*>& Living()
    {
        // Allocated once and not deleted, so that callbacks destroyed while the program exits can
        // still erase themselves.
        static auto& living = *new std::unordered_map<int, ScrollCallback*>;
        return living;
    }

    inline static int m_lastNumber = 0;
    // Incremented before use: the first callback gets 1, and 0 is not given out at the start.
    const int m_number = ++m_lastNumber;
    script::LUACALLBACKFUNC m_function;
};

int LuaOnScrolling(ScrollView& view, script::LUACALLBACKFUNC function)
{
    // Shared, because the listener may be copied but the callback may not. Once this function
    // returns, the listener's copies are the only owners, and the callback dies with the last of
    // them.
    const auto callback = std::make_shared<ScrollCallback>(std::move(function));
    view.onValueChanged->Add([callback](Vector2 position) { callback->Call(position); });
    return callback->Number();
}

void LuaAddDragListener(Arguments& in, Results&)
{
    static constexpr std::pair<const char*, script::LUACALLBACKFUNC Dragable::*> callbacks[] = {
        {"second", &Dragable::onBeginDragInLua},
        {"third", &Dragable::onDragingInLua},
        {"fourth", &Dragable::onDragEndInLua}};
    lua_State* L = script::StateOf(in);
    // All three positions are checked before a field is set, so a wrong fourth parameter doesn't
    // leave the second one already installed.
    for (int position = 2; const auto& [nth, field] : callbacks) {
        if (!lua_isnoneornil(L, position) && !lua_isfunction(L, position))
            throw script::CheckError(std::string("LuaOnDragEnd: ") + nth + " param must be function");
        ++position;
    }
    Dragable& dragable = Required<Dragable>(in, 1);
    for (int position = 2; const auto& [nth, field] : callbacks) {
        // A position that is nil or left out keeps the function that the field already holds.
        if (auto function = in.Read<script::LUACALLBACKFUNC>(position++))
            dragable.*field = std::move(function);
    }
}

bool IsSameName(std::string_view a, std::string_view b, bool ignoreCase)
{
    return ignoreCase ? EqualsIgnoringCase(a, b) : a == b;
}

/// The object itself first.
template <class Test>
GameObject* FindBreadthFirst(GameObject& root, Test matches)
{
    std::vector<Transform*> queue{&root.Transform()};
    // Goes by index, since the insertion below may reallocate the vector and would invalidate
    // iterators. With children A and B, and A1 under A, the visits are root, A, B, A1.
    for (std::size_t i = 0; i < queue.size(); ++i) {
        const Transform& next = *queue[i];
        if (matches(next.Object().Name()))
            return &next.Object();
        queue.insert(queue.end(), next.Children().begin(), next.Children().end());
    }
    return nullptr;
}

OrNothing<GameObject*> FindChildBFS(GameObject& root, std::string_view wanted, bool ignoreCase)
{
    return FindBreadthFirst(root, [&](std::string_view name) { return IsSameName(name, wanted, ignoreCase); });
}

OrNothing<GameObject*> FindChildBFSByPostfix(GameObject& root, std::string_view suffix, bool ignoreCase)
{
    return FindBreadthFirst(root, [&](std::string_view name) {
        // The size is compared first, because the subtraction is unsigned and would wrap for a
        // name shorter than the suffix. For "ItemIcon" and "Icon", the last four characters are
        // compared.
        return name.size() >= suffix.size() && IsSameName(name.substr(name.size() - suffix.size()), suffix, ignoreCase);
    });
}

bool GetIsOverUI(RectTransform& rectangle, float x, float y)
{
    return rectangle.ContainsScreenPoint({x, y}, GUIRoot::GetQGUICameraComponent());
}

void RawImageSetColor(Graphic& graphic, float r, float g, float b, float a)
{
    graphic.SetColor({r, g, b, a});
}

void SetGameObjectLayerWithItsChildren(GameObject& object, int layer)
{
    SetLayerOfTree(object, layer, false);
}

void FontRequestCharactersInTexture(Font& font, std::string_view characters, int size, int style)
{
    // Keeps the two lowest bits, so the style is from 0 to 3 whatever a script passes: 5 becomes
    // 1.
    font.RequestCharacters(characters, size, static_cast<FontStyle>(style & 3));
}

}   // namespace

void DescribeUiFunctions(script::FunctionTable& util)
{
    util.Function("SetDropdownOptions", SetDropdownOptions);
    util.Function("OnScrolling", LuaOnScrolling, {"userdata", "function"},
                  "LuaOnScrolling: {nth} param must be {word}");
    util.Function("UnRefLuaCallback", ScrollCallback::Release);
    util.Function("AddDragListener", LuaAddDragListener, {"userdata"}, "LuaOnDragEnd: {nth} param must be {word}");
    util.Function("FindChildBFS", FindChildBFS, {"-", "string", "bool"});
    util.Function("FindChildBFSByPostfix", FindChildBFSByPostfix,
                  {"-", "string", {"bool", "FindChildBFS: param 3 must be bool"}});
    util.Function("GetIsOverUI", GetIsOverUI);
    util.Function("RawImageSetColor", RawImageSetColor);
    util.Function("SetGameObjectLayerWithItsChildren", SetGameObjectLayerWithItsChildren);
    util.Function("FontRequestCharactersInTexture", FontRequestCharactersInTexture);

    // Scripts call these; the client has neither a keyboard panel to make room for nor a media player.
    for (const char* name : {"InputFieldPopUpHandle", "InputFieldHideHandle"})
        util.Function(name, [] {});
    for (const char* name : {"MediaPlayerIsPlaying", "MediaPlayerOpenFile", "MediaPlayerPlay", "MediaPlayerStop"})
        util.Function(name, [] { return false; });
    util.Function("ActiveWindow", [] { FlashWindow::Service().ForeGround(); });
}

}   // namespace ui
