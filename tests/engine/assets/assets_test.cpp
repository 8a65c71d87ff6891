/*
 * Exercises an asset's way from its source to a live object: packing, opening a bundle, loading,
 * references between assets, sweeping, and the JSON of plain records. Many tests write a bundle in
 * memory, load from it and inspect the result through the small classes described here; others use
 * the packed content folder or run the packer as a process. Those classes, the resource folder and
 * the log listener are set up once and shared by the tests. Background loads and sweeps are
 * brought to their end by running frames. After each test the scene is cleared, and a sweep must
 * leave no asset alive.
 */
#include "engine/assets/asset_library.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/json.h"
#include "engine/assets/picture.h"
#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/assets/text_asset.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/files/file.h"
#include "engine/maths/color.h"
#include "temporary_folder.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <thread>

namespace engine {
namespace {

/// Stands for the textures of the drawing module, as files describe them.
struct TestTexture final : Asset
{
    static void Describe(ClassRecord<TestTexture>& c)
    {
        // Files know this class by another name than the C++ one, so it has to be given. Surface
        // and Painted give none and are found under their own.
        c.Name("Texture2D");
        c.Field("width", &TestTexture::width).Field("height", &TestTexture::height);
        c.Field("format", &TestTexture::format).Field("mipmaps", &TestTexture::mipmaps);
        c.Field("linear", &TestTexture::linear).Field("pixels", &TestTexture::pixels);
    }

    int width = 0;
    int height = 0;
    int format = 0;
    // Both flags start as true while the yard scene's texture is expected to have them false, so
    // fields that were not read would be noticed.
    bool mipmaps = true;
    bool linear = true;
    std::vector<std::uint8_t> pixels;
};

struct Surface final : Asset
{
    static void Describe(ClassRecord<Surface>& c)
    {
        c.Field("color", &Surface::color).Field("weights", &Surface::weights);
        c.Field("texture", &Surface::texture).Field("next", &Surface::next);
    }

    Color color;
    std::vector<float> weights;
    AssetRef<TestTexture> texture;
    // Refers to its own class, which lets the tests build chains and rings of assets.
    AssetRef<Surface> next;
};

// Has no Describe of its own. The suite's set-up describes it as a value, so that it can stand in
// a list inside a component.
struct Spot
{
    Vector2 at;
    Handle<GameObject> target;
};

// The members sawGate and isLoaded are not described, so no file can set them. They record that a
// hook ran and what it found.
struct Painted final : Component
{
    static void Describe(ClassRecord<Painted>& c)
    {
        c.Field("surface", &Painted::surface).Field("original", &Painted::original);
        c.Field("partner", &Painted::partner).Field("spots", &Painted::spots);
        c.Field("coats", &Painted::coats).Field("label", &Painted::label);
        // Stands among an object's fields in a file but is stored once for the class, so its value
        // outlives both the object and the test that loaded it.
        c.StaticField("gloss", &Painted::gloss);
        c.AfterLoad([](Painted& self) { self.isLoaded = true; });
    }
    // In the yard scene this must find the gate, which holds only if the scene's objects already
    // stand when a component is told of its creation.
    void Created() override { sawGate = Scene::Find("gate") != nullptr; }

    AssetRef<Surface> surface;
    AssetRef<Template> original;
    Handle<Painted> partner;
    std::vector<Spot> spots;
    int coats = 0;
    std::string label;
    bool sawGate = false;
    bool isLoaded = false;
    inline static int gloss = 0;
};

class AssetsTest : public testing::Test
{
protected:
    // Runs once for the suite and not before each test. A test that changes the resource folder
    // therefore has to set it back itself.
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        DescribeAssets(Registry::Instance());
        Registry::Instance().Class<Spot>(
            [](ClassRecord<Spot>& c) { c.Value().Field("at", &Spot::at).Field("target", &Spot::target); });
        Registry::Instance().Class<TestTexture>().Class<Surface>().Class<Painted>();
        Resources::SetFolder(CONTENT);
        Log::SetEcho(false);
        Log::Received().Add([](const std::string& text, const std::string&, LogKind) { logged.push_back(text); });
    }
    void SetUp() override { logged.clear(); }
    void TearDown() override
    {
        // The objects go first, because their components hold references that would keep assets
        // through the sweep. The test's own local references are gone by now, since its body has
        // returned.
        Scene::Clear();
        Sweep();
        EXPECT_EQ(AssetLibrary::Count(), 0);
    }

    // Gives the number of assets that the sweep ended. The request is finished in the course of
    // frames, so they are run until it is done.
    static int Sweep()
    {
        Request<int> sweep = AssetLibrary::Sweep();
        while (!sweep.IsDone())
            Frame::Run(0.01);
        return sweep.Result();
    }
    template <class T>
    static T Wait(const Request<T>& request)
    {
        // Yields so that a loading thread gets its turn, then runs a frame so that the engine can
        // take up what was loaded. There is no time limit: a request that stays undone keeps the
        // test here.
        while (!request.IsDone()) {
            std::this_thread::yield();
            Frame::Run(0.01);
        }
        return request.Result();
    }

    // Static because the listener is added once and outlives the fixture object of a single test.
    // SetUp empties it, so a test sees only its own messages.
    inline static std::vector<std::string> logged;
};

PlainAsset PlainSurface(std::string name, Value::Record fields = {})
{
    return {std::move(name), "Surface", std::move(fields)};
}

// A reference as a bundle stores it, by names alone. It becomes a pointer when the asset that
// holds it is loaded.
Value Reference(const char* bundle, const char* asset)
{
    return Value::Record{{"bundle", bundle}, {"asset", asset}};
}

TEST_F(AssetsTest, ReadableSourcesBecomeASceneThatStandsWithAllItsReferences)
{
    GameObject::Create("old");
    GameObject::Create("kept").KeepOverSceneLoads();
    // A failed load must leave the current scene alone; only the successful one below may remove
    // `old`. The single log line belongs to the failure, so a scene that loads well logs nothing.
    EXPECT_FALSE(LoadScene("nowhere"));
    EXPECT_TRUE(Scene::Find("old"));
    ASSERT_TRUE(LoadScene("yard"));
    EXPECT_EQ(logged, std::vector<std::string>{"there is no scene nowhere"});
    EXPECT_FALSE(Scene::Find("old"));
    EXPECT_TRUE(Scene::Find("kept"));

    GameObject* guard = Scene::FindWithTag("Instance");
    ASSERT_TRUE(guard);
    EXPECT_EQ(guard->Layer(), 11);
    EXPECT_EQ(guard->Position(), (Vector3{1, 0, 2}));
    EXPECT_EQ(guard->Transform().Forward(), Vector3::Right());
    auto& painted = *guard->Get<Painted>();
    EXPECT_TRUE(painted.sawGate);
    EXPECT_EQ(Painted::gloss, 7);
    ASSERT_TRUE(painted.partner);
    EXPECT_EQ(painted.partner->Object().Name(), "lamp");
    EXPECT_FALSE(painted.partner->IsEnabled());
    ASSERT_EQ(painted.spots.size(), 1u);
    EXPECT_EQ(painted.spots[0].at, (Vector2{3, 4}));
    EXPECT_EQ(painted.spots[0].target->Name(), "gate");
    EXPECT_FALSE(painted.spots[0].target->Transform().Child(0)->Object().IsActive());

    // The copy's root is put at z = 5 and its partner is found at z = 5 too. The handle thus leads
    // to the object that was copied along, not to the one in the template.
    GameObject& hero = Instantiate(*painted.original->Root(), {0, 0, 5}, {});
    EXPECT_EQ(hero.Get<Painted>()->partner->Object().Position(), (Vector3{0.5f, 1, 5}));
    Surface* surface = painted.surface.Get();
    // Objects are copied but assets are shared, so the copy has the very same surface.
    EXPECT_EQ(hero.Get<Painted>()->surface.Get(), surface);
    EXPECT_EQ(surface->color, Color(1, 0.5f, 0, 1));
    EXPECT_EQ(surface->weights, (std::vector{0.25f, 1.0f, 4.0f}));
    const TestTexture& texture = *surface->texture;
    EXPECT_EQ(texture.Name(), "corners");
    EXPECT_TRUE(texture.width == 2 && texture.height == 2 && texture.format == 4 && !texture.mipmaps &&
                !texture.linear);
    // Two by two pixels of four bytes each make the sixteen bytes, with the lower row first.
    EXPECT_THAT(texture.pixels,
                testing::ElementsAre(0, 0, 255, 255, 255, 255, 255, 255, 255, 0, 0, 255, 0, 255, 0, 128));

    // The scene's objects hold the assets; when they are gone the next sweep finds all of them.
    EXPECT_EQ(Sweep(), 0);
    Scene::Clear();
    // These are the surface, the texture it refers to and the template. `surface` and `texture`
    // above are a plain pointer and a plain reference, which keep nothing alive, and must not be
    // used after this.
    EXPECT_EQ(Sweep(), 3);
}

TEST_F(AssetsTest, BuiltInResourcesAreFoundWithoutCaseAndEnding)
{
    AssetRef<TextAsset> text = Resources::Load<TextAsset>("Launcher/stringtable");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->text, "<table>开始</table>\n");
    // Another spelling of the same path must give the same object, not a second copy. An unknown
    // path and a wrong class both give an empty reference.
    EXPECT_EQ(Resources::Load("launcher/StringTable.xml"), text);
    EXPECT_FALSE(Resources::Load("launcher/other"));
    EXPECT_FALSE(Resources::Load<Template>("launcher/stringtable"));
}

TEST_F(AssetsTest, ABundleMakesEachAssetOnceUntilItIsClosed)
{
    // The order is deliberately not alphabetical: AssetNames must give the names as they were
    // written.
    std::vector<PlainAsset> assets{PlainSurface("b"), PlainSurface("a", {{"next", Reference("", "b")}})};
    auto open = [&] { return Bundle::FromBytes(WriteBundle("two", assets)); };
    std::shared_ptr<Bundle> bundle = open();
    EXPECT_EQ(bundle->AssetNames(), (std::vector<std::string>{"b", "a"}));
    AssetRef<Surface> a = static_cast<Surface*>(bundle->Load("a").Get());
    EXPECT_EQ(a->next, bundle->Load("b"));
    // The asset already exists, so the background load has to hand out that object as well.
    EXPECT_EQ(Wait(bundle->LoadAsync("a")), a);
    EXPECT_FALSE(bundle->Load("c"));
    // Closing ends the bundle's names and loads but not the assets already made: `a` is still
    // held, and it holds `b`. Opening the same bytes again gives a new bundle, which makes an
    // object of its own.
    bundle->Close();
    EXPECT_FALSE(bundle->Load("a"));
    EXPECT_TRUE(bundle->AssetNames().empty());
    EXPECT_EQ(a->next->Name(), "b");
    EXPECT_NE(open()->Load("a"), a);
}

TEST_F(AssetsTest, ReferencesLeadToTheBundlesThatAreOpenWhenTheAssetIsLoaded)
{
    std::vector<PlainAsset> near{
        PlainSurface("near", {{"next", Reference("far", "end")}, {"color", Value::List{1, 1, 1}}})};
    std::vector<PlainAsset> far{PlainSurface("end", {{"next", Reference("near", "near")}})};
    std::shared_ptr<Bundle> first = Bundle::FromBytes(WriteBundle("near", near));
    {
        // The bundle `far` is not open yet, so the reference stays empty, while the asset itself
        // loads. The color list has three numbers, and the fourth component becomes 0.
        AssetRef<Asset> alone = first->Load("near");
        EXPECT_FALSE(static_cast<Surface&>(*alone).next);
        EXPECT_EQ(static_cast<Surface&>(*alone).color, Color(1, 1, 1, 0));
    }
    // The asset made with the empty reference has to be gone before the next load. Otherwise the
    // bundle would hand out that same object, and the reference would not be looked up again.
    Sweep();

    const TemporaryFolder folder;
    const std::string path = folder / "far.asset";
    File::Write(path, WriteBundle("far", far));
    std::shared_ptr<Bundle> second = Bundle::FromFile(path);
    AssetRef<Asset> asset = Wait(first->LoadAsync("near"));
    auto& both = static_cast<Surface&>(*asset);
    ASSERT_TRUE(both.next);
    // The two assets now form a ring across two bundles: near refers to end, and end refers back
    // to near.
    EXPECT_EQ(both.next->next, &both);

    Handle<Asset> end = both.next.Get();
    EXPECT_EQ(Sweep(), 0);
    asset = nullptr;
    // Nothing outside the ring refers to it any more, so both go although each still refers to the
    // other. Counting references alone would keep them. `end` is a handle, which does not hold its
    // asset and turns empty with it.
    EXPECT_EQ(Sweep(), 2);
    EXPECT_FALSE(end);
}

TEST_F(AssetsTest, BuiltInResourcesHoldNoDescriptors)
{
    const TemporaryFolder folder;
    std::vector<PlainAsset> assets{PlainSurface("stone")};
    Folder::Create(folder / "resources");
    File::Write(folder / "resources/stone.asset", WriteBundle("stone", assets));
    // Counts the entries of the process's descriptor folder. The iterator has that folder open
    // itself, but it does so in both counts, so the comparison stays fair.
    auto descriptors = [] { return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd")); };
    const auto before = descriptors();
    Resources::SetFolder(folder / "resources");
    EXPECT_TRUE(Resources::Load("stone"));
    // The reference returned by the load above ended with its statement, so the sweep takes the
    // asset and the next load has to make it anew.
    EXPECT_EQ(Sweep(), 1);
    EXPECT_TRUE(Resources::Load("stone"));
    EXPECT_EQ(descriptors(), before);
    // The folder is shared by the suite. The checks above are EXPECT and not ASSERT, so a failing
    // one does not skip this line.
    Resources::SetFolder(CONTENT);
}

TEST_F(AssetsTest, ASweepEndsTemplatesThatReferToThemselves)
{
    // The template's only object has a component that refers to the template, so the asset holds
    // itself through its own objects.
    Value::Record component{{"class", "Painted"}, {"fields", Value::Record{{"original", Reference("", "self")}}}};
    Value::Record object{{"name", "o"}, {"components", Value::List{component}}};
    std::vector<PlainAsset> assets{{"self", "Template", {{"objects", Value::List{object}}}}};
    std::shared_ptr<Bundle> bundle = Bundle::FromBytes(WriteBundle("self", assets));
    AssetRef<Asset> self = bundle->Load("self");
    GameObject* root = static_cast<Template&>(*self).Root();
    EXPECT_EQ(root->Get<Painted>()->original, self);
    GameObject& copy = Instantiate(*root);
    // The copy in the scene took over the reference, and it alone keeps the template now. Once the
    // copy is destroyed, only the ring is left and the sweep ends it.
    self = nullptr;
    EXPECT_EQ(Sweep(), 0) << "the copy still refers to it";
    DestroyNow(&copy);
    EXPECT_EQ(Sweep(), 1);
}

TEST_F(AssetsTest, ATemplateTellsWhichValuesItCannotTake)
{
    // The first three must be refused: a text for a number, a number for a text, and a name that
    // is no field. The last two are taken without complaint: `true` becomes 1 in a whole number,
    // and an empty value is accepted for a list.
    Value::Record fields{{"coats", "many"}, {"label", 5}, {"colour", 1}, {"gloss", true}, {"spots", Value()}};
    Value::Record component{{"class", "Painted"}, {"fields", fields}};
    Value::Record object{{"name", "wall"}, {"components", Value::List{component}}};
    std::vector<PlainAsset> assets{{"odd", "Template", {{"objects", Value::List{object}}}}};
    AssetRef<Asset> odd = Bundle::FromBytes(WriteBundle("odd", assets))->Load("odd");
    // All complaints about one component come in a single message, in the order of its fields. The
    // load still succeeds and AfterLoad still runs.
    EXPECT_THAT(logged, testing::ElementsAre("template odd: wall: Painted: there is no field coats of that kind, "
                                             "label of that kind, colour"));
    EXPECT_EQ(Painted::gloss, 1);
    EXPECT_TRUE(static_cast<Template&>(*odd).Root()->Get<Painted>()->isLoaded);
}

TEST_F(AssetsTest, NoDamageOfAFileDoesHarm)
{
    std::string good = File::ReadAll(CONTENT "/scenes/yard.asset");
    // Guards the loops below, which would prove little on a tiny file and nothing at all on an
    // empty one.
    ASSERT_GT(good.size(), 300u);
    // Gives 1 if the bundle opens and 0 if not. It also loads every asset by name, so that damage
    // which opening does not notice reaches the code that reads the assets.
    auto load = [](std::string_view content) {
        std::shared_ptr<Bundle> bundle = Bundle::FromBytes(std::string(content));
        if (!bundle)
            return 0;
        for (const std::string& name : bundle->AssetNames())
            bundle->Load(name);
        return 1;
    };
    EXPECT_EQ(load(good), 1);
    for (std::size_t size = 0; size < good.size(); ++size)
        EXPECT_EQ(load(std::string_view(good).substr(0, size)), 0) << size;
    // The result is ignored on purpose: a changed byte may still leave a readable file, and the
    // new value may equal the old one. Only a crash or a hang would fail here.
    for (std::size_t place = 0; place < good.size(); ++place) {
        for (int value : {0, 1, 11, 0x7f, 0x80, 0xff}) {
            std::string bad = good;
            bad[place] = static_cast<char>(value);
            load(bad);
        }
    }

    // Objects that name one another as parents by number, far more of them than the 200 in the
    // message. The load has to give up with a message instead of following the whole chain.
    Value::List chain;
    for (int i = 0; i < 100000; ++i)
        chain.push_back(Value::Record{{"parent", i}});
    std::vector<PlainAsset> deep{{"deep", "Template", {{"objects", chain}}}};
    EXPECT_FALSE(Bundle::FromBytes(WriteBundle("x", deep))->Load("deep"));
    EXPECT_THAT(logged.back(), testing::HasSubstr("more than 200 objects"));

    EXPECT_FALSE(Bundle::FromFile(CONTENT "/launcher/StringTable.xml"));
    EXPECT_FALSE(Bundle::FromFile("/nowhere"));
    EXPECT_FALSE(Wait(Bundle::FromBytesAsync("")));
    EXPECT_THAT(logged.back(), testing::HasSubstr("12 bytes expected at 0, the file has 0"));
}

TEST_F(AssetsTest, PicturesKeepTheirRowsFromTheBottom)
{
    // One pixel wide and two high with three bytes each, so 1, 2, 3 is the lower row and 250, 251,
    // 252 the upper.
    Picture picture{1, 2, 3, {1, 2, 3, 250, 251, 252}};
    std::string png = EncodePng(picture);
    std::optional<Picture> back = DecodePicture(png);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->bytesPerPixel, 3);
    EXPECT_EQ(back->pixels, picture.pixels);
    EXPECT_FALSE(DecodePicture(png.substr(0, png.size() / 2)));

    // One transparent colour, the first pixel's, is a chunk of its own between the header and the pixels.
    using namespace std::string_literals;
    // The place 33 is the 8 bytes of the PNG signature plus the header chunk: 4 for its length, 4
    // for its type, 13 of data and 4 of checksum. The inserted chunk needs a matching checksum
    // too, its last four bytes, so changing the colour means computing them again. The `s` suffix
    // keeps the zero bytes in the string.
    png.insert(33, "\0\0\0\x06tRNS\0\x01\0\x02\0\x03\xc9\x4b\xab\xf5"s);
    back = DecodePicture(png);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->bytesPerPixel, 4);
    EXPECT_THAT(back->pixels, testing::ElementsAre(1, 2, 3, 0, 250, 251, 252, 255));
}

// Gives an empty text if the packer ends with status 0, whatever it printed, and otherwise its
// output and errors together. The arguments pass through a shell, so a path with spaces needs
// quotes.
std::string RunPack(const std::string& arguments)
{
    std::string said;
    FILE* pack = popen((PACK " " + arguments + " 2>&1").c_str(), "r");
    // The character is an int so that EOF differs from every byte. Reading to the end before
    // pclose keeps the packer from blocking on a full pipe.
    for (int c = 0; (c = std::fgetc(pack)) != EOF;)
        said += static_cast<char>(c);
    return pclose(pack) == 0 ? "" : said;
}

TEST_F(AssetsTest, ThePackerTellsWhatIsWrongWithASource)
{
    const TemporaryFolder folder;
    auto pack = [&](std::string_view source) {
        // Each call overwrites the same source, so an error of one case cannot show up in the
        // next.
        folder.Write("in/Wall.json", source);
        return RunPack("assets " + folder / "in" + " " + folder / "out");
    };
    // An asset may refer to itself.
    EXPECT_EQ(pack(R"({"class": "Surface", "next": {"asset": "Wall.json"}})"), "");
    for (auto [source, expected] : {
             // The first pair names its type, from which the type of the list is deduced. The
             // source has 19 characters, so the missing brace is reported at column 20, just past
             // its end.
             std::pair{R"({"class": "Surface")", "Wall.json: JSON: parse error at line 1, column 20"},
             {R"({"color": 1})", "Wall.json: class: a text was expected"},
             {R"({"class": "Surface", "next": {"asset": "Roof.json"}})", "there is no asset Roof.json"},
             {R"({"objects": [{"name": "a", "colour": 1}]})", "/a: an object has no \"colour\""},
             {R"({"objects": [{"name": "a", "children": [{"name": 1}]}]})", "/a/: name: a text was expected"},
             {R"({"objects": [{"name": "a", "components": [{"class": "C", "to": {"object": "/b"}}]}]})",
              "there is no object /b"},
         })
        EXPECT_THAT(pack(source), testing::HasSubstr(expected));
}

TEST_F(AssetsTest, ThePackerTakesEndingsInCapitals)
{
    const TemporaryFolder folder;
    folder.Write("in/HUD.ATLAS/FRAME.PNG", EncodePng({1, 1, 3, {1, 2, 3}}));
    folder.Write("in/HUD.ATLAS/FRAME.PNG.JSON", R"({"border": [1, 1, 1, 1]})");
    folder.Write("in/WALL.JSON", R"({"class": "Surface", "sprite": {"asset": "HUD.ATLAS/FRAME.PNG"}})");
    folder.Write("in/yard.json", R"({"class": "Yard", "wall": {"asset": "WALL.JSON"}})");
    ASSERT_EQ(RunPack("assets " + folder / "in" + " " + folder / "out"), "");
    // The output names are in lower case, and a JSON source loses its ending while a picture keeps
    // it. FRAME.PNG.JSON gives no file of its own: its settings go into the picture's asset, where
    // the last check finds them.
    EXPECT_THAT(Folder::Files(folder / "out", true),
                testing::UnorderedElementsAre(folder / "out/hud.atlas.asset", folder / "out/hud.atlas.png.asset",
                                              folder / "out/hud.atlas/frame.png.asset", folder / "out/wall.asset",
                                              folder / "out/yard.asset"));
    EXPECT_THAT(File::ReadAll(folder / "out/hud.atlas/frame.png.asset"), testing::HasSubstr("border"));
}

TEST_F(AssetsTest, ThePackerWritesPackages)
{
    const TemporaryFolder folder;
    const std::string package = folder / "package.png";
    EXPECT_EQ(RunPack("empty " + package), "");
    auto emptySize = File::Size(package);
    EXPECT_EQ(RunPack("package '" CONTENT "' " + package), "");
    // A loose bound: the package has to grow by more than half the size of one scene file, which
    // shows that the content went in without fixing how it is stored.
    EXPECT_GT(File::Size(package), emptySize + File::Size(CONTENT "/scenes/yard.asset") / 2);
    EXPECT_NE(RunPack("package /nowhere " + package), "");
    // The command is misspelled on purpose, since an unknown one has to be refused with a message.
    EXPECT_NE(RunPack("pakcage " CONTENT " " + package), "");
}

// --- JSON of plain records

struct Range
{
    // A default other than zero shows whether a field that the JSON leaves out keeps its value.
    float from = 0.1f;
    int kind = 0;
};

struct Act
{
    float triggerTime = 0;
};

struct SparkAct : Act
{
    std::string name = "x";
    bool sync = true;
    std::vector<Range> ranges;
    Vector3 offset{1, 2, 3};
    Color color;
    double exact = 1;
    std::string mirror;   // of `name`, kept by the hooks
};

TEST_F(AssetsTest, RecordsGoToJsonAndBack)
{
    Registry::Instance()
        .Class<Range>([](ClassRecord<Range>& c) {
            c.Value().Field("from", &Range::from).Field("kind", &Range::kind);
            // The hooks mirror each other: a kind of 50 in memory is written as 5, and reading 5
            // gives 50 again.
            c.AfterLoad([](Range& r) { r.kind *= 10; }).BeforeStore([](Range& r) { r.kind /= 10; });
        })
        .Class<Act>([](ClassRecord<Act>& c) { c.Field("TriggerTime", &Act::triggerTime); })
        .Class<SparkAct>([](ClassRecord<SparkAct>& c) {
            // The parent's fields come before the class's own, which is why TriggerTime leads the
            // text below. `mirror` is not described and never reaches the JSON.
            c.Parent<Act>().Field("Name", &SparkAct::name).Field("Sync", &SparkAct::sync);
            c.Field("Ranges", &SparkAct::ranges).Field("Offset", &SparkAct::offset).Field("Color", &SparkAct::color);
            c.Field("Exact", &SparkAct::exact);
            c.BeforeStore([](SparkAct& a) { a.mirror = a.name; });
        });

    SparkAct act;
    act.name = "say \"开\"\n";
    act.ranges = {{0.2f, 50}, {3e7f, 200100010}, {}};
    act.color = {1, 0.5f, 0};
    // The same number as the first range's `from`, but held in a double. A float is written with
    // the digits a float needs, 0.2, and a double with its own, 0.20000000298023224.
    act.exact = 0.2f;
    std::string text = RecordToJson(act);
    EXPECT_EQ(text, R"({"TriggerTime":0,"Name":"say \"开\"\n","Sync":true,"Ranges":[{"from":0.2,"kind":5},)"
                    R"({"from":30000000,"kind":20010001},{"from":0.1,"kind":0}],"Offset":{"x":1,"y":2,"z":3},)"
                    R"("Color":{"r":1,"g":0.5,"b":0,"a":1},"Exact":0.20000000298023224})");
    // The hook ran on `act` itself and not on a copy.
    EXPECT_EQ(act.mirror, act.name);
    EXPECT_EQ(RecordToJson(*std::make_unique<SparkAct>(RecordFromJson<SparkAct>(text))), text);

    const Value::List mixed{ObjectRef::Shared(ClassOf<Act>(), std::make_shared<Act>()), 0.123456789};
    EXPECT_EQ(WriteJson(mixed), R"([{"TriggerTime":0},0.123456789])");

    // Unknown names are skipped and the order is free. What the text leaves out keeps its default,
    // also inside a list element, and AfterLoad turns the kind of 7 into 70.
    auto partial = RecordFromJson<SparkAct>(R"( {"Unknown": [{}], "Ranges": [{"kind": 7}], "TriggerTime": 2.5} )");
    EXPECT_EQ(partial.triggerTime, 2.5f);
    EXPECT_EQ(partial.name, "x");
    ASSERT_EQ(partial.ranges.size(), 1u);
    EXPECT_EQ(partial.ranges[0].from, 0.1f);
    EXPECT_EQ(partial.ranges[0].kind, 70);
    for (std::string bad : {"", "[]", "{\"Name\":\"x\"", "{'Name':1}", "{} x"})
        EXPECT_THROW(RecordFromJson<SparkAct>(bad), std::invalid_argument) << bad;
    // Nesting this deep has to end in an exception and not in an exhausted stack.
    EXPECT_THROW(ParseJson(std::string(100000, '[')), std::invalid_argument);
}

}   // namespace
}   // namespace engine
