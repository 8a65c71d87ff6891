/*
 * Keeps the fog of war as a square grid of texels with four bytes each. Update first moves the
 * picture towards the working grid, then clears the working red, draws the circles into it and
 * blurs it, and at the end copies the result into the picture's blue and alpha. The picture thus
 * carries the old fog and the new one side by side. ToText and Parse turn the working grid into
 * text and back.
 */
#include "world/render/fog_of_war/fog_grid.h"

#include "engine/files/text_pieces.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace world {

namespace {

constexpr std::uint8_t Color32::*Channels[] = {&Color32::r, &Color32::g, &Color32::b, &Color32::a};

/// Rounded with halves to even, then held between 0 and `most`. Not-a-number is 0.
int RoundWithin(float value, int most)
{
    // The limit is applied before the cast, because a float too large for an int must not reach
    // it. 2.5 gives 2, and 3.5 gives 4.
    return value > 0 ? static_cast<int>(std::min<float>(std::nearbyint(value), most)) : 0;
}

std::uint8_t ParseChannel(std::string_view part, int line)
{
    const auto value = engine::ParseDigits<std::uint8_t>(engine::Trim(part));
    if (!value)
        throw std::invalid_argument("fog of war: numbers from 0 to 255 expected in line " + std::to_string(line));
    return *value;
}

}   // namespace

FogGrid::FogGrid(int side) : m_side(side), mTextureSizeSqr(side * side)
{
    for (auto* buffer : {&mBuffer0, &mBuffer1, &mBuffer2, &mBuffer3})
        buffer->assign(mTextureSizeSqr, {0, 0, 0, 0});
}

void FogGrid::Update(const Step& step)
{
    // The blend reads the working red, so it has to come before the clearing in the same loop.
    for (int i = 0; i < mTextureSizeSqr; ++i) {
        for (auto channel : Channels)
            mBuffer0[i].*channel =
                static_cast<std::uint8_t>(Lerp(mBuffer0[i].*channel, mBuffer1[i].*channel, step.blend));
        mBuffer1[i].r = 0;
    }
    for (const Circle& circle : step.circles)
        Reveal(circle);
    for (int i = 0; i < step.blurIterations; ++i)
        Blur();

    for (int i = 0; i < mTextureSizeSqr; ++i) {
        Color32 &shown = mBuffer0[i], &now = mBuffer1[i];
        now.g = std::max(now.g, now.r);
        shown.b = now.r;
        shown.a = now.g;
        // Closes a small remainder at once: a shown red of 252 against 255 becomes 255, and green
        // is taken over with it.
        if (std::abs(shown.r - now.r) <= 4) {
            shown.r = now.r;
            shown.g = now.g;
        }
    }
}

int FogGrid::Clamped(float coordinate) const
{
    return RoundWithin(coordinate, m_side - 1);
}

void FogGrid::Reveal(const Circle& circle)
{
    const auto& [p, q, r] = circle;
    const int cx = Clamped(p), cy = Clamped(q);
    // The right and top ends are exclusive, hence m_side and not m_side - 1. For p = 10 and r = 3,
    // x runs from 7 to 12, and the test against 9 lights 8 to 12 in the middle row. A negative
    // radius gives empty ranges and draws nothing.
    const int left = RoundWithin(p - r, m_side), right = RoundWithin(p + r, m_side), top = RoundWithin(q + r, m_side);
    const float limit = std::nearbyint(r * r);
    for (int y = RoundWithin(q - r, m_side); y < top; ++y) {
        for (int x = left; x < right; ++x) {
            if ((x - cx) * (x - cx) + (y - cy) * (y - cy) < limit)
                mBuffer1[x + y * m_side].r = 255;
        }
    }
}

void FogGrid::Blur()
{
    // Takes the mean of 3 by 3 texels, rounded down: a lone 255 becomes nine texels of 28. At the
    // border the edge row or column is counted twice, so the divisor stays 9. The result goes to a
    // second buffer, so that no blurred neighbour is read.
    const int last = m_side - 1;
    for (int y = 0; y <= last; ++y) {
        const Color32* row = &mBuffer1[y * m_side];
        const Color32* below = y > 0 ? row - m_side : row;
        const Color32* above = y < last ? row + m_side : row;
        const auto column = [&](int x) { return below[x].r + row[x].r + above[x].r; };
        for (int x = 0; x <= last; ++x)
            mBuffer2[x + y * m_side].r = (column(std::max(x - 1, 0)) + column(x) + column(std::min(x + 1, last))) / 9;
    }
    std::swap(mBuffer1, mBuffer2);
}

bool FogGrid::IsVisible(float x, float y) const
{
    const int i = Nearest(x, y);
    // A place that was just left still counts as visible while its shown red fades down to 64.
    return mBuffer0[i].r > 64 || mBuffer1[i].r != 0;
}

const std::vector<Color32>& FogGrid::LinearPicture()
{
    for (int i = 0; i < mTextureSizeSqr; ++i) {
        for (auto channel : Channels)
            mBuffer3[i].*channel = Narrow<std::uint8_t>(std::nearbyint(GammaToLinear(mBuffer0[i].*channel)));
    }
    return mBuffer3;
}

std::string FogGrid::ToText() const
{
    std::string text;
    for (const Color32& texel : mBuffer1) {
        for (auto channel : Channels)
            (text += std::to_string(texel.*channel)) += ',';
        text.back() = '\n';
    }
    return text;
}

void FogGrid::Parse(std::string_view text)
{
    const std::vector<std::string_view> lines = SplitText(text, '\n');
    for (int i = 0; i < mTextureSizeSqr; ++i) {
        if (i == std::ssize(lines)) {
            throw std::invalid_argument("fog of war: " + std::to_string(mTextureSizeSqr) + " lines expected, found " +
                                        std::to_string(i));
        }
        const std::vector<std::string_view> parts = SplitText(lines[i], ',');
        if (parts.size() < std::size(Channels))
            return;
        Color32 texel;
        for (std::size_t k = 0; k < std::size(Channels); ++k)
            texel.*Channels[k] = ParseChannel(parts[k], i + 1);
        // Stored only when all four parts have been read, so a bad part leaves this texel as it
        // was. The picture itself follows with the blend of the next Update.
        mBuffer1[i] = texel;
    }
}

}   // namespace world
