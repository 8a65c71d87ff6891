#pragma once

#include "sound/ambience/audio_planting_component.h"
#include "sound/events/sound_event_extend.h"
#include "sound/sound_manager.h"

#include <unordered_map>

namespace sound {

/// Plays sound events on pooled emitters, and holds the ambient zones.
///
///     SoundEventMan
///         unused SoundOne      free emitters
///         clips                emitters of auto sounds, which nobody holds
///         manage clips         emitters of managed sounds
///         environment clips    the zones
class SoundEventMan final : public SoundManager<SoundEventMan>
{
public:
    enum class ePathSplitMode
    {
        EditorMode,   // "/"
        RunTimeMode   // backslash
    };

    static constexpr const char* ObjectName = "SoundEventMan";
    static constexpr const char* STOP_ALL_EVENT_NAME = "Stop_Music_main_init";
    /// The game parameter that carries the camera's distance to the music.
    static constexpr const char* BGM_CAMERA_DIS_RTPC = "Bgm_camera_distance";

    static void Describe(ClassRecord<SoundEventMan>& c);

    /// Returns the playing id; 0 when nothing was posted, and `cbref` is never called then. Else it is called once, at
    /// the end.
    PlayingId PlaySound(std::string eventName, script::LUACALLBACKFUNC cbref = {});
    /// Posts the stop event on the sound's emitter. Without one, or when no bank has it, the emitter's own Stop is used.
    void StopSound(PlayingId playingID, std::string stopEventName = {});
    /// Of a sound that PlaySound has started; null after its end.
    SoundEventExtend* GetSoundOneByPlayingID(PlayingId playingID) const;
    /// Posts the event that stops all music.
    void MakeStateToNull() { PlaySound(STOP_ALL_EVENT_NAME); }

    void MarkSoundOneToBgm(PlayingId playingID) { m_stBgmPlayingID = playingID; }
    SoundEventExtend* GetBgmSoundOne() const { return GetSoundOneByPlayingID(m_stBgmPlayingID); }

    // Counted, see SoundBankManager. Both always return true.
    bool LoadBank(const std::string& bankName);
    bool RemoveBank(const std::string& bankName);
    /// Sets a game parameter on an object, or globally.
    void SetRTPCValue(std::string_view rtpcName, float val, GameObject* go = nullptr);

    /// Makes free emitters in advance.
    void PrepareEventCom(int cnt);
    /// Stops the emitter and frees it. It stays listed until its end notice or the next sweep.
    void GiveBack(SoundEventExtend& soundone);
    /// The emitters that have left the pool.
    const std::vector<Handle<SoundEventExtend>>& GetSoundOneList() const { return m_arrSoundOneRecorder; }

    /// Makes an ambient zone; AudioPlantingComponent tells the parameters.
    void SpawnNewAudioPlantingGo(float pos_x, float pos_y, float pos_z, std::string eventStartName,
                                 std::string eventStopName, std::string rtpcName, bool is3D, int shapeType,
                                 float radius, float length, float width, float height, bool cameraDisInfluence);
    /// Stops and destroys all zones.
    void ClearAudioPlantingGo();

    /// The event of an asset path: "play_click" for "sound/ui/click.bnk". Any other text stays as it is.
    static std::string RemoveZ3kextStr(std::string_view z3kext_str);
    /// The last element of the path.
    static std::string GetEventItemNameByPath(std::string_view path,
                                              ePathSplitMode splitMode = ePathSplitMode::EditorMode);
    /// With "/" for every backslash, and the other way round.
    static std::string EditorfyPathName(std::string path);
    static std::string EventifyPathName(std::string path);

    // Obsolete: use PlaySound. These take asset paths; "WithBank" loads the bank that is named like the event.
    void PlayEventSound(std::string_view event_name);
    void PlayEventSoundByPos(std::string_view event_name, float x, float y, float z);
    void PlayEventSoundByPosCallback(std::string_view event_name, float x, float y, float z,
                                     script::LUACALLBACKFUNC cbref);
    void PlayEventSoundWithBank(std::string_view event_name);
    SoundEventExtend* PlayManageEventSound(std::string_view event_name);
    SoundEventExtend* PlayManageEventSoundByPos(std::string_view event_name, float x, float y, float z);
    SoundEventExtend* PlayManageEventSoundByPosCallback(std::string_view event_name, float x, float y, float z,
                                                        script::LUACALLBACKFUNC cbref);
    SoundEventExtend* PlayManageEventSoundWithBank(std::string_view event_name);
    // Obsolete: use StopSound.
    void RemoveManageEventSound(SoundEventExtend* soundone);
    void RemoveManageEventSoundByEventName(SoundEventExtend* soundone, std::string stopEventName);
    /// Obsolete: an emitter outside the pool, for tools.
    SoundEventExtend& GetEventSoundObject() { return MakeEmitter("mgr_sound", nullptr); }

    int m_maxUnusedSoundone = 50;   // emitters that are made in its first frame
    std::vector<Handle<AudioPlantingComponent>> m_arrAudioPlantingCom;
    /// Raised after every play.
    EventList<SoundEventExtend&> OnPlaySoundCallback;

private:
    struct PlayOptions
    {
        bool isManaged = false;
        bool withBank = false;
        std::optional<Vector3> position = {};
        script::LUACALLBACKFUNC callback = {};
    };

    void Created() override;
    void Start() override { PrepareEventCom(m_maxUnusedSoundone); }
    void Update(float dt) override;

    static SoundEventExtend& MakeEmitter(const char* name, GameObject* parent);
    SoundEventExtend& TakeEmitter(std::string eventName, PlayOptions options);
    PlayingId Play(SoundEventExtend& emitter);
    SoundEventExtend* PlayPath(std::string_view path, PlayOptions options);
    /// Returns false when the emitter was stopped without the event.
    static bool StopByEvent(SoundEventExtend& emitter, std::string stopEventName);
    void SoundOneLifeEndCb(SoundEventExtend& emitter);
    void Unlist(SoundEventExtend& emitter);

    GameObject& IdleFolder() { return Folder(m_unusedSoundOne, "unused SoundOne"); }
    GameObject& AutoFolder() { return Folder(m_clips, "clips"); }
    GameObject& ManagedFolder() { return Folder(m_manageClips, "manage clips"); }
    GameObject& ZoneFolder() { return Folder(m_environmentClips, "environment clips"); }

    Handle<GameObject> m_unusedSoundOne;
    Handle<GameObject> m_clips;
    Handle<GameObject> m_manageClips;
    Handle<GameObject> m_environmentClips;
    std::vector<Handle<SoundEventExtend>> m_arrSoundOneRecorder;
    std::unordered_map<PlayingId, Handle<SoundEventExtend>> m_mapPlayingIDToEventCom;
    PlayingId m_stBgmPlayingID = 0;
};

}   // namespace sound
