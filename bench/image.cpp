// Image effects at 1280 x 720, in processor time of all threads, beside one copy of the picture by a shader.

#include "allocations.h"
#include "effects/effects.h"
#include "effects/image/atmosphere/depth_fog.h"
#include "effects/image/blur/radial_blur.h"
#include "effects/image/color/mobile_bloom.h"
#include "effects/image/color/vignette.h"
#include "effects/image/grading/color_effect.h"
#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "script/engine/engine_classes.h"

#include <ctime>
#include <dlfcn.h>

namespace {
int blits = 0;
}

/// Counts the calls on their way to the driver; only blits draw this way.
extern "C" void glDrawArrays(GLenum mode, GLint first, GLsizei count)
{
    // The function here hides the driver's, so the next definition in load order is looked up,
    // once; a plain call would come back to this function.
    static auto* draw = reinterpret_cast<PFNGLDRAWARRAYSPROC>(dlsym(RTLD_NEXT, "glDrawArrays"));
    ++blits;
    draw(mode, first, count);
}

namespace effects {
namespace {

constexpr int width = 1280, height = 720;

// std::clock counts the processor time of the whole process. glFinish comes before the second
// reading, or work that is still queued would be missed.
template <class Work>
double ProcessorSeconds(Work work)
{
    const std::clock_t start = std::clock();
    work();
    glFinish();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

void ReportStep(const std::string& what, ImageEffect& effect, double limit)
{
    const BorrowedTexture source(width, height), destination(width, height);
    // Gives the source defined content before the steps read it.
    Blit(*Make<Texture2D>(1, 1), source);
    bench::Times times;
    // The two take turns, so that a slow spell of the machine hits both, and the smallest of 40
    // times counts, as disturbances only add.
    for (int turn = 0; turn < 40; ++turn) {
        times.ours = std::min(times.ours, ProcessorSeconds([&] { effect.ImageStep(*source, destination); }));
        times.baseline = std::min(times.baseline, ProcessorSeconds([&] { Blit(*source, destination); }));
    }
    bench::Report(what, times, "a copy with one bilinear sample", {.times = limit});
}

/// Draws a frame, and returns its blits and the textures that there are then.
std::pair<double, double> DrawFrame()
{
    // The counter is shared by the whole program, so each frame starts it from zero.
    blits = 0;
    Frame::Run(0);
    Display::Pixel(0, 0);
    return {blits, EngineObject::Count(ClassOf<RenderTexture>())};
}

void Run()
{
    using bench::Unit;
    script::DescribeEngine(script::ScriptRegistry::Instance());
    DescribeEffects(script::ScriptRegistry::Instance());
    Screen::Resize(width, height);
    GameObject& eye = GameObject::Create("eye");
    eye.Add<Camera>().highRange = false;
    // The frame without effects, against which the counts with disabled ones are held.
    const auto [plainBlits, plainTextures] = DrawFrame();

    eye.Add<DepthFog>();
    auto& bloom = eye.Add<ImageEffectBloom>();
    auto& blur = eye.Add<ImageEffectRadialBlur>();
    auto& grading = eye.Add<TessaryColorEffect>();
    auto& vignette = eye.Add<Vignette>();
    grading.SetEnabled(false);
    const double workingTables = 2;   // of the grading, not on the graphics side before they are used
    const auto [offBlits, offTextures] = DrawFrame();
    bench::Report("disabled image effects: more draw calls", {.ours = offBlits - plainBlits}, "", {}, Unit::Pieces);
    bench::Report("disabled image effects: more textures", {.ours = offTextures - workingTables - plainTextures}, "",
                  {}, Unit::Pieces);

    for (Component* component : eye.Components())
        component->SetEnabled(true);
    bloom.EnableBloom = true;
    blur.PlayRadialBlurExr(1000, 0.1f, 0.1f);
    grading.IsBloom = false;
    grading.LutTexture = Make<Texture2D>(1024, 32);
    vignette.PlayVignette(Color::Black());
    vignette.Darkness = 30;
    // The first frame may make textures that the effects keep. The second is the one measured, and
    // more textures after it than before would mean that they pile up from frame to frame.
    const double firstTextures = DrawFrame().second;
    const auto [fiveBlits, fiveTextures] = DrawFrame();
    bench::Report("five image effects: blits", {.ours = fiveBlits}, "", {.amount = 8}, Unit::Pieces);
    bench::Report("five image effects: new textures", {.ours = fiveTextures - firstTextures}, "", {}, Unit::Pieces);
    const BorrowedTexture target(width, height);
    Camera& camera = *eye.Get<Camera>();
    camera.target = target.Get();
    // Two renders go first, so that what is set up once does not count as an allocation of a
    // render.
    camera.Render();
    camera.Render();
    bench::ReportAllocations("five image effects: allocations", [&] { camera.Render(); });

    // The steps run with the settings made above, so these calls must stay behind them.
    ReportStep("vignette", vignette, 1.5);
    ReportStep("radial blur", blur, 3);
    ReportStep("grading by a table", grading, 3.5);
    ReportStep("mobile bloom", bloom, 4);
}

}   // namespace
}   // namespace effects

int main()
{
    effects::Run();
}
