#pragma once

#include "engine/render/cameras/camera_pass.h"
#include "engine/render/image/image_effect.h"

namespace engine {

/// The way of one camera's picture into its target. Private to this module.
///
/// Without image effects the camera draws there directly. With them, or with commands that need its depth, it draws
/// into a borrowed pair of textures, colour and depth; the effects hand the colour on from one borrowed texture to the
/// next, and the last of them writes into the target. Float textures are used up to the last effect that asks for them.
class ImageChain
{
public:
    /// `isPlain`: the camera's effects and commands are left out.
    ImageChain(Camera& camera, const DrawTarget& target, bool isPlain);

    /// Where the camera draws.
    const ImageTarget& Stage() const { return m_stage; }
    /// Null when the camera draws directly.
    RenderTexture* Depth() const { return m_depth.Get(); }
    /// Lets shaders read the depth that was drawn so far, while drawing goes on.
    void PublishDepthCopy();
    /// After the camera has drawn.
    void Finish();

    /// Whether an effect of any enabled camera waits for a picture.
    static bool IsCaptureWanted();

private:
    static constexpr std::size_t none = ~std::size_t(0);

    /// The place among the components, from `from` on, of the first effect that has something to do.
    static std::size_t NextEffect(const Camera& camera, std::size_t from, bool captures);
    ImageEffect& EffectAt(std::size_t place) const;
    /// Of the picture that the effects from that place on begin with.
    RenderFormat FormatFor(std::size_t from) const;
    void RunStep(ImageEffect& effect, const ImageTarget& destination);
    void PublishDepth(RenderTexture* depth) const;
    bool IsDepthUsedLater() const;
    bool DoEffectsReadDepth() const;

    Camera& m_camera;
    bool m_captures;
    AssetRef<RenderTexture> m_held;   // an event may take the camera's target away
    ImageTarget m_target;
    ImageTarget m_stage;
    BorrowedTexture m_color;
    BorrowedTexture m_depth;
    BorrowedTexture m_depthCopy;
};

}   // namespace engine
