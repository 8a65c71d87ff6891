#pragma once

#include "engine/render/cameras/draw_events.h"
#include "engine/render/image/command_buffer.h"
#include "engine/render/image/image_effect.h"

namespace effects {

using namespace engine;

/// Heat shimmer, on the main camera: its targets are drawn into a mask, whose red and green shift the picture. A target
/// that is only to distort stands on a layer that the camera doesn't show, or has its renderer disabled.
class PPDistortion final : public ImageEffect, public DrawEvents
{
public:
    static void Describe(ClassRecord<PPDistortion>& c);

    PPDistortion() : ImageEffect("Hidden/PPDistortion") {}

    /// The first renderer on the object or below it becomes a target.
    void Add(GameObject& go);
    void Sub(GameObject& go);
    /// Null without targets.
    RenderTexture* Mask() const { return renderTexture.Get(); }

    float Intensity = 0.02f;           // the largest shift, as a share of the picture
    int DownSample = 16;               // divides the screen's size for the mask
    bool Occlusion = false;            // the scene hides targets; the mask has the full size then
    Handle<Renderer> targetRenderer;   // only stored

private:
    struct Target
    {
        Handle<GameObject> object;
        Handle<Renderer> renderer;
    };

    void Disabled() override { RemoveCommands(); }
    void BeforeDrawing(Camera& camera) override;
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !renderTexture; }
    bool ReadsDepth() const override { return false; }
    void RemoveCommands();

    std::vector<Target> m_targets;
    CommandBuffer commandBuffer;
    BorrowedTexture renderTexture;
};

/// Makes its object a target while it is enabled, of the PPDistortion that the main camera had when it was created.
class PPDistortionNotice final : public Component
{
public:
    static void Describe(ClassRecord<PPDistortionNotice>&) {}

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    Handle<PPDistortion> m_listener;
};

}   // namespace effects
