/*
 * Checks how bodies move among cubes and water. Build turns rows of text into blocks and a
 * terrain, and the tests then ask that terrain for heights, cut single motions at its blocks or
 * let a controller carry the fixture's body over it. The controllers reach the body through the
 * shared entity and do nothing to it before Init. Gravity and the height limits are global, so a
 * test that changes them has to set them back.
 */
#include "entities/blocks/x_behavior_controller.h"
#include "entities/blocks/x_move_controller.h"
#include "entities/blocks/x_terrain.h"
#include "entities/ec_object_component.h"
#include "entities_test.h"

namespace entities {
namespace {

class BlocksTest : public EntitiesTest
{
protected:
    /// Seen from the side, x to the right from 0, the last row at y = 0; "#" is a cube and "~" water. Three cells deep.
    static void Build(const std::vector<std::string>& rows)
    {
        GameObject& root = GameObject::Create("blocks");
        for (std::size_t y = 0; y < rows.size(); ++y) {
            // The rows are listed from the top, so y counts from the end of the list.
            const std::string& row = rows[rows.size() - 1 - y];
            for (std::size_t x = 0; x < row.size(); ++x) {
                for (float z = -1; z <= 1 && row[x] != ' '; ++z) {
                    GameObject& block = GameObject::Create("block", &root);
                    block.SetPosition({static_cast<float>(x), static_cast<float>(y), z});
                    block.Add<XBlockVero>().block_type = row[x] == '~' ? XBlockType::Water : XBlockType::Cube;
                }
            }
        }
        // The terrain goes on last, when all blocks already hang below the root.
        root.Add<XTerrainVero>();
    }

    GameObject& body = GameObject::Create("body");
    // Refers to the transform of `body`, so it must be declared after it.
    XPhysicEntity entity{&body.Transform()};
};

TEST_F(BlocksTest, AColumnIsAsHighAsItsTopBlockAndANewTerrainReplacesTheOld)
{
    Build({"####"});
    // This leaves column 0 with its top at 0.5, column 2 with its top at 2.5 above a gap, and no
    // block in columns 1 and 3.
    Build({"  #", "", "# #"});
    const XTerrain& terrain = XTerrain::singleton();
    EXPECT_EQ(terrain.GetHeight({0.5f, -9, 0}, -2), 0.5f) << "halves go to the even cell";
    // 1.5 rounds to 2, whose upper block ends at 2.5.
    EXPECT_EQ(terrain.GetHeight({1.5f, 0, 0}, -2), 2.5f);
    // The second argument is a lower limit for the result: 3 is more than the column's 2.5.
    EXPECT_EQ(terrain.GetHeight({2, 0, 0}, 3), 3);
    // The first terrain had a block in this column; now only the limit is left, as it is for
    // coordinates that are not finite.
    EXPECT_EQ(terrain.GetHeight({1, 0, 0}, -1e30f), -1e30f);
    EXPECT_EQ(terrain.GetHeight({INFINITY, NAN, 0}, -2), -2);
}

TEST_F(BlocksTest, MotionIsCutAtWallsFloorsAndCeilings)
{
    // A corridor one unit high: the floor ends at y = 0.5, the ceiling begins at 1.5 and the
    // wall's face is at x = 0.5. The body keeps 0.25 from a wall, so it may go to x = 0.25, and
    // motion along the wall stays free.
    Build({"##", " #", "##"});
    const struct
    {
        // A position is that of the feet. In the case over the edge they sink 0.1 below the top at
        // 2.5, as a ball of radius 0.25 would: 0.25 - sqrt(0.25² - 0.2²) = 0.1. The last case
        // shows that one motion falls by 0.5 at most, without a flag.
        Vector3 position, motion, corrected;
        int flags;
    } cases[] = {
        {{0, 0.5f, 0}, {0.4f, 0, 0}, {0.25f, 0, 0}, XCollision::Sides},
        {{0.25f, 0.5f, 0}, {0.1f, 0, 0.2f}, {0, 0, 0.2f}, XCollision::Sides},
        {{0.4f, 0.5f, 0}, {-0.1f, 0, 0}, {-0.1f, 0, 0}, 0},
        {{0.4f, 0.5f, 0}, {0.1f, 0, 0}, {}, XCollision::Sides},   // too near already, yet not pushed back
        {{0, 0.5f, 0}, {0, 0.3f, 0}, {}, XCollision::Above},
        {{0, 2.7f, 0}, {0, -0.4f, 0}, {0, -0.2f, 0}, XCollision::Below},
        {{1.4f, 2.7f, 0}, {0.3f, -0.4f, 0}, {0.3f, -0.3f, 0}, XCollision::Below},   // 0.2 over the edge
        {{9, 9, 0}, {0, -3, 0}, {0, -0.5f, 0}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(ToText(c.position) + ToText(c.motion));
        body.SetPosition(c.position);
        Vector3 motion = c.motion;
        // The motion is corrected in place, and the result tells which sides were hit.
        EXPECT_EQ(XMoveUtils::CorrectMotion(entity, motion), c.flags);
        EXPECT_LT(Distance(motion, c.corrected), 1e-4) << motion.x << ' ' << motion.y << ' ' << motion.z;
    }
}

TEST_F(BlocksTest, AWalkerFallsStopsAtAWallJumpsOntoItAndShunsWater)
{
    Build({"   ##~", "######"});
    XMoveController walker;
    const auto run = [&](int frames) {
        while (frames-- > 0)
            walker.Update(0.02f);
        return body.Position();
    };
    body.SetPosition({0, 6, 0});
    EXPECT_EQ(run(5), (Vector3{0, 6, 0})) << "not before Init";

    walker.Init(entity);
    // From 6 the fall ends on the top of the lower row.
    EXPECT_EQ(run(50), (Vector3{0, 0.5f, 0}));
    EXPECT_TRUE(walker.CanJump());

    walker.ServerPos = {9, 0, 0};
    walker.ServerFace = {0, 0, -1};
    // One frame of 0.02 s at a speed of 3.
    EXPECT_EQ(run(1), (Vector3{0.06f, 0.5f, 0}));
    // The body turns by 28.8 degrees a frame and does not snap to the server's direction.
    EXPECT_NEAR(Angle(body.Transform().Forward(), Vector3::Forward()), 28.8, 0.01);
    // The wall's face is at 2.5, and 0.25 is kept from it.
    EXPECT_EQ(run(60), (Vector3{2.25f, 0.5f, 0}));
    EXPECT_EQ(walker.collisionFlags, XCollision::Sides | XCollision::Below);
    EXPECT_NEAR(body.Transform().Forward().z, -1, 1e-4);

    walker.Jump();
    // The two upper cubes end at 1.5. The water cell begins at x = 4.5, and the walker stops 0.25
    // before it as at a wall.
    EXPECT_EQ(run(100), (Vector3{4.25f, 1.5f, 0}));

    walker.Move({NAN, -INFINITY, 1e30f});
    // The walker still holds the entity of the body, so an update after the body's end must do no
    // harm, even with a target that is not finite.
    DestroyNow(&body);
    walker.Update(0.02f);
}

TEST_F(BlocksTest, AThrownBodyFliesItsParabolaAndLandsWhereThatMeetsTheGround)
{
    XBehaviorController thrown;
    thrown.Init(entity, &body.Add<ECObjectComponent>());
    thrown.LockPhyModify = true;
    thrown.SetEnablePhysics(false);
    thrown.Jump();
    thrown.AppendForwardSpeed({2, 0, 0});
    thrown.Update(0.3f);
    // The numbers fit an upward speed of 10 and a gravity of 10 / 0.3: 10 * 0.3 - 33.3 * 0.3² / 2
    // = 1.5.
    EXPECT_EQ(body.Position(), (Vector3{0.6f, 1.5f, 0}));
    EXPECT_FALSE(thrown.CanJump());
    for (int i = 0; i < 4; ++i)
        thrown.Update(0.11f);
    // The steps add up to 0.74 s, but the parabola is back at 0 after 0.6 s, and 2 * 0.6 is 1.2:
    // the last step is cut at the landing.
    EXPECT_NEAR(body.Position().x, 1.2, 1e-3);
    EXPECT_NEAR(body.Position().y, 0, 1e-4);
    EXPECT_TRUE(thrown.CanJump());
}

TEST_F(BlocksTest, ScriptsSetGravityAndHowHighEntitiesAndBossesMayRise)
{
    script::RunChunk("GameUtil.SetGameGravity(0) GameUtil.SetGameMaxRelativeHeight(15) "
                     "GameUtil.SetGameBossMaxHeightRate(2)");
    auto& component = body.Add<ECObjectComponent>();
    XBehaviorController thrown;
    thrown.Init(entity, &component);
    thrown.Jump();
    // Without gravity the body rises by 10 a second. It is held at 15, then as a boss at 15 * 2:
    // 15 + 10 is 25, and the next step ends at 30 instead of 35.
    for (auto [isBoss, height] : {std::pair(false, 10), {false, 15}, {true, 25}, {true, 30}}) {
        component.IsBoss = isBoss;
        thrown.Update(1);
        EXPECT_NEAR(body.Position().y, height, 1e-4);
    }
    // The settings outlive the test, and the parabola above needs this gravity.
    script::RunChunk("GameUtil.SetGameGravity(10 / 0.3) GameUtil.SetGameMaxRelativeHeight(12) "
                     "GameUtil.SetGameBossMaxHeightRate(1)");
}

}   // namespace
}   // namespace entities
