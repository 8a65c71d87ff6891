/*
 * Connects the render module to the rest of the engine in one function: it registers the module's
 * classes and then hooks its work into the phases of a frame. Window events and the release of
 * queued draws belong to the messages phase, culling groups and the drawing itself to the draw
 * phase, and presenting to the end.
 */
#include "engine/render/render.h"

#include "engine/core/frame.h"
#include "engine/render/cameras/drawing.h"
#include "engine/render/facing/line_renderer.h"
#include "engine/render/flares/lens_flare.h"
#include "engine/render/image/bloom.h"
#include "engine/render/instancing/culling_group.h"
#include "engine/render/instancing/queued_draws.h"
#include "engine/render/lod_group.h"
#include "engine/render/output/window.h"
#include "engine/render/projectors/projector.h"
#include "engine/render/quality_settings.h"
#include "engine/render/scene_settings.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"

namespace engine {

void DescribeRender(Registry& registry)
{
    registry.Class<Texture>().Class<Texture2D>().Class<RenderTexture>().Class<Cubemap>();
    registry.Class<SubMesh>().Class<Mesh>();
    registry.Class<Shader>().Class<MaterialValue>().Class<Material>();
    // Renderer is listed ahead of MeshRenderer, whose Describe names it as its parent.
    registry.Class<Renderer>().Class<MeshRenderer>().Class<Camera>().Class<LightBaking>().Class<Light>();
    registry.Class<CameraBloom>();
    registry.Class<AmbientProbe>().Class<LightmapSlot>().Class<SceneSettings>().Class<QualitySettings>();
    registry.Class<SkinnedMeshRenderer>().Class<LineRenderer>().Class<Projector>();
    registry.Class<LodLevel>().Class<LodGroup>().Class<LensFlare>();

    Frame::On(Phase::Messages, Window::TakeEvents);
    Frame::On(Phase::Messages, QueuedDraws::Current);   // releases the last frame's meshes and materials
    // Culling groups are judged in the same phase as the drawing and are added ahead of it.
    Frame::On(Phase::Draw, CullingGroup::JudgeAll);
    Frame::On(Phase::Draw, Drawing::Frame);
    Frame::On(Phase::End, Window::Present);
}

}   // namespace engine
