/*
 * Copies a camera's picture into a small texture that outlives the frame, for other things to
 * show. Both effects work by request: a script reads `tempRtLowB`, which sets a flag, and a later
 * Capture fills the texture and clears the flag. The texture is borrowed at the first capture and
 * reused after that. ImageEffectUIBlur blurs its copy in two passes, while ImageGrab makes a plain
 * one and publishes it to the shaders.
 */
#include "effects/image/blur/captures.h"

#include "engine/core/scene/scene.h"
#include "script/unstarted_job.h"

namespace effects {

namespace {

constexpr const char* grabbedTexture = "_MYGrabTextures";

/// Not a BorrowedTexture: a panel may go on showing it after the effect has ended.
AssetRef<RenderTexture> BorrowCapture(const Texture& source, int divisor)
{
    // At least 1 pixel each way: a source 5 wide gives 0 when divided by 8.
    return RenderTexture::Borrow(std::max(source.Width() / divisor, 1), std::max(source.Height() / divisor, 1));
}

}   // namespace

void ImageEffectUIBlur::Describe(ClassRecord<ImageEffectUIBlur>& c)
{
    using Self = ImageEffectUIBlur;
    DescribeGameEffect(c);
    c.Field("EnableUIBlur", &Self::EnableUIBlur);
    c.Field("isOpen", &Self::isOpen).Hidden();
    c.Field("cam", &Self::cam).Hidden();
    c.Computed(
        "TempRtLowB", [](Self& self) { return self.TempRtLowB; },
        [](Self& self, RenderTexture* texture) { self.TempRtLowB = texture; });
    // Differs from the property above only in its first letter, but reading this one has an
    // effect: it requests a capture. Assigning nil cancels the request, and other values are
    // ignored.
    c.Computed("tempRtLowB", &Self::RequestCapture, [](Self& self, Arguments& in, Results&) {
        if (in.Kind(2) == ValueKind::Nil)
            self.CancelCapture();
    });
    c.Method("SetGray", &Self::SetGray);
    c.Method("SetCamera", &Self::SetCamera);
    c.Static("DelayToInvokeDo", &script::DelayToInvokeDo);
}

void ImageEffectUIBlur::Start()
{
    // A request may come before the start, and switching off here would lose it.
    if (m_wasRequested)
        return;
    EnableUIBlur = false;
    SetEnabled(false);
}

void ImageEffectUIBlur::Quitting()
{
    if (!m_material.Made())
        return;
    m_material.Drop();
    RenderTexture::GiveBack(std::move(TempRtLowB));
}

RenderTexture* ImageEffectUIBlur::RequestCapture()
{
    SetEnabled(true);
    EnableUIBlur = isOpen = m_wasRequested = true;
    // After the first capture this is the same texture again, with the previous picture in it
    // until Capture runs.
    return TempRtLowB.Get();
}

void ImageEffectUIBlur::SetGray(bool gray)
{
    if (Material* material = m_material.Get())
        material->SetKeyword("ENABLE_Luminance", gray);
}

void ImageEffectUIBlur::Capture(RenderTexture& source)
{
    // Happens even without a request, because WantsCapture stays true while there is no texture.
    if (!TempRtLowB)
        TempRtLowB = BorrowCapture(source, 2);
    // Leaving without a material keeps EnableUIBlur set, so the request stands until the blur can
    // be drawn.
    Material* material = EnableUIBlur ? m_material.Get() : nullptr;
    if (!material)
        return;
    const BorrowedTexture across(source, 2);
    Blit(source, across, material, 0);
    Blit(*across, *TempRtLowB, material, 1);
    EnableUIBlur = false;
}

void ImageGrab::Describe(ClassRecord<ImageGrab>& c)
{
    c.Name("ImageGrab", "QHVGameAssets.ImageEffects.ImageGrab");
    c.Field("EnableGrab", &ImageGrab::EnableGrab);
    c.Computed("tempRtLowB", &ImageGrab::RequestGrab, [](ImageGrab& self, Arguments& in, Results&) {
        if (in.Kind(2) == ValueKind::Nil)
            self.CancelGrab();
    });
}

void ImageGrab::Created()
{
    if (GameObject* main = Scene::Find("Main Camera"))
        cam = main->Get<Camera>();
}

RenderTexture* ImageGrab::RequestGrab()
{
    // Unlike RequestCapture, this doesn't enable the effect.
    EnableGrab = true;
    return TempRtLowB.Get();
}

void ImageGrab::CancelGrab()
{
    EnableGrab = false;
    // Another grab may have put its own texture there since, so only this one's is removed. It has
    // to happen before the texture is given back, or shaders would go on reading it.
    if (TempRtLowB && Shader::Globals().GetTexture(grabbedTexture) == TempRtLowB.Get())
        Shader::Globals().SetTexture(grabbedTexture, nullptr);
    RenderTexture::GiveBack(std::move(TempRtLowB));
}

void ImageGrab::Capture(RenderTexture& source)
{
    if (!TempRtLowB)
        TempRtLowB = BorrowCapture(source, 8);
    Blit(source, *TempRtLowB);
    Shader::Globals().SetTexture(grabbedTexture, TempRtLowB);
    EnableGrab = false;
}

}   // namespace effects
