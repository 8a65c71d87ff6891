/*
 * Of these examples ExampleClass is the one with a sequence: Start makes two audio sources, and
 * Update hands them the clips in turn, booking each start ahead on the audio clock. The others
 * fill static strings or list their fields for scripts.
 */
#include "devtools/trials/examples.h"

#include "engine/core/log.h"

namespace devtools {

void ExampleClass::Describe(ClassRecord<ExampleClass>& c)
{
    c.Field("bpm", &ExampleClass::bpm);
    c.Field("numBeatsPerSegment", &ExampleClass::numBeatsPerSegment);
    c.Field("clips", &ExampleClass::clips);
}

void ExampleClass::Start()
{
    for (Handle<AudioSource>& source : audioSources)
        source = &GameObject::Create("Player", &Object()).Add<AudioSource>();
    nextEventTime = AudioSource::Clock() + 2.0;
    running = true;
}

void ExampleClass::Update(float)
{
    if (!running || clips.size() < audioSources.size())
        return;
    const double clock = AudioSource::Clock();
    const AssetRef<AudioClip> clip = clips[flip];   // a handler of the log may change the list
    Log::Message("??" + ToText(clock));
    // Books a start once it is less than a second away, so a slow frame needn't delay the sound.
    if (!(nextEventTime < clock + 1.0) || !audioSources[flip])
        return;
    audioSources[flip]->SetClip(clip.Get());
    audioSources[flip]->PlayAt(nextEventTime);
    Log::Message("Scheduled source " + ToText(flip) + " to start at time " + ToText(nextEventTime));
    // Adds to the planned time, not to the clock, so late frames don't add up to a drift. 60 / 140
    // * 16 makes about 6.86 seconds.
    nextEventTime += 60.0 / bpm * numBeatsPerSegment;
    // The other source comes next, so the one just booked isn't touched until the turn after.
    flip = 1 - flip;
}

void MyComponent::Describe(ClassRecord<MyComponent>& c)
{
    c.StaticField("componentName", &componentName);
    c.StaticField("componentID", &componentID);
    c.Static("getLuaName", &getLuaName);
    c.Static("getLuaID", &getLuaID);
}

void MyComponent::Created()
{
    componentName = "testComponent";
    componentID = "testID";
}

void TestClass::Describe(ClassRecord<TestClass>& c)
{
    c.Constructor<>();
    c.Field("myString", &TestClass::myString);
    c.Field("go", &TestClass::go);
    c.Field("go_id", &TestClass::go_id);
    c.Field("somePosition", &TestClass::somePosition);
    c.Field("color", &TestClass::color);
    c.Field("myArray", &TestClass::myArray);
}

}   // namespace devtools
