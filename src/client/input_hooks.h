#pragma once

#include "engine/core/scene/component.h"

namespace client {

using namespace engine;

/// Tells scripts of the back key: "OnReturnFunction" gets true when it goes down, false when it comes up.
class ShowQuitTips final : public Component
{
public:
    static void Describe(ClassRecord<ShowQuitTips>& c);

    /// Lets the Android side tell the player how to leave the game.
    static void ShowQuitHint();

private:
    void Update(float dt) override;
};

/// Tells a script function of the mouse, for game masters who look around: it gets 1 for a wheel turned up and for the
/// left button, -1 for a wheel turned down and for the right one. Buttons count when they come up.
class GMObserveInputHdl final : public Component
{
public:
    static void Describe(ClassRecord<GMObserveInputHdl>& c);

    std::string notifyString;   // the function's global name

private:
    void Update(float dt) override;
    void NotifyLua(int num) const;
};

/// What tools that play the client from outside look for in the scene: there is one once the game has started with the
/// setting IsAutoTest. Its operations do nothing.
class GameAutomator final : public Component
{
public:
    static void Describe(ClassRecord<GameAutomator>& c);

    /// The one in the scene, else a new one on an object of its own.
    static GameAutomator& Instance();

    void RegisterCallBack(std::string_view /*rigister_name*/) {}
    void UnRigisterCallBack(std::string_view /*rigister_name*/) {}

private:
    inline static Handle<GameAutomator> m_instance;
};

}   // namespace client
