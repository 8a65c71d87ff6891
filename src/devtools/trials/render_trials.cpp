/*
 * Feeds values from the scene to materials, global shader values and cameras. Some components
 * write in every frame, so a changed field or a moved object shows at once; others act once, when
 * they start or are enabled. The depth copy is the one that must be undone: it borrows a texture,
 * publishes it to all shaders, and takes both steps back when it is disabled.
 */
#include "devtools/trials/render_trials.h"

#include "engine/assets/picture.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "world/render/crowds/animation_instancing.h"

namespace devtools {

namespace {

// The position in this table is the layer's index in `distances`, so the order must hold. Scenes
// and scripts address the values by these names, so a corrected spelling would cut them off.
constexpr const char* layerFields[32] = {
    "Layer0Default",
    "Layer1TransperentFX",
    "Layer2IgnoreRaycast",
    "Layer3",
    "Layer4Water",
    "Layer5UI",
    "Layer6",
    "Layer7",
    "Layer8Terrain",
    "Layer9Building",
    "Layer10Player",
    "Layer11NPC",
    "Layer12UI_Camera",
    "Layer13Matter",
    "Layer14SmallBuilding",
    "Layer15FX",
    "Layer16FXCG",
    "Layer17HostPlayer",
    "Layer18UI_Forever",
    "Layer19UI_Model1",
    "Layer20UI2",
    "Layer21Sky",
    "Layer22Grass",
    "Layer23Ground",
    "Layer24",
    "Layer25",
    "Layer26",
    "Layer27SKIP_CG",
    "Layer28CG",
    "Layer29UICG",
    "Layer30PateText",
    "Layer31Invisible",
};

}   // namespace

void test_Animation::Describe(ClassRecord<test_Animation>& c)
{
    c.Field("Cz", &test_Animation::Cz);
    c.Field("propertiesName", &test_Animation::propertiesName);
    c.Field("propertiesset", &test_Animation::propertiesset);
}

void test_Animation::Update(float)
{
    if (Cz && !propertiesName.empty())
        Cz->SetVector(propertiesName, propertiesset);
}

void test_shader_time::Enabled()
{
    if (!mesh)
        return;
    auto* renderer = mesh->Get<SkinnedMeshRenderer>();
    // The renderer and its material may each be missing; the AnimationInstancing below is served
    // either way.
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr)
        material->SetFloat("_StartTime", Time::Now());
    if (auto* figure = mesh->Get<world::AnimationInstancing>())
        figure->_HitPower = Time::Now();
}

void TestDepth::Enabled()
{
    if (!m_camera)
        return;
    const Rect pixels = m_camera->PixelRect();
    // The size is read once, so the copy keeps it until the component is enabled again.
    m_copy = BorrowedTexture(Narrow<int>(pixels.width), Narrow<int>(pixels.height));
    CommandBuffer& commands = m_commands.emplace("cmdBuffer");
    // Textures of this format are never filtered.
    commands.GetTemporary("_DepthCopyTexture", m_copy->Width(), m_copy->Height(), 0, RenderFormat::Float);
    commands.Blit({}, *m_copy);
    commands.SetGlobalTexture("_DepthBuffer", *m_copy);
    commands.Attach(*m_camera, CameraEvent::AfterDepth);
}

void TestDepth::Disabled()
{
    if (!m_commands)
        return;
    m_commands->Clear();
    m_commands.reset();
    // Another TestDepth may have published its own copy since, and that one must stay. The
    // comparison needs `m_copy`, so it comes before GiveBack.
    if (Shader::Globals().GetTexture("_DepthBuffer") == m_copy.Get())
        Shader::Globals().SetTexture("_DepthBuffer", nullptr);   // its next borrower draws anything into it
    m_copy.GiveBack();
}

void TestGrass::Update(float)
{
    static const ShaderName obstacle("_Obstacle");
    // Looked up in every frame, so the object may appear late or be replaced. While there is none,
    // the shaders keep the last position.
    const GameObject* body = Scene::Find("body");
    if (!body)
        return;
    const Vector3 position = body->Position();
    // Only x, y and z follow the object; w keeps the 1 from Start unless a script or scene changes
    // it later. A body at (3, 0, 5) gives (3, 0, 5, 1).
    _pos = {position.x, position.y, position.z, _pos.w};
    Shader::Globals().SetVector(obstacle, _pos);
}

void TestLayerDistance::Describe(ClassRecord<TestLayerDistance>& c)
{
    for (std::size_t layer = 0; layer < std::size(layerFields); ++layer) {
        // Both functions capture `layer` by value: they outlive the loop, and each needs its own
        // index.
        c.Property(
            layerFields[layer], [layer](TestLayerDistance& self) { return self.distances[layer]; },
            [layer](TestLayerDistance& self, float distance) { self.distances[layer] = distance; });
    }
}

void TestLayerDistance::Update(float)
{
    if (Camera* camera = Object().Get<Camera>())
        camera->cullDistances.assign(distances.begin(), distances.end());
}

void TextAssetExample::Start()
{
    Renderer* renderer = Object().Get<Renderer>();
    Material* material = renderer && imageTA ? renderer->OwnMaterial() : nullptr;
    if (!material)
        return;
    // A small placeholder. If the picture can't be decoded, the material still gets this 4 by 4
    // texture, besides the logged error.
    const auto texture = Make<Texture2D>(4, 4);
    if (const std::optional<Picture> picture = DecodePicture(imageTA->text)) {
        const auto bytes = std::as_bytes(std::span(picture->pixels));
        const TextureFormat format = picture->bytesPerPixel == 4 ? TextureFormat::RGBA32 : TextureFormat::RGB24;
        // The size and format are set before the bytes, which must fit them: 2 by 2 pixels in
        // RGBA32 are 16 bytes.
        texture->Resize(picture->width, picture->height, format, true);
        texture->SetBytes({bytes.begin(), bytes.end()});
    } else {
        Log::Error("TextAssetExample: a PNG or JPG file expected in " + imageTA->Name());
    }
    material->SetMainTexture(texture);
}

}   // namespace devtools
