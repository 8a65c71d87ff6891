#pragma once

#include "engine/core/scene/game_object.h"

// Components that switch objects on and off. Destroyed objects in their lists are skipped.
namespace ui {

using namespace engine;

/// Follows the canvas toggle on its object, while it is enabled.
class QGUIToggleObjects final : public Component
{
public:
    static void Describe(ClassRecord<QGUIToggleObjects>& c);

    std::vector<Handle<GameObject>> activate;     // active while the toggle is on
    std::vector<Handle<GameObject>> deactivate;   // while it is off

private:
    void Created() override;
    void Apply(bool isOn);
};

/// At its start, shows or hides objects if the client runs for a store's review.
class UIEvaluation final : public Component
{
public:
    static void Describe(ClassRecord<UIEvaluation>& c);

    /// Set once by the start-up sequence.
    inline static bool m_EvaluationMode = false;

    bool show = false;                         // hidden ones also go to the layer Invisible, shown ones to UI
    std::vector<Handle<GameObject>> objects;   // empty: its own

private:
    void Start() override;
};

/// Shows some objects on a screen that is wider than high, others on any other.
class ScreenOrientationSelector final : public Component
{
public:
    static void Describe(ClassRecord<ScreenOrientationSelector>& c);

    std::vector<Handle<GameObject>> landscapeElements;
    std::vector<Handle<GameObject>> portraitElements;

private:
    enum class Orientation
    {
        Landscape,
        Portrait
    };

    void Update(float dt) override;

    std::optional<Orientation> m_orientation;
};

/// Destroys its object some time after it was enabled, or when it is disabled before.
class UISelfDestory final : public Component
{
public:
    static void Describe(ClassRecord<UISelfDestory>& c);

    float _LifeTime = 1;   // seconds of game time; 0 or less: no limit

private:
    void Enabled() override;
    void Disabled() override { Destroy(&Object()); }
    void Update(float dt) override;

    float _BornTime = 0;
};

/// Deactivates its object some time after it was enabled, or when it is disabled before.
class UISelfDeactive final : public Component
{
public:
    static void Describe(ClassRecord<UISelfDeactive>& c);

    float _LifeTime = 1;   // seconds of game time

private:
    void Enabled() override;
    void Disabled() override { Object().SetActive(false); }
    void Update(float dt) override;

    float _BornTime = 0;
};

}   // namespace ui
