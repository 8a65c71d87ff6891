// What the adventurer looks like: tubes through rings, and balls, each bound to one bone or between two.

#include "body.h"

namespace figure {

namespace {

// Coat and hair leave the vertex white, so their colour comes from the look's palette pixel; the
// cape takes the coat's pixel under a darker vertex colour and so changes with the look. The Gear
// paints carry their colour in the vertex, since their pixel is white.
constexpr Paint coat{Coat, {1, 1, 1}}, cape{Coat, {0.62f, 0.62f, 0.68f}}, hair{Hair, {1, 1, 1}};
constexpr Paint skin{Gear, {0.96f, 0.76f, 0.62f}}, lips{Gear, {0.72f, 0.4f, 0.36f}};
constexpr Paint white{Gear, {1, 1, 1}}, pupil{Gear, {0.1f, 0.12f, 0.2f}};
constexpr Paint linen{Gear, {0.92f, 0.88f, 0.76f}}, trousers{Gear, {0.22f, 0.24f, 0.32f}};
constexpr Paint leather{Gear, {0.36f, 0.22f, 0.13f}}, tan{Gear, {0.55f, 0.38f, 0.22f}};
constexpr Paint steel{Gear, {0.74f, 0.79f, 0.86f}}, gold{Gear, {0.92f, 0.72f, 0.26f}};

// clang-format off
void AddTorso(Body& body)
{
    // The skirt follows the legs more towards its hem: a share of 0.9 at height 0.66, 0.45 at
    // 0.82, none at the waist. At the hem the vertex at x 0.235 gets 0.1 of the hips and 0.9 of
    // the right thigh; one at x 0 gets 0.45 of each thigh.
    body.Tube(coat, {{{0, 0.66f, 0}, 0.235f, 0.19f, "hips", "thighs", 0.9f},
                     {{0, 0.82f, 0}, 0.2f, 0.155f, "hips", "thighs", 0.45f},
                     {{0, 0.96f, 0}, 0.15f, 0.115f, "hips", "spine", 0.5f},
                     {{0, 1.08f, 0.005f}, 0.17f, 0.13f, "spine", "chest", 0.4f},
                     {{0, 1.22f, 0.01f}, 0.2f, 0.145f, "chest"},
                     {{0, 1.32f, 0}, 0.185f, 0.115f, "chest"},
                     {{0, 1.37f, 0}, 0.06f, 0.06f, "chest"}}, 12);
    // Tube closes no ends, so the list starts with a tiny ring in the middle at 0.7 and runs out
    // and down to the hem at 0.635: that band is the underside. The hem's radius of 0.243 keeps it
    // just outside the coat's 0.235.
    body.Tube(linen, {{{0, 0.7f, 0}, 0.01f, 0.01f, "hips"},
                      {{0, 0.635f, 0}, 0.243f, 0.198f, "hips", "thighs", 0.9f},
                      {{0, 0.68f, 0}, 0.237f, 0.192f, "hips", "thighs", 0.87f}}, 12);
    body.Tube(leather, {{{0, 0.915f, 0}, 0.175f, 0.138f, "hips"}, {{0, 0.985f, 0}, 0.162f, 0.128f, "hips", "spine", 0.5f}}, 12);
    body.Ball(gold, "hips", {0, 0.95f, 0.132f}, {0.045f, 0.04f, 0.018f});
    body.Ball(tan, "hips", {-0.15f, 0.87f, 0.105f}, {0.055f, 0.062f, 0.04f}, {-10, -40, 0});   // a pouch
    body.Ball(gold, "spine", {0, 1.07f, 0.134f}, {0.016f, 0.016f, 0.012f}, {}, 6);
    body.Ball(gold, "chest", {0, 1.18f, 0.15f}, {0.016f, 0.016f, 0.012f}, {}, 6);
    body.Ball(linen, "chest", {0, 1.35f, 0.005f}, {0.135f, 0.06f, 0.13f}, {12, 0, 0}, 10);     // a scarf
    body.Ball(linen, "chest", {0.03f, 1.28f, 0.135f}, {0.04f, 0.07f, 0.025f}, {-15, 0, 15});
    // The top ring holds the cape to the chest while the rest swings. The ring at 0.98, the height
    // of the joint of cape_hem, is shared in halves so that the cloth bends there smoothly.
    body.Tube(cape, {{{0, 0.56f, -0.25f}, 0.01f, 0.002f, "cape_hem"},
                     {{0, 0.58f, -0.25f}, 0.27f, 0.02f, "cape_hem"},
                     {{0, 0.98f, -0.195f}, 0.225f, 0.03f, "cape", "cape_hem", 0.5f},
                     {{0, 1.24f, -0.145f}, 0.19f, 0.04f, "cape"},
                     {{0, 1.36f, -0.08f}, 0.13f, 0.04f, "chest"}});
}

void AddHead(Body& body)
{
    // The ends belong to different bones, so the neck stretches between them when the head turns;
    // its top at 1.47 is hidden in the head, which reaches down to 1.4.
    body.Tube(skin, {{{0, 1.35f, 0}, 0.055f, 0.055f, "neck"}, {{0, 1.47f, 0}, 0.055f, 0.055f, "head"}}, 8);
    body.Ball(skin, "head", {0, 1.57f, 0.01f}, {0.165f, 0.17f, 0.16f}, {}, 14);
    body.Ball(skin, "head", {0, 1.535f, 0.165f}, {0.018f, 0.02f, 0.02f}, {}, 6);
    body.Ball(lips, "head", {0, 1.482f, 0.143f}, {0.03f, 0.007f, 0.008f}, {}, 6);
    body.Ball(hair, "head", {0, 1.625f, -0.025f}, {0.182f, 0.165f, 0.18f}, {}, 12);
    for (float x : {-1.0f, 1.0f}) {
        body.Ball(white, "head", {0.063f * x, 1.57f, 0.148f}, {0.033f, 0.036f, 0.014f}, {0, 22 * x, 0});
        body.Ball(pupil, "head", {0.06f * x, 1.568f, 0.157f}, {0.02f, 0.027f, 0.011f}, {0, 22 * x, 0});
        body.Ball(skin, "head", {0.165f * x, 1.55f, 0.01f}, {0.018f, 0.04f, 0.028f}, {}, 6);
        body.Lock(hair, "head", {0.14f * x, 1.68f, 0.06f}, {0.16f * x, 1.5f, 0.08f}, 0.04f);
        body.Lock(hair, "head", {0.03f * x, 1.76f, 0.08f}, {0.125f * x, 1.62f, 0.15f}, 0.05f);
    }
    body.Lock(hair, "head", {0.01f, 1.76f, 0.1f}, {-0.025f, 1.62f, 0.185f}, 0.05f);
    body.Lock(hair, "head", {0, 1.75f, 0.03f}, {0.05f, 1.86f, 0.08f}, 0.035f);
    body.Ball(gold, "head", {0, 1.69f, -0.195f}, {0.04f, 0.04f, 0.03f}, {}, 6);
    body.Lock(hair, "ponytail", {0, 1.71f, -0.21f}, {0, 1.42f, -0.31f}, 0.06f);
}

/// `x`: -1 left, 1 right.
void AddArm(Body& body, const std::string& side, float x)
{
    const std::string arm = "arm" + side, forearm = "forearm" + side, hand = "hand" + side;
    body.Ball(steel, arm, {0.235f * x, 1.3f, 0}, {0.098f, 0.068f, 0.092f}, {0, 0, -25 * x}, 10);
    // The sleeve is listed from the forearm up to the shoulder, since a falling list would turn
    // its faces inward.
    body.Tube(coat, {{{0.265f * x, 0.98f, 0}, 0.05f, 0.05f, forearm},
                     {{0.26f * x, 1.07f, 0}, 0.056f, 0.056f, arm, forearm, 0.5f},
                     {{0.25f * x, 1.16f, 0}, 0.063f, 0.063f, arm},
                     {{0.23f * x, 1.3f, 0}, 0.062f, 0.062f, arm}}, 8);
    // The last two rings share a height: the flat band between them is the cuff's rim, and its
    // inner radius of 0.04 ends inside the sleeve's 0.05.
    body.Tube(leather, {{{0.27f * x, 0.86f, 0}, 0.04f, 0.04f, forearm, hand, 0.5f},
                        {{0.265f * x, 1.0f, 0}, 0.066f, 0.066f, forearm},
                        {{0.265f * x, 1.0f, 0}, 0.04f, 0.04f, forearm}}, 8);
    body.Ball(skin, hand, {0.27f * x, 0.82f, 0}, {0.048f, 0.058f, 0.056f});
}

void AddLeg(Body& body, const std::string& side, float x)
{
    const std::string thigh = "thigh" + side, calf = "calf" + side, foot = "foot" + side;
    body.Tube(trousers, {{{0.1f * x, 0.36f, 0}, 0.06f, 0.06f, calf},
                         {{0.1f * x, 0.47f, 0.005f}, 0.068f, 0.07f, thigh, calf, 0.5f},
                         {{0.1f * x, 0.58f, 0}, 0.08f, 0.083f, thigh},
                         {{0.09f * x, 0.84f, 0}, 0.055f, 0.055f, thigh}}, 8);
    body.Tube(leather, {{{0.1f * x, 0.05f, 0}, 0.06f, 0.066f, foot},
                        {{0.1f * x, 0.14f, 0}, 0.056f, 0.06f, calf, foot, 0.4f},
                        {{0.1f * x, 0.34f, 0}, 0.072f, 0.074f, calf}}, 8);
    body.Tube(tan, {{{0.1f * x, 0.32f, 0}, 0.076f, 0.078f, calf},
                    {{0.1f * x, 0.39f, 0}, 0.086f, 0.088f, calf},
                    {{0.1f * x, 0.39f, 0}, 0.05f, 0.05f, calf}}, 8);
    // The tiny first ring at height 0 closes the sole, flat on the ground.
    body.Tube(leather, {{{0.1f * x, 0, 0.045f}, 0.001f, 0.001f, foot},
                        {{0.1f * x, 0, 0.045f}, 0.072f, 0.13f, foot},
                        {{0.1f * x, 0.055f, 0.045f}, 0.07f, 0.125f, foot},
                        {{0.1f * x, 0.11f, 0.01f}, 0.045f, 0.06f, foot}});
}

void AddSwordAndShield(Body& body)
{
    // The sword points forward from the fist.
    const std::string bone = "weaponbone_r";
    const Vector3 fist = Skeleton()[BoneIndex(bone)].position;
    // The sword is built upright around the origin, then tipped so that its y becomes z and set on
    // the fist: the tip at 0.74 ends that far in front of the hand.
    const Matrix forward = Matrix::TRS(fist, Quaternion::Euler(90, 0, 0), Vector3::One());
    body.Tube(leather, {{{0, -0.09f, 0}, 0.018f, 0.018f, bone}, {{0, 0.08f, 0}, 0.018f, 0.018f, bone}}, 6, forward);
    // Four sides make a flat diamond, at most 0.014 to each side and 0.046 to each edge, with the
    // edges up and down after the turn.
    body.Tube(steel, {{{0, 0.08f, 0}, 0.014f, 0.04f, bone},
                      {{0, 0.62f, 0}, 0.014f, 0.046f, bone},
                      {{0, 0.74f, 0}, 0.001f, 0.001f, bone}}, 4, forward);
    body.Ball(gold, bone, fist + Vector3{0, 0, 0.08f}, {0.024f, 0.105f, 0.02f}, {}, 6);
    body.Ball(gold, bone, fist + Vector3{0, 0, -0.1f}, {0.028f, 0.028f, 0.028f}, {}, 6);

    // The turn by 90 lays each ball's thin axis sideways. The outer faces step outwards, from x
    // -0.353 for the steel to -0.375 for the coat's colour and -0.4 for the gold, so each shows
    // over the one beneath.
    body.Ball(steel, "forearm_l", {-0.335f, 0.95f, 0}, {0.19f, 0.018f, 0.19f}, {0, 0, 90}, 12);
    body.Ball(coat, "forearm_l", {-0.345f, 0.95f, 0}, {0.16f, 0.03f, 0.16f}, {0, 0, 90}, 12);
    body.Ball(gold, "forearm_l", {-0.37f, 0.95f, 0}, {0.03f, 0.05f, 0.05f});
}
// clang-format on

}   // namespace

Value BodyMesh()
{
    Body body;
    AddTorso(body);
    AddHead(body);
    // The sign must go with the suffix: bones ending in _l lie at negative x, and a wrong pair
    // would bind a limb to the bones across the body.
    for (const auto& [side, x] : {std::pair{"_l", -1.0f}, {"_r", 1.0f}}) {
        AddArm(body, side, x);
        AddLeg(body, side, x);
    }
    AddSwordAndShield(body);
    return body.Source();
}

}   // namespace figure
