// Sky, light and fog of a map; shadows; lightmap sets and instanced copies.

#include "effects/environment/instancee_render.h"
#include "effects/environment/lightmap_saving_data.h"
#include "effects/environment/shadow_rig.h"
#include "effects/environment/silhouettes.h"
#include "effects/environment/sky_environment.h"
#include "engine/core/scene/layers.h"
#include "engine/render/flares/lens_flare.h"
#include "engine/terrain/terrain.h"
#include "material_test.h"

namespace effects {
namespace {

using testing::ElementsAre;

// Gives each test one environment with a sun. Tests set its members, call Apply() and then judge
// pixels or the shader globals.
class Environment : public MaterialTest
{
protected:
    void SetUp() override
    {
        MaterialTest::SetUp();
        camera->Object().SetTag("MainCamera");
        env = &GameObject::Create("environment").Add<QXV2Env>();
        env->sunSource = &GameObject::Create("sun").Add<Light>();
        // Sun, cloud and fog start switched off, so a test sees only the parts it turns on itself.
        env->useSun = env->useCloud = env->useFog = false;
    }
    // The tests change plain members, which the environment takes up when it is enabled; hence off
    // and on again. The direction of the sun is followed without this.
    void Apply()
    {
        env->SetEnabled(false);
        env->SetEnabled(true);
    }
    // A negative angle about x turns the view upwards. The pixel at 160, 90 then shows the sky in
    // just this direction.
    void LookAtSky(float degreesUp)
    {
        camera->orthographic = false;
        camera->clear = CameraClear::Sky;
        camera->sky = Make<Material>(Shader::Find("Lumen Crest/Sky"));
        camera->Transform().SetEulerAngles({-degreesUp, 0, 0});
    }

    QXV2Env* env = nullptr;
};

TEST_F(Environment, TheSkyHasItsFiveColoursItsSunAndItsMoon)
{
    env->rayleighColorRamp =
        Gradient({{0, {1, 0, 0}}, {0.25f, {1, 1, 0}}, {0.5f, {0, 1, 0}}, {0.75f, {0, 1, 1}}, {1, {0, 0, 1}}});
    env->skyLuminance = 0.4f;
    Apply();
    // The place on the ramp follows the sine of the angle: 30 degrees up gives (0.5 + 1) / 2 =
    // 0.75, which is the fourth colour. The luminance of 0.4 turns a full channel into 102.
    for (auto [up, r, g, b] :
         {std::array{-90, 102, 0, 0}, {-30, 102, 102, 0}, {0, 0, 102, 0}, {30, 0, 102, 102}, {90, 0, 0, 102}}) {
        LookAtSky(static_cast<float>(up));
        EXPECT_TRUE(Shows(160, 90, r, g, b)) << up;
    }
    env->atmosphereThickness = 1.5f;
    Apply();
    LookAtSky(30);
    // The colour is now the one at 0.625, halfway between the third and fourth keys. The distance
    // from the top of the ramp has grown from 0.25 to 0.375, one and a half times.
    EXPECT_TRUE(Shows(160, 90, 0, 102, 51));

    // Without luminance the sky is black, so what is left in the picture is the sun or the moon.
    env->skyLuminance = 0;
    env->useSun = env->useMoon = true;
    env->sunColor = {0.2f, 0, 0};
    env->moonTex = TextureOf(1, {{0, 1, 1}});
    env->moonColor = {1, 1, 0};
    env->moonInsentity = 0.8f;
    // The light shines down and towards the camera, so the sun stands 30 degrees high in the
    // middle of the view. Its height is the sine, 0.5, and the position of 5000 fits a distance of
    // 10000.
    env->sunSource->Transform().SetEulerAngles({30, 180, 0});
    Apply();
    EXPECT_TRUE(Shows(160, 90, 167, 0, 0));
    EXPECT_TRUE(Shows(200, 90, 0, 0, 0));
    EXPECT_NEAR(Shader::Globals().GetVector("_viewSunPos").y, 0.5f, 1e-3f);
    EXPECT_NEAR(env->sunSource->Transform().Position().y, 5000, 1);
    // Now the light shines upwards along the view, so the sun is behind the camera and the moon in
    // front. Texture times colour leaves only green, and 0.8 of 255 is 204. No Apply() is needed
    // for this.
    env->sunSource->Transform().SetEulerAngles({-30, 0, 0});
    EXPECT_TRUE(Shows(170, 90, 0, 204, 0));
    EXPECT_TRUE(Shows(180, 90, 0, 0, 0));

    env->useAtmosphericScattering = false;
    Apply();
    // Without scattering the keywords of sun and moon go off as well, although useSun and useMoon
    // are still true.
    for (const char* off : {"ENABLE_ATMOSPHERICSCATTERING", "ENABLE_USESUN", "ENABLE_USEMOON"})
        EXPECT_FALSE(Shader::Globals().IsKeywordEnabled(off)) << off;
    EXPECT_TRUE(Shader::Globals().IsKeywordEnabled("ENABLE_CUSTOMLIGHT"));
    EXPECT_TRUE(Shows(160, 90, 115, 158, 209)) << "the scene's sky colour";
}

TEST_F(Environment, OfSeveralTheNewestShowsWhicheverEnds)
{
    // The component is switched off while its fog distance is set, because the globals are written
    // on enabling. Enabling it last also makes it the newest.
    auto add = [](float fogEnd) {
        auto& other = GameObject::Create("environment").Add<QXV2Env>();
        other.SetEnabled(false);
        other.fogEndDistance = fogEnd;
        other.SetEnabled(true);
        return &other.Object();
    };
    auto fogEnd = [] {
        const ShaderValues& globals = Shader::Globals();
        return globals.IsKeywordEnabled("ENABLE_USEFOG") ? globals.GetFloat("_fogEndDistance") : 0;
    };
    GameObject* map = add(50);
    // Ending an older environment must not clear the values of the newer one. Ending the newest,
    // as with the preview below, must bring back the one before it.
    DestroyNow(&env->Object());
    EXPECT_EQ(fogEnd(), 50) << "the old map ends after the new one has begun";
    GameObject* preview = add(9);
    EXPECT_EQ(fogEnd(), 9);
    DestroyNow(preview);
    EXPECT_EQ(fogEnd(), 50);
    DestroyNow(map);
    EXPECT_EQ(fogEnd(), 0);
}

TEST_F(Environment, CloudsTurnAndDrift)
{
    env->skyLuminance = 0;
    env->useCloud = true;
    env->useMove = false;
    env->cloudLight = {0.5f, 0, 0};
    LookAtSky(45);
    // Samples 128 points in four rows of 32. For example i = 33 is the pixel at 10, 60. The wait
    // gives moving clouds time to drift, so two calls differ only if something moves or was
    // changed.
    auto row = [&] {
        Apply();
        Wait(40);
        std::vector<int> reds;
        for (int i = 0; i < 128; ++i)
            reds.push_back(Display::Pixel(i % 32 * 10, 20 + i / 32 * 40).r);
        return reds;
    };
    const std::vector<int> still = row();
    EXPECT_EQ(std::ranges::min(still), 0);
    EXPECT_GT(std::ranges::max(still), 200);
    EXPECT_EQ(row(), still);
    env->cloudRot = 40;
    const std::vector<int> turned = row();
    EXPECT_NE(turned, still);
    env->useMove = true;
    EXPECT_NE(row(), turned);
}

TEST_F(Environment, ItsLightAndFogReachLitThingsAndCharacters)
{
    Renderer& body = AddFigure();
    body.SharedMaterial()->SetMainColor({0.4f, 0.4f, 0.4f});
    for (const char* shader : {"Lumen Crest/Character", "Lit"}) {
        SCOPED_TRACE(shader);
        body.SharedMaterial()->SetShader(Shader::Find(shader));
        env->lightColor = env->backLightColor = QXV2Env::Grey;
        env->useFog = false;
        Apply();
        EXPECT_TRUE(Shows(160, 90, 102, 102, 102));
        env->lightColor = {1, 0, 0};
        env->backLightColor = {0, 0, 1};
        // Grey light leaves the colour as it is, and full light doubles it: 0.4 * 2 * 255 = 204.
        // At 180 degrees the front gets only the red light, at 0 only the blue. Raised by 60
        // degrees, it gets (1 + cos 60) / 2 = 0.75 of the red, which is 153, and the rest in blue.
        for (auto [around, up, red] : {std::array{180, 0, 204}, {0, 0, 0}, {180, 60, 153}}) {
            env->horizontalDir = static_cast<float>(around);
            env->verticalDir = static_cast<float>(up);
            Apply();
            EXPECT_TRUE(Shows(160, 90, red, 0, 204 - red, 4));
        }
        // The ball's front is 80 away and 90 high.
        env->useFog = true;
        env->fogColor = {0, 1, 0};
        env->fogStartDistance = 40;
        env->fogEndDistance = 120;
        // Both lights lack green, so the green is all fog. At a distance of 80, halfway from 40 to
        // 120, it is half, 128. An upper end of 180 halves that again at height 90, and one of 80
        // lies below the point and leaves none.
        for (auto [top, green] : {std::pair(1e6f, 128), {180.0f, 64}, {80.0f, 0}}) {
            env->fogEndHeight = top;
            Apply();
            EXPECT_NEAR(PixelAt(160, 90).g, green, 2);
        }
    }
    env->useSunLensFlare = true;
    Apply();
    const LensFlare& flare = *env->sunSource->Object().Get<LensFlare>();
    EXPECT_TRUE(flare.IsEnabled() && flare.brightness == 0.4f);
    // The sun is an object of its own and outlives the environment, so the flare can still be
    // asked. It must be off, and none of the environment's keywords may remain.
    DestroyNow(env);
    EXPECT_FALSE(flare.IsEnabled());
    EXPECT_THAT(Shader::Globals().Keywords(), ElementsAre("IS_PLAYING"));
}

/// The ground is a white wall at z 40 that leans back; the light comes from the left, at 45 degrees.
class Shadows : public MaterialTest
{
protected:
    void SetUp() override
    {
        MaterialTest::SetUp();
        AddSquare({160, 90, 40}, 400, Color::White()).Transform().SetEulerAngles({20, 0, 0});
        camera->layerMask = LayerMask(Layers::Default);   // not the figures
    }
    // Builds the rig with its projector, follower and a camera on a child object. All of these are
    // in place before the shadow is set up, since a rig without them refuses.
    template <class Swap>
    Swap& AddRig(GameObject& followed)
    {
        rig = &GameObject::Create("rig").Add<AddProjector>();
        rig->Object().Add<Projector>().farPlane = 400;
        rig->Object().Add<FollowTarget>().distance = 100;
        GameObject& eye = GameObject::Create("shadow camera", &rig->Object());
        auto& lens = eye.Add<Camera>();
        lens.orthographic = true;
        lens.SetEnabled(false);
        eye.Add<RenderShader>().mCamera = &lens;
        rig->SetProjectorShadowForElsePlayer(&followed, {0, 45, 0}, 64, 90);
        return eye.Add<Swap>();
    }
    // The Player layer is outside the mask of the test's camera, so the picture shows the shadow
    // on the wall without the figure.
    static SkinnedMeshRenderer& AddPlayer(GameObject& parent, float x, float y)
    {
        SkinnedMeshRenderer& body = AddFigure({x, y, 0}, &parent);
        body.Object().SetLayer(Layers::Player);
        return body;
    }

    AddProjector* rig = nullptr;
};

TEST_F(Shadows, FallAlongTheLightAndFollowTheBonesInTheSameFrame)
{
    GameObject& host = GameObject::Create("HostPlayer");
    SkinnedMeshRenderer& body = AddPlayer(host, 120, 90);
    AddPlayer(host, 120, 30);   // its material has the same name
    AddRig<CreateHostPlayerVertsShadow>(body.Object());
    // At 45 degrees the shadow moves sideways as far as the wall is behind the figure: 120 + 40 =
    // 160. The shade of 166 is 0.65 of white.
    EXPECT_TRUE(Shows(160, 90, 166, 166, 166));
    // Straight behind the figure, and beyond its shadow, the wall stays white. The third point is
    // where the second figure would throw its shadow; the wall leans and is only about 18 behind
    // it there. The rig doesn't follow that figure.
    for (auto [x, y] : {std::pair(120, 90), {200, 90}, {138, 30}})
        EXPECT_TRUE(Shows(x, y, 255, 255, 255)) << x;
    // Counts the pixels at the right edge that are neither fully dark nor white, which proves a
    // soft border.
    int softPixels = 0;
    for (int x = 180; x < 200; ++x)
        softPixels += Display::Pixel(x, 90).r > 170 && Display::Pixel(x, 90).r < 250;
    EXPECT_GE(softPixels, 3);
    AddSquare({90, 90, -30}, 10, Color::White());   // between the light and the figure
    EXPECT_TRUE(Shows(90, 90, 255, 255, 255));
    rig->mCamera->farPlane = 300;

    // Moving the bone by 1.5 shifts the shadow by 60, from 160 to 220, within the next picture.
    // With the object at -20 the sum is -20 + 60 + 40 = 80.
    body.bones[0]->SetLocalPosition({1.5f, 0, 0});
    EXPECT_TRUE(Shows(220, 90, 166, 166, 166));
    body.Object().SetPosition({-20, 90, 0});
    EXPECT_TRUE(Shows(80, 90, 166, 166, 166));
    EXPECT_TRUE(Shows(220, 90, 255, 255, 255));

    rig->fadeTex = TextureOf(1, {{0.2f, 0.2f, 0.2f}});
    rig->SetProjectorShadow(&body.Object(), {0, 45, 0}, 2048);
    EXPECT_TRUE(Shows(80, 90, 191, 191, 191));
    rig->SetShadowIntensity(1, 2);
    EXPECT_TRUE(Shows(80, 90, 153, 153, 153));
}

TEST_F(Shadows, LieOnATerrain)
{
    // A slope of 45 degrees in front of the square: at the picture's height of 90, it is 20 behind the figure.
    auto slope = Make<TerrainData>();
    slope->SetSize({320, 40, 40});
    slope->SetHeights({0, 0, 1, 1});
    auto& terrain = GameObject::Create("slope").Add<Terrain>();
    terrain.Object().SetPosition({0, 70, 0});
    terrain.SetData(slope);
    terrain.material = Make<Material>(Shader::Find("Unlit"));
    terrain.material->SetMainColor({0, 1, 0, 1});
    AddRig<CreateHostPlayerVertsShadow>(AddPlayer(GameObject::Create("HostPlayer"), 120, 90).Object());
    // The shadow lies at 120 + 20 = 140 on the slope, and 166 is the same shade as on the wall. It
    // must not also show at 180 or 100.
    EXPECT_TRUE(Shows(140, 90, 0, 166, 0));
    EXPECT_TRUE(Shows(100, 90, 0, 255, 0));
    EXPECT_TRUE(Shows(180, 90, 0, 255, 0));
}

TEST_F(Shadows, PlayersKeepTheirOwnMaterialsAndResetsGoByName)
{
    GameObject& players = GameObject::Create("Players");
    Renderer& first = AddPlayer(players, 120, 90);
    auto& swap = AddRig<CreateElsePlayerVertsShadow>(first.Object());
    // The rig has already run with the first player when the second one comes, so late arrivals
    // are covered too.
    Wait();
    Renderer& second = AddPlayer(players, 120, 30);
    Material* own = second.OwnMaterial();
    own->SetColor("_MainColor", {1, 0, 0});
    // All layers are drawn from here on, so the figures themselves can be checked beside their
    // shadows. The red has to survive the rig's drawing, and the second player must still have the
    // same material object.
    camera->layerMask = ~0u;
    EXPECT_TRUE(Shows(150, 30, 166, 166, 166));
    EXPECT_TRUE(Shows(120, 90, 102, 102, 102));
    EXPECT_TRUE(Shows(120, 30, 255, 0, 0));
    EXPECT_EQ(second.OwnMaterial(), own);

    for (int round = 0; round < 2; ++round) {
        swap.ResetPlayerMaterial("skin", 2, 1, {0, 0.4f, 0}, {});
        Wait();
    }
    EXPECT_TRUE(Shows(120, 90, 0, 204, 0));
    EXPECT_TRUE(Shows(120, 30, 0, 204, 0));
    // With a 2 both calls above went through; with a 1 the first call passes and the repeated one
    // throws.
    swap.ResetPlayerMaterial("skin", 1, 1, {}, {});
    EXPECT_THROW(swap.ResetPlayerMaterial("skin", 1, 1, {}, {}), std::invalid_argument);
    swap.ClearResetStatus();
    EXPECT_TRUE(Shows(120, 30, 0, 204, 0));
}

TEST_F(Shadows, ARigRefusesBadInputAndKeepsNothingOld)
{
    GameObject& host = GameObject::Create("HostPlayer");
    // This rig has none of the parts that AddRig puts together, and says so by throwing.
    EXPECT_THROW(host.Add<AddProjector>().SetProjectorShadow(&host, {}, 64), std::invalid_argument);
    AddRig<CreateHostPlayerVertsShadow>(host);
    // Setting the shadow up again has to release the earlier texture and material, so after a
    // hundred rounds the counts are the same as before.
    const int textures = EngineObject::Count(ClassOf<RenderTexture>());
    const int materials = EngineObject::Count(ClassOf<Material>());
    for (int i = 0; i < 100; ++i)
        rig->SetProjectorShadow(&host, {}, 32);
    EXPECT_EQ(EngineObject::Count(ClassOf<RenderTexture>()), textures);
    EXPECT_EQ(EngineObject::Count(ClassOf<Material>()), materials);

    EXPECT_THROW(rig->SetProjectorShadow(&host, {}, 0), std::invalid_argument);
    // A missing player is logged and not thrown, and the texture from the loop stays, hence the
    // width of 32. A size of 0, in contrast, throws.
    rig->SetProjectorShadow(nullptr, {}, 64);
    rig->ReSetFollowTarget(nullptr, {});
    EXPECT_EQ(rig->renderTex->Width(), 32);
    DestroyNow(rig->mCamera.Get());
    rig->SetProjectorShadow(&host, {}, 64);
    EXPECT_TRUE(Shows(20, 20, 255, 255, 255));
    EXPECT_THAT(logged, ElementsAre("palyer object is null", "palyer object is null in ReSetFollowTarget()",
                                    "camera for projector is null!"));
}

using Pieces = MaterialTest;

TEST_F(Pieces, LightmapSetsAreAppendedReplacedAndSaved)
{
    auto piece = [](float x, const Color& light) -> LightmapSavingData& {
        MeshRenderer& wall = AddSquare({x, 90, 0}, 40, Color::White(), "Lit");
        auto& data = wall.Object().Add<LightmapSavingData>();
        data.textureDatas = {{TextureOf(2, {Color::Black(), light})}};
        // The first entry has no renderer and must be skipped. The second refers to the texture
        // with index 0 of its own set, which becomes another index once sets are joined.
        data.rendererDatas = {{nullptr, 0, {}}, {&wall, 0, {0, 0, 0.75f, 0.5f}}};
        return data;
    };
    LightmapSavingData &left = piece(60, {0.4f, 0, 0}), &right = piece(260, {0, 0.4f, 0});
    MeshRenderer& unlit = AddSquare({}, 1, {});
    right.rendererDatas.push_back({&unlit, -1, {}});
    // The override takes the place of the green set when the right piece loads, so its wall is
    // blue.
    right.overrideTextureDatas = {{TextureOf(1, {{0, 0, 0.4f}})}};
    left.LoadData();
    right.LoadLightmapIndex();
    EXPECT_TRUE(Shows(50, 90, 204, 0, 0));
    EXPECT_TRUE(Shows(250, 90, 0, 0, 204));
    EXPECT_EQ(unlit.lightmap, -1);

    left.SaveData(right.Object(), true);
    EXPECT_EQ(left.textureDatas.size(), 2u);
    // The right set was appended behind the left one, so its index 0 has become 1. Saving takes up
    // both lightmaps of the scene and logs one line for each.
    EXPECT_EQ(left.rendererDatas.at(0).lightmapIndex, 1);
    EXPECT_THAT(logged, ElementsAre("lightmap.shadowMask =", "lightmap.shadowMask ="));

    // Replacing discards the scene's list instead of adding to it, so a single lightmap is left
    // afterwards.
    right.ReplaceData(true);
    EXPECT_TRUE(Shows(250, 90, 0, 0, 0));
    right.ReplaceData(false);
    EXPECT_TRUE(Shows(250, 90, 0, 204, 0));
    EXPECT_EQ(SceneSettings::Current().lightmaps.size(), 1u);
    right.SaveData(right.Object(), true);
    EXPECT_TRUE(right.textureDatas.empty());
}

TEST_F(Pieces, CopiesAreDrawnByNameWhereTheyWereRegistered)
{
    auto& copies = GameObject::Create("copies").Add<InstanceeRender>();
    MeshRenderer &first = AddSquare({60, 90, 0}, 40, {1, 0, 0}), &second = AddSquare({260, 90, 0}, 40, {0, 1, 0});
    EXPECT_FALSE(copies.UnregisterToInstnceRender(first.Object(), 7));
    EXPECT_FALSE(copies.RegisterToInstnceRender(first.Object(), 7));
    // The number 7 belongs to the first object, so another one can't take it. The camera is
    // refused as well. After these failures the second square must still be drawn as before.
    EXPECT_THROW(copies.RegisterToInstnceRender(second.Object(), 7), std::invalid_argument);
    EXPECT_THROW(copies.RegisterToInstnceRender(camera->Object(), 1), std::invalid_argument);
    EXPECT_TRUE(Shows(260, 90, 0, 255, 0));
    // From here on a copy is drawn in place of the object, with the look of the first one
    // registered under the name. That is why the copy at 260 is red, though this square is green.
    copies.RegisterToInstnceRender(second.Object(), 3);
    // A copy keeps the place it was registered at, and doesn't need its object any more. Moving
    // one square and destroying the other changes nothing in the picture.
    second.Object().SetPosition({160, 90, 0});
    DestroyNow(&first.Object());
    EXPECT_TRUE(Shows(260, 90, 255, 0, 0));
    EXPECT_TRUE(Shows(160, 90, 0, 0, 0));
    // Unregistering removes the copy at 260 and shows the object itself again, green and at its
    // new place. The copy of the destroyed square stays at 60.
    EXPECT_TRUE(copies.UnregisterToInstnceRender(second.Object(), 3));
    EXPECT_TRUE(Shows(260, 90, 0, 0, 0));
    EXPECT_TRUE(Shows(160, 90, 0, 255, 0));
    EXPECT_TRUE(Shows(60, 90, 255, 0, 0));
}

}   // namespace
}   // namespace effects
