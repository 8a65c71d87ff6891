/*
 * Rebuilds a mask of the registered targets before the camera draws, then hands it to the shader
 * that shifts the picture. PPDistortionNotice adds and removes its object as it is enabled and
 * disabled. The borrowed mask links the steps: BeforeDrawing fills it, Apply reads it, and the
 * effect is idle while there is none.
 */
#include "effects/image/atmosphere/distortion.h"

#include "engine/core/scene/game_object.h"
#include "engine/device/screen.h"

namespace effects {

void PPDistortion::Describe(ClassRecord<PPDistortion>& c)
{
    DescribeShader(c, "ScreenDistortionShader", &PPDistortion::m_material);
    c.Field("Intensity", &PPDistortion::Intensity);
    c.Field("DownSample", &PPDistortion::DownSample);
    c.Field("Occlusion", &PPDistortion::Occlusion);
    c.Field("targetRenderer", &PPDistortion::targetRenderer);
    c.Method("Add", &PPDistortion::Add);
    c.Method("Sub", &PPDistortion::Sub);
}

void PPDistortion::Add(GameObject& go)
{
    // Removing first keeps one entry for each object, and a repeated Add looks up the renderer
    // again.
    Sub(go);
    m_targets.push_back({&go, go.GetInChildren<Renderer>()});
}

void PPDistortion::Sub(GameObject& go)
{
    std::erase_if(m_targets, [&](const Target& target) { return target.object.InstanceId() == go.InstanceId(); });
}

void PPDistortion::RemoveCommands()
{
    commandBuffer.Detach();
    commandBuffer.Clear();
    renderTexture.GiveBack();
}

void PPDistortion::BeforeDrawing(Camera& camera)
{
    RemoveCommands();
    // Drops objects that were destroyed without a Sub.
    std::erase_if(m_targets, [](const Target& target) { return !target.object; });
    if (m_targets.empty() || !GetShader())
        return;

    if (Occlusion) {
        // The mask shares the camera's depth buffer here, so it must match its size, and
        // DownSample doesn't count.
        const Rect pixels = camera.PixelRect();   // the size of its depth
        renderTexture = {Narrow<int>(pixels.width), Narrow<int>(pixels.height), 16, RenderFormat::RGB565};
        commandBuffer.SetTargetWithCameraDepth(*renderTexture);
    } else {
        // A divisor below 1 counts as 1, which also prevents a division by zero.
        const int divisor = std::max(DownSample, 1);
        renderTexture = {Screen::Width() / divisor, Screen::Height() / divisor, 16, RenderFormat::RGB565};
        commandBuffer.SetTarget(*renderTexture);
    }
    // The camera's depth must survive the clearing, or nothing would hide the targets.
    commandBuffer.ClearTarget(!Occlusion, Color::Black());
    for (auto target = m_targets.begin(); target != m_targets.end(); ++target) {
        Material* material = target->renderer ? target->renderer->SharedMaterial() : nullptr;
        // If a parent and its child are both added, both entries can hold the child's renderer.
        // Only the first entry draws it.
        const bool isFirst = std::ranges::find(m_targets, target->renderer, &Target::renderer) == target;
        if (material && isFirst)
            commandBuffer.DrawRenderer(*target->renderer, *material);
    }
    // With occlusion the commands wait until the scene has filled the depth.
    commandBuffer.Attach(camera, Occlusion ? CameraEvent::AfterTransparent : CameraEvent::BeforeOpaque);
}

void PPDistortion::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    material.SetFloat("_Intensity", Intensity);
    material.SetTexture("_MaskTex", renderTexture.Get());
    Blit(source, destination, &material);
}

void PPDistortionNotice::Created()
{
    if (Camera* main = Camera::Main())
        m_listener = main->Object().Get<PPDistortion>();
}

void PPDistortionNotice::Enabled()
{
    if (m_listener)
        m_listener->Add(Object());
}

void PPDistortionNotice::Disabled()
{
    if (m_listener)
        m_listener->Sub(Object());
}

}   // namespace effects
