/*
 * Keeps skill cool-downs visible on buttons. Scripts store times by slot in ECTimeManager through
 * the GameUtil functions, and attach dials that hold only a slot number. At each refresh a dial
 * reads its slot, turns it into a Reading and hands that to Show, which each kind of dial
 * implements for its own widgets. The sweeping hand is separate: Play gives it its time and
 * callback, and its Update counts down without ECTimeManager.
 */
#include "skills/cool_downs.h"

#include "foundation/time/ec_time_manager.h"
#include "script/known_object.h"

namespace skills {

using foundation::CoolDownItem;
using foundation::ECTimeManager;

namespace {

/// Whole seconds above 1, else tenths.
std::string CountdownText(float seconds, bool roundsUp)
{
    // Rounding up suits a forward dial: 2.3 seconds left reads "3", while the other callers get
    // the nearest, "2". Exactly 1 already falls to the tenths and reads "1.0".
    if (seconds > 1)
        return ToText(Narrow<std::int64_t>(roundsUp ? std::ceil(seconds) : Round(seconds)));
    return FormatNumber(seconds, "0.0");
}

/// Times are milliseconds.
void AddCoolDownData(int slot, int left, int full)
{
    // The casts come before the division to keep the fraction: 1500 ms becomes 1.5 seconds, where
    // whole numbers would give 1.
    ECTimeManager::Instance().SetCoolDownData(slot, static_cast<float>(left) / 1000, static_cast<float>(full) / 1000);
}

/// The seconds left, and those of the whole.
std::tuple<float, float> GetCoolDownData(int slot)
{
    const CoolDownItem* item = ECTimeManager::Instance().GetCoolDownData(slot);
    // A slot without an item gives the script two zeros, the same as a finished cool-down without
    // length.
    return item ? std::tuple(item->CurTime, item->MaxTime) : std::tuple(0.0f, 0.0f);
}

/// The widget that a dial needs on an object; null without the object.
template <class T>
T* DialWidget(const GameObject* object, const char* error)
{
    T* widget = object ? object->Get<T>() : nullptr;
    if (object && !widget)
        throw script::CheckError(error);
    return widget;
}

/// (object, slot, isForward, [gray object])
void AddCoolDownComponent(Arguments& in, Results&)
{
    // The gray object counts only when exactly four arguments came. All the checks stand before
    // GetOrAdd, so a call that throws adds no dial.
    const bool hasGray = in.Count() == 4;
    if (hasGray && !lua_isuserdata(script::StateOf(in), 4))
        throw script::CheckError("AddCoolDownComponent: param 4 must be gameobject");
    GameObject& object = Required<GameObject>(in, 1);
    DialWidget<UISprite>(&object, "AddCoolDownComponent: gameobject must have UISprite Component");
    auto* gray = DialWidget<UISprite>(hasGray ? &Required<GameObject>(in, 4) : nullptr,
                                      "AddCoolDownComponent: gray gameobject must have UISprite Component");
    auto& dial = object.GetOrAdd<CoolDownComponet>();
    dial.CDIndex = in.Read<int>(2);
    dial._isForward = in.Flag(3);
    // Without a gray object a dial that was already there keeps its earlier one, unlike
    // AddQGUICoolDownComponent, which overwrites it with null.
    if (gray)
        dial.GraySprite = gray;
    object.SetActive(true);
}

/// (object, slot, isForward, [gray object, [label object]])
void AddQGUICoolDownComponent(Arguments& in, Results&)
{
    GameObject& object = Required<GameObject>(in, 1);
    DialWidget<Image>(&object, "AddQGUICoolDownComponent: gameobject must have Image Component");
    auto* gray = DialWidget<Image>(script::ObjectIfAny<GameObject>(in, 4),
                                   "AddQGUICoolDownComponent: gray gameobject must have Image Component");
    // The label is read only when exactly five arguments came. A null object passes through
    // DialWidget as a null widget, without an error.
    auto* label = DialWidget<Text>(in.Count() == 5 ? script::ObjectIfAny<GameObject>(in, 5) : nullptr,
                                   "AddQGUICoolDownComponent: label gameobject must have Text Component");
    // A new dial shows cool-down 0 at once, which may hide the object.
    auto& dial = object.GetOrAdd<QGUICoolDownComponent>();
    dial.CDIndex = in.Read<int>(2);
    dial._isForward = in.Flag(3);
    dial.GraySprite = gray;
    dial.DescLabel = label;
    // Comes after the fields, so that a refresh caused by showing the object reads the new slot. A
    // forward dial whose slot is idle hides the object again at its next refresh.
    object.SetActive(true);
}

// The dial stays and keeps refreshing, but from slot 0. A forward one therefore hides its object
// if that slot is idle.
void StopQGUICoolDownComponent(GameObject& object)
{
    if (auto* dial = object.Get<QGUICoolDownComponent>())
        dial->CDIndex = 0;
}

}   // namespace

void CoolDownDial::Describe(ClassRecord<CoolDownDial>& c)
{
    c.Field("CDIndex", &CoolDownDial::CDIndex);
    c.Field("_isForward", &CoolDownDial::_isForward);
}

// Enabled calls this as well, so widgets are looked up anew at each enabling. The lookup must come
// first, because Show works on what it stored.
void CoolDownDial::Start()
{
    FindWidgets();
    Refresh();
}

void CoolDownDial::Refresh()
{
    // The defaults stand for idle: they are shown when the slot has no item and when no time is
    // left.
    Reading reading;
    if (const CoolDownItem* item = ECTimeManager::Instance().GetCoolDownData(CDIndex); item && item->CurTime > 0) {
        // With 3 of 12 seconds left, a forward dial shows 3 seconds and a fill of 0.25, a backward
        // one 9 seconds and 0.75.
        const float seconds = _isForward ? item->CurTime : item->MaxTime - item->CurTime;
        reading = {.isRunning = true, .fill = seconds / item->MaxTime, .seconds = seconds};
    }
    const std::pair shown(CDIndex, _isForward);
    // A slider's listener may have destroyed the dial, or given it another cool-down.
    if (Show(reading) && !reading.isRunning && _isForward && !IsDestroyed() && shown == std::pair(CDIndex, _isForward))
        Object().SetActive(false);
}

void CoolDownComponet::Describe(ClassRecord<CoolDownComponet>& c)
{
    c.Parent<CoolDownDial>();
    c.Field("GraySprite", &CoolDownComponet::GraySprite);
}

bool CoolDownComponet::Show(const Reading& reading)
{
    // False keeps Refresh from hiding an object that this dial can't draw on.
    if (!_sprite)
        return false;
    _sprite->SetType(UISpriteType::Filled);
    _sprite->SetFillDirection(FillMethod::Radial360);
    _sprite->SetFillAmount(reading.fill);
    constexpr float gray = 0.43137255f;
    if (GraySprite)
        GraySprite->SetColor(reading.isRunning ? Color{gray, gray, gray, 1} : Color::White());
    return true;
}

void QGUICoolDownComponent::Describe(ClassRecord<QGUICoolDownComponent>& c)
{
    c.Parent<CoolDownDial>();
    c.Field("GraySprite", &QGUICoolDownComponent::GraySprite);
    c.Field("DescLabel", &QGUICoolDownComponent::DescLabel);
}

void QGUICoolDownComponent::FindWidgets()
{
    _slider = Object().Get<Slider>();
    // At most one of the two is set, and the slider wins. Show relies on this to choose its
    // branch.
    _sprite = _slider ? nullptr : Object().Get<Image>();
}

bool QGUICoolDownComponent::Show(const Reading& reading)
{
    if (!_slider && !_sprite) {
        // Ends the refreshing in every frame. Enabling the dial again repeats the search for
        // widgets.
        SetEnabled(false);
        return false;
    }
    if (GraySprite)
        GraySprite->SetColor(reading.isRunning ? Color{0, 0, 0, 1} : Color::White());
    if (DescLabel)
        DescLabel->SetText(reading.isRunning ? CountdownText(reading.seconds, _isForward) : "");
    // The fill is set last: a slider's listener may destroy the dial, so no member is touched
    // after it.
    if (_sprite) {
        _sprite->SetType(ImageType::Filled);
        _sprite->SetFillAmount(reading.fill);
    } else {
        _slider->SetValue(reading.fill);
    }
    return true;
}

void QGUISkillCollDownLine::Describe(ClassRecord<QGUISkillCollDownLine>& c)
{
    c.Static("Play", &Play);
    c.Static("Stop", &Stop);
}

void QGUISkillCollDownLine::Play(GameObject& object, Text* text, float time, float lifeTime,
                                 script::LUACALLBACKFUNC callback)
{
    auto& line = object.GetOrAdd<QGUISkillCollDownLine>();
    // All fields are set before the object is shown, since an Update that finds no time left would
    // end the line at once. A callback still waiting from an earlier Play is replaced, not called.
    line.m_lifeTime = lifeTime;
    line.m_time = time;
    line.m_callback = std::move(callback);
    line.m_text = text;
    object.SetActive(true);
}

void QGUISkillCollDownLine::Stop(GameObject& object)
{
    if (auto* line = object.Get<QGUISkillCollDownLine>()) {
        if (line->m_text)
            line->m_text->SetText("");
        line->m_callback.unRef();
        line->m_time = 0;
    }
    object.SetActive(false);
}

void QGUISkillCollDownLine::Update(float dt)
{
    // Written as a negation so that a time that is not a number ends the line, too.
    if (!(m_time > 0)) {
        // Taken out first, because Stop drops the callback. It is called last, when the object is
        // already hidden, so the script may start a new Play on the same object.
        script::LUACALLBACKFUNC ended = std::move(m_callback);
        Stop(Object());
        return ended.CallOnce();
    }
    if (m_text)
        m_text->SetText(CountdownText(m_time, false));
    // With 2 of 8 seconds left the hand stands at 90 degrees. The clamp holds it at one full turn
    // when the time exceeds the lifetime.
    Transform().SetLocalEulerAngles({0, 0, 360 * Clamp01(m_time / m_lifeTime)});
    m_time -= dt;
}

void DescribeCoolDowns(script::ScriptRegistry& r)
{
    r.Class<CoolDownDial>().Class<CoolDownComponet>().Class<QGUICoolDownComponent>().Class<QGUISkillCollDownLine>();
    // UpdateCoolDownData starts a slot with its whole time left: (3, 5000) gives slot 3 five of
    // five seconds. The type lists name only the required arguments; the functions check the
    // optional ones themselves.
    r.Table("GameUtil")
        .Function("AddCoolDownData", AddCoolDownData)
        .Function("UpdateCoolDownData", [](int slot, int full) { AddCoolDownData(slot, full, full); })
        .Function("GetCoolDownData", GetCoolDownData)
        .Function("AddCoolDownComponent", AddCoolDownComponent, {"gameobject", "int", "boolean"})
        .Function("AddQGUICoolDownComponent", AddQGUICoolDownComponent, {"gameobject", "int", "boolean"})
        .Function("StopQGUICoolDownComponent", StopQGUICoolDownComponent, {"gameobject"});
}

}   // namespace skills
