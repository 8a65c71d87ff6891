#pragma once

#include "figure.h"

namespace crowd {

/// What to bake; docs/assets.md tells how it is written.
struct Recipe
{
    struct Clip
    {
        std::string name;
        AssetRef<AnimationClip> clip;
        WrapMode wrapMode = WrapMode::Default;
    };

    int fps = 30;
    std::vector<Clip> clips;
    std::vector<std::string> attachBones;
    std::vector<std::string> bindPoints;
};

/// All frames of all clips, one after the other, in the space of the figure's top object.
struct Baked
{
    struct Span
    {
        int first = 0;
        int count = 0;
    };
    struct Track
    {
        std::vector<Vector3> positions;
        std::vector<Vector3> angles;
    };

    /// The bytes of a ".floats" source with the frames in blocks of four texels by `rows`.
    std::string Texture() const;

    /// The bones of each skin, then the bones that carry things, whose bind pose is the identity.
    std::size_t rows = 0;
    std::vector<Matrix> matrices;   // by frame and row
    std::vector<Span> clips;
    std::vector<Bounds> bounds;   // by skin, around all frames
    std::vector<Track> bindPoints;
};

Baked Bake(Figure& figure, const Recipe& recipe);

}   // namespace crowd
