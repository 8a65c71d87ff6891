#include "cutscenes/timeline/timelines.h"

#include "cutscenes/timeline/cutscene_clips.h"
#include "cutscenes/timeline/cutscene_setting.h"
#include "engine/timeline/timeline_director.h"
#include "entities/animation/action_component.h"
#include "script/known_object.h"
#include "script/lua_callback.h"

namespace cutscenes {

namespace {

constexpr int RoleCount = 7;

GameObject& CutsceneArgument(Arguments& in)
{
    GameObject* object = script::KnownObject<GameObject>(in, 1);
    if (!object)
        throw std::invalid_argument(in.MissingText(1, ClassOf<GameObject>()));
    return *object;
}

/// For functions that scripts still call, and that have nothing left to do.
void ReturnLastArgument(Arguments& in, Results& out)
{
    script::KnownObject<GameObject>(in, 1);
    static_cast<script::LuaResults&>(out).Pushed(1);
}

/// (object, callback): calls back once, when the object's timeline stops. It doesn't start the timeline.
void PlayTimeLine(Arguments& in, Results&)
{
    GameObject& object = CutsceneArgument(in);
    auto* director = object.GetInChildren<TimelineDirector>(true);
    if (!director)
        return Log::Warning("No timeline in obj =" + object.Name());
    if (in.Kind(2) != ValueKind::Function)
        throw script::CheckError("PlayTimeLine: #2 param must be function");

    auto callback = std::make_shared<script::LUACALLBACKFUNC>(in.Read<script::LUACALLBACKFUNC>(2));
    auto token = std::make_shared<EventList<>::Token>();
    *token = director->stopped.Add([director, token, callback, name = object.Name()] {
        director->stopped.Remove(*token);
        Log::Warning("timeline play end = " + name);
        callback->CallOnce();
    });
}

/// 1 to RoleCount for the tracks "Player_01" and so on, else 0.
int RoleOf(const TimelineTrack& track)
{
    for (int role = 1; role <= RoleCount; ++role) {
        if (track.name == "Player_0" + std::to_string(role))
            return role;
    }
    return 0;
}

/// Replaces each clip by the player's own of that name, else by its standing pose, else by none.
void UseClipsOf(const entities::ActionComponent& actions, TimelineTrack& track)
{
    for (const TimelineClip& old : std::exchange(track.clips, {})) {
        const auto* animation = old.asset.As<AnimationClip>();
        entities::AnimationEntry entry = animation ? actions.GetAnimationData(animation->Name()) : nullptr;
        if (!entry)
            entry = actions.GetAnimationData("@stand");
        if (entry && entry->clip)
            track.clips.push_back({old.start, old.duration, entry->clipName, ObjectRef::Counted(entry->clip)});
    }
}

void CastRole(GameObject& root, TimelineDirector& director, std::size_t index, Handle<GameObject> player)
{
    TimelineTrack& track = director.timeline->tracks[index];
    GameObject* standIn = director.Binding(index);
    if (!standIn)
        throw std::runtime_error("ReplaceCgPlayers: no object is bound to the track " + track.name);
    if (player) {
        const auto* actions = player->Get<entities::ActionComponent>();
        if (!actions)
            throw std::runtime_error("ReplaceCgPlayers: " + player->Name() + " has no ActionComponent");
        UseClipsOf(*actions, track);
        director.bindings[index] = player;
        player->Transform().SetPositionAndRotation(standIn->Position(), standIn->Transform().Rotation());
        player->Transform().SetParent(&root.Transform());
    }
    if (standIn != player.Get())
        standIn->SetActive(false);
}

void ReplaceOpeningVoice(TimelineTrack& track, AudioClip* voice)
{
    if (track.kind != TimelineTrack::Kind::Audio)
        throw std::runtime_error("ReplaceCgPlayers: " + track.name + " is no audio track");
    const auto clip = std::ranges::find(track.clips, "q7_arena_opening_vo", &TimelineClip::displayName);
    if (clip == track.clips.end())
        return;
    if (!voice)
        throw std::runtime_error("ReplaceCgPlayers: param 2 must be an audio clip");
    clip->asset = ObjectRef::Counted(voice);
    clip->duration = voice->Length();
}

/// (root, voice, player 1, ..., player 7): puts real players in place of the stand-ins. Changes the timeline asset.
void ReplaceCgPlayers(Arguments& in, Results&)
{
    const Handle<GameObject> root = &CutsceneArgument(in);
    const AssetRef<AudioClip> voice = script::KnownObject<AudioClip>(in, 2);
    const Handle<TimelineDirector> director = root->GetInChildren<TimelineDirector>(true);
    if (!director || !director->timeline)
        throw std::runtime_error("ReplaceCgPlayers: no timeline in " + root->Name());

    // Switching an object may run scripts, which may destroy the cutscene.
    for (std::size_t i = 0; root && director && director->timeline && i < director->timeline->tracks.size(); ++i) {
        TimelineTrack& track = director->timeline->tracks[i];
        if (const int role = RoleOf(track))
            CastRole(*root, *director, i, script::ObjectIfAny<GameObject>(in, 2 + role));
        else if (track.name == "Audio Track")
            ReplaceOpeningVoice(track, voice.Get());
    }
    if (director)
        director->RebuildGraph();
}

}   // namespace

void DescribeTimelines(script::ScriptRegistry& r)
{
    r.Class<PlayCGAnim>().Class<BulletTimePlayable>();
    r.Class<PlayCGMusic>().Class<SkyRenderSettings>().Class<CGPlayerSkybox>();

    script::FunctionTable& util = r.Table("GameUtil");
    for (const char* name : {"PlayCG", "IsCanSkipCG", "IsCGPlayGameMusic", "GetCGDelaySkipSec"})
        util.Function(name, ReturnLastArgument);
    util.Function("PlayTimeLine", PlayTimeLine);
    util.Function("ReplaceCgPlayers", ReplaceCgPlayers);
}

}   // namespace cutscenes
