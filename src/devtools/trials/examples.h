#pragma once

#include "engine/audio/audio_source.h"
#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"

// Small examples: of scheduled sound, of a class that scripts see, and of a record.
namespace devtools {

using namespace engine;

/// A metronome: plays two clips in turn, each at the very sample at which a segment of beats begins. The first begins
/// two seconds after the start. It logs the audio clock in every frame, and does nothing without the clips.
class ExampleClass final : public Component
{
public:
    static void Describe(ClassRecord<ExampleClass>& c);

    float bpm = 140;   // beats a minute
    int numBeatsPerSegment = 16;
    std::vector<AssetRef<AudioClip>> clips;   // two

private:
    void Start() override;
    void Update(float dt) override;

    std::array<Handle<AudioSource>, 2> audioSources;
    double nextEventTime = 0;   // on the audio clock
    std::size_t flip = 0;       // whose turn it is
    bool running = false;
};

/// Static fields and functions for scripts.
class MyComponent final : public Component
{
public:
    static void Describe(ClassRecord<MyComponent>& c);

    static std::string getLuaName() { return "wLua"; }
    static std::string getLuaID() { return "wLuaID"; }

    // Set whenever such a component is created.
    inline static std::string componentName;
    inline static std::string componentID;

private:
    void Created() override;
};

/// A record with fields of several kinds.
struct TestClass
{
    static void Describe(ClassRecord<TestClass>& c);

    std::string myString;
    Handle<GameObject> go;
    std::string go_id;
    Vector3 somePosition;
    Color color{0, 0, 0, 0};
    std::vector<int> myArray{2, 43, 12};
};

// These two do nothing; test scenes name them.

class TestCompression final : public Component
{
public:
    static void Describe(ClassRecord<TestCompression>&) {}
};

class LegacyTextGenerator final : public Component
{
public:
    static void Describe(ClassRecord<LegacyTextGenerator>&) {}
};

}   // namespace devtools
