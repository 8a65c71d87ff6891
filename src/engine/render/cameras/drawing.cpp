/*
 * Decides which cameras draw when, and into what. Frame draws into the window, into a texture of
 * the same size if a capture is wanted while the window is hidden, or else only lets the events
 * happen. Picture draws that texture when somebody reads it, at most once until the next frame or
 * a change of size, and the Display functions read through it. DrawCameras can be entered again
 * from a listener, so its state is put back on the way out.
 */
#include "engine/render/cameras/drawing.h"

#include "engine/assets/picture.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/files/file.h"
#include "engine/render/image/image_chain.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/output/window.h"
#include "engine/render/overlays/gizmos.h"
#include "engine/render/overlays/sheet_pass.h"

#include <algorithm>
#include <compare>

namespace engine {

namespace {

/// What cameras without a target draw into now; null while nobody looks.
const DrawTarget* screenTarget = nullptr;

// Never deleted, so it isn't destroyed when the program ends.
AssetRef<RenderTexture>& PictureTexture()
{
    static auto& texture = *new AssetRef<RenderTexture>;
    return texture;
}
bool pictureIsCurrent = false;
bool isRepeating = false;

}   // namespace

void Drawing::Frame()
{
    RenderWorld::TellAll(&DrawEvents::DrawGui);
    // After DrawGui, so the picture counts as out of date before any camera of this frame draws.
    pictureIsCurrent = false;
    if (Gizmos::arePainted)
        Gizmos::Collect();
    RenderWorld::UpdateVisibility();
    DrawTarget window{0, Screen::Width(), Screen::Height()};
    const DrawTarget* target = Window::IsShown() ? &window : nullptr;
    if (!target && ImageChain::IsCaptureWanted()) {
        Graphics::Start();
        target = &(window = TargetOf(PictureOfScreen()));
        // Set before drawing: a listener that asks for the picture then gets it as it is, instead
        // of starting all the cameras again.
        pictureIsCurrent = true;
    }
    DrawCameras(target);
}

void Drawing::DrawCameras(const DrawTarget* screen)
{
    Meanwhile<const DrawTarget*> turn(screenTarget, screen);
    // By handle: cameras may come and go meanwhile.
    static std::vector<Handle<Camera>> spare;
    // Takes the memory out of the static list, so that a call from inside a listener finds an
    // empty one and can't disturb this loop.
    std::vector<Handle<Camera>> cameras = std::move(spare);
    cameras.assign(RenderWorld::Cameras().begin(), RenderWorld::Cameras().end());
    std::sort(cameras.begin(), cameras.end(), [](const Handle<Camera>& a, const Handle<Camera>& b) {
        std::strong_ordering depths = std::strong_order(a->depth, b->depth);   // no number puts it off
        // Equal depths fall back to the id, so the order stays the same from frame to frame.
        return depths != 0 ? depths < 0 : a.InstanceId() < b.InstanceId();
    });
    // The last frame must not shine through where no camera draws.
    if (screen)
        Graphics::ClearLater(screen->framebuffer, screen->Area());
    for (const Handle<Camera>& camera : cameras) {
        // An earlier camera's listeners may have destroyed or disabled this one since the list was
        // made.
        if (!camera || !camera->IsActiveAndEnabled())
            continue;
        // Without a screen even a camera with a texture of its own only has its events.
        RenderTexture* texture = screen ? camera->target.Get() : nullptr;
        if (!texture) {
            CameraPass::Run(*camera, screen);
            // The handle is asked again, as the camera may have been destroyed during its own
            // pass.
            if (Gizmos::arePainted && screen && camera && camera.Get() == Camera::Main())
                Gizmos::Paint(*camera, *screen);
            continue;
        }
        try {
            DrawTarget own = TargetOf(*texture);
            CameraPass::Run(*camera, &own);
        } catch (const std::exception& exception) {
            Graphics::Report(exception.what());   // the other cameras still have their pictures
        }
    }
    if (screen) {
        SheetPass::DrawOverCameras(*screen);
        Graphics::FinishClear(screen->framebuffer);
    }
    cameras.clear();
    spare = std::move(cameras);
}

void Drawing::RenderByHand(Camera& camera, Shader* replacement, std::string_view tag)
{
    if (RenderTexture* texture = camera.target.Get()) {
        Graphics::Start();
        DrawTarget own = TargetOf(*texture);
        CameraPass::Run(camera, &own, replacement, tag);
    } else {
        // Null outside of DrawCameras, and then only the events happen.
        CameraPass::Run(camera, screenTarget, replacement, tag);
    }
}

RenderTexture& Drawing::PictureOfScreen()
{
    AssetRef<RenderTexture>& picture = PictureTexture();
    // At least 1 by 1, also while the screen has no size.
    int width = std::max(Screen::Width(), 1), height = std::max(Screen::Height(), 1);
    if (!picture || picture->Width() != width || picture->Height() != height) {
        picture = Make<RenderTexture>(width, height, 24, RenderFormat::RGB24);
        pictureIsCurrent = false;
    }
    return *picture;
}

RenderTexture& Drawing::Picture()
{
    RenderTexture& picture = PictureOfScreen();
    if (!pictureIsCurrent) {
        Graphics::Start();
        Meanwhile<bool> turn(isRepeating, true);
        // The flag goes up before drawing, which keeps a reader among the listeners from ending up
        // here again without end.
        pictureIsCurrent = true;   // already: who reads the picture while it is drawn gets what is there
        DrawTarget target = TargetOf(picture);
        DrawCameras(&target);
    }
    return picture;
}

bool Drawing::IsRepeating()
{
    return isRepeating;
}

void Drawing::BringUpToDate(const RenderTexture& texture)
{
    const std::vector<Camera*>& cameras = RenderWorld::Cameras();
    bool isDrawnByFrame = std::any_of(cameras.begin(), cameras.end(),
                                      [&](const Camera* camera) { return camera->target.Get() == &texture; });
    // Picture runs all the cameras, so the ones with textures draw as well. With the window shown,
    // the frames do that anyway.
    if (isDrawnByFrame && !Window::IsShown())
        Picture();
}

void Display::Read(Texture2D& into, int x, int y)
{
    Drawing::Picture().Read(into, x, y);
}

Color32 Display::Pixel(int x, int y)
{
    // One pixel that is kept and overwritten by every call.
    static auto& pixel = *new AssetRef<Texture2D>(Make<Texture2D>(1, 1));
    Read(*pixel, x, y);
    return ToColor32(pixel->Pixel(0, 0));
}

void Display::Save(const std::string& file)
{
    // RGB: the alpha that drawing leaves behind says nothing of the picture.
    AssetRef<Texture2D> screen = Make<Texture2D>(Screen::Width(), Screen::Height(), TextureFormat::RGB24);
    Read(*screen);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(screen->Bytes().data());
    File::Write(file, EncodePng({screen->Width(), screen->Height(), 3, {bytes, bytes + screen->Bytes().size()}}));
}

void Display::IdentifyGpu()
{
    try {
        // Starting the graphics is what makes the name known; if that fails, a warning is all that
        // follows.
        if (Device::gpu.empty())
            Graphics::Start();
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("the GPU is not known: ") + error.what());
    }
}

}   // namespace engine
