#pragma once

#include "sound/events/sound_event_man.h"

namespace world {
class MainCamera;
}

namespace sound {

/// Watches the SoundListener at or below the game's camera: starts and stops the ambient zones as it moves, and counts
/// the fighting sounds near it into game parameters. It passes the camera's distance on to zones and music.
class EventHostListener final : public Component
{
public:
    static void Describe(ClassRecord<EventHostListener>& c);

    /// Null while there is none.
    engine::Transform* ListenerTransform();
    /// The zones are tested in the next frame, even if the listener hasn't moved.
    void MakeRefreshListener() { m_bForceRefreshListener = true; }

    void OnPlaySoundHdl(SoundEventExtend&) { m_bForceObserveMixAudio = true; }
    void OnCameraDefaultFollowDisChange(float nowDis);

    float mixAudioDuration = 2;          // seconds between two counts; a new sound is counted at once
    float mixAudioObserveDisSqr = 400;   // the square of the distance within which sounds count
    float calcPeopleCntDuration = 1;     // these two are stored only
    float findRRate = 1;

    /// Shows the zones, and lets W, A, S and D fly this object with the main camera.
    bool isDebugMode = false;
    float moveSpeed = 5;      // units a second
    float rotateSpeed = 90;   // degrees a second

private:
    void Created() override { Subscribe(); }
    void Update(float dt) override;
    void Destroyed() override;

    /// To the present manager and camera rig; either may come later than this component, or anew.
    void Subscribe();
    void Fly(float dt);
    void ObserveZones(const Vector3& position);
    void CountMix(const Vector3& position);

    Handle<SoundEventMan> m_manager;
    std::weak_ptr<world::MainCamera> m_rig;
    Handle<engine::Transform> m_stListener;
    Vector3 m_stPrePos{0, -1000, 0};
    float m_fLastObserveMixAudioTime = 0;
    std::map<std::string, int> m_mapMixAudioRTPCTypeToCnt;
    bool m_bForceObserveMixAudio = false;
    bool m_bForceRefreshListener = false;
};

}   // namespace sound
