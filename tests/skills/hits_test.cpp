/*
 * Checks the geometry behind skill hits with hand-made numbers, then cached bounds, a bullet's
 * path and the turning feet of a body in a scene. The circle cases are plain arithmetic; the
 * others create game objects, and the feet move with the frames the test runs.
 */
#include "../entities/entities_test.h"
#include "engine/render/meshes/primitives.h"
#include "entities/animation/body_separation.h"
#include "skills/flight/easy_bullet.h"
#include "skills/hits/hit_placement.h"
#include "skills/hits/skill_circle_intersect_judger.h"

// What scripts can't reach; tests/drive/skills has the rest.
namespace skills {
namespace {

using Judger = SkillCircleIntersectJudger;
using SkillsInAScene = entities::EntitiesTest;

TEST(SkillCircleIntersectJudger, CirclesTouchRectanglesAndSectors)
{
    // Both shapes start at the origin and point along y. Touching counts: (0, 5) with radius 1
    // just reaches the end at 4. One side of the sector is the line y = x, 0.71 away from (2, 1),
    // so radius 0.8 hits and 0.6 misses.
    const struct
    {
        Vector2 centre;
        float radius;
        bool rectangle;   // 2 wide, 4 long
        bool sector;      // of radius 4 and 90 degrees
    } cases[] = {{{0, 2}, 0, true, true},       {{0, -0.5f}, 0.5f, true, true}, {{0, -0.6f}, 0.5f, false, false},
                 {{1.5f, 2}, 1, true, true},    {{0, 5}, 1, true, true},        {{2, 5}, 1.3f, false, false},
                 {{-2, 1}, 0.8f, false, true},  {{2, 1}, 0.8f, false, true},    {{2, 1}, 0.6f, false, false},
                 {{1, 0.5f}, 0.1f, true, false}};
    for (const auto& [centre, radius, rectangle, sector] : cases) {
        EXPECT_EQ(Judger::IntersectWithRect(2, 4, centre, radius), rectangle) << ToText(centre);
        EXPECT_EQ(Judger::IntersectWithSector(4, 90, centre, radius), sector) << ToText(centre);
    }
    EXPECT_EQ(Judger::GetDisFromPointToSeg({4, 5}, {1, 1}, {1, 1}), 5);
}

TEST_F(SkillsInAScene, CachedBoundsAreThoseOfTheFirstMeasurementUntilCleared)
{
    SkillAABBGenerator& generator = SkillAABBGenerator::Instance();
    GameObject& model = GameObject::Create("model");
    GameObject& part = CreatePrimitive(Primitive::Cube);
    part.Transform().SetParent(&model.Transform());
    model.Transform().SetLocalScale({2, 2, 2});
    EXPECT_EQ(generator.GetAABBSize(model, false, true), Vector3::One());
    part.Transform().SetLocalScale({1, 3, 1});
    // The cached height 1 times the model's scale 2 gives 2, although a fresh measurement gives 3.
    EXPECT_EQ(generator.GetAABBSize(model, true, true).y, 2);
    EXPECT_EQ(generator.GetAABBSize(model, false, false).y, 3);
    generator.Clear();
    EXPECT_EQ(generator.GetAABBSize(model, false, true).y, 3);
}

TEST_F(SkillsInAScene, AnEasyBulletsPathEndsAtItsTargetAlongTheStartFacing)
{
    auto& bullet = GameObject::Create("arrow").Add<SkillEasyBulletUpdater>();
    bullet.SetTargetPos({{0, 6, 8}}).SetLineSpeed({1 / 3.0f}).SetAspectRatio({0.2f});
    bullet.SetInitForward({{5, 0, 0}}).SetInitForward({}).Build();
    bullet.PlaceOnPath(0.5f);
    // The path is 10 long and is turned to run along x. Halfway, at (4, 3), it bows out by 0.2 *
    // 10 = 2 at right angles, which is (-1.2, 1.6).
    EXPECT_LT(Distance(bullet.Object().Position(), {4 - 1.2f, 3 + 1.6f, 0}), 1e-4f);
    bullet.PlaceOnPath(1);
    EXPECT_LT(Distance(bullet.Object().Position(), {8, 6, 0}), 1e-4f);
}

TEST_F(SkillsInAScene, MarkedFeetTurnAndComeBackWhileRunning)
{
    auto& body = GameObject::Create("body").Add<entities::ULBodySepComponent>();
    GameObject& foot = GameObject::Create("foot", &body.Object());
    auto yawAfter = [&](int frames) {
        for (int i = 0; i < frames; ++i)
            Frame::Run(0.125);
        return foot.Transform().EulerAngles().y;
    };
    body.footList = {&foot};
    body.Build(10);
    // Without the mark this call does nothing.
    body.FootTurnTo(100, 90);
    EXPECT_NEAR(yawAfter(4), 10, 0.1f);
    body.m_bFootTurnMark = true;
    body.FootTurnTo(100 + 720, 90);
    // 820 degrees is 100 again after two full turns. Four of seven steps from 10 to 100 give 61.4.
    EXPECT_NEAR(yawAfter(4), 10 + 90 * 4 / 7.0f, 0.1f);
    EXPECT_NEAR(yawAfter(40), 100, 0.1f);
    body.PlayAnimation("horse@run02", 0);
    // Running turns the feet back to 10 in about 15 frames.
    EXPECT_NEAR(yawAfter(8), 100 - 90 * 8 / 15.0f, 3);
    EXPECT_NEAR(yawAfter(9), 10, 0.1f);
}

}   // namespace
}   // namespace skills
