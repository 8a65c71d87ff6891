#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"

// Colour volumes may blend fields of the camera's other components, too. The camera's flags say which; an effect set
// holds a value for each. Fields are found in the class records, and may be numbers, flags, colours and vectors.
namespace effects {

using namespace engine;

class TessaryColorBase;

struct VolumeEffectFieldFlags
{
    static void Describe(ClassRecord<VolumeEffectFieldFlags>& c);

    std::string fieldName;
    std::string fieldType;   // only stored
    bool blendFlag = false;
};

struct VolumeEffectComponentFlags
{
    static void Describe(ClassRecord<VolumeEffectComponentFlags>& c);

    std::string componentName;   // a class
    std::vector<VolumeEffectFieldFlags> componentFields;
    bool blendFlag = false;
};

struct VolumeEffectFlags
{
    static void Describe(ClassRecord<VolumeEffectFlags>& c);

    std::vector<VolumeEffectComponentFlags> components;
};

/// Of the six values, the one of the field's kind counts.
struct VolumeEffectField
{
    static void Describe(ClassRecord<VolumeEffectField>& c);

    std::string fieldName;
    std::string fieldType;   // only stored
    float valueSingle = 0;
    Color valueColor;
    bool valueBoolean = false;
    Vector2 valueVector2;
    Vector3 valueVector3;
    Vector4 valueVector4;
};

struct VolumeEffectComponent
{
    static void Describe(ClassRecord<VolumeEffectComponent>& c);

    std::string componentName;
    std::vector<VolumeEffectField> fields;
};

/// An effect set. Its operations touch only the fields that the flags switch on, and skip what is missing anywhere.
struct VolumeEffect
{
    static void Describe(ClassRecord<VolumeEffect>& c);

    /// The present values of the colour component's neighbours.
    static VolumeEffect Of(TessaryColorBase& owner);
    /// `t` is 0 to 1; flags take the other's value at once.
    VolumeEffect Blended(const VolumeEffect& other, float t, const VolumeEffectFlags& flags) const;
    /// Writes the values of that blend into the colour component's neighbours.
    void ApplyBlend(const VolumeEffect& other, float t, const TessaryColorBase& owner) const;
    void Apply(const TessaryColorBase& owner) const { ApplyBlend(*this, 1, owner); }

    Handle<TessaryColorBase> gameObject;   // the colour component that it was made for
    std::vector<VolumeEffectComponent> components;
};

struct VolumeEffectContainer
{
    static void Describe(ClassRecord<VolumeEffectContainer>& c);

    /// The set that was made for this component, else the first for one of the same `sharedInstanceID`; else null.
    const VolumeEffect* Find(const TessaryColorBase& owner) const;

    std::vector<VolumeEffect> volumes;
};

}   // namespace effects
