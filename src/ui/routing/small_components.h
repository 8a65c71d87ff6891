#pragma once

#include "engine/canvas/controls/input_field.h"
#include "engine/toolkit/event_delegate.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

/// Calls a script once, with the field and its text, when the editing of an input field ends.
class InputFieldExtend final : public Component
{
public:
    static void Describe(ClassRecord<InputFieldExtend>& c);

    /// That of its own object, when none is set at the start. Loses all listeners of `onEndEdit` with this component.
    Handle<InputField> input;

    void RegisterCommitCallback(script::LUACALLBACKFUNC func) { commitCallback = std::move(func); }

private:
    void Start() override;
    void Destroyed() override;

    script::LUACALLBACKFUNC commitCallback;
};

/// Executes `onFinished` some frames after each `BeginInvoke`, in the late phase. Pending ones follow each other with
/// that spacing.
class UIDelayNotify final : public Component
{
public:
    static void Describe(ClassRecord<UIDelayNotify>& c);

    int waitFrames = 0;
    EventDelegates onFinished;

    void BeginInvoke() { ++m_invokeCount; }

private:
    void Late(float dt) override;

    int m_invokeCount = 0;    // pending
    int m_waitedFrames = 0;   // for the first of them
};

/// Switches targets on and off by the state of other objects, once a frame.
///
/// A source's value is the state of its own activator, else its own active flag; it counts when that differs from
/// `whenHidden`.
class UIActivator final : public Component
{
public:
    static void Describe(ClassRecord<UIActivator>& c);

    bool anyOf = false;   // one source that counts is enough; otherwise all must
    bool whenHidden = false;
    /// The sources. Without a list, not even an empty one, the state is its own object's active flag.
    std::optional<std::vector<Handle<GameObject>>> objects;
    std::vector<Handle<GameObject>> targets;

    /// Of this frame: evaluates it and switches the targets unless that has happened. In a circle of activators it is
    /// the state of the frame before.
    bool State();

private:
    void Enabled() override { mUpdateFrame = -1; }
    void Update(float) override { State(); }

    bool Evaluate();

    std::vector<Handle<UIActivator>> objectActivators;   // of each source, as found at the first evaluation
    std::int64_t mUpdateFrame = -1;
    bool mLastState = false;
    bool mInited = false;
};

/// A text that the panel's router shows through the scripts' "ShowCommonTips" when the object is clicked.
class CommonTips final : public Component
{
public:
    static void Describe(ClassRecord<CommonTips>& c);

    std::string tips_string;
};

/// A value that scripts leave on an object.
class UIUserData final : public Component
{
public:
    static void Describe(ClassRecord<UIUserData>& c);
    /// "SetUIUserData" and "GetUIUserData".
    static void DescribeObjectMembers(ClassRecord<GameObject>& c);

    Value data = 0;

    /// As a text; empty for nil and for lists.
    std::string GetData() const;
};

}   // namespace ui
