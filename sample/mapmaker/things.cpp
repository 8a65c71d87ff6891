#include "things.h"

#include "buildings.h"
#include "engine/maths/random.h"

#include <algorithm>

namespace mapmaker {

namespace {

constexpr Color wallStone{0.82f, 0.8f, 0.76f};
constexpr Color bridgeStone{0.95f, 0.86f, 0.72f};
constexpr float footing = -0.2f;   // the height at which stone begins

Vector3 Above(const Vector3& p, float height)
{
    return {p.x, p.y + height, p.z};
}

void AddPost(const Vector3& top, float width, float bottom, const Color& color, Shape& shape)
{
    const Vector3 half{width / 2, 0, 0};
    shape.AddBlock(top - half, top + half, width, bottom, color);
    shape.AddBlock(Above(top - half * 1.25f, 0.14f), Above(top + half * 1.25f, 0.14f), width * 1.25f, top.y, color);
}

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
    const float fromMiddle = (std::fmod(along * bridge.arches, 1.0f) * 2 - 1) / opening;
    if (std::abs(fromMiddle) > 0.999f)
        return footing;
    const float crown = Lerp(bridge.from.y, bridge.to.y, along) - 0.6f;
    return crown * (0.45f + 0.55f * std::sqrt(1 - fromMiddle * fromMiddle));
}

void AddBridge(const Description::Bridge& bridge, Things& things)
{
    const Vector3 right = RightOf(bridge.to - bridge.from) * (bridge.width / 2);
    things.decks.AddFace({bridge.from - right, bridge.to - right, bridge.to + right, bridge.from + right}, wallStone);

    // Slice by slice: both sides, and the underside.
    const int slices = std::max(1, static_cast<int>(bridge.arches) * 40);
    auto deck = [&](int i) { return Lerp(bridge.from, bridge.to, float(i) / slices); };
    auto under = [&](int i) { return Vector3{deck(i).x, Underside(bridge, float(i) / slices), deck(i).z}; };
    for (int i = 0; i < slices; ++i) {
        things.masonry.AddFace({under(i) + right, deck(i) + right, deck(i + 1) + right, under(i + 1) + right},
                               bridgeStone);
        things.masonry.AddFace({under(i) - right, under(i + 1) - right, deck(i + 1) - right, deck(i) - right},
                               bridgeStone);
        if (std::max(under(i).y, under(i + 1).y) > footing)
            things.masonry.AddFace({under(i) - right, under(i) + right, under(i + 1) + right, under(i + 1) - right},
                                   Dimmed(bridgeStone, 0.8f));
    }

    // Parapets, which stand out a little, and their posts.
    for (const Vector3& side : {right, -right}) {
        const Vector3 a = bridge.from + side, b = bridge.to + side, half = right.Normalized() * 0.2f;
        const std::vector<Vector3> edge{a - half, b - half, b + half, a + half};
        std::vector<Vector3> foot, top;
        for (const Vector3& corner : edge) {
            foot.push_back(Above(corner, -0.25f));
            top.push_back(Above(corner, 0.75f));
        }
        things.masonry.AddBand(foot, top, wallStone);
        things.masonry.AddFace(top, wallStone);
        const int gaps = std::max(1, static_cast<int>(bridge.arches));
        for (int i = 0; i <= gaps; ++i)
            AddPost(Above(Lerp(a, b, float(i) / gaps), 1), 0.7f, footing, wallStone, things.masonry);
    }
}

/// A ball of a few uneven faces.
void AddLump(const Vector3& center, float radius, float height, const Color& color, Random& random, Shape& shape)
{
    const float turn = random.Float(0, 360);
    std::vector<Vector3> lower = Ring(Above(center, -height), 0, 7);
    for (const Vector2 level : {Vector2{0.72f, -0.65f}, {1, 0}, {0.7f, 0.68f}, {0, 1}}) {
        std::vector<Vector3> upper = Ring(Above(center, level.y * height), level.x * radius, 7, turn);
        for (Vector3& corner : upper)
            corner += random.InUnitSphere() * (0.16f * level.x * radius);
        shape.AddBand(lower, upper, Dimmed(color, 0.92f + 0.1f * level.y));
        lower = upper;
    }
}

/// `shade`, 0 to 1, picks its green.
Model MakeTree(std::string name, bool isFir, float shade, Random& random)
{
    constexpr float size = 1.1f;
    const Vector3 foot;
    Model tree{std::move(name)};
    const Vector3 fork = Above(foot, 2.4f * size);
    tree.solid.AddBand(Ring(Above(foot, -0.5f), 0.28f * size, 6), Ring(Above(fork, 0.5f), 0.16f * size, 6),
                       {0.4f, 0.28f, 0.18f});
    if (isFir) {
        const Color needles = Lerp(Color{0.14f, 0.34f, 0.22f}, Color{0.22f, 0.44f, 0.22f}, shade);
        for (int tier = 0; tier < 3; ++tier) {
            const Vector3 base = Above(fork, (tier * 1.05f - 0.3f) * size);
            const std::vector<Vector3> rim = Ring(base, (1.65f - 0.42f * tier) * size, 8, random.Float(0, 360));
            tree.leaves.AddBand(rim, Ring(Above(base, 1.9f * size), 0, 8), Dimmed(needles, 1 + 0.1f * tier));
            tree.leaves.AddBand(Ring(base, 0, 8), rim, needles);
        }
        return tree;
    }
    const Color green = Lerp(Color{0.3f, 0.52f, 0.2f}, Color{0.62f, 0.6f, 0.2f}, shade * shade);
    AddLump(Above(fork, 1.4f * size), 1.5f * size, 1.3f * size, green, random, tree.leaves);
    for (const Vector3& bough : Ring(Above(fork, 0.7f * size), size, 3, random.Float(0, 360)))
        AddLump(bough, size, 0.8f * size, Dimmed(green, 0.9f), random, tree.leaves);
    return tree;
}

Model MakeRock(std::string name, Random& random)
{
    Model rock{std::move(name)};
    AddLump({0, 0.2f, 0}, 0.85f, 0.68f, {0.58f, 0.57f, 0.55f}, random, rock.solid);
    return rock;
}

/// Off roads, walls, bridges, houses, the cave and cliffs.
bool IsVacant(Vector2 at, const Description& map, const Land& land)
{
    auto isNearWall = [&](const Description::Wall& wall) { return DistanceToLine(at, wall.points) < 2.2f; };
    auto isNearBridge = [&](const Description::Bridge& bridge) {
        const Vector2 line[] = {{bridge.from.x, bridge.from.z}, {bridge.to.x, bridge.to.z}};
        return DistanceToLine(at, line) < bridge.width / 2 + 2.5f;
    };
    auto isNearHouse = [&](const Description::House& house) { return Distance(at, house.at) < 6; };
    return std::max(std::abs(at.x), std::abs(at.y)) < land.Reach() - 1 && land.DistanceToRoad(at) > 1.2f &&
           land.Normal(at).y > 0.8f && std::ranges::none_of(map.walls, isNearWall) &&
           std::ranges::none_of(map.bridges, isNearBridge) && std::ranges::none_of(map.houses, isNearHouse) &&
           DistanceToLine(at, map.cave.points) > map.cave.width + 2;
}

}   // namespace

Things::Things(const Description& map, const Land& land)
{
    for (const Description::Wall& wall : map.walls)
        AddWall(wall, land, masonry);
    for (const Description::Bridge& bridge : map.bridges)
        AddBridge(bridge, *this);
    AddCave(map.cave, mound, caveInside);

    constexpr int houseModels = 3, treeModels = 8, rockModels = 3;
    Random shapes(1);
    for (int i = 0; i < houseModels; ++i)
        models.push_back({"house_" + std::to_string(i), MakeHouse(i), {}, true});
    for (int i = 0; i < treeModels; ++i)
        models.push_back(MakeTree("tree_" + std::to_string(i), i % 2 == 0, float(i) / (treeModels - 1), shapes));
    for (int i = 0; i < rockModels; ++i)
        models.push_back(MakeRock("rock_" + std::to_string(i), shapes));

    for (const Description::House& house : map.houses)
        placed.push_back(
            {std::size_t(std::clamp(house.style, 0, houseModels - 1)), land.PointAt(house.at), house.yaw, 1});

    std::vector<Vector2> taken;
    auto strew = [&](const Description::Scatter& scatter, int firstModel, int modelCount) {
        // Seeded by its place: a change to one leaves the others as they are.
        Random random(Narrow<std::uint32_t>(scatter.at.x * 1000 + scatter.at.y));
        for (int tries = 0, count = 0; count < scatter.count && tries < 50 * scatter.count; ++tries) {
            const Vector3 offset = random.InUnitSphere() * scatter.radius;
            const Vector2 at = scatter.at + Vector2{offset.x, offset.z};
            if (!IsVacant(at, map, land) ||
                std::ranges::any_of(taken, [&](Vector2 p) { return Distance(p, at) < 2.6f; }))
                continue;
            taken.push_back(at);
            const std::size_t model = firstModel + random.Int(0, modelCount);
            placed.push_back({model, land.PointAt(at), random.Float(0, 360), random.Float(0.78f, 1.25f)});
            ++count;
        }
    };
    for (const Description::Scatter& scatter : map.trees)
        strew(scatter, houseModels, treeModels);
    for (const Description::Scatter& scatter : map.rocks)
        strew(scatter, houseModels + treeModels, rockModels);
}

}   // namespace mapmaker
