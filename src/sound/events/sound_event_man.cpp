/*
 * Hands out sound emitters from a pool and takes them back. A play takes an idle emitter or makes
 * one, resets it, posts its event and announces it; PlaySound also files it under its playing id,
 * which StopSound and GetSoundOneByPlayingID need. The emitter returns either through the end
 * listener that PlaySound adds, or when Update finds it without a playing id. Its parent folder
 * shows whether it is idle, automatic or managed. The rest creates and clears ambient zones,
 * passes banks and parameters on, and converts path names.
 */
#include "sound/events/sound_event_man.h"

#include "sound/events/sound_bank_manager.h"

#include <algorithm>

namespace sound {

// The strings are the names that scripts use, so they must stay when a member is renamed.
void SoundEventMan::Describe(ClassRecord<SoundEventMan>& c)
{
    using M = SoundEventMan;
    c.StaticProperty("Instance", &Instance);
    c.StaticProperty("STOP_ALL_EVENT_NAME", [] { return STOP_ALL_EVENT_NAME; });
    c.StaticProperty("BGM_CAMERA_DIS_RTPC", [] { return BGM_CAMERA_DIS_RTPC; });
    c.Field("m_maxUnusedSoundone", &M::m_maxUnusedSoundone);
    c.Field("m_arrAudioPlantingCom", &M::m_arrAudioPlantingCom);
    c.Method("PrepareEventCom", &M::PrepareEventCom);
    c.Method("GetSoundOneList", &M::GetSoundOneList);
    c.Method("GiveBack", &M::GiveBack);
    c.Method("PlaySound", &M::PlaySound);
    c.Method("StopSound", &M::StopSound);
    c.Method("GetSoundOneByPlayingID", &M::GetSoundOneByPlayingID);
    c.Method("LoadBank", &M::LoadBank);
    c.Method("RemoveBank", &M::RemoveBank);
    c.Method("ClearAudioPlantingGo", &M::ClearAudioPlantingGo);
    c.Method("SpawnNewAudioPlantingGo", &M::SpawnNewAudioPlantingGo);
    c.Method("MakeStateToNull", &M::MakeStateToNull);
    c.Method("SetRTPCValue", &M::SetRTPCValue);
    c.Method("MarkSoundOneToBgm", &M::MarkSoundOneToBgm);
    c.Method("GetBgmSoundOne", &M::GetBgmSoundOne);
    c.Method("RemoveZ3kextStr", [](M&, std::string_view path) { return RemoveZ3kextStr(path); });
    c.Static("GetEventItemNameByPath", &GetEventItemNameByPath);
    c.Static("EditorfyPathName", &EditorfyPathName);
    c.Static("EventifyPathName", &EventifyPathName);

    c.Method("PlayEventSound", &M::PlayEventSound);
    c.Method("PlayEventSoundByPos", &M::PlayEventSoundByPos);
    c.Method("PlayEventSoundByPosCallback", &M::PlayEventSoundByPosCallback);
    c.Method("PlayEventSoundWithBank", &M::PlayEventSoundWithBank);
    c.Method("PlayManageEventSound", &M::PlayManageEventSound);
    c.Method("PlayManageEventSoundByPos", &M::PlayManageEventSoundByPos);
    c.Method("PlayManageEventSoundByPosCallback", &M::PlayManageEventSoundByPosCallback);
    c.Method("PlayManageEventSoundWithBank", &M::PlayManageEventSoundWithBank);
    c.Method("RemoveManageEventSound", &M::RemoveManageEventSound);
    c.Method("RemoveManageEventSoundByEventName", &M::RemoveManageEventSoundByEventName);
    c.Method("GetEventSoundObject", &M::GetEventSoundObject);
}

void SoundEventMan::Created()
{
    Object().KeepOverSceneLoads();
    IdleFolder();
    AutoFolder();
    ManagedFolder();
    ZoneFolder();
}

void SoundEventMan::Update(float)
{
    if (Frame::Number() % CleanUpPeriod != 0)
        return;
    // Backwards, because a removed entry is replaced by the last one, which has been looked at
    // already: with B finished in [A, B, C], C moves into its place and only A is left to check.
    for (std::size_t i = m_arrSoundOneRecorder.size(); i-- > 0;) {
        SoundEventExtend* emitter = m_arrSoundOneRecorder[i].Get();
        if (emitter && emitter->IsVaild())
            continue;
        m_arrSoundOneRecorder[i] = m_arrSoundOneRecorder.back();
        m_arrSoundOneRecorder.pop_back();
        if (emitter)
            GiveBack(*emitter);
    }
    // Drops the entries whose emitter was destroyed.
    std::erase_if(m_mapPlayingIDToEventCom, [](const auto& entry) { return !entry.second; });
}

SoundEventExtend& SoundEventMan::MakeEmitter(const char* name, GameObject* parent)
{
    GameObject& object = GameObject::Create(name, parent);
    object.Add<SoundEmitter>();
    return object.Add<SoundEventExtend>();
}

// Adds to the idle ones whatever their number, so that later plays needn't create objects; 0 or
// less adds nothing.
void SoundEventMan::PrepareEventCom(int cnt)
{
    for (int i = 0; i < cnt; ++i)
        MakeEmitter("sound", &IdleFolder());
}

// Neither clears the emitter nor takes it off the lists, as its sound may still be fading;
// TakeEmitter does both before the next use.
void SoundEventMan::GiveBack(SoundEventExtend& soundone)
{
    soundone.Stop();
    soundone.Object().SetName("sound");
    soundone.Transform().SetParent(&IdleFolder().Transform());
}

void SoundEventMan::Unlist(SoundEventExtend& emitter)
{
    // Compared by emitter, since its playing id may have changed after the entry was made.
    std::erase_if(m_mapPlayingIDToEventCom, [&](const auto& entry) { return entry.second.Get() == &emitter; });
    std::erase(m_arrSoundOneRecorder, Handle(&emitter));
}

SoundEventExtend& SoundEventMan::TakeEmitter(std::string eventName, PlayOptions options)
{
    SoundEventExtend* idle = LastIn<SoundEventExtend>(IdleFolder());
    SoundEventExtend& emitter = idle ? *idle : MakeEmitter("sound", nullptr);
    // One that a script gave back may still wait for its last sound's notice.
    Unlist(emitter);
    // Otherwise the last sound's listener would hear of the new one's end.
    emitter.LifeEndCb.Clear();
    // Must come before isAutoBank and bank_name are set, as it releases the old bank by them. It
    // also zeroes the playing id, so a late notice for the old sound is ignored.
    emitter.ClearSound();
    SoundEngine::Renew(emitter.Object());

    m_arrSoundOneRecorder.push_back(&emitter);
    // Scripts can change these fields, so a reused emitter gets its defaults back.
    emitter.isAutoMgr = true;
    emitter.transitionDuration = 0;
    emitter.isAutoBank = options.withBank;
    if (options.withBank)
        emitter.bank_name = eventName;
    emitter.m_callBack = std::move(options.callback);
    emitter.Object().SetName(eventName);
    // Moved from only now, as the bank and the object's name needed the string before.
    emitter.SetEventName(std::move(eventName));
    // Leaving the idle folder keeps the next call from taking this emitter too.
    emitter.Transform().SetParent(&(options.isManaged ? ManagedFolder() : AutoFolder()).Transform());
    // Comes after the change of parent, so that this position is the final one.
    if (options.position)
        emitter.Transform().SetPosition(*options.position);
    return emitter;
}

// The id is kept aside because a script may destroy the emitter during the post. The callback also
// runs when nothing was posted and the id is 0.
PlayingId SoundEventMan::Play(SoundEventExtend& emitter)
{
    const PlayingId id = emitter.HandleEvent(emitter.Object());
    if (!emitter.IsDestroyed())
        OnPlaySoundCallback(emitter);
    return id;
}

PlayingId SoundEventMan::PlaySound(std::string eventName, script::LUACALLBACKFUNC cbref)
{
    SoundEventExtend& emitter = TakeEmitter(std::move(eventName), {.isManaged = true, .callback = std::move(cbref)});
    // Holds a handle, as the manager may be gone when the sound ends.
    emitter.LifeEndCb.Add([self = Handle(this)](SoundEventExtend& ended) {
        if (self)
            self->SoundOneLifeEndCb(ended);
    });
    const PlayingId id = Play(emitter);
    // After a failed post there is no id to file; Update takes the emitter back.
    if (id != 0)
        m_mapPlayingIDToEventCom[id] = &emitter;
    return id;
}

// Runs within OnSoundEnd, after the script's callback; with isAutoMgr set, ClearSound follows
// there.
void SoundEventMan::SoundOneLifeEndCb(SoundEventExtend& emitter)
{
    Unlist(emitter);
    GiveBack(emitter);
}

// Null for an id whose sound has ended, was stopped by an event, or came from PlayPath.
SoundEventExtend* SoundEventMan::GetSoundOneByPlayingID(PlayingId playingID) const
{
    const auto found = m_mapPlayingIDToEventCom.find(playingID);
    return found == m_mapPlayingIDToEventCom.end() ? nullptr : found->second.Get();
}

// The stop event runs on the same emitter and takes over its playing id: if sound 12 is stopped by
// a post with id 13, the notice for 12 is ignored, and the one for 13 calls the script and the
// listeners.
bool SoundEventMan::StopByEvent(SoundEventExtend& emitter, std::string stopEventName)
{
    // Posting an unknown event would lose the playing id, and with it the last way to stop a loop.
    if (!SoundEngine::HasEvent(stopEventName)) {
        emitter.Stop();
        return false;
    }
    emitter.SetEventName(std::move(stopEventName));
    emitter.HandleEvent(emitter.Object());
    return true;
}

void SoundEventMan::StopSound(PlayingId playingID, std::string stopEventName)
{
    SoundEventExtend* emitter = GetSoundOneByPlayingID(playingID);
    // The old id no longer matches the emitter, so its entry goes; after a plain Stop it stays
    // until the end is reported.
    if (emitter && StopByEvent(*emitter, std::move(stopEventName)))
        m_mapPlayingIDToEventCom.erase(playingID);
}

bool SoundEventMan::LoadBank(const std::string& bankName)
{
    // The result is true even if the bank can't be read; that failure shows only in the log.
    SoundBankManager::LoadBank(bankName);
    return true;
}

bool SoundEventMan::RemoveBank(const std::string& bankName)
{
    SoundBankManager::UnloadBank(bankName);
    return true;
}

void SoundEventMan::SetRTPCValue(std::string_view rtpcName, float val, GameObject* go)
{
    SoundEngine::SetParameter(rtpcName, val, go);
}

void SoundEventMan::SpawnNewAudioPlantingGo(float pos_x, float pos_y, float pos_z, std::string eventStartName,
                                            std::string eventStopName, std::string rtpcName, bool is3D, int shapeType,
                                            float radius, float length, float width, float height,
                                            bool cameraDisInfluence)
{
    GameObject& object = GameObject::Create("AudioPlanting_" + eventStartName, &ZoneFolder());
    object.SetPosition({pos_x, pos_y, pos_z});
    auto& zone = object.Add<AudioPlantingComponent>();
    zone.eventStartName = std::move(eventStartName);
    zone.eventStopName = std::move(eventStopName);
    zone.RTPC = std::move(rtpcName);
    zone.SetIs3D(is3D);
    // Callers must pass the number of a ShapeType.
    zone.SetShape(static_cast<AudioPlantingComponent::ShapeType>(shapeType));
    zone.SetRadius(radius);
    zone.SetLength(length);
    zone.SetWidth(width);
    zone.SetHeight(height);
    zone.cameraDisInfluence = cameraDisInfluence;
    m_arrAudioPlantingCom.push_back(&zone);
}

void SoundEventMan::ClearAudioPlantingGo()
{
    // The list is emptied first, so zones that are added while the old ones stop aren't touched.
    for (const Handle<AudioPlantingComponent>& zone : std::exchange(m_arrAudioPlantingCom, {})) {
        if (zone)
            zone->MakeEventStop();
        // Tested again, since the handle may have gone null while the zone stopped.
        if (zone)
            Destroy(&zone->Object());
    }
}

// "sound/ui/click.ext" has its last slash at 8 and the dot at 14, so the 5 characters from 9 make
// "play_click". Without a slash, with one only at the start, or without a dot after the last one,
// the name comes back unchanged.
std::string SoundEventMan::RemoveZ3kextStr(std::string_view z3kext_str)
{
    const std::size_t slash = z3kext_str.rfind('/'), dot = z3kext_str.find('.', slash);
    if (slash == 0 || dot == std::string_view::npos)
        return std::string(z3kext_str);
    return "play_" + std::string(z3kext_str.substr(slash + 1, dot - slash - 1));
}

std::string SoundEventMan::GetEventItemNameByPath(std::string_view path, ePathSplitMode splitMode)
{
    // Without a separator rfind gives npos, and adding 1 wraps to 0, so the whole path is
    // returned.
    return std::string(path.substr(path.rfind(splitMode == ePathSplitMode::RunTimeMode ? '\\' : '/') + 1));
}

// EventifyPathName does the reverse. Both replace every separator, so a path that mixes the two
// kinds isn't restored by calling one after the other.
std::string SoundEventMan::EditorfyPathName(std::string path)
{
    std::ranges::replace(path, '\\', '/');
    return path;
}

// Gives the form that GetEventItemNameByPath splits in RunTimeMode: "ui/click" becomes "ui\click",
// whose item is "click".
std::string SoundEventMan::EventifyPathName(std::string path)
{
    std::ranges::replace(path, '/', '\\');
    return path;
}

}   // namespace sound
