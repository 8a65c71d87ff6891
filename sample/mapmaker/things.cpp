/*
 * Turns the description of a map into geometry and a list of placed copies. Walls, bridges and the
 * cave are built where they stand, into shapes that belong to the whole map; houses, fences,
 * trees, rocks and grass are models, which `placed` refers to by index with a place, a yaw and a
 * size. The constructor runs all of it in an order that matters, because those indices depend on
 * when each model was added, and because later copies must keep clear of earlier ones. Random
 * numbers come from seeded generators, so that the same map gives the same result.
 */
#include "things.h"

#include "buildings.h"
#include "engine/maths/random.h"

#include <algorithm>
#include <optional>

namespace mapmaker {

namespace {

constexpr Color wallStone{0.82f, 0.8f, 0.76f};
constexpr Color bridgeStone{0.95f, 0.86f, 0.72f};
constexpr float footing = -0.2f;   // the height at which stone begins
constexpr float fencePiece = 2;    // its length

Vector3 Above(const Vector3& p, float height)
{
    return {p.x, p.y + height, p.z};
}

// A square pillar along the axes with a cap on it, a quarter wider and 0.14 high. The cap's sides
// begin at the pillar's top, so the post ends 0.14 above `top`.
void AddPost(const Vector3& top, float width, float bottom, const Color& color, Shape& shape)
{
    const Vector3 half{width / 2, 0, 0};
    shape.AddBlock(top - half, top + half, width, bottom, color);
    shape.AddBlock(Above(top - half * 1.25f, 0.14f), Above(top + half * 1.25f, 0.14f), width * 1.25f, top.y, color);
}

// The wall follows the land: each stretch slopes between the ground heights at its ends, plus the
// wall's own height. Posts are wider than the wall, 0.9 against 0.6, and cover the joints where it
// bends. A single point gives a lone post.
void AddWall(const Description::Wall& wall, const Land& land, Shape& masonry)
{
    for (std::size_t i = 0; i < wall.points.size(); ++i) {
        const Vector3 top = Above(land.PointAt(wall.points[i]), wall.height);
        AddPost(Above(top, 0.3f), 0.9f, footing, wallStone, masonry);
        if (i > 0)
            masonry.AddBlock(Above(land.PointAt(wall.points[i - 1]), wall.height), top, 0.6f, footing, wallStone);
    }
}

/// The height of a bridge's underside, `along` its length from 0 to 1.
float Underside(const Description::Bridge& bridge, float along)
{
    constexpr float opening = 0.8f;   // of an arch's share of the length
    // The place within its arch, from -1 to 1 over the opening and beyond that in the piers. With
    // two arches, 0.25 along is the middle of the first, at 0; 0.05 along gives -1, where a pier
    // stands.
    const float fromMiddle = (std::fmod(along * bridge.arches, 1.0f) * 2 - 1) / opening;
    // Also keeps the square root below from a negative number.
    if (std::abs(fromMiddle) > 0.999f)
        return footing;
    // The arch peaks 0.6 below the deck. It is half an ellipse on top of straight flanks: for a
    // crown of 2, the opening is 0.9 high at its sides and 2 in the middle.
    const float crown = Lerp(bridge.from.y, bridge.to.y, along) - 0.6f;
    return crown * (0.45f + 0.55f * std::sqrt(1 - fromMiddle * fromMiddle));
}

// The deck goes into a shape apart from the masonry. `right` is half the width, so adding or
// subtracting it leads to the two edges.
void AddBridge(const Description::Bridge& bridge, Things& things)
{
    const Vector3 right = RightOf(bridge.to - bridge.from) * (bridge.width / 2);
    things.decks.AddFace({bridge.from - right, bridge.to - right, bridge.to + right, bridge.from + right}, wallStone);

    // Slice by slice: both sides, and the underside.
    const int slices = std::max(1, static_cast<int>(bridge.arches) * 40);
    // The deck is straight from end to end, so these two give each slice's upper and lower edge;
    // neighbours share exactly the same points and leave no gaps.
    auto deck = [&](int i) { return Lerp(bridge.from, bridge.to, float(i) / slices); };
    auto under = [&](int i) { return Vector3{deck(i).x, Underside(bridge, float(i) / slices), deck(i).z}; };
    for (int i = 0; i < slices; ++i) {
        // The two sides list their corners in opposite directions, so that both face outwards.
        things.masonry.AddFace({under(i) + right, deck(i) + right, deck(i + 1) + right, under(i + 1) + right},
                               bridgeStone);
        things.masonry.AddFace({under(i) - right, under(i + 1) - right, deck(i + 1) - right, deck(i) - right},
                               bridgeStone);
        // Left out under a pier, where both ends are at the footing. The slice in which an arch
        // begins has one end higher and keeps its face, which closes the pier's flank.
        if (std::max(under(i).y, under(i + 1).y) > footing)
            things.masonry.AddFace({under(i) - right, under(i) + right, under(i + 1) + right, under(i + 1) - right},
                                   Dimmed(bridgeStone, 0.8f));
    }

    // Parapets, which stand out a little, and their posts.
    for (const Vector3& side : {right, -right}) {
        // `half` comes from `right` for both parapets, not from `side`, so that the corners run
        // clockwise on either edge of the deck.
        const Vector3 a = bridge.from + side, b = bridge.to + side, half = right.Normalized() * 0.2f;
        const std::vector<Vector3> edge{a - half, b - half, b + half, a + half};
        std::vector<Vector3> foot, top;
        for (const Vector3& corner : edge) {
            foot.push_back(Above(corner, -0.25f));
            top.push_back(Above(corner, 0.75f));
        }
        things.masonry.AddBand(foot, top, wallStone);
        things.masonry.AddFace(top, wallStone);
        // Three arches get four posts, at 0, 1/3, 2/3 and 1 of the length: above the middle of
        // each pier and at both ends.
        const int gaps = std::max(1, static_cast<int>(bridge.arches));
        for (int i = 0; i <= gaps; ++i)
            AddPost(Above(Lerp(a, b, float(i) / gaps), 1), 0.7f, footing, wallStone, things.masonry);
    }
}

/// A ball of a few uneven faces.
void AddLump(const Vector3& center, float radius, float height, const Color& color, Random& random, Shape& shape)
{
    // One turn for all rings, so that their corners stay above each other and the faces don't
    // twist.
    const float turn = random.Float(0, 360);
    std::vector<Vector3> lower = Ring(Above(center, -height), 0, 7);
    // Each level has its share of the radius and of the height. The lump starts from a point at
    // the bottom, and the last level has no radius, so its shift is 0 as well and the top closes
    // in one point.
    for (const Vector2 level : {Vector2{0.72f, -0.65f}, {1, 0}, {0.7f, 0.68f}, {0, 1}}) {
        std::vector<Vector3> upper = Ring(Above(center, level.y * height), level.x * radius, 7, turn);
        for (Vector3& corner : upper)
            corner += random.InUnitSphere() * (0.16f * level.x * radius);
        shape.AddBand(lower, upper, Dimmed(color, 0.92f + 0.1f * level.y));
        lower = upper;
    }
}

Shape MakeTrunk()
{
    Shape trunk;
    // Starts half a unit below the ground, so that no gap shows on a slope. The upper end is open,
    // but lies within the crowns made below.
    trunk.AddBand(Ring({0, -0.5f, 0}, 0.32f, 5), Ring({0, 3.2f, 0}, 0.16f, 5), {0.4f, 0.28f, 0.18f});
    return trunk.Smoothed();
}

/// Darker towards the lower end of the crown, where less of the sky is seen.
Shape ShadedCrown(const Shape& leaves)
{
    // Smoothed first, so the shade is applied once to each merged vertex. The colour is multiplied
    // by 0.9 at the middle of the crown, by more above it and less below. The crown must have some
    // height, which is divided by.
    Shape crown = leaves.Smoothed();
    const Bounds box = crown.Box();
    for (Shape::Vertex& vertex : crown.vertices)
        vertex.color = Dimmed(vertex.color, 0.9f + 0.2f * (vertex.position.y - box.center.y) / box.extents.y);
    return crown;
}

// Four cones, each 1.05 above the last while their radius shrinks from 1.9 to 0.7. They are 2 high
// and so overlap; the tip is at 7.25.
Model MakeFir(std::string name, const Color& needles, Random& random)
{
    constexpr int corners = 10;
    Shape leaves;
    for (int tier = 0; tier < 4; ++tier) {
        const Vector3 base{0, 2.1f + tier * 1.05f, 0};
        std::vector<Vector3> rim = Ring(base, 1.9f - 0.4f * tier, corners, random.Float(0, 360));
        // Every second corner is drawn in to three quarters and raised, which makes the rim a star
        // with five drooping points.
        for (int i = 0; i < corners; i += 2)
            rim[i] = Above(Lerp(base, rim[i], 0.75f), 0.2f);
        leaves.AddBand(rim, Ring(Above(base, 2), 0, corners), needles);
        // The lowest tier alone has an underside, as it can be seen from below. The rim is the
        // upper ring here, which turns the faces downwards.
        if (tier == 0)
            leaves.AddBand(Ring(Above(base, 0.3f), 0, corners), rim, Dimmed(needles, 0.7f));
    }
    return {std::move(name), Model::Tree, MakeTrunk(), ShadedCrown(leaves)};
}

Model MakeLeafTree(std::string name, const Color& green, Random& random)
{
    Shape leaves;
    AddLump({0, 4.3f, 0}, 1.65f, 1.4f, green, random, leaves);
    // Three smaller lumps around the trunk, lower than the main one and overlapping it, break up
    // the outline.
    for (const Vector3& bough : Ring({0, 3.3f, 0}, 1.15f, 3, random.Float(0, 360)))
        AddLump(bough, 1.2f, 0.95f, green, random, leaves);
    return {std::move(name), Model::Tree, MakeTrunk(), ShadedCrown(leaves)};
}

/// Blades of one triangle each, lit as the ground is; with `blossom`, one of them carries that.
Model MakeTuft(std::string name, std::optional<Color> blossom, Random& random)
{
    Model tuft{std::move(name), Model::Grass};
    // Shares no vertices: every three calls make a triangle, in the order of the calls.
    auto add = [&](const Vector3& corner, const Color& color) {
        tuft.leaves.indices.push_back(static_cast<int>(tuft.leaves.vertices.size()));
        tuft.leaves.vertices.push_back({corner, Vector3::Up(), {}, color});
    };
    constexpr Color root{0.3f, 0.46f, 0.2f}, tip{0.58f, 0.7f, 0.3f};
    for (int blade = 0; const Vector3& out : Ring({}, 1, 6)) {
        // A blade stands up to 0.2 from the middle and leans outwards, its tip at 1.8 times the
        // distance of its foot.
        const Vector3 foot = out * random.Float(0.03f, 0.2f), side = RightOf(out) * 0.045f;
        const Vector3 end = Above(foot * 1.8f, random.Float(0.24f, 0.44f));
        add(foot - side, root);
        add(foot + side, root);
        add(end, tip);
        // The counter moves on with each blade, so the first one alone gets the blossom.
        if (blossom && blade++ == 0) {
            for (const Vector3& corner : {Above(end, -0.035f), Above(end - side, 0.035f), Above(end + side, 0.035f)})
                add(corner + out * (end.y - corner.y), *blossom);
        }
    }
    return tuft;
}

Model MakeRock(std::string name, Random& random)
{
    Model rock{std::move(name), Model::Prop};
    // The centre is 0.2 up and the lump reaches 0.68 down, so the rock is sunk 0.48 into the
    // ground.
    AddLump({0, 0.2f, 0}, 0.85f, 0.68f, {0.58f, 0.57f, 0.55f}, random, rock.solid);
    return rock;
}

/// A post at each end of two rails along z.
Model MakeFencePiece()
{
    constexpr Color wood{0.56f, 0.41f, 0.26f};
    Model piece{"fence", Model::Prop};
    // The posts reach half a unit down, which covers uneven ground between the pieces. Both ends
    // have one, so where pieces meet their posts coincide.
    for (float z : {-fencePiece / 2, fencePiece / 2})
        piece.solid.AddBlock({0, 1.1f, z - 0.07f}, {0, 1.1f, z + 0.07f}, 0.14f, -0.5f, Dimmed(wood, 0.85f));
    for (float y : {0.5f, 0.92f})
        piece.solid.AddBlock({0, y, -fencePiece / 2}, {0, y, fencePiece / 2}, 0.06f, y - 0.13f, wood);
    return piece;
}

// In degrees from +z towards +x: (0, 1) gives 0 and (1, 0) gives 90. Models that are to follow a
// line, such as the fence, must therefore run along z.
float YawOf(Vector2 way)
{
    return std::atan2(way.x, way.y) / DegToRad;
}

void AddFence(const Description::Fence& fence, const Land& land, std::size_t model, Things& things)
{
    for (std::size_t i = 1; i < fence.points.size(); ++i) {
        const Vector2 from = fence.points[i - 1], way = fence.points[i] - from;
        // A whole number of pieces, at least one, scaled to fill the line. A stretch of 7 gets 4
        // pieces of size 0.875, with their middles at 1/8, 3/8, 5/8 and 7/8 of the way.
        const float pieces = std::max(std::round(way.Length() / fencePiece), 1.0f);
        for (float piece = 0.5f; piece < pieces; ++piece) {
            things.placed.push_back(
                {model, land.PointAt(from + way * (piece / pieces)), YawOf(way), way.Length() / pieces / fencePiece});
        }
    }
}

/// On dry, gentle ground, and at least `room` from roads and all that is built.
bool IsVacant(Vector2 at, float room, const Description& map, const Land& land)
{
    // `room` counts once for walls and fences but twice for bridges and houses. A tree, with 1.3,
    // stays 1.8 from the line of a wall and 6.1 from the middle of a house; grass, with 0.1, comes
    // within 0.6 and 3.7.
    auto isNearLine = [&](const auto& wall) { return DistanceToLine(at, wall.points) < 0.5f + room; };
    auto isNearBridge = [&](const Description::Bridge& bridge) {
        const Vector2 line[] = {{bridge.from.x, bridge.from.z}, {bridge.to.x, bridge.to.z}};
        return DistanceToLine(at, line) < bridge.width / 2 + 2 * room;
    };
    auto isNearHouse = [&](const Description::House& house) { return Distance(at, house.at) < 3.5f + 2 * room; };
    // A normal of 0.75 upwards is a slope of about 41 degrees.
    return land.Height(at) > -0.1f && land.DistanceToRoad(at) > room && land.Normal(at).y > 0.75f &&
           std::ranges::none_of(map.walls, isNearLine) && std::ranges::none_of(map.fences, isNearLine) &&
           std::ranges::none_of(map.bridges, isNearBridge) && std::ranges::none_of(map.houses, isNearHouse) &&
           DistanceToLine(at, map.cave.points) > map.cave.width + room;
}

void AddStand(const Description::Stand& stand, const Description& map, const Land& land, Things& things)
{
    constexpr float spacing = 0.8f;
    // Seeded by the number of spectators so far, so that stands differ from each other once some
    // have been placed.
    Random random(static_cast<std::uint32_t>(things.spectators.size()));
    // Both vectors are as long as the spacing, so seats and rows below are plain counts. `back` is
    // flipped if needed, so that further rows recede from the square.
    const Vector2 along = (stand.to - stand.from).Normalized() * spacing;
    Vector2 back{along.y, -along.x};
    if (Dot(back, stand.from - map.square) < 0)
        back = -back;
    for (int row = 0; row < stand.rows; ++row) {
        // Odd rows are shifted by half a seat, to look between those in front. A stand 3 long has
        // seats 0 to 3 in even rows, and 0.5 to 3.5 in odd ones.
        for (float seat = row % 2 * 0.5f; seat * spacing <= Distance(stand.from, stand.to); ++seat) {
            const Vector2 at =
                stand.from + along * (seat + random.Float(-0.2f, 0.2f)) + back * (row + random.Float(-0.2f, 0.2f));
            // A seat on a road or in a wall stays empty, so a stand can hold fewer people than its
            // rows have places.
            if (IsVacant(at, 0.15f, map, land))
                things.spectators.push_back({land.PointAt(at), YawOf(map.square - at) + random.Float(-20, 20)});
        }
    }
}

/// Strews copies of models over vacant ground. Trees and rocks keep their distance from each other.
class Strewer
{
public:
    Strewer(const Description& map, const Land& land, Things& things) : m_map(map), m_land(land), m_things(things) {}

    /// Each of `choice` is as likely as any other.
    void Strew(std::span<const Description::Scatter> scatters, std::vector<Model> choice)
    {
        // The new models follow those already there, so `first` turns a choice into an index.
        // Moving them out leaves `choice` with its size, which is still used below.
        const std::size_t first = m_things.models.size();
        std::ranges::move(choice, std::back_inserter(m_things.models));
        for (const Description::Scatter& scatter : scatters) {
            // Seeded by its place: a change to one leaves the others as they are.
            Random random(Narrow<std::uint32_t>(scatter.at.x * 1000 + scatter.at.y));
            // Up to 50 tries for each copy wanted: a scatter of 20 gives up after 1000, and has
            // fewer copies where there is little vacant ground.
            for (int tries = 0, count = 0; count < scatter.count && tries < 50 * scatter.count; ++tries) {
                const Vector3 offset = random.InUnitSphere() * scatter.radius;
                const std::size_t model = first + random.Int(0, static_cast<int>(choice.size()));
                count += TryToPlace(model, scatter.at + Vector2{offset.x, offset.z}, random);
            }
        }
    }

private:
    // Adds a copy and returns true, or returns false and leaves all but `random` as it was. Rocks
    // may lie on sand, plants may not.
    bool TryToPlace(std::size_t model, Vector2 at, Random& random)
    {
        const Model::Kind kind = m_things.models[model].kind;
        const bool isPlant = kind != Model::Prop;
        if (!IsVacant(at, kind == Model::Grass ? 0.1f : 1.3f, m_map, m_land) || (isPlant && m_land.Sand(at) > 0.1f))
            return false;
        if (kind == Model::Grass) {
            // The threshold is drawn anew at each try, so patches thin out at their edges instead
            // of ending in a line.
            if (Bumps(at, 3.5f) < random.Float(-0.5f, 0.3f))   // it grows in patches
                return false;
        } else {
            // Trees and rocks alone are checked and remembered here, so grass can grow right
            // beside them.
            if (std::ranges::any_of(m_taken, [&](Vector2 other) { return Distance(other, at) < 2.6f; }))
                return false;
            m_taken.push_back(at);
        }
        // Red and blue vary while green stays, which shifts the hue; then the whole is dimmed a
        // little.
        const Color tint = Dimmed({random.Float(0.85f, 1.1f), 1, random.Float(0.85f, 1)}, random.Float(0.88f, 1));
        m_things.placed.push_back({model, m_land.PointAt(at), random.Float(0, 360), random.Float(0.78f, 1.25f), tint});
        return true;
    }

    // References, so the map, the land and the things must outlive the strewer.
    const Description& m_map;
    const Land& m_land;
    Things& m_things;
    // Kept from one call of Strew to the next, which is how rocks avoid the trees placed before
    // them.
    std::vector<Vector2> m_taken;
};

}   // namespace

Things::Things(const Description& map, const Land& land)
{
    for (const Description::Wall& wall : map.walls)
        AddWall(wall, land, masonry);
    for (const Description::Bridge& bridge : map.bridges)
        AddBridge(bridge, *this);
    AddCave(map.cave, mound, caveInside);

    constexpr int houseStyles = 3;
    // The first models to be added, so that a house's style is also its model's index. A style
    // outside 0 to 2 is clamped: 7 becomes 2.
    for (int style = 0; style < houseStyles; ++style)
        models.push_back({"house_" + std::to_string(style), Model::Building, MakeHouse(style)});
    for (const Description::House& house : map.houses)
        placed.push_back(
            {std::size_t(std::clamp(house.style, 0, houseStyles - 1)), land.PointAt(house.at), house.yaw, 1});

    // Must directly precede the fences, which take the last model as theirs.
    models.push_back(MakeFencePiece());
    for (const Description::Fence& fence : map.fences)
        AddFence(fence, land, models.size() - 1, *this);
    for (const Description::Stand& stand : map.stands)
        AddStand(stand, map, land, *this);

    // One generator for all shapes, used in the order of the lists: a model put in front changes
    // the shapes of those after it.
    Random shapes(1);
    // One strewer for all three calls, so that they share the taken places. Trees come first and
    // have first pick of the ground.
    Strewer strewer(map, land, *this);
    strewer.Strew(map.trees,
                  {MakeFir("fir", {0.17f, 0.38f, 0.25f}, shapes), MakeFir("spruce", {0.24f, 0.46f, 0.24f}, shapes),
                   MakeLeafTree("oak", {0.34f, 0.55f, 0.21f}, shapes),
                   MakeLeafTree("beech", {0.46f, 0.62f, 0.22f}, shapes),
                   MakeLeafTree("maple", {0.72f, 0.62f, 0.2f}, shapes)});
    strewer.Strew(map.rocks, {MakeRock("rock_0", shapes), MakeRock("rock_1", shapes)});
    strewer.Strew(map.grass, {MakeTuft("blades", {}, shapes), MakeTuft("tussock", {}, shapes),
                              MakeTuft("daisies", Color{0.85f, 0.87f, 0.9f}, shapes),
                              MakeTuft("buttercups", Color{0.9f, 0.76f, 0.2f}, shapes)});
}

}   // namespace mapmaker
