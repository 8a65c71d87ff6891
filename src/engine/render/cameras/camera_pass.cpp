/*
 * Draws one camera's picture and decides what that camera sees. Run tells the listeners first,
 * then builds a pass whose Collect turns the seen renderers, queued draws and patches into one
 * sorted list with an instance for each item, and Draw walks that list: opaque items, sky,
 * projectors, transparent items with sheets between them, flares. The item list and the instance
 * buffer are shared by all passes, and the index of an item is also that of its instance. So from
 * Collect until Draw returns no other pass may begin, and nothing may reorder the list once the
 * instances are made.
 */
#include "engine/render/cameras/camera_pass.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/patched_surface.h"
#include "engine/render/image/command_buffer.h"
#include "engine/render/image/image_chain.h"
#include "engine/render/instancing/queued_draws.h"
#include "engine/render/lod_group.h"
#include "engine/render/meshes/mesh_buffers.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/overlays/sheet_pass.h"
#include "engine/render/scene_settings.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

// The last queue that still counts as opaque: 2500 is drawn near to far, 2501 already far to near.
constexpr int lastOpaqueQueue = 2500;
// The highest bit of an item's order, above all that Rank fills, so that sorting puts every
// transparent item behind every opaque one.
constexpr std::uint64_t transparentBit = std::uint64_t(1) << 63;

Camera* currentCamera = nullptr;
std::uint64_t viewCount = 0;
bool hasTarget = false;

/// The instances of the pass that draws now.
GLuint instanceBuffer = 0;

void UploadInstances(const Instance* instances, std::size_t count)
{
    // Made on first use, when a context surely exists, and kept. Each upload replaces the whole
    // content, so the instances of an earlier pass are gone afterwards.
    if (instanceBuffer == 0)
        glGenBuffers(1, &instanceBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Instance)), instances, GL_STREAM_DRAW);
}

/// Unsigned, and in the same order as the numbers.
std::uint32_t Ordered(float number)
{
    // Positive floats already compare like integers and only need the top bit to stand above the
    // negative ones; negative floats run backwards, so all their bits are turned. 1 becomes
    // 0xbf800000 and -1 becomes 0x407fffff, which is smaller.
    auto bits = std::bit_cast<std::uint32_t>(number);
    return bits >> 31 ? ~bits : bits | 0x80000000;
}

/// A number in as many bits, moved into their range if need be.
std::uint64_t Bits(int number, int lowest, int bits)
{
    // Out of range numbers are clamped, not wrapped: with a lowest of -0x8000 and 16 bits, 40000
    // counts as 32767 and ends up as 0xffff.
    return static_cast<std::uint64_t>(std::clamp(number, lowest, lowest + (1 << bits) - 1) - lowest);
}

/// Where an item or a sheet stands among the opaque ones, or among the transparent ones.
std::uint64_t Rank(int sortingLayer, int sortingOrder, int renderQueue)
{
    // The layer takes bits 48 to 62, the order bits 32 to 47, the queue the lowest 16. Bit 63
    // stays free for transparentBit. Layer 0, order 0 and queue 2000 give 0x4000, 0x8000 and 0x7d0
    // in their fields.
    return Bits(sortingLayer, -0x4000, 15) << 48 | Bits(sortingOrder, -0x8000, 16) << 32 | Bits(renderQueue, 0, 16);
}

}   // namespace

// A copy of what the camera says now; later changes to the camera don't reach it. The frustum is
// made from m_viewProjection, so that member has to stay declared before it. The share per unit is
// half the projection's vertical scale, since the picture is 2 high in clip space: a scale of 1
// gives 0.5.
CameraView::CameraView(const Camera& camera)
    : m_viewProjection(camera.Projection() * camera.View()), m_frustum(m_viewProjection),
      m_position(camera.Transform().Position()), m_forward(camera.Transform().Forward()), m_layerMask(camera.layerMask),
      m_orthographic(camera.orthographic), m_sharePerUnit(std::abs(camera.Projection()(1, 1)) / 2),
      m_number(++viewCount)
{
    // With a view matrix of the camera's own the transform says nothing about where the picture is
    // taken from, so place and direction come out of the inverse matrix. A view looks along its
    // negative z axis.
    if (camera.view) {
        const Matrix toWorld = camera.view->AffineInverse();
        m_position = toWorld.Position();
        m_forward = toWorld.TransformVector({0, 0, -1}).Normalized();
    }
    // Layers beyond the end of a shorter list keep their 0, which means no limit; surplus entries
    // are ignored.
    std::copy_n(camera.cullDistances.begin(), std::min(camera.cullDistances.size(), m_cullDistances.size()),
                m_cullDistances.begin());
}

bool CameraView::Sees(const Renderer& renderer) const
{
    const int layer = renderer.Object().Layer();
    // The layer is asked first, so that no bounds are needed for a renderer whose layer is masked
    // out.
    if (!(m_layerMask >> layer & 1 && Sees(renderer.Bounds(), layer)))
        return false;
    const LodGroup* group = renderer.m_lodGroup.Get();
    // In a group, a renderer is seen only if the level that fits this view is one of its own
    // levels.
    return !group || (group->LevelBit(*this) & renderer.m_lodLevels) != 0;
}

bool CameraView::Sees(const Bounds& bounds, int layer) const
{
    if (!(m_layerMask >> layer & 1))
        return false;
    float farthest = m_cullDistances[static_cast<std::size_t>(layer)];
    // The limit is a flat plane across the view direction, not a sphere: with 50, a box goes when
    // all of it lies more than 50 along the forward direction, however far to the side it is.
    if (farthest > 0 && !Plane::Through(m_position + m_forward * farthest, -m_forward).Touches(bounds))
        return false;
    return m_frustum.Touches(bounds);
}

float CameraView::ShareOfHeight(const Bounds& bounds) const
{
    const Vector3 size = bounds.Max() - bounds.Min();
    // The distance has a lower bound because the camera may stand in the very center of the box,
    // and dividing by 0 would follow. With a share of 0.5 per unit, a box 2 long at a distance of
    // 10 covers 0.1 of the height.
    const float distance = m_orthographic ? 1 : std::max((bounds.center - m_position).Length(), 1e-6f);
    return std::max({size.x, size.y, size.z}) * m_sharePerUnit / distance;
}

bool CameraView::Sees(const GameObject& object) const
{
    for (const Component* component : object.Components()) {
        if (component->Class().IsA(ClassOf<Renderer>()) && component->IsActiveAndEnabled() &&
            Sees(static_cast<const Renderer&>(*component)))
            return true;
    }
    return false;
}

Camera* CameraPass::Current()
{
    return currentCamera;
}

bool CameraPass::MakesPicture()
{
    return hasTarget;
}

void CameraPass::Run(Camera& camera, const DrawTarget* target, Shader* replacement, std::string_view tag)
{
    // Both are put back when Run ends, also by an exception, so a pass that runs inside a listener
    // leaves the outer one its camera and its target flag.
    Meanwhile<Camera*> turn(currentCamera, &camera);
    Meanwhile<bool> drawing(hasTarget, target != nullptr);
    RenderWorld::Tell(camera, &DrawEvents::BeforeCulling, Camera::BeforeCulling());
    // This view serves the listeners alone. The pass makes its own one after BeforeDrawing, so
    // whatever listeners change on the camera until then still counts for the picture.
    if (!RenderWorld::Listeners().empty())
        RenderWorld::TellSeen(CameraView(camera), camera);
    RenderWorld::Tell(camera, &DrawEvents::BeforeDrawing, Camera::BeforeDrawing());
    std::optional<ImageChain> chain;
    if (target)
        CameraPass(camera, replacement, tag).Draw(chain.emplace(camera, *target, replacement != nullptr));
    RenderWorld::Tell(camera, &DrawEvents::AfterDrawing, Camera::AfterDrawing());
    // After the AfterDrawing events, so the chain must outlive the pass that drew into it.
    if (chain)
        chain->Finish();
}

CameraPass::CameraPass(Camera& camera, Shader* replacement, std::string_view tag)
    : m_camera(camera), m_replacement(replacement), m_tag(tag), m_view(camera)
{}

void CameraPass::Draw(ImageChain& chain)
{
    // An area without a whole pixel draws nothing, but the events around it and the chain's end
    // still happen.
    const Rect area = chain.Stage().m_area;
    if (area.width < 1 || area.height < 1)
        return;
    Collect(area);

    chain.Stage().Bind();
    Clear();
    SendView();
    // Everything goes up at once, after Collect and before the first draw call; from here on draws
    // only name offsets into the buffer. The skins that Collect added follow in the same way.
    UploadInstances(m_lists.instances.data(), m_lists.instances.size());
    SkinBuffer::Upload();
    auto isOpaque = [](const Item& item) { return !(item.order & transparentBit); };
    // The list is sorted and the transparent bit is the highest one, so a binary search finds the
    // border.
    auto split = std::partition_point(m_lists.items.begin(), m_lists.items.end(), isOpaque);
    std::size_t opaqueCount = static_cast<std::size_t>(split - m_lists.items.begin());
    RunCommands(CameraEvent::BeforeOpaque, chain);
    DrawItems(0, opaqueCount);
    // After the opaque items, so that the depth test spares the sky wherever they cover it.
    if (m_camera.clear == CameraClear::Sky)
        DrawSky();
    DrawProjectors(opaqueCount, area);
    RunCommands(CameraEvent::AfterDepth, chain);
    RunCommands(CameraEvent::AfterOpaque, chain);
    DrawTransparent(opaqueCount, area);
    DrawFlares(area);
    RunCommands(CameraEvent::AfterTransparent, chain);
}

void CameraPass::DrawTransparent(std::size_t from, const Rect& area)
{
    const std::vector<Item>& items = m_lists.items;
    // A replacement shader leaves the sheets out altogether.
    const auto sheets = m_replacement ? std::span<const SheetPass::Entry>() : SheetPass::Collect(&m_camera);
    for (const auto& [sheet, place] : sheets) {
        Item mark;
        // The sheet gets the same key as a transparent item would, and its place is turned round
        // in the same way, so that the farthest comes first. Its number stays 0, which puts it
        // before items with an equal key.
        mark.order = transparentBit | Rank(place.sortingLayer, place.sortingOrder, place.renderQueue);
        mark.place = ~std::uint64_t(Ordered(place.distance));
        const auto behind = std::lower_bound(items.begin() + static_cast<std::ptrdiff_t>(from), items.end(), mark);
        const auto end = static_cast<std::size_t>(behind - items.begin());
        // Draws the items that belong behind this sheet and moves the start to where the next
        // sheet's search begins. No item is drawn twice or left out, even if two sheets land on
        // the same spot.
        DrawItems(std::exchange(from, end), end);
        SheetPass::Draw(*sheet, m_view.m_viewProjection, area);
    }
    DrawItems(from, items.size());
}

void CameraPass::Collect(const Rect& area)
{
    m_lists.items.clear();
    SkinBuffer::Clear();
    for (const Renderer* renderer : RenderWorld::Renderers()) {
        if (m_view.Sees(*renderer))
            AddItems(*renderer);
    }
    AddQueuedItems();
    AddPatchItems(area);
    // Mostly they are in order already: what stands still stays where it is.
    if (!std::is_sorted(m_lists.items.begin(), m_lists.items.end()))
        std::sort(m_lists.items.begin(), m_lists.items.end());

    // Only after sorting, because instance i must belong to item i. The sky's instance comes last,
    // at the index items.size(), where DrawSky looks for it.
    m_lists.instances.clear();
    for (const Item& item : m_lists.items)
        m_lists.instances.push_back(InstanceOf(item));
    // The sky's cube, around the camera.
    float size = m_camera.farPlane;
    const Vector3& center = m_view.m_position;
    m_lists.instances.push_back({{{{size, 0, 0, center.x}, {0, size, 0, center.y}, {0, 0, size, center.z}}}});
}

Instance CameraPass::InstanceOf(const Item& item)
{
    if (item.renderer)
        return {item.renderer->m_place.rows, item.renderer->lightmapPlacement};
    if (!item.surface)
        return {};   // a queued draw brings its own instances
    // Patches are only moved to their owner's position; its rotation and scale have no effect on
    // them.
    const Vector3 at = item.surface->m_owner->Object().Position();
    return {{{{1, 0, 0, at.x}, {0, 1, 0, at.y}, {0, 0, 1, at.z}}}, item.surface->lightmapPlacement};
}

void CameraPass::AddItems(const Renderer& renderer)
{
    Renderer::Shape shape = renderer.GetShape();
    if (!shape.mesh || shape.subMeshCount == 0)
        return;
    if (!shape.space)
        renderer.Face(m_camera);

    const std::uint64_t distance = DistanceTo(renderer.m_place.bounds.center);
    Item item;
    item.isBatch = shape.isBatch;
    item.mirrored = renderer.m_place.mirrored;
    item.layer = static_cast<std::uint8_t>(renderer.Object().Layer());
    item.skin = SkinBuffer::Add(shape.skin);
    item.renderer = &renderer;
    item.mesh = shape.mesh;
    item.lightmap = SceneSettings::Current().Lightmap(renderer.lightmap);

    const int slots = static_cast<int>(renderer.m_materials.size());
    // A renderer without materials still gets one round, in which the default material steps in.
    // An empty slot after the first stays empty, also with an override material, and AddItem then
    // drops it.
    for (int slot = 0; slot < std::max(slots, 1); ++slot) {
        item.material = slot < slots ? renderer.m_materials[static_cast<std::size_t>(slot)].Get() : nullptr;
        if (!item.material && slot == 0)
            item.material = renderer.DefaultMaterial();
        if (item.material && renderer.overrideMaterial)
            item.material = renderer.overrideMaterial.Get();
        // Surplus materials draw the last sub-mesh once more: two sub-meshes from 5 on with three
        // materials give 5, 6, 6. Sub-meshes beyond the number of materials are not drawn.
        item.subMesh = shape.firstSubMesh + std::min(slot, shape.subMeshCount - 1);
        item.bounds = slot < shape.subMeshCount ? &renderer.m_place.bounds : nullptr;   // a projector draws it once
        // Renderer 7 and slot 2 give 0x70002, so items that are otherwise equal stand by renderer
        // and then by slot, the same in every frame.
        item.number = std::uint64_t(renderer.InstanceId()) << 16 | static_cast<std::uint64_t>(slot);
        AddItem(item, renderer.sortingLayer, renderer.sortingOrder, distance);
    }
}

void CameraPass::AddQueuedItems()
{
    Item item;
    item.number = std::uint64_t(1) << 48;   // behind those of all renderers
    for (const QueuedDraw& draw : QueuedDraws::Current().All()) {
        // The layer is the only test here: queued draws are not checked against the frustum or the
        // cull distances.
        if (!(m_view.m_layerMask >> draw.layer & 1))
            continue;
        // Counts up so that draws with an equal key keep the order in which they were queued.
        ++item.number;
        item.subMesh = draw.subMesh;
        item.mirrored = draw.mirrored;
        // Points into the queue's own list, so that list must not change before the pass has
        // drawn.
        item.queued = &draw;
        item.mesh = draw.mesh.Get();
        item.material = draw.material.Get();
        AddItem(item, 0, 0, DistanceTo(draw.position));
    }
}

void CameraPass::AddPatchItems(const Rect& area)
{
    if (PatchedSurface::Shown().empty())
        return;
    // The third value is the number of pixels that one unit covers at a distance of 1: a vertical
    // scale of 1 and a height of 1080 give 540.
    const PatchView view{m_view, m_view.m_position, std::abs(m_camera.Projection()(1, 1)) * area.height / 2,
                         m_view.m_orthographic};
    // All are collected first: the items point into this list.
    static std::vector<PatchedSurface::Patch> patches;
    static std::vector<const PatchedSurface*> surfaces;   // by patch
    patches.clear();
    surfaces.clear();
    for (const PatchedSurface* surface : PatchedSurface::Shown()) {
        if (surface->material && m_view.m_layerMask >> surface->m_owner->Object().Layer() & 1)
            surface->CollectPatches(view, patches);
        // Fills in the surface for just the patches it added. If A adds three, B none and C two,
        // the list reads A A A C C.
        surfaces.resize(patches.size(), surface);
    }
    for (std::size_t i = 0; i < patches.size(); ++i) {
        Item item;
        item.number = (std::uint64_t(1) << 49) + i;   // behind those of all queued draws
        item.subMesh = patches[i].subMesh;
        item.layer = static_cast<std::uint8_t>(surfaces[i]->m_owner->Object().Layer());
        item.bounds = &patches[i].bounds;
        item.surface = surfaces[i];
        item.mesh = patches[i].mesh;
        item.material = surfaces[i]->material.Get();
        item.lightmap = SceneSettings::Current().Lightmap(surfaces[i]->lightmap);
        AddItem(item, 0, 0, DistanceTo(item.bounds->center));
    }
}

std::uint64_t CameraPass::DistanceTo(const Vector3& point) const
{
    const Vector3 way = point - m_view.m_position;
    // Without perspective only the depth along the view counts, and it is negative behind the
    // camera; Ordered keeps even those in line.
    return Ordered(m_view.m_orthographic ? Dot(way, m_view.m_forward) : way.Length());
}

void CameraPass::AddItem(Item& item, int sortingLayer, int sortingOrder, std::uint64_t distance)
{
    const Material* material = item.material;
    // DrawItems follows all three pointers without asking again, so nothing incomplete may enter
    // the list.
    if (!material || !material->GetShader() || !item.mesh)
        return;
    // With a tag, the replacement only draws materials whose value for that tag it accepts; with
    // an empty tag it draws all of them.
    if (m_replacement && !m_tag.empty() && !m_replacement->Replaces(m_tag, material->Tag(m_tag)))
        return;
    int queue = material->RenderQueue();
    bool isTransparent = queue > lastOpaqueQueue;
    item.order = (isTransparent ? transparentBit : 0) | Rank(sortingLayer, sortingOrder, queue);
    // Transparent items sort by exact distance, turned round. Opaque ones pack, from the top: 10
    // bits of distance, 16 of material, 4 of lightmap, 18 of mesh, 16 of sub-mesh. Distances 1 and
    // 1.4 share a step, 1.5 starts the next. Batches leave the distance at 0, so that near and far
    // parts don't tear apart sub-meshes that could follow each other in one call.
    if (isTransparent) {
        item.place = ~distance;
    } else {
        // One step nearer or farther is a factor of about 1.5. Numbers that are cut off only keep apart what could
        // have been neighbours.
        item.place = (item.isBatch ? 0 : distance >> 22) << 54 | std::uint64_t(material->InstanceId() & 0xffff) << 38 |
                     std::uint64_t(item.lightmap && item.renderer ? (item.renderer->lightmap + 1) & 0xf : 0) << 34 |
                     std::uint64_t(item.mesh->InstanceId() & 0x3ffff) << 16 | (item.subMesh & 0xffff);
    }
    m_lists.items.push_back(item);
}

void CameraPass::Clear()
{
    if (m_camera.clear == CameraClear::Nothing)
        return;
    Graphics::SetSurface({});   // depth is only cleared where it may be written
    GLbitfield what = GL_DEPTH_BUFFER_BIT;
    if (m_camera.clear != CameraClear::Depth) {
        // The sky's color is cleared as well, since it is what remains when DrawSky finds no
        // material or no program.
        const Color& color =
            m_camera.clear == CameraClear::Sky ? SceneSettings::Current().skyColor : m_camera.background;
        glClearColor(color.r, color.g, color.b, color.a);
        what |= GL_COLOR_BUFFER_BIT;
    }
    glClear(what);
}

void CameraPass::SendView()
{
    const SceneSettings& scene = SceneSettings::Current();
    auto vector = [](const Vector3& v) { return Vector4{v.x, v.y, v.z, 0}; };
    ViewBlock view;
    view.viewProjection = m_view.m_viewProjection;
    view.cameraPosition = vector(m_view.m_position);
    view.cameraForward = vector(m_view.m_forward);
    view.fogColor = scene.fogColor.ToVector();
    view.fog = {static_cast<float>(scene.fogMode), scene.fogDensity, scene.fogStart, scene.fogEnd};
    bool oneColor = scene.ambientMode == AmbientMode::OneColor;
    // With one color, all three directions get the same light, so a shader needs no case for it.
    view.ambient[0] = (oneColor ? scene.ambientLight : scene.ambientSky).ToVector() * scene.ambientIntensity;
    view.ambient[1] = (oneColor ? scene.ambientLight : scene.ambientEquator).ToVector() * scene.ambientIntensity;
    view.ambient[2] = (oneColor ? scene.ambientLight : scene.ambientGround).ToVector() * scene.ambientIntensity;
    if (scene.ambientMode == AmbientMode::Probe) {
        const auto& [red, green, blue] = scene.ambientProbe.channels;
        // Three lists by color become one vector for each coefficient. Their w is unused, and the
        // first one carries a 1 when there is a probe.
        for (std::size_t i = 0; i < AmbientProbe::Coefficients; ++i)
            view.ambientProbe[i] = Vector4{red[i], green[i], blue[i], 0} * scene.ambientIntensity;
        view.ambientProbe[0].w = 1;
    }
    const std::vector<Light*>& lights = RenderWorld::Lights();
    // Lights beyond LightCount are left out, in the order of the world's list.
    for (std::size_t i = 0; i < std::min<std::size_t>(lights.size(), ViewBlock::LightCount); ++i) {
        view.lightDirections[i] = vector(lights[i]->Transform().Forward());
        view.lightColors[i] = lights[i]->color.ToVector() * lights[i]->intensity;
    }
    view.time = {Time::Now(), Time::Delta(), 0, 0};
    Program::SetView(view);
}

void CameraPass::DrawItems(std::size_t from, std::size_t to, const Projection* projection)
{
    bool fog = SceneSettings::Current().fog;
    while (from < to) {
        // Neighbours fit into the same call when they are the same sub-mesh at other places, or follow each other in a
        // static batch.
        const Item& first = m_lists.items[from];
        std::size_t end = from + 1;
        for (; end < to && !first.queued; ++end) {
            const Item& next = m_lists.items[end];
            // In a batch the next item has to be the next sub-mesh, otherwise the same one. Items
            // 4 to 6 of a batch with sub-meshes 10, 11 and 12 become one call, and so do three
            // items that all have sub-mesh 10 outside a batch.
            int subMesh = first.isBatch ? first.subMesh + static_cast<int>(end - from) : first.subMesh;
            if (next.mesh != first.mesh || next.material != first.material || next.subMesh != subMesh ||
                next.mirrored != first.mirrored || next.skin != first.skin || next.lightmap != first.lightmap ||
                next.queued)
                break;
        }
        bool skinned = first.skin != SkinBuffer::none;
        if (skinned)
            SkinBuffer::Use(first.skin);
        if (first.lightmap)
            UseLightmap(from, end);

        const Material& material = projection ? projection->material : *first.material;
        // A replacement takes over the shader only; the values still come from the material.
        Shader& shader = m_replacement ? *m_replacement : *material.GetShader();
        for (int pass = 0; pass < shader.PassCount(); ++pass) {
            Program* program = Program::Of(shader, material, fog, pass, skinned, first.lightmap != nullptr);
            if (!program)
                continue;
            SurfaceState surface = program->Use(material);
            // A mirrored object and a camera with inverted winding cancel each other out.
            surface.mirrored = first.mirrored != m_camera.invertWinding;
            Graphics::SetSurface(surface);
            if (projection) {
                static const ShaderName worldToProjector = "worldToProjector";
                program->ReplaceMatrix(worldToProjector, projection->worldToBox);
            }
            if (first.queued) {
                // Draws with the queue's own instances, not with those of the shared buffer, and
                // once for each pass of the shader.
                QueuedDraws::Current().Draw(*first.queued, shader);
                continue;
            }
            // A batch draws count sub-meshes with one instance; anything else draws one sub-mesh
            // with count instances. Either way the offset leads to the instance of the first item.
            int count = static_cast<int>(end - from);
            first.mesh->Buffers().Draw(first.subMesh, first.isBatch ? count : 1, instanceBuffer,
                                       from * sizeof(Instance), first.isBatch ? 1 : count);
        }
        from = end;
    }
}

void CameraPass::UseLightmap(std::size_t from, std::size_t to)
{
    const Item& first = m_lists.items[from];
    Program::SetLightmap(*first.lightmap);
    if (!first.isBatch)
        return;
    // A batch is drawn with a single instance, so the placements of its parts can't come from
    // there and go into the mesh's buffers, by sub-mesh. Batch items always have a renderer, as
    // only AddItems sets isBatch.
    MeshBuffers& buffers = first.mesh->Buffers();
    for (const Item& part : std::span(m_lists.items).subspan(from, to - from))
        buffers.PlaceInLightmap(part.subMesh, part.renderer->lightmapPlacement);
}

void CameraPass::DrawSky()
{
    const SceneSettings& scene = SceneSettings::Current();
    Material* material = m_camera.sky ? m_camera.sky.Get() : scene.sky.Get();
    Shader* shader = material ? material->GetShader() : nullptr;
    Program* program = shader ? Program::Of(*shader, *material, false) : nullptr;
    if (!program)
        return;
    SurfaceState surface = program->Use(*material);
    // The camera stands inside the cube and sees its faces from behind.
    surface.cull = Cull::Nothing;
    Graphics::SetSurface(surface);
    // A projection of the camera's own may cut the cube with slanted near and far planes: the sky does without them.
    const bool dropsPlanes = m_camera.projection && !m_view.m_orthographic;
    if (dropsPlanes) {
        // Keeps a copy that comes back at the end of this block. With the depth row at 0, z is 0
        // in clip space and lies between -w and w for everything in front of the camera, so
        // neither plane cuts.
        Meanwhile<Matrix> unclipped(m_view.m_viewProjection, m_view.m_viewProjection);
        for (int column = 0; column < 4; ++column)
            m_view.m_viewProjection(2, column) = 0;
        SendView();
    }
    // As far away as can be: it shows where nothing else was drawn.
    glDepthRangef(1, 1);
    PrimitiveMesh(Primitive::Cube)->Buffers().Draw(0, 1, instanceBuffer, m_lists.items.size() * sizeof(Instance), 1);
    // Whatever is drawn next would otherwise land at the greatest depth too.
    glDepthRangef(0, 1);
    // The matrix itself is back by now, but the graphics side still holds the changed one.
    if (dropsPlanes)
        SendView();
}

void CameraPass::DrawUnplaced(Mesh& mesh, const Material& material, int pass)
{
    if (Program* program = Program::Of(*material.GetShader(), material, false, pass)) {
        Graphics::SetSurface(program->Use(material));
        // Some instance has to be bound, and the first one always exists: even without items there
        // is the sky's.
        mesh.Buffers().Draw(0, 1, instanceBuffer, 0, 1);
    }
}

void CameraPass::DrawOverlay(Mesh& mesh, Material& material, const Matrix& viewProjection, const DrawTarget& target,
                             const Rect& area)
{
    Graphics::SetTarget(target.framebuffer, area);
    ViewBlock view;
    view.viewProjection = viewProjection;
    Program::SetView(view);
    static constexpr Instance unmoved = {{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}}};
    // Overwrites the shared instances, and the view before it, so this must not be called while a
    // pass is drawing.
    UploadInstances(&unmoved, 1);
    Program* program = Program::Of(*material.GetShader(), material, false);
    if (!program)
        return;
    SurfaceState surface = program->Use(material);
    surface.depthTest = false;
    Graphics::SetSurface(surface);
    mesh.Buffers().Draw(0, 1, instanceBuffer, 0, 1);
}

}   // namespace engine
