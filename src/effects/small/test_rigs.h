#pragma once

#include "engine/assets/template.h"
#include "engine/core/scene/game_object.h"
#include "engine/input/key.h"

// The components of two scenes in which artists try their work.
namespace effects {

using namespace engine;

enum class SubFxDirection
{
    Left,
    TopLeft,
    TopRight,
    Right,
    Bottom
};

enum class SubFxQuality
{
    White,
    Blue,
    Yellow,
    Green,
    Purple
};

/// Plays the reward effect on a key: an opening, then a missile and an effect of a random quality in each direction.
/// Objects that are missing are skipped.
class Fx_Bonus final : public Component
{
public:
    static void Describe(ClassRecord<Fx_Bonus>& c);

    Job StartFx();
    void Reset() { DisableFxAll(); }
    /// A number of SubFxQuality.
    int RandomQuality() const;
    /// Logs a warning for each of the two children that it doesn't find. Throws for a number that is in no list.
    void PlaySubFx(SubFxDirection dir, SubFxQuality quality);
    /// Back to the state before StartFx.
    void DisableFxAll();

    Key startKey = Key::T;
    Key resetKey = Key::R;
    Handle<GameObject> backGroundFx;                                 // shown while it waits
    Handle<GameObject> fx1;                                          // the opening
    float delay = 0.6f;                                              // seconds of the opening
    std::vector<float> eachDirectionDelay{0.4f, 0.3f, 0.1f, 0.1f};   // seconds after each entry of `order`
    std::vector<Handle<GameObject>> directionObjs;                   // by SubFxDirection
    std::vector<SubFxDirection> order{SubFxDirection::Left, SubFxDirection::TopLeft, SubFxDirection::TopRight,
                                      SubFxDirection::Right, SubFxDirection::Bottom};
    // The children of a direction's object, by SubFxQuality.
    std::vector<std::string> missleObjectName{"white_missile", "blue_missile", "yellow_missile", "green_missile",
                                              "purple_missile"};
    std::vector<std::string> fxObjectName{"white", "blue", "yellow", "green", "purple"};

private:
    void Start() override;
    void Update(float dt) override;

    std::vector<Vector3> oriPositions;
};

/// Lets a character run over a grid with this object following, to match its speed to its clip.
class AdjustMove final : public Component
{
public:
    static void Describe(ClassRecord<AdjustMove>& c);

    /// Puts the target at the beginning of the track, and plays its run.
    void OnTargetChanged();
    void OnTimeScaleChanged();
    /// A grid of 100 by 100 units, out of copies of `line`.
    void DrawLines();

    Handle<GameObject> target;
    float speed = 5;        // units a second
    float followDis = 20;   // units
    StoredObject line;      // with a LineRenderer
    float timeScale = 1;

private:
    void Update(float dt) override;
    void DrawLine(const Vector3& from, const Vector3& to);
};

}   // namespace effects
