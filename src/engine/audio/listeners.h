#pragma once

#include "engine/core/scene/component.h"

namespace engine {

/// The two kinds of sound, each heard from a place of its own.
enum class SoundLayer
{
    Sources,
    Events
};

/// Where a layer is heard from: its listener that was enabled first, else the main camera, else null for the origin.
const Transform* ListenerOf(SoundLayer layer);

class ListenerComponent : public Component
{
protected:
    explicit ListenerComponent(SoundLayer layer) : m_layer(layer) {}

private:
    void Enabled() final;
    void Disabled() final;

    SoundLayer m_layer;
};

/// The ears for audio sources.
class AudioListener final : public ListenerComponent
{
public:
    static void Describe(ClassRecord<AudioListener>&) {}
    AudioListener() : ListenerComponent(SoundLayer::Sources) {}
};

/// The ears for sound events.
class SoundListener final : public ListenerComponent
{
public:
    static void Describe(ClassRecord<SoundListener>&) {}
    SoundListener() : ListenerComponent(SoundLayer::Events) {}
};

}   // namespace engine
