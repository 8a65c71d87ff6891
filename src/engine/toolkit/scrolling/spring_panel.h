#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/toolkit/current_sender.h"
#include "engine/toolkit/event_delegate.h"

namespace engine {

/// Moves a panel's object toward a target, slower as it comes nearer, and shifts the panel's clip offset the opposite
/// way: the content moves behind a window that stays. Runs in unscaled time, and switches itself off on arrival.
class SpringPanel final : public Component, public CurrentSender<SpringPanel>
{
public:
    enum Progress
    {
        Started,
        Moved,
        Arrived
    };

    static void Describe(ClassRecord<SpringPanel>& c);

    /// Gets or adds the object's spring and starts it. Null when a callback has destroyed it.
    static SpringPanel* Begin(GameObject& object, const Vector3& target, float strength);

    Vector3 target;        // a local position
    float strength = 10;   // in a second it leaves e^-strength of the way
    EventDelegates onFinished;
    /// With the target, or after a step with the new position.
    std::function<void(int progress, const Vector3& position)> onFinishedEx;

private:
    void Update(float dt) override;
    void Report(Progress progress, Vector3 position);
};

}   // namespace engine
