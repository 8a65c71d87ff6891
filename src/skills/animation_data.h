#pragma once

#include "foundation/maths/curves.h"

namespace skills {

using namespace engine;

/// An entry of a model's list of motion curves.
struct CurveAnimationData
{
    static void Describe(ClassRecord<CurveAnimationData>& c)
    {
        c.Value();
        c.Field("cuvre_name", &CurveAnimationData::cuvre_name);
        c.Field("cuvre_asset", &CurveAnimationData::cuvre_asset);
    }

    CurveAnimationData Clone() const { return *this; }

    std::string cuvre_name;
    AssetRef<foundation::SCurve> cuvre_asset;
};

/// An entry of a skill act's animation queue.
struct AnimationData
{
    static void Describe(ClassRecord<AnimationData>& c)
    {
        c.Value();
        c.Field("AnimationName", &AnimationData::AnimationName);
        c.Field("Times", &AnimationData::Times);
        c.Field("Speed", &AnimationData::Speed);
    }

    std::string AnimationName;   // an action of the actor
    float Times = 1;             // lengths of the clip to play
    float Speed = 1;             // factor
};

}   // namespace skills
