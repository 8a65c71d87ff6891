// Afterimages, and the small components of templates.

#include "effects/small/afterimages.h"
#include "effects/small/draw_order.h"
#include "effects/small/motions.h"
#include "effects/small/test_rigs.h"
#include "effects/small/texture_effects.h"
#include "engine/particles/particle_renderer.h"
#include "engine/render/facing/line_renderer.h"
#include "material_test.h"

namespace effects {
namespace {

using Small = MaterialTest;

TEST_F(Small, AfterimagesKeepThePoseFadeAndLeaveNothing)
{
    auto& trail = GameObject::Create("hero").Add<CanYing>();
    Wait();
    // Without a figure to copy, the component switches itself off.
    EXPECT_FALSE(trail.IsEnabled());
    Renderer& body = AddFigure({160, 90, 0}, &trail.Object());
    // Meshes and materials are counted too, so that an afterimage can't leave resources behind
    // unnoticed once its object is gone.
    auto counts = [] {
        return std::array{EngineObject::Count(ClassOf<GameObject>()), EngineObject::Count(ClassOf<Mesh>()),
                          EngineObject::Count(ClassOf<Material>())};
    };
    const auto before = counts();

    trail.interval = 0.2f;
    trail.lifeCycle = 0.5f;
    trail.fadeSpeed = 2;
    trail.SetEnabled(true);
    Wait();
    body.Object().SetPosition({60, 90, 0});
    Wait(9);
    EXPECT_EQ(counts()[0], before[0] + 2);
    // The afterimage stands where the figure was, although that has moved on to 60. After 1.25 s
    // it has faded about halfway, from 102 to 51.
    EXPECT_TRUE(Shows(177, 90, 51, 51, 51, 7));
    body.Object().SetPosition({170, 90, -1});   // in part behind the afterimage, which leaves no hole in it
    Wait();
    EXPECT_TRUE(Shows(155, 90, 102, 102, 102, 7));
    Wait(12);
    EXPECT_EQ(counts(), before);

    for (int i = 0; i < 100; ++i) {
        // The fade speed alternates between 0 and 1, and the trail is stopped after three frames:
        // neither a zero speed nor an early stop may leave objects behind.
        trail.fadeSpeed = static_cast<float>(i % 2);
        trail.SetEnabled(true);
        Wait(3);
        trail.SetEnabled(false);
    }
    Wait();
    EXPECT_EQ(counts(), before);
}

TEST_F(Small, SheetsPlayFromTheTopRowAndTexturesScroll)
{
    // The upper row holds 0.2 and 0.4, the lower one 0.6 and 0.8. Played from the upper left they
    // give 51, 102, 153. With playOnce the object is inactive by the fourth frame, so that reads 0
    // and not 204.
    const auto sheet = TextureOf(2, {{0.6f, 0, 0}, {0.8f, 0, 0}, {0.2f, 0, 0}, {0.4f, 0, 0}});
    MeshRenderer& square = AddSquare({160, 90, 0}, 40, Color::White(), "Lumen Crest/SpriteSheet");
    square.SharedMaterial()->SetMainTexture(sheet);
    auto& player = square.Object().Add<AssistSpriteShaderaa>();
    player.amountX = player.amountY = 2;
    player.playOnce = true;
    AddSquare({}, 1, {}).Object().Add<AssistSpriteShaderaa>();   // without cells
    std::vector<int> shown;
    for (int i = 0; i < 4; ++i) {
        Wait();
        shown.push_back(Display::Pixel(170, 80).r);
    }
    EXPECT_THAT(shown, testing::ElementsAre(51, 102, 153, 0));
    EXPECT_FALSE(square.Object().IsActive());
    square.Object().SetActive(true);
    player.SetEnabled(false);
    player.SetEnabled(true);   // it plays already
    Wait(2);
    EXPECT_EQ(Display::Pixel(170, 80).r, 153);

    MeshRenderer& river = AddSquare({}, 1, {});
    river.Object().Add<UVAnim>().scrollSpeed_Y = -2;
    river.Object().Add<ArtMaterial>().propertyNames = {{"Color"}, {"_Gloss"}};
    const auto& without = camera->Object().Add<UVAnim>();
    Wait();
    EXPECT_EQ(river.SharedMaterial()->GetTextureOffset("_MainTex"), (Vector2{0.5f, -2} * Time::Now()));
    // The camera's object has no renderer whose texture could scroll, so UVAnim switches itself
    // off.
    EXPECT_FALSE(without.IsEnabled());
    EXPECT_THAT(logged, testing::ElementsAre("propertyNames =Color"));
}

TEST_F(Small, AnEffectTextureIsTheCamerasTargetWhileItLives)
{
    auto& texture = camera->Object().Add<EffectTexture>();
    // A width above 1024 is cut to 1024, but a height of 0 is refused. The call that throws leaves
    // the earlier target in place.
    texture.width = 2048;
    texture.CreateTexture();
    EXPECT_EQ(texture.width, 1024);
    texture.height = 0;
    EXPECT_THROW(texture.CreateTexture(), std::invalid_argument);
    EXPECT_EQ(camera->target->Width(), 1024);
    DestroyNow(&texture);
    EXPECT_FALSE(camera->target);
}

TEST_F(Small, ParticlesKeepTheirOrderAgainstTheirCanvas)
{
    auto& canvas = GameObject::Create("panel").Add<Canvas>();
    canvas.SetSortingOrder(10);
    auto addSparks = [&](int order) -> ParticleRenderer& {
        GameObject& sparks = GameObject::Create("sparks", &canvas.Object());
        sparks.Add<ParticleSystem>();
        auto& renderer = sparks.GetOrAdd<ParticleRenderer>();
        renderer.sortingOrder = order;
        return renderer;
    };
    ParticleRenderer& early = addSparks(12);
    // The keeper must cope with sparks that are destroyed in the frame in which it is added.
    Destroy(&addSparks(3).Object());
    auto& keeper = canvas.Object().Add<ParticleOrderLayerAuto>();
    Wait();
    canvas.SetSortingOrder(20);
    Wait();
    // The 12 stood 2 above the canvas at 10, so it follows to 20 + 2 = 22.
    EXPECT_EQ(early.sortingOrder, 22);
    ParticleRenderer& late = addSparks(19);
    keeper.AddComponent(late.Object().Get<ParticleSystem>());
    keeper.RemoveConponent(early.Object().Get<ParticleSystem>());
    canvas.SetSortingOrder(30);
    Wait();
    // `late` joined 1 below the canvas and goes to 30 - 1 = 29; `early` was removed and stays at
    // 22.
    EXPECT_EQ(std::pair(early.sortingOrder, late.sortingOrder), std::pair(22, 29));

    // What is added in the frame of a change stays where a script has placed it, and else follows the canvas.
    ParticleRenderer& moved = addSparks(31);
    auto add = [&](ParticleRenderer& renderer) { keeper.AddComponent(renderer.Object().Get<ParticleSystem>()); };
    add(moved);
    canvas.SetSortingOrder(40);
    moved.sortingOrder = 45;
    ParticleRenderer& sudden = addSparks(41);
    for (ParticleRenderer* renderer : {&late, &moved, &sudden})
        add(*renderer);
    keeper.ReGetCompenent();
    // Adding `late` again must not measure its 29 against the new 40: it keeps its distance and
    // goes to 40 - 1 = 39.
    EXPECT_EQ(std::tuple(late.sortingOrder, moved.sortingOrder, sudden.sortingOrder), std::tuple(39, 45, 41));
    DestroyNow(&keeper);
    auto& next = canvas.Object().Add<ParticleOrderLayerAuto>();
    canvas.SetSortingOrder(50);
    sudden.sortingOrder = 51;
    next.AddComponent(sudden.Object().Get<ParticleSystem>());
    Wait();
    EXPECT_EQ(std::pair(late.sortingOrder, sudden.sortingOrder), std::pair(49, 51)) << "also before its start";

    late.Object().SetActive(false);
    auto& mesh = GameObject::Create("mesh", &canvas.Object()).Add<MeshRenderer>();
    // This control reaches inactive sparks too. The one for meshes runs after it and must leave
    // the particles at 5.
    canvas.Object().Add<ParticleLayerControl>().SetOrderInLayer(5);
    canvas.Object().Add<MeshRenderLayerControl>().SetOrderInLayer(6);
    EXPECT_EQ(std::pair(late.sortingOrder, mesh.sortingOrder), std::pair(5, 6));
}

TEST_F(Small, AnEffectAsksForTheGrabWhileItIsSeen)
{
    auto& grab = GameObject::Create("Model Outline Camera").Add<ImageGrab>();
    GameObject& effect = AddSquare({-900, 0, 0}, 40, {}).Object();
    effect.Add<EffectGrabHelper>();
    Wait();
    // Cleared by hand, the flag shows whether an effect outside the picture asks again.
    grab.EnableGrab = false;
    Wait();
    EXPECT_FALSE(grab.EnableGrab);
    effect.SetPosition({160, 90, 0});
    Wait();
    EXPECT_TRUE(grab.EnableGrab);
    effect.SetActive(false);
    // Switching the effect off takes the request back without waiting for a frame.
    EXPECT_FALSE(grab.EnableGrab);
}

TEST_F(Small, ADelayedObjectWakesWithAllItsChildrenAndSpins)
{
    GameObject& wheel = GameObject::Create("wheel");
    GameObject& hidden = GameObject::Create("hidden", &wheel);
    hidden.SetActive(false);
    // The delay counts from the first frame, at 0.125 s, so it is over at 0.575 s and the fifth
    // frame wakes the wheel. Frames six and seven then turn it by 80 * 0.25 = 20 degrees.
    wheel.Add<Delay>().delayTime = 0.45f;
    wheel.Add<SelfRotate>().y = 80;
    Wait(4);
    EXPECT_FALSE(wheel.IsActive());
    Wait(3);
    EXPECT_TRUE(hidden.IsActive());
    EXPECT_NEAR(wheel.Transform().EulerAngles().y, 20, 0.01f);
}

TEST_F(Small, TheTestRigsPlayTheirScenes)
{
    auto& bonus = GameObject::Create("bonus").Add<Fx_Bonus>();
    GameObject& left = GameObject::Create("left");
    for (const std::string& name : bonus.fxObjectName)
        GameObject::Create(name, &left).SetActive(false);
    // The second direction is null and must be passed over.
    bonus.directionObjs = {&left, nullptr};
    bonus.fx1 = &GameObject::Create("opening");
    Wait();
    bonus.Reset();
    bonus.StartJob(bonus.StartFx());
    Wait(4);
    EXPECT_TRUE(bonus.fx1->IsActive() && !left.IsActive());
    Wait(20);
    EXPECT_EQ(left.GetAllInChildren<Transform>().size(), 2u);
    EXPECT_THAT(logged, testing::ElementsAre(testing::StartsWith("can't find missle Left   ")));
    // Moved away first, so that Reset has a position to put back.
    left.SetPosition({1, 2, 3});
    bonus.Reset();
    EXPECT_TRUE(left.Position() == Vector3() && !left.IsActive() && !bonus.fx1->IsActive());

    auto& rig = GameObject::Create("rig").Add<AdjustMove>();
    rig.target = &left;
    rig.speed = 320;
    rig.OnTargetChanged();
    Wait(3);
    EXPECT_EQ(left.Position(), (Vector3{10, 0, 0}));
    EXPECT_EQ(rig.Object().Position(), (Vector3{24, 14, 80}));
    // This object has no LineRenderer of its own, so the 200 counted below come from DrawLines.
    rig.line = &GameObject::Create("line");
    rig.DrawLines();
    EXPECT_EQ(Scene::FindComponents<LineRenderer>().size(), 200u);
}

}   // namespace
}   // namespace effects
