/*
 * Checks two lookups over the objects of an effect: which of them a list takes in, and which
 * handle an object belongs to. Both tests start from a root with active sparks and an inactive
 * trail.
 */
#include "described.h"
#include "effects/pool/fx_instance.h"
#include "effects/pool/fx_lod.h"
#include "effects/pool/fx_one.h"

#include <gtest/gtest.h>

namespace effects {
namespace {

struct EffectParts : testing::Test
{
    static void SetUpTestSuite() { DescribeOnce(); }
    void SetUp() override
    {
        sparks.Add<ParticleSystem>();
        hidden.Add<TrailRenderer>();
        hidden.SetActive(false);
    }

    GameObject& root = GameObject::Create("root");
    GameObject& sparks = GameObject::Create("sparks", &root);
    GameObject& hidden = GameObject::Create("hidden", &root);
};

TEST_F(EffectParts, AreListedOnceWhenTheyShowSomething)
{
    FxLOD::Objects list;
    FxLOD::LoadFxObjInHierarchy(list, root);
    EXPECT_EQ(list, FxLOD::Objects{&sparks});
    // The walk from the root left out the inactive object. Named outright it is taken, while
    // `root` has nothing to show and `sparks` is listed already.
    FxLOD::LoadFxObjs(list, std::array{&root, &sparks, &hidden});
    EXPECT_EQ(list, (FxLOD::Objects{&sparks, &hidden}));
}

TEST_F(EffectParts, FindTheHandleThatPlaysThemWhereverTheyHang)
{
    auto& handle = GameObject::Create("fx").Add<FxOne>();
    FxInstance& instance = FxInstance::Of(root, GameObject::Create("somebody else"));
    // This second FxOne must not be found: the instance's `handle` goes before a component on the
    // object itself.
    instance.Object().Add<FxOne>();
    instance.handle = &handle;

    EXPECT_EQ(FxOne::HandleAbove(instance.Transform().Child(0)->Object()), &handle);
    EXPECT_EQ(FxOne::HandleAbove(GameObject::Create("hung on", &handle.Object())), &handle);
    EXPECT_EQ(FxOne::HandleAbove(sparks), nullptr);
}

}   // namespace
}   // namespace effects
