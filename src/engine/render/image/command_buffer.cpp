/*
 * Records drawing commands and replays them at set points of a camera's drawing. The recording
 * methods only append to a list; CameraPass::RunCommands later picks the buffers of its camera and
 * event, in the order they were attached, and Run carries out their commands one after another.
 * Targets are looked up at that moment, so one that has gone is found missing. Temporary textures
 * belong to the buffer and stay from one run to the next until they are released, replaced or
 * cleared.
 */
#include "engine/render/image/command_buffer.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/image/image_chain.h"

namespace engine {

// Allocated and never freed, so that a buffer destroyed at program exit can still take itself off
// the list.
std::vector<CommandBuffer*>& CommandBuffer::Attached()
{
    static auto& buffers = *new std::vector<CommandBuffer*>;
    return buffers;
}

void CommandBuffer::Attach(Camera& camera, CameraEvent event)
{
    // Detaching first keeps a buffer from standing in the list twice; attaching again moves it to
    // the end, so it runs last for its event.
    Detach();
    m_camera = &camera;
    m_event = event;
    Attached().push_back(this);
}

// Changes the list that RunCommands walks, as Attach does, so neither may be called while buffers
// run.
void CommandBuffer::Detach()
{
    std::erase(Attached(), this);
    m_camera = nullptr;
}

void CommandBuffer::Clear()
{
    m_commands.clear();
    // Release drops the entry of that name, so the list shrinks each round; the name is passed by
    // value and outlives its entry.
    while (!m_temporaries.empty())
        Release(m_temporaries.back().name);
}

void CommandBuffer::SetTarget(Target target)
{
    m_commands.push_back({.kind = Command::SetTarget, .target = std::move(target)});
}

void CommandBuffer::SetTargetWithCameraDepth(Target target)
{
    m_commands.push_back({.kind = Command::SetTargetWithCameraDepth, .target = std::move(target)});
}

void CommandBuffer::ClearTarget(bool depth, std::optional<Color> color)
{
    m_commands.push_back({.kind = Command::ClearTarget, .clearsDepth = depth, .color = color});
}

void CommandBuffer::DrawRenderer(Renderer& renderer, Material& material)
{
    m_commands.push_back({.kind = Command::DrawRenderer, .renderer = &renderer, .material = &material});
}

void CommandBuffer::Blit(Target source, Target destination, Material* material, int pass)
{
    m_commands.push_back({.kind = Command::Blit,
                          .target = std::move(destination),
                          .source = std::move(source),
                          .material = material,
                          .pass = pass});
}

void CommandBuffer::GetTemporary(ShaderName name, int width, int height, int depthBits, RenderFormat format)
{
    m_commands.push_back({.kind = Command::GetTemporary,
                          .name = name,
                          .width = width,
                          .height = height,
                          .depthBits = depthBits,
                          .format = format});
}

void CommandBuffer::ReleaseTemporary(ShaderName name)
{
    m_commands.push_back({.kind = Command::ReleaseTemporary, .name = name});
}

void CommandBuffer::SetGlobalTexture(ShaderName name, Target texture)
{
    m_commands.push_back({.kind = Command::SetGlobalTexture, .source = std::move(texture), .name = name});
}

bool CommandBuffer::NeedDepthOf(const Camera& camera)
{
    // AfterDepth counts even without commands, since RunCommands publishes a depth copy for it; at
    // other events only a command that draws against the camera's depth does.
    return std::ranges::any_of(Attached(), [&](const CommandBuffer* buffer) {
        return buffer->m_camera.Get() == &camera &&
               (buffer->m_event == CameraEvent::AfterDepth ||
                std::ranges::count(buffer->m_commands, Command::SetTargetWithCameraDepth, &Command::kind) > 0);
    });
}

RenderTexture* CommandBuffer::TextureOf(const Target& target) const
{
    if (!target.temporary)
        return target.texture.Get();
    const auto found = std::ranges::find(m_temporaries, *target.temporary, &Temporary::name);
    return found == m_temporaries.end() ? nullptr : found->texture.Get();
}

std::optional<ImageTarget> CommandBuffer::Resolve(const Target& target, const ImageChain& chain) const
{
    if (RenderTexture* texture = TextureOf(target))
        return ImageTarget(*texture);
    // A null texture has two meanings here: a reference that was never set stands for the camera's
    // own target, while one whose texture has gone gives nothing, as does an unknown temporary
    // name.
    const bool isCameras = !target.temporary && target.texture == AssetRef<RenderTexture>();
    return isCameras ? std::optional(chain.Stage()) : std::nullopt;
}

void CommandBuffer::Release(ShaderName name)
{
    // The global texture is cleared only if this buffer held a temporary of that name; otherwise
    // whatever is set under it stays.
    if (std::erase_if(m_temporaries, [&](const Temporary& temporary) { return temporary.name == name; }) > 0)
        Shader::Globals().SetTexture(name, nullptr);
}

void CommandBuffer::Run(CameraPass& pass, const ImageChain& chain)
{
    const ImageTarget& stage = chain.Stage();
    // Becomes empty when a target can't be resolved: clears and draws are then skipped until a
    // later command sets one that exists.
    std::optional<ImageTarget> target = stage;
    for (const Command& command : m_commands) {
        switch (command.kind) {
        case Command::SetTarget:
            target = Resolve(command.target, chain);
            break;
        case Command::SetTargetWithCameraDepth:
            // The camera's own target has its depth already, so an empty Target goes through
            // Resolve; so does any target when the camera draws directly and there is no borrowed
            // depth.
            if (RenderTexture* color = TextureOf(command.target); color && chain.Depth())
                target = ImageTarget(*color, *chain.Depth());
            else
                target = Resolve(command.target, chain);
            break;
        case Command::ClearTarget:
            if (target)
                target->Clear(command.clearsDepth, command.color);
            break;
        case Command::DrawRenderer:
            if (target && command.renderer && command.material) {
                target->Bind();
                pass.DrawRenderer(*command.renderer, *command.material);
            }
            break;
        case Command::Blit:
            if ((target = Resolve(command.target, chain)))
                RunBlit(command, *target, chain);
            pass.SendView();   // a blit has its own
            break;
        case Command::GetTemporary:
            // Given back before the new one is borrowed, which keeps names unique in the list. A
            // width of 0 and a height of 256 on a 1280 by 720 stage borrow 1280 by 256.
            Release(command.name);
            m_temporaries.push_back({command.name, BorrowedTexture(command.width > 0 ? command.width : stage.Width(),
                                                                   command.height > 0 ? command.height : stage.Height(),
                                                                   command.depthBits, command.format)});
            Shader::Globals().SetTexture(command.name, m_temporaries.back().texture.Get());
            break;
        case Command::ReleaseTemporary:
            Release(command.name);
            break;
        case Command::SetGlobalTexture:
            Shader::Globals().SetTexture(command.name, TextureOf(command.source));
            break;
        }
    }
}

void CommandBuffer::RunBlit(const Command& command, const ImageTarget& destination, const ImageChain& chain) const
{
    if (RenderTexture* source = TextureOf(command.source))
        return engine::Blit(*source, destination, command.material.Get(), command.pass);
    // No texture means the camera's own target or one that has gone; the latter leaves the
    // destination as it was.
    const std::optional<ImageTarget> stage = Resolve(command.source, chain);
    if (!stage)
        return;
    if (!command.material)
        return destination.CopyColor(*stage);
    // The screen is no texture that a shader could sample.
    const BorrowedTexture copy(stage->Width(), stage->Height());
    ImageTarget(copy).CopyColor(*stage);
    engine::Blit(*copy, destination, command.material.Get(), command.pass);
}

void CameraPass::RunCommands(CameraEvent event, ImageChain& chain)
{
    if (m_replacement)
        return;
    bool hasRun = false;
    for (CommandBuffer* buffer : CommandBuffer::Attached()) {
        if (buffer->m_event != event || buffer->m_camera.Get() != &m_camera)
            continue;
        // Only the first matching buffer triggers the depth copy; those after it share that one.
        if (!std::exchange(hasRun, true) && event == CameraEvent::AfterDepth)
            chain.PublishDepthCopy();
        buffer->Run(*this, chain);
    }
    // Commands may have left another target bound, and the camera goes on in its own.
    if (hasRun)
        chain.Stage().Bind();
}

void CameraPass::DrawRenderer(const Renderer& renderer, const Material& material)
{
    const Renderer::Place& place = renderer.UpToDate();
    const Renderer::Shape shape = renderer.GetShape();
    Shader* shader = material.GetShader();
    if (!shader || !shape.mesh || shape.subMeshCount == 0 || !renderer.Object().IsActive())
        return;
    if (!shape.space)
        renderer.Face(m_camera);
    const int skin = SkinBuffer::Add(shape.skin);   // behind the camera's own, which keep their places
    if (skin != SkinBuffer::none) {
        SkinBuffer::Upload();
        SkinBuffer::Use(skin);
    }

    // One buffer serves every call: it is made at the first and filled anew with this renderer's
    // single instance.
    static GLuint buffer = 0;
    if (buffer == 0)
        glGenBuffers(1, &buffer);
    const Instance instance{place.rows};
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, sizeof(instance), &instance, GL_STREAM_DRAW);

    for (int pass = 0; pass < shader->PassCount(); ++pass) {
        Program* program = Program::Of(*shader, material, false, pass, skin != SkinBuffer::none);
        if (!program)
            continue;
        SurfaceState surface = program->Use(material);
        // Two flips cancel out: the surface counts as mirrored only when exactly one of the
        // renderer's mirroring and the camera's inverted winding holds.
        surface.mirrored = place.mirrored != m_camera.invertWinding;
        Graphics::SetSurface(surface);
        for (int subMesh = 0; subMesh < shape.subMeshCount; ++subMesh)
            shape.mesh->Buffers().Draw(shape.firstSubMesh + subMesh, 1, buffer, 0, 1);
    }
}

}   // namespace engine
