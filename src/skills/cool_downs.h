#pragma once

#include "engine/canvas/controls/slider.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "script/lua_callback.h"
#include "script/script_registry.h"

// What skill buttons show of their cool-downs.
namespace skills {

using namespace engine;

/// Shows one of ECTimeManager's cool-downs: when it is enabled, when it starts and in every frame.
class CoolDownDial : public Component
{
public:
    static void Describe(ClassRecord<CoolDownDial>& c);

    int CDIndex = 0;   // of the cool-down
    /// A forward dial empties, counts the seconds left and hides its object while the cool-down is idle. A backward one
    /// fills, counts the seconds gone and stays, empty.
    bool _isForward = true;

protected:
    struct Reading
    {
        bool isRunning = false;
        float fill = 0;   // 0 to 1
        float seconds = 0;
    };

    /// Returns false when the object has nothing to show it with.
    virtual bool Show(const Reading& reading) = 0;
    virtual void FindWidgets() = 0;

private:
    void Enabled() override { Start(); }
    void Start() override;
    void Update(float) override { Refresh(); }
    void Refresh();
};

/// A dial of the toolkit: it fills the UISprite of its object as a full circle.
class CoolDownComponet final : public CoolDownDial
{
public:
    static void Describe(ClassRecord<CoolDownComponet>& c);

    Handle<UISprite> GraySprite;   // optional: grey while the cool-down runs, else white

private:
    bool Show(const Reading& reading) override;
    void FindWidgets() override { _sprite = Object().Get<UISprite>(); }

    Handle<UISprite> _sprite;
};

/// A dial on the canvas: the Slider of its object or, without one, its Image. With neither it disables itself.
class QGUICoolDownComponent final : public CoolDownDial
{
public:
    static void Describe(ClassRecord<QGUICoolDownComponent>& c);

    // Both optional.
    Handle<Image> GraySprite;   // black while the cool-down runs, else white
    Handle<Text> DescLabel;     // shows the seconds

private:
    bool Show(const Reading& reading) override;
    void FindWidgets() override;

    Handle<Slider> _slider;
    Handle<Image> _sprite;
};

/// A hand that sweeps back to 0 degrees by its own clock, with the seconds left in a text. At the end it hides its object
/// and calls the script once. Hiding it takes all its time: shown again, it ends at once.
class QGUISkillCollDownLine final : public Component
{
public:
    static void Describe(ClassRecord<QGUISkillCollDownLine>& c);

    /// Shows the object, with `time` of `lifeTime` seconds left. `text` may be null.
    static void Play(GameObject& object, Text* text, float time, float lifeTime, script::LUACALLBACKFUNC callback);
    /// Hides it; the script is not called.
    static void Stop(GameObject& object);

private:
    void Update(float dt) override;
    void Disabled() override { m_time = 0; }

    float m_lifeTime = 0;   // seconds
    float m_time = 0;       // seconds left
    Handle<Text> m_text;
    script::LUACALLBACKFUNC m_callback;
};

/// Adds these classes, and the cool-down functions of GameUtil, to what scripts see.
void DescribeCoolDowns(script::ScriptRegistry& r);

}   // namespace skills
