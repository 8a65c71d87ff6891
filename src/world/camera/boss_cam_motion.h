#pragma once

#include "engine/core/scene/transform.h"
#include "script/lua_callback.h"

namespace world {

using namespace engine;

/// Shows a boss: takes the rig from the follow controller, flies it from a far point to a near one in front of the boss,
/// reports the arrival, gives the rig back and destroys itself. It shows only while the follow controller is current.
class BossCamMotion final : public Component
{
public:
    static void Describe(ClassRecord<BossCamMotion>& c);
    /// `Destroyed` doesn't run on an object that was never active, but `StartMotion` does.
    ~BossCamMotion() override { GiveRigBack(); }

    /// The flight runs along the boss's forward turned by `angle` degrees about its right axis, shifted by
    /// `targetOffset`. `speed` is the fraction of the remaining way a second. The arrival is reported `reachTarDelay`
    /// seconds after it, and the rig is given back another `delay` seconds later.
    void StartMotion(engine::Transform& target, const Vector3& targetOffset, float disFar, float disNear, float speed,
                     float reachTarDelay, float delay, float angle);
    /// Called once, without arguments.
    void RegisterOnMotionEnd(script::LUACALLBACKFUNC callBack) { m_onMotionEnd = std::move(callBack); }

private:
    void Created() override;
    void Update(float dt) override;
    void Destroyed() override;

    /// False when the callback has restarted or destroyed this motion.
    bool ReportEnd();
    void Finish();
    void GiveRigBack();

    inline static std::uint32_t s_pilot = 0;   // the instance id of the motion that took the rig last

    script::LUACALLBACKFUNC m_onMotionEnd;
    Handle<engine::Transform> m_rig;
    Vector3 m_endPosition;
    float m_speed = 0;
    float m_untilReport = 0;   // these two count seconds down from the arrival on
    float m_untilFinish = 0;
    int m_starts = 0;
};

}   // namespace world
