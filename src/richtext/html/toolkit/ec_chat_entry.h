#pragma once

#include "engine/core/scene/component.h"

namespace richtext {

struct ECChatEntry
{
    /// Makes the HTML engine write to the log, draw with the toolkit, and load fonts and atlases from the packages.
    static void Init();
};

/// Sets the HTML engine up in a scene that runs without the start-up sequence.
class KGUIHTMLTest final : public engine::Component
{
public:
    static void Describe(engine::ClassRecord<KGUIHTMLTest>&) {}

private:
    void Created() override { ECChatEntry::Init(); }
};

}   // namespace richtext
