#pragma once

#include "engine/maths/color.h"

#include <string>
#include <string_view>
#include <vector>

namespace world {

using namespace engine;

/// The texels of the fog of war, row by row, a row running along x. Knows no scene and no threads.
class FogGrid
{
public:
    /// In texels.
    struct Circle
    {
        float x = 0;
        float y = 0;
        float radius = 0;
    };
    /// All that an update needs.
    struct Step
    {
        std::vector<Circle> circles;
        float blend = 1;   // how far the picture has come from the old fog to the last one, 0 to 1
        int blurIterations = 0;
    };

    explicit FogGrid(int side);

    int Side() const { return m_side; }
    void Update(const Step& step);

    // Of the nearest texel.
    bool IsVisible(float x, float y) const;
    bool IsExplored(float x, float y) const { return mBuffer0[Nearest(x, y)].g > 0; }

    /// For the texture: red and green as they were, blue and alpha as they are now. See `mBuffer1`.
    const std::vector<Color32>& Picture() const { return mBuffer0; }
    /// The picture with each byte, as a number from 0 to 255, put through GammaToLinear.
    const std::vector<Color32>& LinearPicture();

    /// The working grid: a line "red,green,blue,alpha" for each texel.
    std::string ToText() const;
    /// Stops at a line of fewer than four parts. Throws std::invalid_argument for a part that is no byte, and when the
    /// lines run out; the texels before keep what was read.
    void Parse(std::string_view text);

private:
    int Clamped(float coordinate) const;
    int Nearest(float x, float y) const { return Clamped(x) + Clamped(y) * m_side; }
    void Reveal(const Circle& circle);
    void Blur();

    int m_side;
    int mTextureSizeSqr;
    std::vector<Color32> mBuffer0;   // the picture
    std::vector<Color32> mBuffer1;   // the working grid: red is visible now, green the most that red has ever been
    std::vector<Color32> mBuffer2;   // changes places with it at each blur
    std::vector<Color32> mBuffer3;   // the linear picture
};

}   // namespace world
