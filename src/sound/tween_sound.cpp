/*
 * Reads and writes the volume of the audio source beside the tween. The source is looked up on
 * each call; without one, writes do nothing.
 */
#include "sound/tween_sound.h"

#include "engine/audio/audio_source.h"

namespace sound {

void TweenSound::Describe(engine::ClassRecord<TweenSound>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
}

float TweenSound::CurrentValue()
{
    const auto* source = Object().Get<engine::AudioSource>();
    return source ? source->Volume() : 0;
}

void TweenSound::SetValue(const float& value)
{
    if (auto* source = Object().Get<engine::AudioSource>())
        source->SetVolume(value);
}

}   // namespace sound
