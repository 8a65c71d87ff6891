/*
 * Gives templates and scripts the names and values they refer to, while nothing here acts in a
 * frame. IWeaponTail is the one meant to be derived from.
 */
#pragma once

#include "engine/core/scene/component.h"

// Components without behaviour, for the templates that carry them.
namespace effects {

using namespace engine;

// Its values are only stored; changing them turns nothing.
class AutoRotationTool final : public Component
{
public:
    static void Describe(ClassRecord<AutoRotationTool>& c)
    {
        c.Field("canRotation", &AutoRotationTool::canRotation);
        c.Field("rotationSpeed", &AutoRotationTool::rotationSpeed);
        c.Field("rotationDir", &AutoRotationTool::rotationDir);
        c.Field("rotationSpeedInput", &AutoRotationTool::rotationSpeedInput);
    }

    bool canRotation = false;
    float rotationSpeed = 5;
    bool rotationDir = false;
    std::string rotationSpeedInput = "5";
};

class EffectView final : public Component
{
public:
    static void Describe(ClassRecord<EffectView>&) {}
};

/// The base of weapon trails.
class IWeaponTail : public Component
{
public:
    // These pointers name virtual methods, so a call through them reaches the derived trail's
    // override.
    static void Describe(ClassRecord<IWeaponTail>& c)
    {
        c.Method("Finish", &IWeaponTail::Finish);
        c.Method("Activate", &IWeaponTail::Activate);
        c.Method("Deactivate", &IWeaponTail::Deactivate);
    }

    // Empty rather than pure, so a trail overrides just the steps it needs.
    virtual void Finish() {}
    virtual void Activate() {}
    virtual void Deactivate() {}
};

}   // namespace effects
