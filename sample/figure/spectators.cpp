// What the crowd looks like. Hundreds are drawn at once, so every vertex counts, and each follows a single bone.

#include "body.h"

namespace figure {

// clang-format off
Value SpectatorMesh(const Vector3& coatColor, const Vector3& hairColor)
{
    const Paint coat{Gear, coatColor}, hair{Gear, hairColor};
    const Paint skin{Gear, {0.96f, 0.76f, 0.62f}}, trousers{Gear, {0.27f, 0.23f, 0.24f}};
    Body body;
    body.Tube(coat, {{{0, 0.62f, 0}, 0.25f, 0.2f, "hips"},
                     {{0, 0.98f, 0}, 0.17f, 0.13f, "spine"},
                     {{0, 1.3f, 0}, 0.23f, 0.15f, "chest"},
                     {{0, 1.41f, 0}, 0.04f, 0.04f, "chest"}}, 6);
    body.Tube(skin, {{{0, 1.39f, 0.02f}, 0.07f, 0.07f, "head"},
                     {{0, 1.5f, 0.02f}, 0.165f, 0.165f, "head"},
                     {{0, 1.68f, 0.02f}, 0.16f, 0.16f, "head"}}, 6);
    body.Tube(hair, {{{0, -0.02f, 0}, 0.195f, 0.205f, "head"},
                     {{0, 0.12f, 0}, 0.16f, 0.165f, "head"},
                     {{0, 0.2f, 0}, 0.005f, 0.005f, "head"}}, 6,
              Matrix::TRS({0, 1.6f, 0}, Quaternion::Euler(-28, 0, 0), Vector3::One()));
    for (const auto& [side, x] : {std::pair<std::string, float>{"_l", -1}, {"_r", 1}}) {
        body.Tube(coat, {{{0.27f * x, 0.88f, 0}, 0.06f, 0.06f, "forearm" + side},
                         {{0.26f * x, 1.07f, 0}, 0.07f, 0.07f, "forearm" + side},
                         {{0.21f * x, 1.32f, 0}, 0.08f, 0.08f, "arm" + side}}, 3);
        body.Tube(skin, {{{0.27f * x, 0.75f, 0}, 0.02f, 0.02f, "hand" + side},
                         {{0.27f * x, 0.88f, 0}, 0.065f, 0.065f, "hand" + side}}, 3);
        body.Tube(trousers, {{{0.1f * x, 0, 0.02f}, 0.075f, 0.11f, "foot" + side},
                             {{0.1f * x, 0.7f, 0}, 0.09f, 0.09f, "thigh" + side}}, 4);
    }
    return body.Source();
}

Value FlagMesh(const Vector3& cloth)
{
    // The pole points forward from the fist, as a sword does.
    const Matrix forward = Matrix::TRS({}, Quaternion::Euler(90, 0, 0), Vector3::One());
    Body flag;
    flag.Tube({Gear, {0.45f, 0.32f, 0.2f}}, {{{0, -0.25f, 0}, 0.022f, 0.022f}, {{0, 1.5f, 0}, 0.022f, 0.022f}}, 3, forward);
    // The cloth is a flat tube, with a bend, that runs sideways from the pole's end.
    flag.Tube({Gear, cloth}, {{{0, 0, 0}, 0.27f, 0.015f}, {{0, 0.3f, 0.08f}, 0.24f, 0.015f},
                                       {{-0.03f, 0.58f, -0.05f}, 0.17f, 0.015f}, {{-0.08f, 0.9f, 0.06f}, 0.02f, 0.005f}}, 4,
              forward * Matrix::TRS({0, 1.22f, 0}, Quaternion::Euler(0, 0, 90), Vector3::One()));
    return flag.Source();
}
// clang-format on

}   // namespace figure
