#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/image/blit.h"
#include "engine/render/renderer.h"

namespace engine {

class CameraPass;
class ImageChain;

/// The points in a camera's drawing at which commands run, in their order.
enum class CameraEvent
{
    BeforeOpaque,
    AfterDepth,   // the opaque things' depth is "_CameraDepthTexture" from here on, see depth.glsl
    AfterOpaque,
    AfterTransparent
};

/// Drawing commands that are recorded once and run whenever the camera that they are attached to draws. They begin in
/// the camera's own target, and the camera goes on there after them. Clearing keeps the memory.
class CommandBuffer
{
public:
    /// A render texture, a temporary one by its name, or with `{}` the camera's own target.
    struct Target
    {
        Target() = default;
        Target(RenderTexture& given) : texture(&given) {}
        Target(ShaderName given) : temporary(given) {}

        AssetRef<RenderTexture> texture;
        std::optional<ShaderName> temporary;
    };

    explicit CommandBuffer(std::string name = {}) : m_name(std::move(name)) {}
    CommandBuffer(const CommandBuffer&) = delete;
    ~CommandBuffer() { Detach(); }

    const std::string& Name() const { return m_name; }

    /// Behind those that are there already. It leaves where it was before.
    void Attach(Camera& camera, CameraEvent event);
    void Detach();
    /// Drops the commands, and gives back their temporary textures.
    void Clear();

    // The commands. One whose texture, renderer or material has gone meanwhile is skipped.

    void SetTarget(Target target);
    /// The target's colour with the camera's depth, so that the scene hides what is drawn. Of the viewport's size.
    void SetTargetWithCameraDepth(Target target);
    void ClearTarget(bool depth, std::optional<Color> color);
    /// All of its sub-meshes as the camera sees them, whatever its layer and whether it is enabled or not.
    void DrawRenderer(Renderer& renderer, Material& material);
    /// See engine::Blit. The destination is the target afterwards.
    void Blit(Target source, Target destination, Material* material = nullptr, int pass = 0);
    /// Borrows a texture, which is also the global texture of that name. A side of 0 is the viewport's.
    void GetTemporary(ShaderName name, int width, int height, int depthBits = 0,
                      RenderFormat format = RenderFormat::Default);
    void ReleaseTemporary(ShaderName name);
    /// Of a render texture or a temporary one.
    void SetGlobalTexture(ShaderName name, Target texture);

private:
    friend class CameraPass;
    friend class ImageChain;

    struct Command
    {
        enum Kind
        {
            SetTarget,
            SetTargetWithCameraDepth,
            ClearTarget,
            DrawRenderer,
            Blit,
            GetTemporary,
            ReleaseTemporary,
            SetGlobalTexture
        } kind;
        Target target{};
        Target source{};
        ShaderName name{0};
        Handle<Renderer> renderer{};
        AssetRef<Material> material{};
        int pass = 0;
        bool clearsDepth = false;
        std::optional<Color> color{};
        int width = 0, height = 0, depthBits = 0;
        RenderFormat format = RenderFormat::Default;
    };
    struct Temporary
    {
        ShaderName name;
        BorrowedTexture texture;
    };

    static std::vector<CommandBuffer*>& Attached();
    static bool NeedDepthOf(const Camera& camera);

    void Run(CameraPass& pass, const ImageChain& chain);
    void RunBlit(const Command& command, const ImageTarget& destination, const ImageChain& chain) const;
    void Release(ShaderName name);
    /// Null for the camera's own target, and for what isn't there.
    RenderTexture* TextureOf(const Target& target) const;
    std::optional<ImageTarget> Resolve(const Target& target, const ImageChain& chain) const;

    std::string m_name;
    std::vector<Command> m_commands;
    std::vector<Temporary> m_temporaries;
    Handle<Camera> m_camera;
    CameraEvent m_event{};
};

}   // namespace engine
