/*
 * Compares the eases with equations written out independently, and checks their ends and their two
 * extra parameters. Published computes 32 values for one x in the order of the Ease numbers, so an
 * index into its result is also the ease to ask for. The ends have a test of their own, because
 * some equations miss 0 or 1 there.
 */
#include "engine/tweens/ease.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace engine {
namespace {

using std::cos, std::pow, std::sin, std::sqrt;

constexpr double pi = std::numbers::pi;
constexpr double c1 = 1.70158, c2 = c1 * 1.525, c3 = c1 + 1, c4 = 2 * pi / 3, c5 = 2 * pi / 4.5;

double Bounce(double x)
{
    // Neighbouring parabolas meet at 1: at x = 1 / 2.75 the first gives 7.5625 / 7.5625, and the
    // second 0.25 + 0.75.
    constexpr double n = 7.5625, d = 2.75;
    if (x < 1 / d)
        return n * x * x;
    if (x < 2 / d)
        return n * pow(x - 1.5 / d, 2) + 0.75;
    return x < 2.5 / d ? n * pow(x - 2.25 / d, 2) + 0.9375 : n * pow(x - 2.625 / d, 2) + 0.984375;
}

/// The published equations, each written out, by the numbers that scripts pass.
std::vector<double> Published(double x)
{
    // Picks the half of each in-out equation. Past 0.5 the first half of the circular one would
    // take the root of a negative number.
    const bool early = x < 0.5;
    // clang-format off
    return {
        1 - pow(1 - x, 2), x,
        1 - cos(x * pi / 2), sin(x * pi / 2), -(cos(pi * x) - 1) / 2,
        pow(x, 2), 1 - pow(1 - x, 2), early ? 2 * pow(x, 2) : 1 - pow(-2 * x + 2, 2) / 2,
        pow(x, 3), 1 - pow(1 - x, 3), early ? 4 * pow(x, 3) : 1 - pow(-2 * x + 2, 3) / 2,
        pow(x, 4), 1 - pow(1 - x, 4), early ? 8 * pow(x, 4) : 1 - pow(-2 * x + 2, 4) / 2,
        pow(x, 5), 1 - pow(1 - x, 5), early ? 16 * pow(x, 5) : 1 - pow(-2 * x + 2, 5) / 2,
        pow(2, 10 * x - 10), 1 - pow(2, -10 * x), early ? pow(2, 20 * x - 10) / 2 : (2 - pow(2, -20 * x + 10)) / 2,
        1 - sqrt(1 - x * x), sqrt(1 - pow(x - 1, 2)),
        early ? (1 - sqrt(1 - pow(2 * x, 2))) / 2 : (sqrt(1 - pow(-2 * x + 2, 2)) + 1) / 2,
        -pow(2, 10 * x - 10) * sin((x * 10 - 10.75) * c4), pow(2, -10 * x) * sin((x * 10 - 0.75) * c4) + 1,
        early ? -pow(2, 20 * x - 10) * sin((20 * x - 11.125) * c5) / 2
              : pow(2, -20 * x + 10) * sin((20 * x - 11.125) * c5) / 2 + 1,
        c3 * pow(x, 3) - c1 * x * x, 1 + c3 * pow(x - 1, 3) + c1 * pow(x - 1, 2),
        early ? pow(2 * x, 2) * ((c2 + 1) * 2 * x - c2) / 2
              : (pow(2 * x - 2, 2) * ((c2 + 1) * (x * 2 - 2) + c2) + 2) / 2,
        1 - Bounce(1 - x), Bounce(x), early ? (1 - Bounce(1 - 2 * x)) / 2 : (1 + Bounce(2 * x - 1)) / 2};
    // clang-format on
}

TEST(Eases, FollowThePublishedEquations)
{
    // Leaves out 0 and 1: pow(2, 10 * x - 10), for one, is about 0.001 at 0.
    for (int step = 1; step < 32; ++step) {
        const float t = static_cast<float>(step) / 32;
        const std::vector<double> wanted = Published(t);
        ASSERT_EQ(wanted.size(), 32u);
        for (int number = 0; number < 32; ++number)
            EXPECT_NEAR(EaseAt(Ease(number), t), wanted[number], 1e-5) << "ease " << number << " at " << t;
    }
}

TEST(Eases, MeetBothEndsExactly)
{
    // The range goes beyond the 32 numbers of the table on both sides, and those have to meet the
    // ends too.
    for (int number = -1; number <= 36; ++number) {
        EXPECT_EQ(EaseAt(Ease(number), 0), 0) << number;
        EXPECT_EQ(EaseAt(Ease(number), 1), 1) << number;
    }
}

TEST(Eases, TakeOvershootAndPeriod)
{
    // An overshoot of 3.5 makes five legs of 0.2, so 0.4 ends the second, back at 0; 3 makes
    // three, and 0.25 is three quarters up the first. In the elastic case a period of 0.2 puts the
    // sine at its peak at 0.1, which adds 0.5 to 1.
    const struct
    {
        Ease ease;
        float t, overshoot, period, wanted;
    } cases[] = {{Ease::Flash, 1 / 3.0f, DefaultOvershoot, 0, 1},
                 {Ease::Flash, 7 / 12.0f, DefaultOvershoot, 0, 0.25f},
                 {Ease::Flash, 0.4f, 3.5f, 0, 0},   // five legs
                 {Ease::Flash, 0.25f, 3, 0, 0.75f},
                 {Ease::Flash, 0.25f, -2, 0, 0.25f},
                 {Ease::InFlash, 0.5f, 3, 0, 0.75f},
                 {Ease::OutFlash, 1 / 6.0f, 3, 0, 0.75f},
                 {Ease::InOutFlash, 0.75f, 3, 0, 0.125f},
                 {Ease::InBack, 0.5f, 0, 0, 0.125f},
                 {Ease::OutElastic, 0.1f, 1, 0.2f, 1.5f}};
    for (const auto& c : cases)
        EXPECT_NEAR(EaseAt(c.ease, c.t, c.overshoot, c.period), c.wanted, 1e-5) << int(c.ease) << " at " << c.t;
}

}   // namespace
}   // namespace engine
