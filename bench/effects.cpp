// The effect pool, 20,000 particles, and the loading of 5,000 skills.

#include "allocations.h"
#include "draw_calls.h"

#include "effects/effects.h"
#include "effects/pool/fx_cache_man.h"
#include "engine/assets/bundle_writer.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/xml.h"
#include "engine/particles/particle_renderer.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "foundation/foundation.h"
#include "resources/afile_wrapper.h"
#include "resources/packaged/ec_asset_bundle_header.h"
#include "resources/resources.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"
#include "skills/tables/ec_skill_manager.h"

#include <filesystem>
#include <unistd.h>

namespace effects {
namespace {

// Measures pooled effects started from Lua, particle systems, and the loading of large skill
// tables. main prepares the script classes and a temporary folder, into which Pool writes an
// effect and SkillTables its XML files. Pool and Particles add their own camera and clear the
// scene when done, while SkillTables works on files alone. The timed parts compare against plain
// loops or bare parsing of the same data, and draw calls are counted by drawing the picture of a
// finished frame.
constexpr float dt = 1.0f / 60;

// The frame must run before the count, which draws the picture that the frame left.
std::size_t DrawCallsOfAFrame()
{
    Frame::Run(dt);
    return bench::DrawCallsOfThePicture();
}

void AddCamera()
{
    GameObject::Create("camera").Add<Camera>().Transform().SetPosition({0, 0, -300});
}

void WriteTemplate(const std::string& folder, const std::string& path)
{
    auto component = [](const char* type, Value::Record fields = {}) {
        return Value::Record{{"class", type}, {"fields", std::move(fields)}};
    };
    // The 2 and the parent 1 below count the objects from one: sparks is the second object and
    // hangs under hit, the first.
    const Value::List root{component("FxLOD", {{"low_gameobject", Value::List{2}}}), component("TrailRenderer")};
    const Value::List part{component("ParticleSystem", {{"rate", 300}}), component("ParticleRenderer")};
    const Value::List objects{Value::Record{{"name", "hit"}, {"components", root}},
                              Value::Record{{"name", "sparks"}, {"parent", 1}, {"components", part}}};
    const PlainAsset asset{"hit", "Template", {{"objects", objects}}};
    std::string header;
    resources::ECAssetBundleHeader().Save(header);
    File::Write(folder + "/" + path, header + WriteBundle(path, {&asset, 1}));
}

void Pool(lua_State* L, const std::string& folder)
{
    const std::string path = "a_hit_with_sparks.prefab.z3kext";
    // Must be written before play first runs, as the script requests the effect by this path.
    WriteTemplate(folder, path);
    AddCamera();
    FxCacheMan& pool = FxCacheMan::Instance();
    pool.SetMaxFxCount(1000);
    // The chunk runs once to make place and over, and returns the function that play calls. So the
    // measured frames make no new table or closure in the script.
    const bench::Script play(L,
                             "local place = {x = 1, y = 2, z = 3} local function over() ended = (ended or 0) + 1 end "
                             "return function() for i = 1, 100 do "
                             "local fx = GameUtil.RequestFx('" +
                                 path +
                                 "'):GetComponent('FxOne') "
                                 "fx:SetPosition(place) fx:SetEndLuaCallback(over) fx:Play(0.06) end end");
    auto frames = [&] {
        for (int frame = 0; frame < 60; ++frame) {
            play();
            Frame::Run(dt);
        }
    };
    // Two unmeasured rounds let the pool grow to the number of effects that overlap. An effect
    // plays for 0.06 seconds, a little under four frames, while each frame starts 100 more.
    frames();
    frames();
    bench::ReportAllocations("allocations of 60 frames of 100 pooled effects", frames);

    // They draw while they play.
    play();
    play();
    play();
    // The three calls start 300 effects. In the frame counted next, those of the last two frames
    // are 0.033 and 0.05 seconds old, still under 0.06, which makes 500 in all.
    const auto material = Make<Material>(Shader::Find("Unlit"));
    // The true takes in inactive objects too, so idle instances in the pool get the material as
    // well.
    for (Renderer* renderer : pool.Object().GetAllInChildren<Renderer>(true))
        renderer->SetSharedMaterial(material);
    // Proves that the effects draw while they play. Without this check, a low count for idle ones
    // could just mean that nothing is ever visible.
    if (const std::size_t calls = DrawCallsOfAFrame(); calls < 500)
        throw std::runtime_error("500 effects should show, not " + ToText(calls));
    // Ten frames are 0.17 seconds, well past the 0.06 that an effect plays, so all have ended
    // before the idle counts.
    for (int frame = 0; frame < 10; ++frame)
        Frame::Run(dt);
    bench::ReportCount("draw calls of 500 idle instances", DrawCallsOfAFrame());
    bench::ReportCount("particle steps of 500 idle instances", StepList<ParticleSystem>::Count());
    Scene::Clear();
}

/// One system as arrays, with the same sums.
struct PlainSystem
{
    struct Particle
    {
        Vector3 position, velocity{1, 2, 3};
        // At this rate the age hardly moves from 0.3, so the plain loop has no deaths or births to
        // handle.
        float age = 0.3f, ageing = 1e-6f, birthSize = 1, size = 1;
        Color color = Color::White();
    };

    // Steps all particles and gathers their bounds, then writes four corners for each. The caller
    // must provide room for them, 800 for the 200 particles here.
    void Run(const ParticleSystem& settings, const Viewer& viewer, QuadCorner* corner)
    {
        const Vector3 fall{0, -settings.gravity, 0};
        Vector3 least, most;
        float largest = 0;
        for (Particle& p : particles) {
            p.age += p.ageing * dt;
            // Half a step of gravity is added to the old velocity, which is exact for a constant
            // fall, so the velocity must change after the position. With a speed of 2 up and a
            // gravity of 2, y grows by (2 - 2/120) / 60 = 0.0331.
            p.position += (p.velocity + fall * (dt / 2)) * dt;
            p.velocity += fall * dt;
            p.size = p.birthSize * settings.sizeOverLife.Evaluate(p.age);
            const Vector3& at = p.position;
            least = {std::min(least.x, at.x), std::min(least.y, at.y), std::min(least.z, at.z)};
            most = {std::max(most.x, at.x), std::max(most.y, at.y), std::max(most.z, at.z)};
            largest = std::max(largest, p.size);
        }
        bench::Use(std::tuple(least, most, largest));

        const Matrix toWorld = settings.Transform().LocalToWorld();
        // Half diagonals of a quad of size 1. With right along x and up along y they are (0.5,
        // 0.5) and (0.5, -0.5), so the corners below run from bottom left over top left and top
        // right to bottom right.
        const Vector3 rising = (viewer.right + viewer.up) / 2, falling = (viewer.right - viewer.up) / 2;
        // Adding 0.5 rounds to the nearest: 0.5 becomes 128, and 1 becomes 255. The clamp keeps
        // values outside 0 to 1 from overflowing the byte.
        auto byte = [](float value) { return static_cast<std::uint8_t>(Clamp01(value) * 255 + 0.5f); };
        for (const Particle& p : particles) {
            // Only the center is transformed, as the corners are laid out along the axes of the
            // viewer.
            const Vector3 center = toWorld.TransformPoint(p.position);
            const Color tint = settings.colorOverLife.Evaluate(p.age), &own = p.color;
            const Color32 color{byte(own.r * tint.r), byte(own.g * tint.g), byte(own.b * tint.b), byte(own.a * tint.a)};
            *corner++ = {center - rising * p.size, color, {0, 0}};
            *corner++ = {center - falling * p.size, color, {0, 1}};
            *corner++ = {center + rising * p.size, color, {1, 1}};
            *corner++ = {center + falling * p.size, color, {1, 0}};
        }
    }

    // The same number as maxParticles in Particles, which makes both sides handle 100 * 200
    // particles.
    std::vector<Particle> particles = std::vector<Particle>(200);
};

void Particles()
{
    AddCamera();
    const auto material = Make<Material>(Shader::Find("Unlit"));
    std::vector<ParticleSystem*> systems;
    std::vector<ParticleRenderer*> renderers;
    for (int i = 0; i < 100; ++i) {
        GameObject& object = GameObject::Create("system");
        auto& system = object.Add<ParticleSystem>();
        // 110 births a second with a mean life of 2 seconds would keep 220 alive, above the limit
        // of 200.
        system.rate = 110;   // full at all times, while they die and are born
        system.lifetime = {1.5f, 2.5f};
        system.maxParticles = 200;
        system.gravity = 2;
        system.sizeOverLife = Curve({{0, 0.5f}, {0.2f, 1}, {1, 0}});
        system.colorOverLife = Gradient({{0, {1, 1, 0}}, {0.5f, {1, 0, 0}}, {1, {0, 0, 0, 0}}});
        systems.push_back(&system);
        renderers.push_back(&object.Add<ParticleRenderer>());
        renderers.back()->SetSharedMaterial(material);
    }
    // Runs 5 seconds, twice the longest life, so the systems are full and their ages mixed before
    // the timing.
    for (int frame = 0; frame < 300; ++frame)
        Frame::Run(dt);

    const Viewer viewer;
    // One buffer of 4 * 200 corners serves all the plain systems in turn.
    std::vector<QuadCorner> corners, plainCorners(800);
    std::vector<PlainSystem> plain(100);
    auto ours = [&] {
        Frame::Run(dt);
        for (const ParticleRenderer* renderer : renderers) {
            bench::Use(renderer->Bounds());
            // Clearing keeps the capacity, so after the first rounds the quads need no new memory.
            corners.clear();
            renderer->AddQuads(viewer, corners);
            bench::Use(corners);
        }
    };
    auto baseline = [&] {
        for (std::size_t i = 0; i < plain.size(); ++i) {
            // Uses the settings of the system with the same index, so both sides evaluate the same
            // curves and gradients.
            plain[i].Run(*systems[i], viewer, plainCorners.data());
            bench::Use(plainCorners);
        }
    };
    bench::Report("20,000 particles stepped and made ready to draw", bench::BestTimes(ours, baseline),
                  "a plain loop with the same sums and bytes", {.times = 2});
    bench::ReportAllocations("allocations in 60 such frames", [&] {
        for (int frame = 0; frame < 60; ++frame)
            ours();
    });
    bench::ReportCount("draw calls of their 100 systems", DrawCallsOfAFrame(), 100);
    Scene::Clear();
}

void SkillTables(const std::string& folder)
{
    std::string skillFiles[2], gfx, subObjects;
    for (int i = 1; i <= 5000; ++i) {
        const std::string id = std::to_string(i);
        // Even ids go to the first file and odd ids to the second, 2,500 skills each.
        std::string& text = skillFiles[i % 2];
        text += "<Skill ID='" + id + "' Type='1' Name='Sweep " + id +
                "' Rank='2' CtrlRank='1' Move='1' CastInCtrl='0' MinDistance='0.5' MaxDistance='12.5'>\n";
        // The digit is appended to the id: skill 12 gets the performs 121, 122 and 123. No two
        // skills can share one, as dropping the last digit gives back the skill.
        for (char n : {'1', '2', '3'}) {
            text += "<Perform ID='" + id + n +
                    "' Type='2' PerformType='1' Time='0.35' AnmName='attack' CtrlType1='1' CtrlType2='0' IsGrab='0' "
                    "IsWeak='0' AttackType='12' Att='77' HitGfx='10' HitSfx='11' ShoutOdds='0.3' SkillGfxID1='15' "
                    "SkillGfxID2='0' SkillGfxID3='0' SkillGfxID4='0' SkillSfxID1='21' SkillSfxID2='0' SkillSfxID3='0' "
                    "SkillSfxID4='0' Force='up'/>\n";
        }
        text += "</Skill>\n";
        gfx += "<SkillGfx ID='" + id + "' FilePath='arts/effects/sweep.prefab.z3kext' Time='0.1' RefBone='head' " +
               "Pos_x='0' Pos_y='1.5' Pos_z='1' Rot_x='0' Rot_y='90' Rot_z='0' AsChild='true' AutoPosRot='1'/>\n";
        // Every tenth skill gets a sub-object, 500 in all.
        if (i % 10 == 0)
            subObjects += "<Skill ID='" + id + "'><Perform ID='" + id + "' Type='2' GfxID='3' HitGfx='4'/></Skill>\n";
    }
    Folder::Create(folder + "/configs");
    // Keeps the paths as the files are written, for the baseline to parse them again.
    std::vector<std::string> files;
    for (const auto& [name, text] : {std::pair{"skilldata_1", skillFiles[0]},
                                     {"skilldata_2", skillFiles[1]},
                                     {"skillgfxdata", gfx},
                                     {"subobjectskilldata_1", subObjects}})
        File::Write(files.emplace_back(folder + "/configs/" + name + ".xml"), "<Root>" + text + "</Root>");

    // By name, as any reader of these files must.
    auto convert = [](pugi::xml_node element) {
        for (pugi::xml_attribute listed : element.attributes()) {
            const std::string_view name = listed.name();
            // Searches by name although the loop already holds the attribute, so that the baseline
            // pays for the lookup too.
            const pugi::xml_attribute attribute = element.attribute(listed.name());
            if (name.ends_with("Name") || name == "Force" || name == "FilePath" || name == "RefBone")
                bench::Use(std::string(attribute.value()));
            else if (name == "Time" || name == "ShoutOdds" || name.ends_with("Distance") || name.ends_with("_x") ||
                     name.ends_with("_y") || name.ends_with("_z"))
                bench::Use(attribute.as_float());
            else
                bench::Use(attribute.as_int());
        }
    };
    auto baseline = [&] {
        for (const std::string& file : files) {
            pugi::xml_document document;
            document.load_file(file.c_str());
            // The first child is the Root element. Its records are converted and then their
            // children, of which a SkillGfx has none.
            for (pugi::xml_node record : document.first_child()) {
                convert(record);
                std::for_each(record.begin(), record.end(), convert);
            }
        }
    };
    // Lets each run build a new manager, so no run finds tables already loaded.
    std::optional<skills::ECSkillManager> manager;
    auto ours = [&] {
        // A failed load stops the benchmark, since a quick failure would otherwise pass as a fast
        // time.
        if (!manager.emplace().Init())
            throw std::runtime_error("the tables don't load");
    };
    // The reset is handed over apart from ours, which keeps the release of the tables out of the
    // measured function.
    bench::Report("Init of the tables with 5,000 skills", bench::BestTimes(ours, baseline, 2, [&] { manager.reset(); }),
                  "pugixml parsing and converting the same", {.times = 2});
}

}   // namespace
}   // namespace effects

int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    foundation::DescribeFoundation(r);
    resources::DescribeResources(r);
    effects::DescribeEffects(r);
    lua_State* L = bench::StartScripts();
    r.RegisterTable(L, "GameUtil");
    engine::Time::FollowFrames();

    // The process id gives each running benchmark a folder of its own, which is deleted at the
    // end.
    const std::string folder = std::filesystem::temp_directory_path() / ("bench-effects-" + std::to_string(getpid()));
    engine::Folder::Create(folder);
    engine::AppFolders::Instance().persistent = folder;
    resources::AFileWrapper::af_SetBaseDir(folder);
    effects::Pool(L, folder);
    effects::Particles();
    effects::SkillTables(folder);
    engine::Folder::Delete(folder);
}
