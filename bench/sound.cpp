// What many moving sounds cost beside the bare library, what one clip costs to start many times at once, and what long
// music costs to start and to hold.

#include "allocations.h"
#include "engine/audio/audio.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/events/sound_bank.h"
#include "engine/audio/events/sound_engine.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/files/file.h"
#include "generated_file.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <malloc.h>

using namespace engine;

namespace {

// Measures sound in three situations: many moving sources, several starts of one clip in the same
// frame, and a long piece of music. For the first, the engine and a bare OpenAL device play the
// same tone along the same paths, which both take from one function. The other two compare a start
// with a smaller start or with decoding the whole file, and the last also looks at the heap. The
// bare side has its own device and context and must leave the thread's context as it found it for
// the engine.
constexpr int soundCount = 64, frames = 30, rate = 48000;
constexpr double dt = 1.0 / 60;

// A pure function of its arguments, so both sides get equal positions. The distance runs from 5 to
// 14.75 in steps of a quarter and then jumps back: sound 3 in frame 7 is at 5 + 10 / 4 = 7.5.
Vector3 PlaceOf(int sound, int frame)
{
    const float angle = static_cast<float>(sound) + static_cast<float>(frame) * 0.01f;
    return Vector3{std::sin(angle), 0, std::cos(angle)} * (5 + static_cast<float>((sound + frame) % 40) / 4);
}

/// The same sounds on a loopback device of its own.
class BareLibrary
{
public:
    explicit BareLibrary(const std::string& wave) : m_device(alcLoopbackOpenDeviceSOFT(nullptr))
    {
        const ALCint format[] = {
            ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, rate, 0};
        m_context = alcCreateContext(m_device, format);
        // Applies to this thread only and goes before the process's current context. Resetting it
        // to null at the end lets the engine's calls reach their own context again.
        alcSetThreadContext(m_context);
        const auto decoder = SoundDecoder::Open(wave);
        // One sample for each frame, so the tone has to be mono, as the channel count passed to
        // UploadSamples also says.
        std::vector<std::int16_t> samples(decoder->frames);
        decoder->Read(samples);
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        UploadSamples(buffer, samples, 1, decoder->rate, false);
        alGenSources(soundCount, m_sources);
        for (const ALuint source : m_sources) {
            // All sources share the one buffer, so the samples exist once on this side.
            alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer));
            alSourcei(source, AL_LOOPING, AL_TRUE);
            alSourcePlay(source);
        }
        alcSetThreadContext(nullptr);
    }
    ~BareLibrary()
    {
        // The context goes before the device, which can't be closed properly while it still has
        // one.
        alcDestroyContext(m_context);
        alcCloseDevice(m_device);
    }

    void RunFrames()
    {
        alcSetThreadContext(m_context);
        for (int frame = 0; frame < frames; ++frame) {
            for (int i = 0; i < soundCount; ++i) {
                const Vector3 place = PlaceOf(i, frame);
                alSource3f(m_sources[i], AL_POSITION, place.x, place.y, place.z);
                // Odd sounds also change their volume, from 1 in frame 0 to 0.71 in frame 29. This
                // is the curve that the bank gives to engine_load.
                if (i % 2)
                    alSourcef(m_sources[i], AL_GAIN, 1 - static_cast<float>(frame) / 100);
            }
            // Mixes 800 frames, a sixtieth of a second at 48,000 Hz. In stereo that fills the
            // 1,600 floats of m_mixed exactly.
            alcRenderSamplesSOFT(m_device, m_mixed, rate / 60);
        }
        alcSetThreadContext(nullptr);
    }

private:
    ALCdevice* m_device;
    ALCcontext* m_context;
    ALuint m_sources[soundCount];
    float m_mixed[2 * rate / 60];
};

void ManySounds()
{
    const std::string wave = File::ReadAll(bench::GeneratedFile("tone.wav", "sine=d=2").path);
    const AssetRef<AudioClip> clip = Make<AudioClip>(wave);
    // The curve takes the parameter from 0 to 100 down from full volume to silence, so a value of
    // 29 gives 0.71, as on the bare side.
    const SoundBank::Play play{.loop = true, .spatial = true, .parameters = {{"engine_load", {{0, 1}, {100, 0}}}}};
    SoundEngine::LoadBank("bench", SoundBank{{clip->Data()}, {{.name = "Play_tone", .play = {play}}}}.Bytes());

    std::vector<GameObject*> objects;
    for (int i = 0; i < soundCount; ++i) {
        GameObject& object = *objects.emplace_back(&GameObject::Create("sound"));
        // Half of the sounds start as events of the bank, the other half as AudioSource
        // components, so the figure covers both ways.
        if (i % 2) {
            SoundEngine::Post("Play_tone", object);
            continue;
        }
        AudioSource& source = object.Add<AudioSource>();
        source.SetClip(clip.Get());
        source.SetLoop(true);
        source.SetSpatialBlend(1);
        source.Play();
    }
    // One run is 30 frames, which is why the time is divided by frames below, while the
    // allocations are reported for all 30.
    const auto ours = [&] {
        for (int frame = 0; frame < frames; ++frame) {
            for (int i = 0; i < soundCount; ++i) {
                objects[i]->SetPosition(PlaceOf(i, frame));
                if (i % 2)
                    SoundEngine::SetParameter("engine_load", static_cast<float>(frame), objects[i]);
            }
            Frame::Run(dt);
        }
    };
    BareLibrary bare(wave);
    bench::Report("frame of 64 moving sounds, mixed", bench::BestTimes(ours, [&] { bare.RunFrames(); }) / frames,
                  "the bare library with the same sources", {.times = 1.5});
    bench::ReportAllocations("allocations in 30 such frames", ours);
    // The sounds loop, so they would go on into the next measurements if their objects stayed.
    for (GameObject* object : objects)
        DestroyNow(object);
    Frame::Run(dt);
}

/// Many warriors who shout at once.
void StartsAtOnce()
{
    const bench::GeneratedFile ogg("shout.ogg", "anoisesrc=d=5:c=pink", "-ac 2");
    const AssetRef<AudioClip> clip = Make<AudioClip>(File::ReadAll(ogg.path));
    std::vector<AudioSource*> sources(10);
    for (AudioSource*& source : sources) {
        source = &GameObject::Create("shout").Add<AudioSource>();
        source->SetClip(clip.Get());
    }
    // Includes a frame after the calls of Play, so work that a start leaves to the frame is
    // counted too.
    const auto start = [&](int count) {
        for (AudioSource* source : std::span(sources).first(count))
            source->Play();
        Frame::Run(dt);
    };
    const auto stop = [&] {
        for (AudioSource* source : sources)
            source->Stop();
    };
    const auto startTen = [&] { start(10); };
    // Stops all ten sources first, so that only one is playing in its frame.
    const auto startOne = [&] { stop(), start(1); };
    bench::Report("ten starts at once of an Ogg clip of five seconds", bench::BestTimes(startTen, startOne, 1.5, stop),
                  "one start", {.times = 2});
}

// Adds the blocks that malloc maps separately, since large buffers are often among them and
// uordblks leaves them out.
double HeapMegabytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
}

void LongMusic()
{
    const std::string ogg = File::ReadAll(bench::GeneratedFile("music.ogg", "anoisesrc=d=180:c=pink", "-ac 2").path);
    AudioSource& source = GameObject::Create("music").Add<AudioSource>();
    // Makes a new clip on each run, so nothing that an earlier clip has decoded can shorten the
    // start.
    const auto start = [&] {
        source.SetClip(Make<AudioClip>(ogg).Get());
        source.Play();
        Frame::Run(dt);
    };
    const auto decodeWhole = [&] {
        const auto decoder = SoundDecoder::Open(ogg);
        // Decodes piece by piece into one small array until nothing is left, so the baseline holds
        // no whole decoded track.
        for (std::int16_t samples[8192]; decoder->Read(samples) > 0;) {}
    };
    const auto drop = [&] { source.SetClip(nullptr); };
    bench::Report("start of three minutes of Ogg music", bench::BestTimes(start, decodeWhole, 1.5, drop),
                  "decoding it whole", {.times = 0.1});

    // Taken before start, so the difference is what the new clip and its playing add.
    const double before = HeapMegabytes(), file = static_cast<double>(ogg.size()) / 1e6;
    start();
    // Ten seconds of playing, so that buffers filled along the way are in the figure.
    for (int frame = 0; frame < 600; ++frame)
        Frame::Run(dt);
    bench::Report("memory while it plays", {HeapMegabytes() - before, file}, "its file", {.amount = file + 2},
                  bench::Unit::Megabytes);
}

}   // namespace

int main()
{
    DescribeCore(Registry::Instance());
    DescribeAudio(Registry::Instance());
    Time::FollowFrames();
    ManySounds();
    StartsAtOnce();
    LongMusic();
}
