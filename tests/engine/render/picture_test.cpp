/*
 * Draws small scenes into the 320 x 180 picture of RenderTest and compares single pixels with
 * colours worked out beforehand. A typical test adds squares, sets materials, cameras or
 * SceneSettings and calls PixelAt, which runs a frame before it reads; Display::Pixel then reads
 * other places of that same frame. One world unit is one pixel, so a square of size 40 at (100,
 * 50) covers x 80 to 120 and y 30 to 70. The last two tests work in a child process, because they
 * open a window, and hand failures back as its exit code.
 */
#include "render_test.h"

#include "engine/core/application_pause.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/render/light.h"
#include "engine/render/meshes/combine.h"
#include "engine/render/output/graphics.h"
#include "engine/render/output/open_url.h"
#include "engine/render/output/window.h"
#include "temporary_folder.h"

#include <SDL.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace engine {
namespace {

TEST_F(RenderTest, APictureStandsUprightAndIsReadFromItsLowerLeft)
{
    auto texture = Make<Texture2D>(2, 2);
    texture->filter = TextureFilter::Point;
    texture->SetPixels(std::array{red, green, blue, white});   // from the bottom up
    AddSquare({100, 50, 0}, 40, Color::White()).SharedMaterial()->SetMainTexture(texture);

    // The reading starts at (70, 20), so picture pixel (20, 20) is (90, 40) on the display, in the
    // square's lower left quarter with the red texel; (5, 5) is (75, 25), outside the square.
    auto picture = Make<Texture2D>(60, 60);
    Frame::Run(0);
    Display::Read(*picture, 70, 20);
    const std::array expected = {red, green, blue, white, black};
    const std::array found = {ToColor32(picture->Pixel(20, 20)), ToColor32(picture->Pixel(40, 20)),
                              ToColor32(picture->Pixel(20, 40)), ToColor32(picture->Pixel(40, 40)),
                              ToColor32(picture->Pixel(5, 5))};
    EXPECT_EQ(found, expected);

    texture->SetPixel(0, 0, Color::White());
    EXPECT_EQ(PixelAt(90, 40), white) << "what is written into a texture shows in the next frame";
    // Filled with white first, so that black can only come from the reading: pixel (40, 30) stands
    // for (340, 200), beyond 320 x 180.
    picture->Fill(Color::White());
    Display::Read(*picture, 300, 170);
    EXPECT_EQ(ToColor32(picture->Pixel(40, 30)), black) << "past the edge";
}

TEST_F(RenderTest, OfTwoThingsOverEachOtherTheRightOneIsSeen)
{
    struct Look
    {
        int queue = 2000;
        int order = 0;
        int layer = 0;
    };
    // Red is 100 from the camera and green 110. Without depth writing the square drawn last is the
    // one seen, so `seen` tells the drawing order.
    struct Case
    {
        const char* what;
        bool depthDecides;
        Look red, green;   // red stands nearer
        Color32 seen;
    };
    const Case cases[] = {
        {"opaque: the nearer one", true, {}, {}, red},
        {"transparent: from far to near", false, {3000}, {3000}, red},
        {"the queue comes before the distance", false, {2999}, {3000}, green},
        {"the sorting order comes before the queue", false, {2999, 1}, {3000}, red},
        {"the sorting layer comes before its order", false, {3000, 1}, {3000, 0, 1}, green},
        {"up to 2500 is opaque and comes before all transparent things", false, {2500, 5}, {2501}, green},
    };
    for (const Case& c : cases) {
        // Starts the case with an empty scene; the squares of the case before would otherwise
        // still lie at the same place.
        SetUp();
        for (bool isRed : {true, false}) {
            const Look& look = isRed ? c.red : c.green;
            MeshRenderer& square = AddSquare({100, 50, isRed ? 0.0f : 10.0f}, 40, ToColor(isRed ? red : green));
            square.SharedMaterial()->SetRenderQueue(look.queue);
            square.SharedMaterial()->SetFloat("_ZWrite", c.depthDecides);
            square.sortingOrder = look.order;
            square.sortingLayer = look.layer;
        }
        EXPECT_EQ(PixelAt(100, 50), c.seen) << c.what;
    }
}

TEST_F(RenderTest, AnOrthographicCameraMaySeeWhatLiesBehindIt)
{
    // Distances along the view are negative here: -200 for red and -100 for green, so red counts
    // as nearer. Sorting transparent things by the distance without its sign would draw green
    // last.
    camera->nearPlane = -1000;
    MeshRenderer& near = AddSquare({100, 50, -300}, 40, {1, 0, 0});
    MeshRenderer& far = AddSquare({100, 50, -200}, 40, {0, 1, 0});
    EXPECT_EQ(PixelAt(100, 50), red);
    MakeTransparent(near);
    MakeTransparent(far);
    EXPECT_EQ(PixelAt(100, 50), red);
}

TEST_F(RenderTest, ColorsBlendAsTheMaterialSays)
{
    AddSquare({100, 50, 10}, 40, {0, 0, 1});
    MakeTransparent(AddSquare({100, 50, 0}, 40, {1, 0, 0, 0.5f}));
    // Half of red over blue leaves 0.5 * 255 = 127.5 of both, so rounding either way has to pass.
    Color32 seen = PixelAt(100, 50);
    EXPECT_NEAR(seen.r, 128, 1);
    EXPECT_NEAR(seen.b, 127, 1);
}

TEST_F(RenderTest, AShaderSeesAllItsTextures)
{
    Shader::Add(R"(
        #pragma shader Sum
        #ifdef VERTEX
        void main() { Place(ToWorld(position)); }
        #else
        uniform sampler2D _One, _Other;
        void main() { result = texture(_One, vec2(0.5)) + texture(_Other, vec2(0.5)); }
        #endif)");
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, Color::White(), "Sum");
    // If both samplers read the same texture, the sum would be only red or only blue.
    for (auto [name, color] : {std::pair("_One", red), std::pair("_Other", blue)}) {
        auto texture = Make<Texture2D>(1, 1);
        texture->SetPixels(std::array{color});
        square.SharedMaterial()->SetTexture(name, texture);
    }
    EXPECT_EQ(PixelAt(100, 50), (Color32{255, 0, 255, 255}));
}

TEST_F(RenderTest, WritingIntoATextureChangesNoOther)
{
    std::vector<AssetRef<Texture2D>> textures;
    for (float x : {100.0f, 200.0f}) {
        auto texture = textures.emplace_back(Make<Texture2D>(1, 1));
        texture->SetPixels(std::array{red});
        AddSquare({x, 50, 0}, 40, Color::White()).SharedMaterial()->SetMainTexture(texture);
    }
    // Both textures have been drawn before the second is rewritten. New pixels that landed in the
    // first would turn the left square green.
    PixelAt(0, 0);
    PixelAt(0, 0);
    textures[1]->SetPixels(std::array{green});
    PixelAt(0, 0);
    EXPECT_EQ(PixelAt(100, 50), red);
    EXPECT_EQ(PixelAt(200, 50), green);
}

TEST_F(RenderTest, BacksAreHiddenAlsoOfMirroredObjects)
{
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, {1, 0, 0});
    // A negative x scale reverses the order of the corners in the picture, though the front still
    // faces the camera. Culling has to allow for that, or the square would vanish.
    square.Transform().SetLocalScale({-40, 40, 40});
    EXPECT_EQ(PixelAt(100, 50), red) << "mirrored, but still facing the camera";
    square.Transform().SetEulerAngles({0, 180, 0});
    EXPECT_EQ(PixelAt(100, 50), black);
    square.SharedMaterial()->SetFloat("_Cull", 0);
    EXPECT_EQ(PixelAt(100, 50), red);
}

TEST_F(RenderTest, CamerasDrawByDepthIntoTheirPartOfThePicture)
{
    AddSquare({160, 90, 0}, 1000, {1, 0, 0}).Object().SetLayer(3);
    AddSquare({160, 90, 0}, 1000, {0, 1, 0}).Object().SetLayer(5);
    camera->layerMask = 1 << 3;
    Camera& second = AddCamera();
    second.depth = -1;
    second.layerMask = 1 << 5;
    EXPECT_EQ(PixelAt(10, 10), red) << "the one with the smaller depth drew before";
    second.depth = 1;
    // The lower left quarter is 160 x 90 pixels, so (170, 10) and (10, 100) lie outside it and
    // keep the first camera's red.
    second.viewport = {0, 0, 0.5f, 0.5f};
    EXPECT_EQ(PixelAt(10, 10), green);
    EXPECT_EQ(Display::Pixel(170, 10), red);
    EXPECT_EQ(Display::Pixel(10, 100), red);

    // What is left of the camera before, by clear flag: the picture, the depth, or nothing.
    second.viewport = {0, 0, 1, 1};
    second.Transform().Translate({0, 0, -50});   // its things lie behind those of the first
    // Green is now 150 from its camera, while red is 100 from the first one. With the depth
    // cleared green covers the old picture; with nothing cleared the old depth still hides it.
    second.clear = CameraClear::Depth;
    EXPECT_EQ(PixelAt(10, 10), green);
    second.clear = CameraClear::Nothing;
    EXPECT_EQ(PixelAt(10, 10), red);
    second.clear = CameraClear::Sky;
    // With no layer left to draw, blue can only come from the clearing.
    second.layerMask = 0;
    SceneSettings::Current().skyColor = {0, 0, 1};
    EXPECT_EQ(PixelAt(10, 10), blue);
}

TEST_F(RenderTest, ACameraWhoseTextureCannotBeMadeTakesNoPictureFromTheOthers)
{
    AddSquare({100, 50, 0}, 40, {1, 0, 0});
    Camera& first = AddCamera();
    // It draws before the main camera, so anything its failure left behind would spoil the red
    // square that follows.
    first.depth = -1;
    first.target = Make<RenderTexture>(1 << 20, 4);   // wider than any device can draw
    EXPECT_EQ(PixelAt(100, 50), red);
}

TEST_F(RenderTest, TheSkyLiesBehindOpaqueThingsAndUnderTransparentOnes)
{
    auto sky = Make<Material>(Shader::Find("Colored"));
    sky->SetMainColor({0, 0, 1});
    SceneSettings::Current().sky = sky;
    camera->clear = CameraClear::Sky;
    // Both squares are 600 away and the sky must still not cover them. It has to be there before
    // the glass is blended, which lets half of its blue through.
    AddSquare({100, 50, 500}, 40, {0, 1, 0});
    MeshRenderer& glass = AddSquare({100, 100, 500}, 40, {1, 0, 0, 0.5f});
    MakeTransparent(glass);
    EXPECT_EQ(PixelAt(10, 10), blue);
    EXPECT_EQ(Display::Pixel(100, 50), green);
    EXPECT_NEAR(Display::Pixel(100, 100).b, 127, 1) << "seen through the glass";
}

TEST_F(RenderTest, ThingsBeyondTheirLayersDistanceAreLeftOut)
{
    MeshRenderer& square = AddSquare({160, 90, 0}, 40, {1, 0, 0});   // 100 away
    square.Object().SetLayer(7);
    // The index is the layer's number, and resize fills the new entries with 0.
    camera->cullDistances.resize(32);
    EXPECT_EQ(PixelAt(160, 90), red) << "0 means up to the far plane";
    camera->cullDistances[7] = 99;
    EXPECT_EQ(PixelAt(160, 90), black);
    camera->cullDistances[7] = 101;
    EXPECT_EQ(PixelAt(160, 90), red);
    // Seen from x 160 the square is now about 172 away in a straight line, but still 100 along the
    // view, which is what the limit of 101 is compared with.
    square.Object().SetPosition({300, 90, 0});
    EXPECT_EQ(PixelAt(300, 90), red) << "no farther ahead";
    // Turned by 80 degrees, the half width reaches 20 * sin 80 = 19.7 towards the camera. The
    // nearest edge is 80.3 away, under the limit of 85, while the centre is beyond it.
    square.Transform().SetEulerAngles({0, 80, 0});
    camera->cullDistances[7] = 85;
    EXPECT_EQ(PixelAt(300, 90), red) << "one edge is nearer";
}

TEST_F(RenderTest, LitSurfacesShowLightAmbientAndFog)
{
    SceneSettings& scene = SceneSettings::Current();
    scene.ambientLight = {0.2f, 0.2f, 0.2f};
    MeshRenderer& wall = AddSquare({100, 50, 0}, 40, Color::White(), "Lit");
    // The mesh of AddSquare has no normals, which lighting needs, and all squares share it, so the
    // change goes through OwnMesh.
    wall.OwnMesh()->RecalculateNormals();
    EXPECT_NEAR(PixelAt(100, 50).r, 51, 1) << "ambient only";

    auto& sun = GameObject::Create("sun").Add<Light>();   // shines forward, straight onto the wall
    sun.color = {0, 0.6f, 0};
    // Ambient 0.2 and sun 0.6 make 0.8, and 0.8 * 255 = 204. Tilted by 60 degrees the sun counts
    // by cos 60 = 0.5 and adds only 76.
    EXPECT_NEAR(PixelAt(100, 50).g, 204, 1);
    sun.Transform().SetEulerAngles({60, 0, 0});
    EXPECT_NEAR(PixelAt(100, 50).g, 51 + 76, 1) << "half of it falls on the wall";
    sun.Transform().SetEulerAngles({0, 180, 0});
    EXPECT_NEAR(PixelAt(100, 50).g, 51, 1) << "from behind";

    // The sun still shines from behind and adds nothing, so the pixel shows ambient light alone: a
    // level normal takes the equator's colour, one that points up the sky's.
    scene.ambientMode = AmbientMode::ThreeColors;
    scene.ambientSky = {1, 0, 0};
    scene.ambientEquator = {0, 1, 0};
    scene.ambientGround = {0, 0, 1};
    EXPECT_EQ(PixelAt(100, 50), green);
    wall.OwnMesh()->SetNormals(std::vector<Vector3>(4, {0, 1, 0}));
    EXPECT_EQ(PixelAt(100, 50), red);

    // The wall is 100 away.
    scene.fog = true;
    scene.fogColor = {0, 0, 1};
    scene.fogMode = FogMode::Linear;
    scene.fogStart = 0;
    // At 100 of 200 half of the red has given way to the fog, hence 127; with the end at 100 only
    // fog is left.
    scene.fogEnd = 200;
    EXPECT_NEAR(PixelAt(100, 50).b, 127, 1);
    scene.fogEnd = 100;
    EXPECT_EQ(PixelAt(100, 50), blue);
}

TEST_F(RenderTest, JoinedMeshesLookAsBefore)
{
    GameObject& root = GameObject::Create("root");
    auto material = Make<Material>(Shader::Find("Unlit"));
    material->SetMainColor({1, 0, 0});
    std::vector<MeshRenderer*> squares;
    // The squares stand at x 20, 60, 100 and 140 and are 30 wide. The samples of row() at 0, 20
    // and so on up to 160 therefore meet a square and a gap in turn.
    for (int i = 0; i < 4; ++i) {
        squares.push_back(&AddSquare({20.0f + 40 * static_cast<float>(i), 50, 0}, 30, {1, 0, 0}));
        squares.back()->Object().Transform().SetParent(&root.Transform());
        squares.back()->SetSharedMaterial(material);
    }
    // The joined mesh has to make up for the reversed corners of a mirrored square, or the one at
    // 60 would be culled after StaticBatch.
    squares[1]->Transform().SetLocalScale({-30, 30, 30});
    auto row = [] {
        std::string seen;
        Frame::Run(0);
        for (int x = 0; x < 180; x += 20)
            seen += Display::Pixel(x, 50) == red ? '#' : '.';
        return seen;
    };
    EXPECT_EQ(row(), ".#.#.#.#.");
    StaticBatch(root);
    EXPECT_TRUE(squares[0]->IsStaticBatch());
    EXPECT_EQ(row(), ".#.#.#.#.");
    squares[2]->SetEnabled(false);
    EXPECT_EQ(row(), ".#.#...#.");
    // The three squares still enabled move to 40, 80 and 160.
    root.SetPosition({20, 0, 0});
    EXPECT_EQ(row(), "..#.#...#") << "they follow the root together";
    EXPECT_NEAR(squares[3]->Bounds().center.x, 160, 0.01f);
}

TEST_F(RenderTest, APartOfAMeshThatUsesMissingVerticesIsNotDrawn)
{
    MeshRenderer& square = AddSquare({100, 50, 0}, 40, {1, 0, 0});
    // The mesh has vertices 0 to 3, so index 4 points past the end.
    square.OwnMesh()->SetTriangles(std::vector<std::uint32_t>{0, 1, 4}, 1);
    square.SetSharedMaterials({square.SharedMaterial(), square.SharedMaterial()});
    EXPECT_EQ(PixelAt(100, 50), red) << "the other part is";

    // More vertices than two bytes can number.
    std::vector<Vector3> many(70000, {100, 100, 100});
    // The real corners go to the end, behind 69996 copies of one point. Cut to two bytes, index
    // 69996 would become 4460, one of those copies, and nothing would be seen.
    std::copy_n(square.SharedMesh()->Vertices().begin(), 4, many.end() - 4);
    square.OwnMesh()->SetVertices(many);
    square.OwnMesh()->SetSubMeshes({{.indices = {69996, 69997, 69998, 69996, 69998, 69999}}});
    EXPECT_EQ(PixelAt(100, 50), red);
}

/// The window must be there before anything is drawn, so a new process opens it.
TEST_F(RenderTest, TheWindowShowsTheSamePicture)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The last argument 0 keeps a driver that is already set in the environment.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    auto drawInWindow = [] {
        Window::Open("test", 320, 180);
        AddSquare({100, 50, 0}, 40, {1, 0, 0});
        Color32 inWindow;
        // Runs in later frames too and keeps inWindow up to date. It refers to a local variable,
        // which lives long enough because _Exit ends the process inside this lambda.
        Camera::AfterDrawing().Add([&](Camera&) { glReadPixels(100, 50, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &inWindow); });
        Frame::Run(0);
        EXPECT_EQ(inWindow, red);
        EXPECT_EQ(Display::Pixel(100, 50), red);
        Window::Resize(400, 200);
        Frame::Run(0);
        EXPECT_EQ(Screen::Width(), 400);
        EXPECT_GT(Screen::DisplayWidth(), 400) << "the display's size is not the window's";
        EXPECT_GT(Screen::DisplayHeight(), 200);

        EXPECT_TRUE(SDL_IsScreenSaverEnabled()) << "the screen may go dark as the system says";
        Screen::SetSleepTimeout(2);
        // No time passes in the first round, so the screen is kept awake; 3 in the second exceeds
        // the timeout of 2.
        for (bool isOver : {false, true}) {
            Frame::Run(isOver ? 3 : 0);
            Frame::Run(0);
            EXPECT_EQ(SDL_IsScreenSaverEnabled(), isOver);
        }

        // A minimized window is paused, and nothing is drawn into it.
        std::vector<bool> pauses;
        ApplicationPause::Changed().Add([&](bool isPaused) { pauses.push_back(isPaused); });
        // Queues a window event, paints the window green and runs a frame. If inWindow is green
        // afterwards, the callback did run but the frame had left the window alone.
        const auto drawsAfter = [&](Uint8 change) {
            SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = change}};
            SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0);
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            glClearColor(0, 1, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            Frame::Run(0);
            return inWindow != green;
        };
        EXPECT_FALSE(drawsAfter(SDL_WINDOWEVENT_MINIMIZED));
        EXPECT_TRUE(drawsAfter(SDL_WINDOWEVENT_MAXIMIZED));
        EXPECT_EQ(pauses, (std::vector{true, false}));

        // The system's accelerometer: at rest on its back, and a moment later.
        StartInput();
        // The reading is divided by standard gravity and its sign turned, which gives -1.
        // Timestamps count milliseconds: 5250 - 5000 makes 0.25 seconds, while the first event has
        // none before it and gets 0.
        for (bool isFirst : {true, false}) {
            SDL_Event event{.sensor = {.type = SDL_SENSORUPDATE, .data = {0, 0, SDL_STANDARD_GRAVITY}}};
            event.sensor.timestamp = isFirst ? 5000 : 5250;
            SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0);
            Frame::Run(0);
            ASSERT_EQ(Input::AccelerationEvents().size(), 1u);
            EXPECT_EQ(Input::Acceleration(), (Vector3{0, 0, -1}));
            EXPECT_EQ(Input::AccelerationEvents()[0].deltaTime, isFirst ? 0 : 0.25f);
        }
        Window::Close();
        // Failed expectations in the child do not reach the parent by themselves, so the exit code
        // carries them.
        std::_Exit(HasFailure());   // no search for leaks: the driver has some
    };
    EXPECT_EXIT(drawInWindow(), testing::ExitedWithCode(0), "");
}

TEST_F(RenderTest, AnAddressGoesToTheDesktopsOpenerWithNothingElse)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    auto open = [] {
        const TemporaryFolder folder;
        Window::Open("test", 320, 180);
        // Now only the empty folder is searched for programs, so no opener is found and the
        // warning must come.
        setenv("PATH", folder.Path().c_str(), true);
        std::string warning;
        Log::Received().Add([&](const std::string& text, const std::string&, LogKind) { warning = text; });
        OpenUrl("https://example.com");
        EXPECT_TRUE(warning.starts_with("opening https://example.com failed")) << warning;

        dup2(2, 77);
        // Reports the number of arguments and the first one, but only if descriptor 77, opened
        // above, was not inherited. A shell on the way would have acted on the blank, the
        // semicolon and the brackets. PATH holds nothing else, so the script gets by with an
        // absolute interpreter and what the shell has built in.
        folder.Write("xdg-open", "#!/bin/sh\n[ -e /proc/$$/fd/77 ] || echo \"$# $1\" > \"$0.told\"\n");
        chmod((folder / "xdg-open").c_str(), 0700);
        OpenUrl("https://example.com/?a b;$(c)");
        // Waits until no child is left, so that the report is complete before it is read.
        while (wait(nullptr) > 0) {}
        EXPECT_EQ(folder.Read("xdg-open.told"), "1 https://example.com/?a b;$(c)\n");
    };
    // open() returns before _Exit is called, so its TemporaryFolder is still destructed; _Exit
    // runs no destructors.
    EXPECT_EXIT((open(), std::_Exit(HasFailure())), testing::ExitedWithCode(0), "");
}

}   // namespace
}   // namespace engine
