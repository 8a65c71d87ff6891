// The character shader, and what drives its values frame by frame.

#include "effects/materials/effect_tweens.h"
#include "effects/materials/material_color_setter.h"
#include "effects/materials/material_fx.h"
#include "effects/materials/player_material_animation.h"
#include "effects/materials/tween_shader_effect.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/render/light.h"
#include "material_test.h"
#include "temporary_folder.h"

namespace effects {
namespace {

using testing::ElementsAre;
using Materials = MaterialTest;

// Every case starts from the neutral material, changes up to three values and reads the red
// channel at a point given from the ball's middle. Points at 18 lie near the rim, where the
// Fresnel and rim terms show; points at 12 tell a wide highlight from a narrow one.
TEST_F(Materials, EveryValueOfTheCharacterShaderShows)
{
    Material& skin = *AddFigure().SharedMaterial();
    skin.SetTexture("_MaskTex", TextureOf(1, {{0.5f, 0, 0}}));
    GameObject::Create("sun").Add<Light>().intensity = 0;   // from the eye; highlights only take its direction
    const auto neutral = Make<Material>(skin);
    struct Case
    {
        std::vector<std::pair<const char*, Vector4>> values;
        int x, y;   // from the middle; the ball ends at 20
        int least, most;
    };
    // The numbers come from 0.4 * 255 = 102: `_Hit` 2 doubles it to 204, and `_colAmbient2` 0.5
    // gives 0.4 * 1.5 * 255 = 153. `_MainColor` 0.8 with alpha 0.25 gives 0.8 * 0.25 * 255 = 51.
    // The mask's red of 0.5 lets `_ColorR` act by half, so 0 takes 102 down to 51.
    const Case cases[] = {
        {{}, 0, 0, 101, 103},
        {{}, 18, 0, 101, 103},
        {{{"_Hit", {2}}}, 0, 0, 203, 205},
        {{{"_Alphabias", {0.5f}}}, 0, 0, 50, 52},
        {{{"_MainColor", {0.8f, 0, 0, 0.25f}}}, 0, 0, 50, 52},
        {{{"_ColorR", {0}}}, 0, 0, 50, 52},
        {{{"_FresnelColor", {1}}}, 0, 0, 101, 103},
        {{{"_FresnelColor", {1}}}, 18, 0, 170, 230},
        {{{"_FresnelColor", {1}}, {"_FresnelPower", {8}}}, 18, 0, 103, 120},
        {{{"_colDiffuse", {0.5f}}}, 0, 0, 50, 52},
        {{{"_colDiffuseFactor", {0.5f}}}, 0, 0, 50, 52},
        {{{"_fDiffusePower", {2}}}, 0, 0, 203, 205},
        {{{"_colAmbient2", {0.5f}}}, 0, 0, 152, 154},
        {{{"_SelfIlluminated", {0.5f}}, {"_fDiffusePower", {0}}}, 0, 0, 50, 52},
        {{{"_SelfIlluminateColor", {0.2f}}}, 0, 0, 152, 154},
        {{{"_RimColor", {1}}}, 18, 0, 170, 230},
        {{{"_RimColor", {1}}, {"_RimDiffuse", {0}}}, 18, 0, 101, 103},
        {{{"_RimColor", {1}}, {"_RimDiffuse", {0}}, {"_RimSpecular", {1}}}, 18, 0, 120, 160},
        {{{"_SpecularMultiple", {0.4f}}}, 0, 0, 195, 205},
        {{{"_SpecularMultiple", {0.4f}}, {"_colMtlSpecular", {0.5f}}}, 0, 0, 148, 154},
        {{{"_SpecularMultiple", {0.4f}}}, 12, 0, 102, 118},
        {{{"_SpecularMultiple", {0.4f}}, {"_Roughness", {1}}}, 12, 0, 155, 180},
        {{{"_AnisoMultiple", {0.4f}}}, 12, 0, 195, 205},
        {{{"_AnisoMultiple", {0.4f}}}, 0, 12, 102, 118},
        {{{"_AnisoMultiple", {0.4f}}, {"_colAniso", {0.5f}}}, 12, 0, 148, 154},
    };
    for (const auto& [values, x, y, least, most] : cases) {
        // Without this reset a value set by an earlier case would still act in the next one.
        skin.CopyValues(*neutral);
        for (const auto& [name, value] : values)
            skin.SetVector(name, value);
        EXPECT_THAT(+PixelAt(160 + x, 90 + y).r, testing::AllOf(testing::Ge(least), testing::Le(most)))
            << (values.empty() ? "neutral" : values.back().first);
    }

    skin.CopyValues(*neutral);
    // TextureOf fills from the lower left, so the upper row is red, green and the lower one blue,
    // black. Tiles count from the upper left: 0 is red, 1 green and 2 blue, dimmed to 102 by the
    // grey.
    skin.SetMainTexture(TextureOf(2, {{0, 0, 1}, {0, 0, 0}, {1, 0, 0}, {0, 1, 0}}));
    skin.SetVector("_TileGrid", {2, 2});
    for (int tile = 0; tile < 3; ++tile) {
        skin.SetFloat("_Tile", static_cast<float>(tile));
        EXPECT_TRUE(Shows(165, 95, tile == 0 ? 102 : 0, tile == 1 ? 102 : 0, tile == 2 ? 102 : 0)) << tile;
    }
}

/// One number in each of the next frames.
std::vector<float> Course(const Renderer& renderer, const char* name, int frames)
{
    std::vector<float> values;
    while (frames-- > 0) {
        Frame::Run(0.125);
        // The material is fetched anew in each frame, because a component may have put a copy in
        // its place.
        values.push_back(std::round(renderer.SharedMaterial()->GetFloat(name) * 100) / 100);
    }
    return values;
}

// The value runs to `hit` within `duration` seconds, stays for `hold` seconds and then falls back,
// unless another flash is still running on the figure.
void Flash(Renderer& body, int id, float duration, float hold, float hit)
{
    TweenShaderEffect::Begin(&body.Object(), id, duration, hold, hit, {1, 0, 0}, 2, {});
}

TEST_F(Materials, FlashesOverlapAndReturnToTheFirstValues)
{
    Renderer& body = AddFigure();
    const AssetRef<Material> shared = body.SharedMaterial();
    body.Object().Add<TweenShaderEffect>();
    EXPECT_NE(body.SharedMaterial(), shared.Get()) << "what scripts dye from now on";
    Flash(body, 1, 0.5f, 0.25f, 5);
    // From 1 to 5 in 0.5 s is one step per frame of 0.125 s: 2, 3, 4, 5. The hold adds 0.25 s, so
    // at 0.75 s, in the sixth frame, the value is back at 1.
    EXPECT_THAT(Course(body, "_Hit", 6), ElementsAre(2, 3, 4, 5, 5, 1));
    Flash(body, 1, 0.01f, 0.25f, 5);
    EXPECT_THAT(Course(body, "_Hit", 3), ElementsAre(5, 5, 1)) << "shorter than a frame";
    EXPECT_TRUE(Shows(160, 90, 102, 102, 102));

    // Flash 1 lasts until 1 s, flash 2 until 0.5 s and flash 3 until 0.375 s. The third climbs
    // from the 7 then shown: 8, 9. In the third frame it is over and flash 1 takes over with 3,
    // although flash 2 still has time left.
    Flash(body, 1, 0, 1, 3);
    Flash(body, 2, 0, 0.5f, 7);
    Flash(body, 3, 0.25f, 0.125f, 9);
    EXPECT_THAT(Course(body, "_Hit", 4), ElementsAre(8, 9, 3, 3)) << "the one that ends last resumes";
    // Id 1 is still held, so its value changes to 4; id 8 isn't running, and its call must change
    // nothing.
    TweenShaderEffect::ChangeColorData(&body.Object(), 1, 4, {}, 2, {});
    TweenShaderEffect::ChangeColorData(&body.Object(), 8, 6, {}, 2, {});
    TweenShaderEffect::Begin(&body.Object(), 5, 0, 9, 0.5f);
    EXPECT_EQ(body.SharedMaterial()->GetFloat("_Alphabias"), 0.5f);
    TweenShaderEffect::Stop(&body.Object(), 5);
    EXPECT_THAT(Course(body, "_Hit", 4), ElementsAre(4, 4, 4, 1));
    EXPECT_EQ(body.SharedMaterial()->GetFloat("_Alphabias"), 1);

    Flash(body, 1, 0, 9, 3);
    EXPECT_EQ(shared->GetFloat("_Hit"), 1);
    body.Object().SetActive(false);
    body.Object().SetActive(true);
    EXPECT_THAT(Course(body, "_Hit", 1), ElementsAre(1));
    Flash(body, 1, 1, 1, 3);
    // The 20 frames are 2.5 s, longer than the flash's 2 s, so its end passes after the renderer
    // is gone and must log nothing.
    DestroyNow(&body);
    Wait(20);
    EXPECT_THAT(logged, ElementsAre());
}

TEST_F(Materials, TheHurtAndBlurTweensRunAndReset)
{
    Renderer& body = AddFigure();
    ECTweenBeHurtEffect::Begin(body.Object(), 0.5f, 2, 6);
    // The value rises by (6 - 2) / 4 = 1 per frame. When the time is up it goes back to the start
    // value 2, so the 6 itself doesn't show in a frame.
    EXPECT_THAT(Course(body, "_Hit", 5), ElementsAre(3, 4, 5, 2, 2));
    EXPECT_EQ(ECTweenBeHurtEffect::Begin(body.Object(), 0, 2, 6)->CurrentValue(), 6);

    ECTweenBlurEffect::Begin(camera->Object(), 0.5f, 0, 0.4f);
    const auto& blur = *camera->Object().Get<ImageEffectWiggleBlur>();
    Wait(2);
    EXPECT_TRUE(blur.IsEnabled());
    EXPECT_FLOAT_EQ(blur._Strength, 0.2f);
    EXPECT_FLOAT_EQ(blur.WiggleFrequency, 7.87f);
    Wait(2);
    EXPECT_FALSE(blur.IsEnabled());
    EXPECT_FALSE(ECTweenBlurEffect::Begin(camera->Object(), 0, 0, 0.4f)->IsEnabled() || blur.IsEnabled());
}

/// Moves `_Roughness` from 0 at a rate.
MaterialFxV2* Roughening(const char* name, float seconds, float rate)
{
    auto& fx = GameObject::Create("effect").Add<MaterialFxV2>();
    fx.clip = Make<AnimationClip>();
    fx.clip->SetName(name);
    fx.clip->SetCurves({{"", "_Roughness", Curve::Linear({{0, 0}, {seconds, seconds * rate}})},
                        {"", "_RimColor.g", Curve::Linear({{0, 1}, {seconds, 1}})}});
    // The curve for `_RimColor.g` has no effect until a test adds that name here as well.
    fx.propertyNames = {"_Roughness"};
    return &fx;
}

TEST_F(Materials, ClipEffectsStackReplaceEachOtherAndRestore)
{
    Renderer& body = AddFigure();
    auto& player = GameObject::Create("player", &body.Object()).Add<MaterialFxPlayer>();
    // `slow` climbs by 1 per frame for 0.8 s, `fast` by 10 per frame for 0.3 s. While both play,
    // the one started last sets `_Roughness`.
    MaterialFxV2 *slow = Roughening("slow", 0.8f, 8), *fast = Roughening("fast", 0.3f, 80);
    fast->propertyNames.push_back("_RimColor");   // `isColor` is shorter
    auto rim = [&] { return body.SharedMaterial()->GetColor("_RimColor").g; };

    player.Play(slow);
    player.Play(fast);
    EXPECT_THAT(Course(body, "_Roughness", 2), ElementsAre(10, 20));
    EXPECT_EQ(rim(), 1);
    Wait();
    EXPECT_EQ(rim(), 0);
    // `slow` kept its own time while it was covered, so the fourth frame shows 4. After 0.8 s, in
    // the seventh, the material's own 0.5 returns and the player switches itself off.
    EXPECT_THAT(Course(body, "_Roughness", 4), ElementsAre(4, 5, 6, 0.5f));
    EXPECT_FALSE(player.IsEnabled());

    player.Play(fast);
    Wait(2);
    player.Play(fast);
    EXPECT_THAT(Course(body, "_Roughness", 1), ElementsAre(10)) << "it starts again";
    // StopOther ends `fast` inside Play, so the rim colour is back before a frame runs.
    slow->mode = MaterialFxV2::Mode::StopOther;
    player.Play(slow);
    EXPECT_EQ(rim(), 0);
    EXPECT_THAT(Course(body, "_Roughness", 2), ElementsAre(1, 2));
    for (MaterialFxV2* stopped : {slow, static_cast<MaterialFxV2*>(nullptr)}) {
        player.Play(slow);
        Wait();
        player.Stop(stopped);
        EXPECT_EQ(body.SharedMaterial()->GetFloat("_Roughness"), 0.5f);
    }

    Renderer& cloak = AddFigure({}, &body.Object());
    player.OnModelChanged();
    player.Play(slow);
    // Playing null is ignored, and destroying the effect doesn't cut off its run: the cloak still
    // climbs to 6 and gets its 0.5 back.
    player.Play(nullptr);
    DestroyNow(slow);
    EXPECT_THAT(Course(cloak, "_Roughness", 7), ElementsAre(1, 2, 3, 4, 5, 6, 0.5f));
}

TEST_F(Materials, FlashesAndClipEffectsEndApart)
{
    Renderer& body = AddFigure();
    auto& player = GameObject::Create("player", &body.Object()).Add<MaterialFxPlayer>();
    MaterialFxV2* slow = Roughening("slow", 0.8f, 8);
    Flash(body, 1, 0, 0.25f, 3);
    player.Play(slow);   // gathers what the flash has changed
    EXPECT_THAT(Course(body, "_Hit", 3), ElementsAre(3, 1, 1));
    TweenShaderEffect::Begin(&body.Object(), 1, 0, 99, 0.25f);
    body.OwnMaterial()->SetFloat("_Tile", 2);
    // `slow` is over by now. Its end may put back just what it drove: the fade in `_Alphabias` and
    // the `_Tile` set by hand have to survive.
    Wait(9);
    EXPECT_FALSE(player.IsEnabled());
    player.OnModelChanged();
    Flash(body, 2, 0, 0.25f, 3);
    EXPECT_THAT(Course(body, "_Hit", 2), ElementsAre(3, 1)) << "the fade goes on without it";
    EXPECT_THAT(Course(body, "_Alphabias", 1), ElementsAre(0.25f));
    EXPECT_THAT(Course(body, "_Tile", 1), ElementsAre(2));

    GameObject& late = GameObject::Create("late");
    late.Add<TweenShaderEffect>();
    Renderer& model = AddFigure({}, &late);
    TweenShaderEffect::Begin(&late, 1, 0, 0.5f, 3, {}, 2, {});
    EXPECT_THAT(Course(model, "_Hit", 1), ElementsAre(3));
    Renderer& weapon = AddFigure({}, &late);
    weapon.Object().SetActive(false);
    TweenShaderEffect::Begin(&late, 2, 0, 0.25f, 4, {}, 2, {});
    // The copy is made while its source flashes at 3 and must not keep that value, since nothing
    // would take it back there.
    for (const Renderer* twin : Instantiate(late).GetAllInChildren<Renderer>(true))
        EXPECT_EQ(twin->SharedMaterial()->GetFloat("_Hit"), 1) << "only its source flashes";
    weapon.Object().SetActive(true);
    // The weapon shows flash 2 with 4, then 3 from flash 1, which began before the weapon existed,
    // and at last its own 1.
    EXPECT_THAT(Course(weapon, "_Hit", 3), ElementsAre(4, 3, 1));
}

// A face with two tiles of one frame each. AddMatAnimation gets the class by its name, so the
// registry has to know it, with its parent, beforehand.
struct Blink final : PlayerMaterialAnimation
{
    static void Describe(ClassRecord<Blink>& c) { c.Parent<PlayerMaterialAnimation>(); }
    std::string GetRenderKeyword() const override { return "gur"; }
    void InitData() override
    {
        m_animationIndex = {1, 2};
        m_animationDuration = {0.125f, 0.125f};
        m_animationTimes = {2, -1};
        m_animationRate = 0.375f;
    }
};

TEST_F(Materials, AFaceFollowsItsScheduleAndItsSpecialFrames)
{
    Registry::Instance().Class<Blink>();
    Renderer& body = AddFigure();
    for (const char* type : {"Camera", "PlayerMaterialAnimation", "nothing"})
        EXPECT_FALSE(Blink::AddMatAnimation(body.Object(), type)) << type;
    EXPECT_FALSE(Blink::AddMatAnimation(camera->Object(), "Blink") || camera->Object().Get<Blink>());

    PlayerMaterialAnimation& face = *Blink::AddMatAnimation(body.Object(), "Blink");
    EXPECT_THAT(Course(body, "_Tile", 12), testing::Each(0)) << "its duration is 0";
    face.Play();
    EXPECT_THAT(Course(body, "_Tile", 9), testing::Each(0)) << "the first entry, then the pause";
    EXPECT_THAT(Course(body, "_Tile", 11), ElementsAre(1, 2, 1, 2, 1, 1, 1, 1, 1, 2, 1));

    face.SetMatIndex(5, true);
    EXPECT_THAT(Course(body, "_Tile", 3), testing::Each(5));
    face.Play();
    face.Stop();
    face.AddSpecialIndex(7, 0.25f, 0.25f);
    face.AddSpecialIndex(8, 0.125f, 0.5f);
    // Tile 7 is due from 0.25 to 0.5 s and tile 8 from 0.125 to 0.625 s, and a frame right on a
    // boundary falls outside. So 8 shows at 0.25 and 0.5 s, and 7 at 0.375 s, where both are due.
    EXPECT_THAT(Course(body, "_Tile", 5), ElementsAre(0, 8, 7, 8, 0));

    face.ClearSpecialIndex();
    face.Play();
    // The lists now differ in length, which must give tile 0 and no read past an end.
    face.m_animationTimes = {};
    EXPECT_THAT(Course(body, "_Tile", 3), testing::Each(0));
    face.m_animationIndex = {3};
    // An entry that takes no time must not keep the schedule turning within one frame.
    face.m_animationDuration = {0};
    face.m_animationTimes = {1};
    EXPECT_EQ(Course(body, "_Tile", 5).back(), 3);
}

TEST_F(Materials, ColourPresetsGoThroughTheirFile)
{
    const TemporaryFolder folder;
    AppFolders::Instance().data = folder / "data";
    auto& first = AddFigure({}).Object().Add<MaterialColorSetter>();
    first.LoadConfig();
    EXPECT_THROW(first.ChangeColor(0), std::out_of_range);
    first.ColorData.Colors = {{1, 0, 0}, {0, 0.5f, 1}};
    first.SaveConfig();

    auto& second = AddFigure().Object().Add<MaterialColorSetter>();
    // Both objects are called "figure", the name the file goes by, so the second reads what the
    // first has saved.
    second.LoadConfig();
    File::Write(folder / "data/arts/avatar/color_config/figure.json", "{\"Colors\": [{");
    // A broken file throws but leaves the presets loaded before. Preset 1, {0, 0.5, 1}, times the
    // grey of 102 gives 0, 51, 102.
    EXPECT_ANY_THROW(second.LoadConfig());
    second.ChangeColor(1);
    EXPECT_TRUE(Shows(160, 90, 0, 51, 102));
}

}   // namespace
}   // namespace effects
