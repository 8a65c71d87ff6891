/*
 * Plays the events of sound banks by name and tells components when their sounds have ended.
 * LoadBank files a parsed bank's events under numbers; Post looks one up, carries out its stops
 * and starts a pooled EventSound for each play. The Mixer calls back around its mix: SetGains
 * applies parameters and fades before it, and SendNotices collects ended sounds after it, counts
 * down their posts and calls the handlers. All of this shares one EventState, whose sounds point
 * into their banks.
 */
#include "engine/audio/events/sound_engine.h"

#include "engine/audio/events/sound_bank.h"
#include "engine/audio/mixer/mixer.h"
#include "engine/core/log.h"
#include "engine/files/text_pieces.h"

#include <algorithm>
#include <list>
#include <unordered_map>

namespace engine {

namespace {

/// Gives names numbers from 1, without regard to case.
class NameNumbers
{
public:
    /// 0 for a name that has none.
    std::uint32_t Find(std::string_view name) const
    {
        const auto found = m_numbers.find(name);
        return found == m_numbers.end() ? 0 : found->second;
    }
    std::uint32_t Add(std::string_view name)
    {
        const std::uint32_t known = Find(name);
        // Names are never taken out, so the size plus one is a new number: the fourth name gets 4.
        // A number thus stays the same when its bank is loaded again.
        return known != 0 ? known : m_numbers.emplace(name, m_numbers.size() + 1).first->second;
    }

private:
    struct Caseless
    {
        using is_transparent = void;
        std::size_t operator()(std::string_view name) const
        {
            // The hash has to fold case as the comparison does, or equal names could land in
            // different buckets.
            std::size_t hash = 0;
            for (const char c : name)
                hash = hash * 31 + static_cast<unsigned char>(LowerCaseLetter(c));
            return hash;
        }
        bool operator()(std::string_view a, std::string_view b) const { return a == b || EqualsIgnoringCase(a, b); }
    };

    std::unordered_map<std::string, std::uint32_t, Caseless, Caseless> m_numbers;
};

struct LoadedBank
{
    std::string name;
    SoundBank content;
    // Points into `content`, whose events must therefore stay put while the bank is loaded.
    std::unordered_map<SoundEventId, const SoundBank::Event*> events;
};

struct EventSound
{
    Voice voice;
    PlayingId post = 0;
    SoundEventId event = 0;
    const LoadedBank* bank = nullptr;
    const SoundBank::Play* play = nullptr;   // valid while the voice plays
    std::vector<std::uint32_t> parameters;   // the numbers of `play`'s
    Handle<SoundEmitter> emitter;
    float gain = 0;       // with the parameters'
    float level = 1;      // of the fade
    float fadeRate = 0;   // a second

    // Of two fades the faster wins: at level 0.5, a fade of 0.5 seconds asks for a rate of 1 and
    // one of 4 seconds for 0.125. A time of 0 or less stops the voice at once.
    void FadeOut(float seconds)
    {
        if (seconds > 0)
            fadeRate = std::max(fadeRate, level / seconds);
        else
            voice.Stop();
    }
};

struct EventPost
{
    PlayingId id = 0;
    SoundEventId event = 0;
    Handle<Component> notified;
    std::size_t sounds = 0;   // that haven't been seen to end
};

class EventState
{
public:
    static EventState& Instance()
    {
        static EventState& state = *new EventState;
        return state;
    }

    std::pair<const LoadedBank*, const SoundBank::Event*> FindEvent(SoundEventId id) const;
    void Start(const EventPost& post, const LoadedBank& bank, const SoundBank::Play& play, SoundEmitter& emitter);
    /// Without an object: everywhere.
    int Stop(SoundEventId event, GameObject* object, float seconds);
    EventPost* FindPost(PlayingId id);
    std::uint32_t ParameterNumber(std::string_view name);

    NameNumbers eventNames;
    // A list keeps each bank's address while others come and go, as EventSound::bank needs.
    std::list<LoadedBank> banks;   // the latest first
    // Held by pointer, so that a voice stays in place when the vector grows or the sound moves to
    // m_idleSounds and back.
    std::vector<std::unique_ptr<EventSound>> sounds;
    std::vector<EventPost> posts;
    std::vector<float> globals;   // by the parameters' numbers
    PlayingId lastPlayingId = 0;

private:
    EventState();

    float GainOf(const EventSound& sound) const;
    void SetGains(double seconds);
    void SendNotices();

    NameNumbers m_parameterNames;
    std::vector<std::unique_ptr<EventSound>> m_idleSounds;
    std::vector<EventPost> m_ended;
};

EventState::EventState()
{
    Mixer::Instance().beforeMix.Add(this, &EventState::SetGains);
    Mixer::Instance().afterMix.Add(this, &EventState::SendNotices);
}

std::pair<const LoadedBank*, const SoundBank::Event*> EventState::FindEvent(SoundEventId id) const
{
    // The latest bank is asked first, so its event hides one of the same name in an older bank.
    for (const LoadedBank& bank : banks) {
        if (const auto found = bank.events.find(id); found != bank.events.end())
            return {&bank, found->second};
    }
    return {};
}

EventPost* EventState::FindPost(PlayingId id)
{
    const auto found = std::ranges::find(posts, id, &EventPost::id);
    return found == posts.end() ? nullptr : &*found;
}

std::uint32_t EventState::ParameterNumber(std::string_view name)
{
    const std::uint32_t number = m_parameterNames.Add(name);
    // Makes room for the number, with 0 as the value of a parameter that was never set.
    if (number >= globals.size())
        globals.resize(number + 1);
    return number;
}

void EventState::Start(const EventPost& post, const LoadedBank& bank, const SoundBank::Play& play,
                       SoundEmitter& emitter)
{
    if (m_idleSounds.empty())
        m_idleSounds.push_back(std::make_unique<EventSound>());
    // A reused EventSound still has its old values, so whatever differs between plays has to be
    // set below.
    EventSound& sound = *sounds.emplace_back(std::move(m_idleSounds.back()));
    m_idleSounds.pop_back();

    sound.post = post.id;
    sound.event = post.event;
    sound.bank = &bank;
    sound.play = &play;
    sound.parameters.clear();
    for (const SoundBank::Parameter& parameter : play.parameters)
        sound.parameters.push_back(ParameterNumber(parameter.name));
    sound.emitter = &emitter;
    // Needs the emitter, the play and the parameter numbers from above. The result is also what
    // remains if the emitter goes before the first mix.
    sound.gain = GainOf(sound);
    sound.level = 1;
    sound.fadeRate = 0;

    Voice& voice = sound.voice;
    voice.layer = SoundLayer::Events;
    voice.place = &emitter.Transform();
    voice.loop = play.loop;
    voice.spatialBlend = play.spatial ? 1 : 0;
    voice.minDistance = play.minDistance;
    voice.maxDistance = play.maxDistance;
    voice.Play(bank.content.clips[play.clip]);
}

int EventState::Stop(SoundEventId event, GameObject* object, float seconds)
{
    int count = 0;
    for (const auto& sound : sounds) {
        // By the voice's place: the object may be in the middle of its destruction, with its emitter gone.
        const bool isThere = !object || sound->voice.place == Handle(&object->Transform());
        // Event 0, from an unknown name, matches nothing, as events are numbered from 1. Sounds
        // that are fading already are counted too.
        if (sound->event == event && sound->voice.IsPlaying() && isThere) {
            sound->FadeOut(seconds);
            ++count;
        }
    }
    return count;
}

float EventState::GainOf(const EventSound& sound) const
{
    const auto& own = sound.emitter->parameters;
    float gain = sound.play->gain;
    for (std::size_t i = 0; i < sound.parameters.size(); ++i) {
        // The object's own value goes before the global one. A gain of 0.5 with parameter gains of
        // 0.8 and 0.5 ends as 0.2.
        const auto found = std::ranges::find(own, sound.parameters[i], &std::pair<std::uint32_t, float>::first);
        gain *= sound.play->parameters[i].GainAt(found != own.end() ? found->second : globals[sound.parameters[i]]);
    }
    return gain;
}

void EventState::SetGains(double seconds)
{
    for (const auto& sound : sounds) {
        if (!sound->voice.IsPlaying())
            continue;
        // Once the emitter is gone the last gain stays, and only the fade goes on changing the
        // volume.
        if (sound->emitter)
            sound->gain = GainOf(*sound);
        sound->level -= sound->fadeRate * static_cast<float>(seconds);
        sound->voice.gain = sound->gain * sound->level;
        // Without its emitter a plain sound plays to its end, but a loop has none, so it is
        // stopped unless a fade is ending it already.
        const bool isOrphanedLoop = !sound->emitter && sound->voice.loop && sound->fadeRate == 0;
        if (sound->level <= 0 || isOrphanedLoop)
            sound->voice.Stop();
    }
}

void EventState::SendNotices()
{
    for (auto& sound : sounds) {
        if (!sound->voice.IsPlaying()) {
            // The post is still there: it goes only when its count is 0, and each sound is counted
            // down once, as it leaves the list.
            --FindPost(sound->post)->sounds;
            m_idleSounds.push_back(std::move(sound));
        }
    }
    std::erase(sounds, nullptr);

    // What the handlers post waits for the next frame.
    const auto hasEnded = [](const EventPost& post) { return post.sounds == 0; };
    // Ended posts are copied out and removed before the first handler runs, since a handler may
    // post and so change `posts`. A post without plays has the count 0 from the start and is
    // reported here too.
    m_ended.clear();
    std::ranges::copy_if(posts, std::back_inserter(m_ended), hasEnded);
    std::erase_if(posts, hasEnded);
    for (const EventPost& post : m_ended) {
        // Casting null gives null, so a post without a component, or with one that is no
        // SoundEndHandler, is passed over.
        if (auto* handler = dynamic_cast<SoundEndHandler*>(post.notified.Get()))
            RunLogged([&] { handler->OnSoundEnd(post.id); });
    }
}

}   // namespace

void SoundEngine::LoadBank(std::string name, std::string_view bytes)
{
    // Parsing comes first: if it throws, a bank already loaded under this name stays.
    SoundBank content = SoundBank::Parse(bytes);
    UnloadBank(name);
    EventState& state = EventState::Instance();
    LoadedBank& bank = state.banks.emplace_front(LoadedBank{std::move(name), std::move(content), {}});
    // Done once the bank is in the list, so that the pointers lead to its final place. Of two
    // events with the same name, the last counts.
    for (const SoundBank::Event& event : bank.content.events)
        bank.events[state.eventNames.Add(event.name)] = &event;
}

void SoundEngine::UnloadBank(std::string_view name)
{
    EventState& state = EventState::Instance();
    // Bank names are compared with regard to case, unlike those of events.
    const auto bank = std::ranges::find(state.banks, name, &LoadedBank::name);
    if (bank == state.banks.end())
        return;
    for (const auto& sound : state.sounds) {
        // SetGains reads a playing sound's `play`, which points into the bank that is about to be
        // erased.
        if (sound->voice.IsPlaying() && sound->bank == &*bank)
            sound->voice.Stop();
    }
    state.banks.erase(bank);
}

bool SoundEngine::IsBankLoaded(std::string_view name)
{
    return std::ranges::count(EventState::Instance().banks, name, &LoadedBank::name) > 0;
}

bool SoundEngine::HasEvent(std::string_view event)
{
    const EventState& state = EventState::Instance();
    return state.FindEvent(state.eventNames.Find(event)).second != nullptr;
}

PlayingId SoundEngine::Post(std::string_view event, GameObject& object, Component* notified)
{
    EventState& state = EventState::Instance();
    const SoundEventId id = state.eventNames.Find(event);
    const auto [bank, actions] = state.FindEvent(id);
    if (!actions)
        return 0;

    SoundEmitter& emitter = object.GetOrAdd<SoundEmitter>();
    // Stops come before the new sounds, so an event that stops itself ends its earlier sounds and
    // not those it is about to start.
    for (const SoundBank::Stop& stop : actions->stop)
        state.Stop(state.eventNames.Find(stop.event), stop.everywhere ? nullptr : &object, stop.fade);
    // Keeps 0 out of the ids, as 0 tells the caller that the event is unknown.
    state.lastPlayingId = std::max<PlayingId>(state.lastPlayingId + 1, 1);
    state.posts.push_back({state.lastPlayingId, id, notified, actions->play.size()});
    for (const SoundBank::Play& play : actions->play)
        state.Start(state.posts.back(), *bank, play, emitter);
    return state.lastPlayingId;
}

SoundEventId SoundEngine::EventOf(PlayingId playingId)
{
    const EventPost* post = EventState::Instance().FindPost(playingId);
    return post ? post->event : 0;
}

void SoundEngine::Renew(GameObject& object)
{
    for (const auto& sound : EventState::Instance().sounds) {
        // Fading sounds are cut loose before the parameters are cleared, so they fade from the
        // gain they had. The others stay with the object and go by the global values from now on.
        if (sound->fadeRate > 0 && sound->voice.place == Handle(&object.Transform())) {
            sound->voice.LeavePlace();
            sound->emitter = nullptr;
        }
    }
    object.GetOrAdd<SoundEmitter>().parameters.clear();
}

int SoundEngine::Stop(SoundEventId event, GameObject& object, int milliseconds)
{
    return EventState::Instance().Stop(event, &object, static_cast<float>(milliseconds) / 1000);
}

void SoundEngine::SetParameter(std::string_view name, float value, GameObject* object)
{
    if (std::isnan(value))
        return;
    EventState& state = EventState::Instance();
    // An unknown name gets a number here, so a value can be set before the bank that uses it is
    // loaded.
    const std::uint32_t number = state.ParameterNumber(name);
    if (!object) {
        state.globals[number] = value;
        return;
    }
    auto& own = object->GetOrAdd<SoundEmitter>().parameters;
    const auto found = std::ranges::find(own, number, &std::pair<std::uint32_t, float>::first);
    if (found != own.end())
        found->second = value;
    else
        own.emplace_back(number, value);
}

}   // namespace engine
