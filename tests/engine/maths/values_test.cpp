/*
 * Pins down number conversion and formatting, hashing, colors, curves, gradients, random numbers
 * and noise. Fixed inputs are mostly compared with fixed results, many of them at the awkward
 * edges: halves, overflow, NaN, empty curves and reversed ranges. The tests of random numbers and
 * noise instead check range, spread and repeatability over thousands of values.
 */
#include "engine/maths/color.h"
#include "engine/maths/curve.h"
#include "engine/maths/hash.h"
#include "engine/maths/random.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

using namespace engine;

namespace {

constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();

TEST(Numbers, NarrowWithoutSurprise)
{
    // The fraction is cut off, then the low bits are kept: 2^32 + 7 becomes 7, and 511.5 becomes
    // 511, whose low 8 bits are 255. A plain cast of a value outside the target's range is
    // undefined in C++.
    EXPECT_EQ(Narrow<int>(-3.9), -3);
    EXPECT_EQ(Narrow<int>(0x1p32 + 7), 7);
    EXPECT_EQ(Narrow<std::uint32_t>(-1), 0xffffffffu);
    EXPECT_EQ(Narrow<std::uint8_t>(511.5), 255);
    EXPECT_EQ(Narrow<std::uint64_t>(0x1.8p63), 0xc000000000000000u);
    EXPECT_EQ(Narrow<std::int64_t>(-0x1p63), std::numeric_limits<std::int64_t>::min());
    // Neither NaN nor infinity has low bits to keep, and values this large give 0 too.
    for (double bad : {NotANumber, 1e300, -1e300, std::numeric_limits<double>::infinity()})
        EXPECT_EQ(Narrow<int>(bad), 0);
}

TEST(Numbers, RoundHalvesToEven)
{
    // A half goes to the even neighbour: 22.5 down to 22, but 25.5 up to 26.
    EXPECT_EQ(Round(22.5), 22);
    EXPECT_EQ(Round(25.5), 26);
    EXPECT_EQ(Round(-0.5), 0);
    EXPECT_EQ(Round(0.123456789, 7), 0.1234568);
    EXPECT_EQ(Round(1e300, 7), 1e300);
    // The shorter way from 350 to 10 is 20 degrees up, so halfway is 360; the result isn't wrapped
    // back to 0.
    EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(LerpAngle(10, 350, 0.5f), 0);
}

TEST(Numbers, FromText)
{
    EXPECT_EQ(ParseInt(" +12\n"), 12);
    EXPECT_EQ(ParseInt("-2147483648"), -2147483648);
    // Blanks around the number are allowed, inside it they aren't. One more than the largest int
    // is no number rather than a wrapped one.
    for (const char* text : {"", " ", "+", "+-1", "1 2", "12a", "1.0", "2147483648"})
        EXPECT_EQ(ParseInt(text), std::nullopt) << text;
    EXPECT_EQ(ParseFloat(" -1.5e1 "), -15);
    EXPECT_EQ(ParseFloat("1,5"), std::nullopt);
}

TEST(Numbers, AsText)
{
    // Floats and doubles keep different numbers of digits, here 0.1 and fifteen 3s. Minus zero
    // loses its sign.
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(1e7f), "1E+07");
    EXPECT_EQ(ToText(1.0 / 3), "0.333333333333333");
    EXPECT_EQ(ToText(-0.0), "0");
    EXPECT_EQ(ToText(NotANumber), "NaN");
    EXPECT_EQ(ToText(-std::numeric_limits<float>::infinity()), "-Infinity");
    EXPECT_EQ(ToText(true) + ToText(false), "TrueFalse");

    // In a pattern 0 is a digit that is always written and # one that is left out when it isn't
    // needed, so 0.5 in .00 has no leading zero. Halves go away from zero: 1.25 becomes 1.3. The
    // doubles for 0.35 and 1.005 lie slightly below the half, yet they round up as their decimal
    // text would.
    const struct
    {
        double value;
        const char* pattern;
        const char* expected;
    } cases[] = {
        {0.5, ".00", ".50"},
        {59.999, ".00", "60.00"},
        {0, ".00", ".00"},
        {1.5, "###.##", "1.5"},
        {3072, "###.##", "3072"},
        {0.25, "###.##", ".25"},
        {1.0009765625, "###.##", "1"},
        {1.25, "0.0", "1.3"},
        {0.35, "0.0", "0.4"},
        {0, "0.0", "0.0"},
        {-0.04, "0.0", "0.0"},
        {-12.34, "0.0", "-12.3"},
        {1023, "0.0", "1023.0"},
        {1e300 * 1e300, "0.0", "Infinity"},
        {1.005, ".00", "1.01"},
        {1e15, "0.0", "1000000000000000.0"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FormatNumber(c.value, c.pattern), c.expected) << c.value << " in " << c.pattern;
    // As a float 0.35 is about 0.349999994, further below the half than the double, and must still
    // round up.
    EXPECT_EQ(FormatNumber(0.35f, "0.0"), "0.4");
}

// Assets hold these numbers: they never change.
TEST(Hash, StaysForEver)
{
    // The lengths cover no bytes, one to three left over and a full group of four. Bytes above
    // 0x7f show whether characters are taken as unsigned. The table is unsigned because half of
    // the hashes don't fit a signed literal.
    const struct
    {
        std::string_view text;
        std::uint32_t hash;
    } cases[] = {
        {"", 0},
        {"!", 0x72661cf4},
        {"!C", 0xa0f7b07a},
        {"!Ce", 0x7e4a8634},
        {"!Ce\x87", 0xf55b516b},
        {"\xff\xff\xff\xff", 0x76293b50},
        {"The quick brown fox jumps over the lazy dog", 0x2e4ff723},
    };
    for (const auto& c : cases)
        EXPECT_EQ(HashText(c.text), static_cast<std::int32_t>(c.hash)) << c.text;
}

TEST(Colors, CompareExactlyAsKeys)
{
    // Alpha is 1 when it isn't given. Equality is exact, so colors can serve as keys; NearlyEqual
    // is there for tolerance.
    const Color red{1, 0, 0};
    EXPECT_EQ(red.a, 1);
    EXPECT_NE(red, Color(1, 0, 1e-7f));
    EXPECT_TRUE(NearlyEqual(red, {1, 0, 1e-7f}));
    // The weight 2 is held at 1, which gives the goal itself.
    EXPECT_EQ(Lerp(red, Color(), 2), Color());
    // Channels are held between 0 and 1 and then rounded: 0.5 is 127.5 and becomes 128, 0.1 is
    // 25.5 and becomes 26.
    EXPECT_EQ(ToColor32({2, 0.5f, -1, 0.1f}), (Color32{255, 128, 0, 26}));
    EXPECT_EQ(ToColor32(ToColor({1, 2, 3, 254})), (Color32{1, 2, 3, 254}));
    EXPECT_NEAR(GammaToLinear(0.5f), 0.2140f, 1e-4f);
    EXPECT_NEAR(LinearToGamma(GammaToLinear(0.7f)), 0.7f, 1e-6f);
}

TEST(Curves, AreCubicBetweenTheirKeys)
{
    const Curve ease({{0, 0, 0, 2}, {1, 1, 0, 0}});   // 2u - u²
    // The first key leaves with slope 2 and the second is reached with slope 0; 2 · 0.3 - 0.09 =
    // 0.51.
    EXPECT_FLOAT_EQ(ease.Evaluate(0.3f), 0.51f);
    // Keys are sorted by time, and two at one time keep their order. At 1.5 a quarter of the way
    // from 1 to 3 is done: 3 · 0.0625 - 2 · 0.015625 = 0.15625 of the rise to 20, the earlier key
    // at 3.
    const Curve flat({{4, 50}, {3, 20}, {3, 40}, {1, 10}});
    EXPECT_FLOAT_EQ(flat.Evaluate(0), 10);
    EXPECT_FLOAT_EQ(flat.Evaluate(1.5f), 10 + 10 * 0.15625f);
    EXPECT_FLOAT_EQ(flat.Evaluate(3), 40);   // a jump: the later of two keys at one time holds
    EXPECT_FLOAT_EQ(flat.Evaluate(99), 50);
    EXPECT_EQ(Curve().Evaluate(1), 0);
    EXPECT_EQ(Curve().EndTime(), 0);

    Curve line = Curve::Linear({{3, 0}, {0, 0}, {2, 4}});   // in any order
    EXPECT_FLOAT_EQ(line.Evaluate(0.5f), 1);
    EXPECT_FLOAT_EQ(line.Evaluate(2.25f), 3);
    // Replaces the last key and moves the end from 3 to 4. There are still three keys, so index 3
    // is out of range.
    line.SetKey(2, {4, 0});
    EXPECT_EQ(line.EndTime(), 4);
    EXPECT_THROW(line.KeyAt(3), std::out_of_range);
    EXPECT_THROW(line.SetKey(-1, {}), std::out_of_range);
}

TEST(Gradients, BlendBetweenTheirStops)
{
    // Sorted by place, with a jump at 0.4. Before 0.2 the first color holds, 0.3 is halfway to
    // red, and past the jump it is green.
    const Gradient gradient({{0.4f, {1, 0, 0}}, {0.4f, {0, 1, 0}}, {0.2f, {0, 0, 0}}});
    EXPECT_EQ(gradient.Evaluate(0), Color(0, 0, 0));
    EXPECT_NEAR(gradient.Evaluate(0.3f).r, 0.5f, 1e-5f);
    EXPECT_EQ(gradient.Evaluate(1), Color(0, 1, 0));
    EXPECT_EQ(Gradient().Evaluate(0.5f), Color::White());
}

TEST(RandomNumbers, RepeatAndKeepTheirRange)
{
    Random a(7), b(7), other(8);
    EXPECT_NE(a.Next(), other.Next());
    // Catches up with the number just drawn from a, so that both generators, which have the same
    // seed, stay in step.
    b.Next();
    int counts[3] = {};
    Vector3 sum;
    for (int i = 0; i < 3000; ++i) {
        // The upper end is left out for whole numbers, while floats may reach both ends.
        const int n = a.Int(-1, 2);
        ASSERT_EQ(n, b.Int(-1, 2));
        ASSERT_TRUE(n >= -1 && n < 2);
        ++counts[n + 1];
        const float f = a.Float(-0.49f, 0.49f);
        ASSERT_EQ(f, b.Float(-0.49f, 0.49f));
        ASSERT_TRUE(f >= -0.49f && f <= 0.49f);
        // Drawn from the third generator, since a draw from a or b alone would put them out of
        // step.
        const Vector3 point = other.InUnitSphere();
        ASSERT_LE(point.Length(), 1);
        sum += point;
    }
    // Three equally likely values in 3000 draws make about 1000 each. The seeds are fixed, so the
    // counts are the same in each run.
    for (int count : counts)
        EXPECT_NEAR(count, 1000, 150);
    EXPECT_LT((sum / 3000).Length(), 0.05f);
    EXPECT_EQ(a.Int(5, 5), 5);
    // An empty or reversed range gives its first number.
    EXPECT_EQ(a.Int(5, -5), 5);
    // The width of this range doesn't fit an int, so it has to be worked out in a wider or
    // unsigned type.
    const int far = a.Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    EXPECT_LT(far, std::numeric_limits<int>::max());
}

TEST(Noise, IsSmoothAndDoesNotRepeat)
{
    float least = 1, most = 0;
    int same = 0;
    for (int i = -20000; i < 20000; ++i) {
        const float x = i * 0.07f;
        const float value = Noise(x, x / 3);
        ASSERT_TRUE(value >= 0 && value <= 1);
        ASSERT_NEAR(value, Noise(x + 0.001f, x / 3), 0.01f);
        // Counts places where the pattern is the same 256 further on in both directions. Chance
        // hits are allowed, fewer than 400 in 40,000.
        same += value == Noise(x + 256, x / 3 + 256);
        least = std::min(least, value);
        most = std::max(most, value);
    }
    EXPECT_LT(least, 0.1f);
    EXPECT_GT(most, 0.9f);
    EXPECT_LT(same, 400);
    // So far out a float has no fraction left and doesn't fit an int, but the result must still be
    // a number.
    EXPECT_TRUE(std::isfinite(Noise(1e30f, -1e30f)));
}

}   // namespace
