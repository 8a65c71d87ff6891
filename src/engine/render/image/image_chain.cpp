/*
 * Carries one camera's picture through its image effects into its target. The constructor decides
 * whether the camera draws directly or into borrowed colour and depth; in the first case m_color
 * stays null and Finish does nothing. Otherwise Finish, called once drawing is over, settles the
 * depth, then lets the active effects work in component order, with m_color as the picture so far.
 * The next effect is searched for anew after each step, as a step may change the others.
 */
#include "engine/render/image/image_chain.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/drawing.h"
#include "engine/render/image/command_buffer.h"

namespace engine {

ImageChain::ImageChain(Camera& camera, const DrawTarget& target, bool isPlain)
    : m_camera(camera), m_captures(!Drawing::IsRepeating()), m_held(camera.target),
      m_target(target.framebuffer, camera.PixelRect()), m_stage(m_target)
{
    const int width = m_target.Width(), height = m_target.Height();
    if (isPlain || width < 1 || height < 1 || (m_held && m_held->Format() == RenderFormat::Depth))
        return;
    if (NextEffect(camera, 0, m_captures) == none && !CommandBuffer::NeedDepthOf(camera))
        return;

    m_color = BorrowedTexture(width, height, 0, FormatFor(0));
    m_depth = BorrowedTexture(width, height, 0, RenderFormat::Depth);
    m_stage = ImageTarget(*m_color, *m_depth);
    // Modes from Depth on leave the old colour in place, so the borrowed texture must begin with
    // what the target holds; Nothing keeps the old depth as well.
    if (camera.clear >= CameraClear::Depth)
        m_stage.CopyColor(m_target);
    if (camera.clear == CameraClear::Nothing)
        m_stage.CopyDepth(m_target);
}

void ImageChain::Finish()
{
    if (!m_color)
        return;
    // A later camera that clears nothing goes on with this depth, so it is copied back; depth that
    // neither such a camera nor an effect needs is dropped.
    if (IsDepthUsedLater())
        m_target.CopyDepth(m_stage);
    else if (!DoEffectsReadDepth())
        m_stage.Forget(GL_DEPTH_ATTACHMENT);
    PublishDepth(m_depth.Get());

    for (std::size_t place = NextEffect(m_camera, 0, m_captures); place != none && m_color;) {
        ImageEffect& effect = EffectAt(place);
        if (m_captures && effect.WantsCapture())
            effect.Capture(*m_color);
        // Looked up before the step, because the last effect must write straight into the target.
        const std::size_t next = NextEffect(m_camera, place + 1, m_captures);
        if (effect.IsIdle()) {
            // The picture goes on as it is.
        } else if (next == none) {
            RunStep(effect, m_target);
            m_color.GiveBack();
        } else {
            BorrowedTexture result(*m_color, 1, FormatFor(next));
            const ImageTarget destination = result;
            RunStep(effect, destination);
            // After an effect that wrote nothing, the next one gets what earlier cameras drew, not
            // undefined contents.
            if (!destination.m_isWritten)
                destination.CopyColor(m_target);
            m_color = std::move(result);
        }
        place = NextEffect(m_camera, place + 1, m_captures);   // anew: a step may switch others
    }
    // Still held when the remaining effects were idle or switched off, or when only commands asked
    // for the textures.
    if (m_color)
        Blit(*m_color, m_target);
    PublishDepth(nullptr);
}

void ImageChain::RunStep(ImageEffect& effect, const ImageTarget& destination)
{
    try {
        effect.ImageStep(*m_color, destination);
    } catch (const std::exception& exception) {
        Graphics::Report(ToText(&effect) + ": " + exception.what());
        // A failing effect is reported and its source copied on, so the rest of the chain still
        // gets a picture.
        Blit(*m_color, destination);
    }
}

std::size_t ImageChain::NextEffect(const Camera& camera, std::size_t from, bool captures)
{
    const std::vector<Component*>& components = camera.Object().Components();
    for (std::size_t place = from; place < components.size(); ++place) {
        if (!components[place]->IsActiveAndEnabled())
            continue;
        const auto* effect = dynamic_cast<const ImageEffect*>(components[place]);
        if (effect && (!effect->IsIdle() || (captures && effect->WantsCapture())))
            return place;
    }
    return none;
}

ImageEffect& ImageChain::EffectAt(std::size_t place) const
{
    // The cast is unchecked: the place must come from NextEffect, which tests the type.
    return static_cast<ImageEffect&>(*m_camera.Object().Components()[place]);
}

RenderFormat ImageChain::FormatFor(std::size_t from) const
{
    // With three effects of which only the second wants high range, the picture starts as
    // HighRange and is Default for the third.
    for (; m_camera.highRange && (from = NextEffect(m_camera, from, m_captures)) != none; ++from) {
        if (EffectAt(from).WantsHighRange())
            return RenderFormat::HighRange;
    }
    return RenderFormat::Default;
}

bool ImageChain::IsCaptureWanted()
{
    for (const Camera* camera : RenderWorld::Cameras()) {
        for (std::size_t place = 0; (place = NextEffect(*camera, place, true)) != none; ++place) {
            if (static_cast<const ImageEffect*>(camera->Object().Components()[place])->WantsCapture())
                return true;
        }
    }
    return false;
}

bool ImageChain::IsDepthUsedLater() const
{
    return std::ranges::any_of(RenderWorld::Cameras(), [&](const Camera* other) {
        // Equal depth counts too, as the comparison doesn't tell which of the two draws first.
        return other != &m_camera && other->clear == CameraClear::Nothing && other->target == m_held &&
               other->depth >= m_camera.depth;
    });
}

bool ImageChain::DoEffectsReadDepth() const
{
    for (std::size_t place = 0; (place = NextEffect(m_camera, place, m_captures)) != none; ++place) {
        if (EffectAt(place).ReadsDepth())
            return true;
    }
    return false;
}

void ImageChain::PublishDepthCopy()
{
    if (!m_depth)
        return;
    // Sampling a texture that is being drawn into is undefined in OpenGL, so shaders get a copy
    // while m_depth stays attached.
    m_depthCopy = BorrowedTexture(*m_depth, 1, RenderFormat::Depth);
    ImageTarget(m_depthCopy).CopyDepth(m_stage);
    PublishDepth(m_depthCopy.Get());
}

void ImageChain::PublishDepth(RenderTexture* depth) const
{
    static const ShaderName texture = "_CameraDepthTexture", range = "_CameraDepthRange";
    const float near = m_camera.orthographic ? m_camera.nearPlane : std::max(m_camera.nearPlane, 0.01f);
    Shader::Globals().SetTexture(texture, depth);
    Shader::Globals().SetVector(range, {near, m_camera.farPlane, m_camera.orthographic ? 1.0f : 0.0f, 0});
}

}   // namespace engine
