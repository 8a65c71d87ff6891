// The straw dummy, the hawk and the horse: stiff pieces on joints that their clips turn. All face +z.

#include "body.h"

#include <functional>

namespace figure {

namespace {

using List = Value::List;
using Record = Value::Record;

constexpr float fullTurn = 360 * DegToRad;

Value Named(const char* object)
{
    return Record{{"object", object}};
}

// `position` is relative to the piece that holds this one, so a turned parent carries its children
// along.
Value Piece(const std::string& name, const Vector3& position, const List& components = {}, const List& children = {})
{
    return Record{{"name", name}, {"position", ToValue(position)}, {"components", components}, {"children", children}};
}

/// Keys are a time and a value each; the curve eases from one to the next.
Value Keys(const std::vector<Vector2>& keys)
{
    List list;
    for (const Vector2& key : keys)
        list.push_back(List{key.x, key.y});
    return Record{{"keys", list}};
}

// `path` leads through the names of pieces from the object that plays the clip, such as
// "body/leg0/shank"; renaming a Piece means changing its tracks too.
Value Track(const std::string& path, const std::string& field, const std::vector<Vector2>& keys)
{
    return Record{{"path", path}, {"field", field}, {"curve", Keys(keys)}};
}

Value Turn(const std::string& path, char axis, const std::vector<Vector2>& keys)
{
    return Track(path, std::string("localEulerAngles.") + axis, keys);
}

/// From `a` to `b` and back, `times` in so many seconds.
std::vector<Vector2> Swing(float a, float b, float seconds, int times = 1)
{
    std::vector<Vector2> keys;
    // Even keys hold `a` and odd ones `b`, so the list starts and ends at `a` and a loop closes
    // without a jump. Two swings in 0.7 seconds put keys at 0, 0.175, 0.35, 0.525 and 0.7.
    for (int i = 0; i <= 2 * times; ++i)
        keys.push_back({seconds * static_cast<float>(i) / static_cast<float>(2 * times), i % 2 ? b : a});
    return keys;
}

/// Shapes in one colour, for a stiff Body.
struct Painted
{
    void Ball(const Vector3& center, const Vector3& radii, const Vector3& degrees = {}) const
    {
        // The empty bone makes the body stiff. The dye then has no effect, as AddVertex stores no
        // uv without a bone.
        body.Ball({Gear, color}, "", center, radii, degrees, 10);
    }
    void Tuft(const Vector3& from, const Vector3& to, float radius) const
    {
        body.Lock({Gear, color}, "", from, to, radius);
    }
    void Rod(const Vector3& from, const Vector3& to, float first, float last) const
    {
        // The rod is built upright with its length on y and then turned towards `to`. The tiny
        // rings at the heights of the first and last ones close both ends with flat discs.
        const Vector3 top = Vector3::Up() * Distance(from, to);
        body.Tube({Gear, color},
                  {{{}, 0.001f, 0.001f, ""}, {{}, first, first, ""}, {top, last, last, ""}, {top, 0.001f, 0.001f, ""}},
                  8, Matrix::TRS(from, Quaternion::FromTo(Vector3::Up(), to - from), Vector3::One()));
    }

    // Held by reference, so the body must outlive the brush.
    Body& body;
    Vector3 color;
};

// Keeps the output folder and puts every file below models/puppets, so the shapes and clips deal
// in short names. Files are written at once, and a name used twice would overwrite the earlier
// file.
class Workshop
{
public:
    explicit Workshop(std::string folder) : m_folder(std::move(folder)) {}

    Value Write(const std::string& name, const Value& source) const
    {
        return WriteSource(m_folder, "models/puppets/" + name + ".json", source);
    }
    /// The components of a piece that shows what `shape` adds to a body.
    List Shown(const std::string& name, const std::function<void(Body&)>& shape) const
    {
        // Each call starts an empty body, so one shape makes one mesh; pieces that should share a
        // mesh must share the returned list.
        Body body;
        shape(body);
        return {Record{{"class", "MeshRenderer"},
                       {"sharedMesh", Write(name + ".mesh", body.Source())},
                       {"sharedMaterials", List{Record{{"asset", "models/adventurer/gear.mat.json"}}}}}};
    }
    Value Clip(const std::string& name, int wrapMode, const List& curves, const List& events = {}) const
    {
        return Write(
            name, Record{{"class", "AnimationClip"}, {"wrapMode", wrapMode}, {"curves", curves}, {"events", events}});
    }
    void Template(const std::string& name, const List& components, const List& children) const
    {
        Write(name + ".prefab", Record{{"objects", List{Piece(name, {}, components, children)}}});
    }

private:
    std::string m_folder;
};

constexpr int once = 1, loop = 2, stayAtEnd = 8;   // wrap modes

void ShapeDummy(Body& body)
{
    // All shapes stand on the ground at the origin, the point about which the clips tip the body.
    const Painted wood{body, {0.42f, 0.28f, 0.16f}}, straw{body, {0.93f, 0.76f, 0.3f}};
    const Painted sack{body, {0.8f, 0.67f, 0.46f}}, red{body, {0.75f, 0.16f, 0.14f}}, dark{body, {0.2f, 0.13f, 0.1f}};
    wood.Rod({}, {0, 1.4f, 0}, 0.055f, 0.05f);
    wood.Rod({-0.55f, 1.25f, 0}, {0.55f, 1.25f, 0}, 0.035f, 0.035f);
    sack.Ball({0, 1.05f, 0}, {0.26f, 0.36f, 0.2f});
    sack.Ball({0, 1.55f, 0}, {0.17f, 0.18f, 0.17f});
    wood.Rod({0, 0.76f, 0}, {0, 0.81f, 0}, 0.175f, 0.195f);
    // Each disc of the target ends 0.01 in front of the one before, at z 0.21, 0.22 and 0.23, so
    // that none hides the next.
    red.Ball({0, 1.08f, 0.175f}, {0.15f, 0.15f, 0.035f});   // a target
    straw.Ball({0, 1.08f, 0.19f}, {0.1f, 0.1f, 0.03f});
    red.Ball({0, 1.08f, 0.205f}, {0.05f, 0.05f, 0.025f});
    straw.Rod({0, 1.66f, 0}, {0, 1.86f, 0}, 0.32f, 0.01f);   // a hat
    for (float x : {-1.0f, 1.0f}) {
        dark.Ball({0.06f * x, 1.56f, 0.155f}, {0.022f, 0.022f, 0.015f});
        sack.Rod({0.15f * x, 1.25f, 0}, {0.45f * x, 1.25f, 0}, 0.09f, 0.07f);
    }
    // Ten tufts in steps of 36 degrees form the skirt of straw. The same loop deals tufts to the
    // hands, even ones left and odd ones right, five at each spread by 72 degrees.
    for (int i = 0; i < 10; ++i) {
        const float c = std::cos(fullTurn * static_cast<float>(i) / 10),
                    s = std::sin(fullTurn * static_cast<float>(i) / 10);
        straw.Tuft({0.1f * c, 0.8f, 0.1f * s}, {0.26f * c, 0.42f, 0.24f * s}, 0.06f);
        const float x = i % 2 ? 1 : -1;
        straw.Tuft({0.42f * x, 1.25f, 0}, {0.7f * x, 1.23f + 0.11f * c, 0.11f * s}, 0.04f);
    }
}

void WriteDummy(const Workshop& shop)
{
    // The clips fit together: "fall" ends at -84 and holds it, and "rise" starts from -84 and
    // returns to 0. The keys beyond the resting angle, such as -86 before -76, make it bounce.
    const List clips{
        shop.Clip("wobble", once, {Turn("body", 'x', {{0, 0}, {0.08f, -16}, {0.22f, 9}, {0.36f, -4}, {0.5f, 0}})}),
        shop.Clip("fall", stayAtEnd, {Turn("body", 'x', {{0, 0}, {0.35f, -86}, {0.47f, -76}, {0.6f, -84}})}),
        shop.Clip("rise", once, {Turn("body", 'x', {{0, -84}, {0.3f, 10}, {0.5f, 0}})})};
    shop.Template(
        "dummy",
        {Record{{"class", "Animation"}, {"clips", clips}}, Record{{"class", "DieFlyEffect"}, {"MoveSpeed", 7}}},
        {Piece("body", {}, shop.Shown("dummy", ShapeDummy), {Piece("chest", {0, 1.1f, 0}), Piece("hud", {0, 2.1f, 0})})});
}

constexpr Vector3 plumage{0.45f, 0.26f, 0.13f}, darkPlumage{0.25f, 0.15f, 0.1f};

void ShapeHawk(Body& body)
{
    const Painted brown{body, plumage}, pale{body, {0.95f, 0.92f, 0.84f}}, yellow{body, {0.95f, 0.72f, 0.15f}};
    brown.Ball({}, {0.085f, 0.08f, 0.19f});
    pale.Ball({0, 0.035f, 0.19f}, {0.06f, 0.06f, 0.07f});
    yellow.Tuft({0, 0.035f, 0.24f}, {0, -0.01f, 0.31f}, 0.025f);
    // Three feathers, fanned by 16 degrees to each side of the middle one.
    for (float x : {-1.0f, 0.0f, 1.0f})
        pale.Ball({0.05f * x, 0, -0.24f}, {0.04f, 0.01f, 0.13f}, {0, -16 * x, 0});
    for (float x : {-1.0f, 1.0f})
        Painted{body, darkPlumage}.Ball({0.045f * x, 0.055f, 0.22f}, {0.012f, 0.012f, 0.012f});
}

/// `x`: -1 left, 1 right.
void ShapeWing(Body& body, float x)
{
    // Built around the joint, with the inner end at 0.04 beyond it so that the wing reaches into
    // the body; the outer end lies at 0.42.
    Painted{body, plumage}.Ball({0.19f * x, 0, 0}, {0.23f, 0.016f, 0.11f});
    // Each further feather sits 0.06 farther back and turns 17 degrees more: the last has its
    // centre at z -0.1, turned by 34.
    for (float fanned : {0.0f, 1.0f, 2.0f}) {
        Painted{body, darkPlumage}.Ball({(0.43f - 0.03f * fanned) * x, 0, 0.02f - 0.06f * fanned},
                                        {0.16f, 0.01f, 0.04f}, {0, 17 * fanned * x, 0});
    }
}

void WriteHawk(const Workshop& shop)
{
    auto action = [&](const std::string& name, float pitch, float sweep, float low, float high,
                      float seconds) -> Value {
        // Single keys hold the pitch and the sweep for the whole clip; only the beat moves. The
        // left wing gets the negated angles as a mirror image: in "fly" the right swings from -25
        // to 35, the left from 25 to -35.
        const List curves{Turn("body", 'x', {{0, pitch}}), Turn("body/wing_l", 'y', {{0, -sweep}}),
                          Turn("body/wing_r", 'y', {{0, sweep}}), Turn("body/wing_l", 'z', Swing(-low, -high, seconds)),
                          Turn("body/wing_r", 'z', Swing(low, high, seconds))};
        return Record{{"Action", "@curveBullet_" + name},
                      {"clipName", name},
                      {"clip", shop.Clip("hawk_" + name, loop, curves)},
                      {"wrapMode", loop}};
    };
    const List actions{action("rest", -55, 84, -6, -2, 3), action("charge", -30, 0, -45, 55, 0.22f),
                       action("fly", 0, 8, -25, 35, 0.4f), action("attack", 0, 45, 25, 35, 0.2f)};

    // Slopes, where they are given, join the speeds of the phases.
    auto curve = [&](const std::string& name, float most, const List& keys) -> Value {
        const Record source{{"class", "SCurve"}, {"Max_Value", most}, {"Curve", Record{{"keys", keys}}}};
        return Record{{"cuvre_name", name}, {"cuvre_asset", shop.Write("hawk_" + name, source)}};
    };
    // The forward curves meet at a slope of 5: "rise" ends with it, "fly" covers 5 in one second,
    // and "dive" covers 2 in 0.4. Changing one end means changing the start of the next, or the
    // speed would jump.
    const List curves{curve("rise_forward", 0.8f, {List{0, 0, -2, -2}, List{0.9f, 0.8f, 5, 5}}),
                      curve("rise_side", 0, {List{0, 0}, List{0.5f, -0.9f}, List{0.9f, -0.7f}}),
                      curve("rise_up", 1.2f, {List{0, 0, 3, 3}, List{0.9f, 1.2f}}),
                      curve("fly_forward", 5, {List{0, 0, 5, 5}, List{1, 5, 5, 5}}),
                      curve("fly_side", 0.8f, {List{0, 0}, List{0.5f, 0.8f}, List{1, 0}}),
                      curve("dive_forward", 2, {List{0, 0, 5, 5}, List{0.4f, 2, 5, 5}}),
                      curve("dive_side", 0, {List{0, 0}}),
                      curve("dive_up", 0, {List{0, 0}, List{0.4f, -2.6f, -9, -9}})};

    // Each wing is a mesh of its own, since the sign of x shapes it. The pieces are children of
    // the body because the tracks say "body/wing_l" and "body/wing_r", and so the body's pitch
    // carries them.
    const List wings{Piece("wing_l", {-0.05f, 0.03f, 0.06f}, shop.Shown("wing_l", [](Body& b) { ShapeWing(b, -1); })),
                     Piece("wing_r", {0.05f, 0.03f, 0.06f}, shop.Shown("wing_r", [](Body& b) { ShapeWing(b, 1); }))};
    shop.Template("hawk",
                  {Record{{"class", "Animator"}},
                   Record{{"class", "ActionComponent"}, {"animations", actions}, {"mCurveAssetList", curves}},
                   Record{{"class", "SkillCurveBulletUpdater"}}},
                  {Piece("body", {}, shop.Shown("hawk", ShapeHawk), wings)});
}

constexpr Vector3 bay{0.55f, 0.33f, 0.17f}, mane{0.16f, 0.11f, 0.09f}, blaze{0.93f, 0.9f, 0.84f};

void ShapeHorse(Body& body)
{
    const Painted hide{body, bay}, hair{body, mane};
    // Three overlapping balls form the trunk: barrel, chest and hindquarters.
    hide.Ball({0, 1.05f, 0}, {0.27f, 0.29f, 0.62f});
    hide.Ball({0, 1.07f, 0.4f}, {0.26f, 0.31f, 0.3f});
    hide.Ball({0, 1.09f, -0.42f}, {0.28f, 0.3f, 0.33f});
    hide.Rod({0, 1.12f, 0.48f}, {0, 1.68f, 0.86f}, 0.21f, 0.11f);
    hide.Ball({0, 1.66f, 0.93f}, {0.115f, 0.135f, 0.18f}, {35, 0, 0});
    hide.Rod({0, 1.64f, 0.97f}, {0, 1.45f, 1.21f}, 0.11f, 0.075f);
    Painted{body, blaze}.Ball({0, 1.45f, 1.21f}, {0.08f, 0.08f, 0.08f});
    Painted{body, {0.2f, 0.32f, 0.66f}}.Ball({0, 1.14f, 0}, {0.295f, 0.225f, 0.33f});   // the saddle cloth
    hair.Tuft({0, 1.27f, -0.68f}, {0, 0.72f, -1.12f}, 0.1f);
    // Five balls spaced evenly along the neck make the mane; the middle one lies at height 1.6 and
    // z 0.63.
    for (float along : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
        hair.Ball(Lerp(Vector3{0, 1.42f, 0.44f}, {0, 1.78f, 0.82f}, along), {0.05f, 0.09f, 0.11f}, {-45, 0, 0});
    for (float x : {-1.0f, 1.0f}) {
        hide.Tuft({0.065f * x, 1.75f, 0.86f}, {0.09f * x, 1.93f, 0.85f}, 0.038f);
        hair.Ball({0.1f * x, 1.68f, 1}, {0.02f, 0.024f, 0.024f});
    }
}

void ShapeThigh(Body& body)
{
    // The origin is the hip joint. The rod starts 0.1 above it to sink into the trunk, and ends at
    // -0.47, where WriteHorse hangs the shank.
    Painted{body, bay}.Rod({0, 0.1f, 0}, {0, -0.47f, 0}, 0.125f, 0.055f);
}

void ShapeShank(Body& body)
{
    // The ball at the knee is wider than the thigh's end, 0.062 against 0.055, and covers the gap
    // that opens when the joint bends.
    Painted{body, bay}.Ball({}, Vector3::One() * 0.062f);
    Painted{body, bay}.Rod({}, {0, -0.25f, 0}, 0.05f, 0.042f);
    Painted{body, blaze}.Rod({0, -0.25f, 0}, {0, -0.4f, 0}, 0.043f, 0.055f);
    // The hoof's end at -0.48 meets the ground: 0.95 for the leg's joint, less 0.47 and 0.48, is
    // 0.
    Painted{body, mane}.Rod({0, -0.4f, 0}, {0, -0.48f, 0.01f}, 0.055f, 0.07f);
}

/// A trot towards a yaw: the horse's own object keeps its rotation, and so does the seat.
Value TrotClip(const Workshop& shop, const std::string& name, float yaw)
{
    constexpr float t = trotSeconds;
    // Body and seat rise and sink twice a stride, once for each diagonal pair, and with the same
    // timing, so the rider stays with the back.
    List curves{Turn("body", 'y', {{0, yaw}}), Track("body", "localPosition.y", Swing(-0.05f, 0.02f, t, 2)),
                Track("seat", "localPosition.y", Swing(0.66f, 0.74f, t, 2))};
    for (int leg = 0; leg < 4; ++leg) {
        // Diagonal legs move together; the knee bends while its leg comes forward.
        const bool leads = leg == 0 || leg == 3;
        const std::string path = "body/leg" + std::to_string(leg);
        // When the forward swing, from 28 to -32, begins. Leading legs go back first, so theirs
        // starts at 0.35 of 0.7 seconds and the knee is bent most at 0.525; the other pair's
        // starts at 0.
        const float lifts = leads ? t / 2 : 0;
        curves.push_back(Turn(path, 'x', leads ? Swing(-32, 28, t) : Swing(28, -32, t)));
        curves.push_back(Turn(path + "/shank", 'x', {{lifts, 0}, {lifts + t / 4, 75}, {lifts + t / 2, 0}}));
    }
    auto step = [](float time, int foot) -> Value {
        return Record{{"time", time}, {"method", "OnFootTouchGround"}, {"number", foot}};
    };
    // A pair lands just after it has reached the front: legs 0 and 3 at 0.07 seconds, 1 and 2 at
    // 0.42. The numbers 1 and 0 match the places of hoof3 and hoof2 in the horse's bpList.
    return shop.Clip(name, loop, curves, {step(0.1f * t, 1), step(0.6f * t, 0)});
}

void WriteHorse(const Workshop& shop)
{
    List states;
    // Sixteen headings 22 degrees apart, from 0 to 330. The suffix has two digits throughout, such
    // as _03 and _12.
    for (int variant = 0; variant < 16; ++variant) {
        const std::string suffix = (variant < 10 ? "_0" : "_") + std::to_string(variant);
        const Value clip = TrotClip(shop, "trot" + suffix, 22.0f * static_cast<float>(variant));
        states.push_back(Record{{"name", "ride@run02" + suffix}, {"clip", clip}});
    }
    const Value gaits =
        shop.Write("gaits", Record{{"class", "AnimatorController"}, {"layers", List{Record{{"states", states}}}}});

    // Made once and used by all four legs, so each mesh is written a single time.
    const List thigh = shop.Shown("thigh", ShapeThigh), shank = shop.Shown("shank", ShapeShank);
    List legs;   // left and right, the fore ones first
    for (int leg = 0; leg < 4; ++leg) {
        const std::string number = std::to_string(leg);
        // The hoof is an empty piece that marks a place, 0.03 above the ground when the leg hangs
        // straight.
        const Value lower = Piece("shank", {0, -0.47f, 0}, shank, {Piece("hoof" + number, {0, -0.45f, 0})});
        // Odd legs are on the right, and the first two are in front; TrotClip and the names of the
        // hooves rely on this numbering.
        legs.push_back(
            Piece("leg" + number, {leg % 2 ? 0.15f : -0.15f, 0.95f, leg < 2 ? 0.42f : -0.48f}, thigh, {lower}));
    }
    const Record dust{{"class", "AnimationFootTouchGroundHandler"},
                      {"fx", Record{{"asset", "arts/effects/dust.prefab.json"}}},
                      {"duration", 0.8f},
                      {"bpList", List{Named("hoof2"), Named("hoof3")}}};
    // The seat stands beside the body, not below it, so the yaw of a trot does not turn it; its
    // own track moves it up and down around 0.7.
    shop.Template("horse", {Record{{"class", "Animator"}, {"controller", gaits}}, dust},
                  {Piece("body", {}, shop.Shown("horse", ShapeHorse), legs), Piece("seat", {0, 0.7f, 0})});
}

}   // namespace

void WritePuppets(const std::string& folder)
{
    const Workshop shop(folder);
    WriteDummy(shop);
    WriteHawk(shop);
    WriteHorse(shop);
}

}   // namespace figure
