#pragma once

#include "engine/core/scene/game_object.h"

namespace engine {

/// A click on its object sends a message to a target, with the clicked object as its argument.
class UIButtonMessage final : public Component
{
public:
    static void Describe(ClassRecord<UIButtonMessage>& c);

    Handle<GameObject> target;   // none: its own object
    std::string functionName;

private:
    void OnClick();

    bool m_isSending = false;   // the message may be "OnClick", and come back
};

}   // namespace engine
