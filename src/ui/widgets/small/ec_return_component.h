#pragma once

#include "engine/core/scene/game_object.h"

namespace ui {

using namespace engine;

/// Tells scripts which toolkit control the device's back button stands for.
class ECReturnComponent final : public Component
{
public:
    static void Describe(ClassRecord<ECReturnComponent>& c);

    /// Where it finds its target when it starts without one.
    enum class Type
    {
        Self = 0,
        Other = 1   // by the two names
    };

    Type nType = Type::Self;
    Handle<GameObject> TargetObj;
    std::string TargetPanelName;   // a path below the toolkit's root
    std::string TargetObjName;     // the first of this name below the panel; "." is the panel, ".." its parent
    int nPriority = 0;             // only kept for scripts

    /// Sends "OnClick" to the target, if there is one.
    void InvokeClick();

private:
    void Start() override;
    GameObject* FindOther() const;
};

}   // namespace ui
