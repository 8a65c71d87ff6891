// Instanced props, crowds and trees.

#include "allocations.h"

#include "engine/animation/animation.h"
#include "engine/device/screen.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "script/engine/engine_classes.h"
#include "world/render/crowds/animation_instancing_mgr.h"
#include "world/render/instancing/normal_instancing.h"
#include "world/render/instancing/trees.h"
#include "world/world.h"

namespace world {
namespace {

// Measures large numbers of instanced props, animated figures and trees against simpler or more
// direct ways to do the same work. Each part calls Begin for an empty scene with one camera, fills
// it, and compares the best times of its own frames and of a baseline. Props and Crowd then pass
// their expected draw calls to ReportFrame, which also counts allocations. Trees takes over the
// graphics state for its baseline, so main must run it after the other two.
constexpr float dt = 1.0f / 60;

void RunFrame()
{
    Frame::Run(dt);
}

/// An empty scene, of which a camera sees x and y from 0 to 100.
Camera& Begin()
{
    // Comes first, so that the camera and objects of the part before are gone when the new camera
    // is made.
    Scene::Clear();
    Screen::Resize(512, 512);
    GameObject& eye = GameObject::Create("camera");
    eye.SetTag("MainCamera");
    eye.SetPosition({50, 50, -100});
    auto& camera = eye.Add<Camera>();
    camera.orthographic = true;
    // Half the height of the view: around y = 50 it reaches from 0 to 100, and the square screen
    // gives x the same range.
    camera.orthographicSize = 50;
    camera.clear = CameraClear::Color;
    return camera;
}

void ReportFrame(double drawCalls)
{
    bench::ReportAllocations("its allocations", RunFrame);
    // Read after ReportAllocations has run its frames, so the queue holds the calls of a finished
    // frame.
    bench::Report("its draw calls", {.ours = double(DrawQueue::Count())}, "", {.amount = drawCalls},
                  bench::Unit::Pieces);
}

void Props()
{
    const Camera& camera = Begin();
    const auto material = Make<Material>(Shader::Find("Lit"));
    std::vector<const Transform*> places;
    for (int i = 0; i < 5000; ++i) {
        GameObject& prop = GameObject::Create("rock");
        prop.Add<MeshRenderer>().SetSharedMesh(PrimitiveMesh(Primitive::Cube));
        prop.Get<MeshRenderer>()->SetSharedMaterial(material);
        prop.Add<NormalInstancing>();
        // Odd props go 200 higher, out of view: prop 250 lies at (50, 2), prop 251 at (51, 202).
        // So 2,500 are in view and 2,500 are not.
        prop.SetPosition({float(i % 100), float(i / 100 + (i % 2) * 200), 0});
        places.push_back(&prop.Transform());
    }
    // Has room for all 5,000 in advance, so the baseline never allocates.
    std::vector<Matrix> matrices(places.size());
    auto baseline = [&] {
        const Frustum frustum(camera.Projection() * camera.View());
        std::size_t count = 0;
        for (const Transform* place : places) {
            // A sphere of radius 1 stands for the bounds of a prop. The matrices of those that
            // touch the view are packed at the front.
            if (frustum.Touches(Sphere{place->Position(), 1}))
                matrices[count++] = place->LocalToWorld();
        }
        bench::Use(matrices);
    };
    RunFrame();
    NormalInstancingMgr& manager = *NormalInstancingMgr::Instance();
    auto ours = [&] {
        manager.ApplyBoneMatrix();
        CullingGroup::JudgeAll();
    };
    // Handed to BestTimes apart from the measured work, because the report covers the steps up to
    // the packages and not the drawing.
    auto draw = [&] {
        manager.Render();
        RunFrame();
    };
    bench::Report("5,000 props, half in view: up to the packages", bench::BestTimes(ours, baseline, 1.5, draw),
                  "a plain loop that tests and copies", {.times = 2});
    ReportFrame(9);
}

// Shared by the skinned baseline and the baked crowd, so both carry the same load of 2,000 * 40 =
// 80,000 bones.
constexpr int figures = 2000, bones = 40;

/// A triangle for each bone.
AssetRef<Mesh> BoneMesh()
{
    std::vector<Vector3> vertices;
    std::vector<BoneIndices> owners;
    std::vector<std::uint32_t> indices;
    // Three vertices in a row belong to one bone: 0 to 2 to bone 0, and 117 to 119 to bone 39. No
    // vertex is shared between triangles.
    for (std::uint32_t i = 0; i < 3 * bones; ++i) {
        vertices.push_back({float(i % 2), float(i % 3), 0});
        owners.push_back({std::uint8_t(i / 3)});
        indices.push_back(i);
    }
    auto mesh = Make<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetTriangles(indices);
    mesh->SetBonesOfVertices(owners);
    // All the weight lies on the first bone of a vertex, so the other places in its bone indices
    // have no influence.
    mesh->SetBoneWeights(std::vector<Vector4>(vertices.size(), {1, 0, 0, 0}));
    mesh->SetBindPoses(std::vector<Matrix>(bones));
    return mesh;
}

// Gives the time of a frame in which players move real bone objects, as the baseline for Crowd.
// Only the first of the two times is used, so the other function is empty.
double SkinnedFigures()
{
    Begin();
    std::vector<ClipCurve> curves;
    for (int b = 0; b < bones; ++b)
        curves.push_back({"bone" + std::to_string(b), "localEulerAngles.z", Curve({{0, 0}, {1, 90}})});
    const auto clip = Make<AnimationClip>();
    clip->SetName("turn");
    clip->SetCurves(curves);
    clip->wrapMode = WrapMode::Loop;
    const AssetRef<Mesh> mesh = BoneMesh();
    std::vector<const Renderer*> renderers;
    for (int i = 0; i < figures; ++i) {
        GameObject& figure = GameObject::Create("figure");
        auto& renderer = figure.Add<SkinnedMeshRenderer>();
        renderer.SetSharedMesh(mesh);
        // The children take their names from the curve paths, so the clip finds them. Their order
        // must be that of the curves, because the mesh refers to bones by index.
        for (const ClipCurve& curve : curves)
            renderer.bones.emplace_back(&GameObject::Create(curve.path, &figure).Transform());
        auto& animation = figure.Add<Animation>();
        animation.AddClip(clip, "turn");
        animation.Play("turn");
        renderers.push_back(&renderer);
    }
    auto frame = [&] {
        RunFrame();
        for (const Renderer* renderer : renderers)
            bench::Use(renderer->Bounds());   // as culling does, which makes the bones' matrices
    };
    return bench::BestTimes(frame, [] {}).ours;
}

void Crowd()
{
    // Measured before the crowd is built, since the Begin that follows clears these figures away
    // and the two never share a scene.
    const double skinned = SkinnedFigures();
    Begin();
    const auto data = Make<InstanceAnimationData>();
    data->prototype = "figure";
    AnimationInfo& turn = data->animationInfo.emplace().listAniInfo.emplace_back();
    // 30 frames at 30 a second last one second, like the clip of the skinned figures.
    turn.totalFrame = turn.fps = 30;
    turn.wrapMode = WrapMode::Loop;
    data->animationTextureData.boneTexture = {Make<Texture2D>(120, bones, TextureFormat::RGBAFloat)};
    data->animationTextureData.blockHeight = bones;
    SkinnedMeshRendererInfo skin;
    skin.sharedMesh = BoneMesh();
    skin.sharedMaterials = {Make<Material>(Shader::Find("Crowd"))};
    // The bone numbers 0 to 39 serve as hashes. The list of all bones below is the same, so a bone
    // has the same index in both.
    for (int b = 0; b < bones; ++b)
        skin.bonesHash.push_back(b);
    data->allBonesNameHash = skin.bonesHash;
    for (int i = 0; i < figures; ++i) {
        GameObject& figure = GameObject::Create("figure");
        figure.SetPosition({float(i % 100), float(i / 100), 0});
        // The callback receives the new component as its base type, hence the casts before its
        // fields are set.
        figure.Add(ClassOf<AnimationInstancing>(), [&](Component& added) {
            static_cast<AnimationInstancing&>(added).animationData = data;
            static_cast<AnimationInstancing&>(added).lodInfo = {{0, {skin}, {}}};
        });
    }
    // The skinned time stands in the place of the baseline, and the limit is a twentieth of it.
    bench::Report("a frame of 2,000 baked figures of 40 bones", {bench::BestTimes(RunFrame, [] {}).ours, skinned},
                  "with players and skinned renderers", {.times = 0.05});
    ReportFrame(2);
}

// Leaves the new buffer bound, and callers rely on that: an attribute pointer set next reads from
// the buffer bound to GL_ARRAY_BUFFER.
template <class T>
void Upload(GLenum target, const std::vector<T>& values)
{
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(target, buffer);
    glBufferData(target, GLsizeiptr(values.size() * sizeof(T)), values.data(), GL_STATIC_DRAW);
}

/// Comes last: the baseline leaves the graphics state to itself.
void Trees()
{
    Begin();
    const AssetRef<Mesh> mesh = PrimitiveMesh(Primitive::Cube);
    constexpr int count = 20000;
    TerrainTreeInfo trees{1, {}, std::vector<Color>(count, Color::White())};
    for (int i = 0; i < count; ++i) {
        // 200 trees in a row, half a unit apart, and 100 rows fill x from 0 to 99.5 and y from 0
        // to 99, all within the view.
        const Vector3 place{float(i % 200) / 2, float(i / 200), 0};
        trees.TreeWorldMats.push_back(Matrix::TRS(place, Quaternion::Identity(), {0.4f, 0.8f, 0.4f}));
    }
    TreePrototypes prototypes;
    prototypes.Set({{1, {{1, {Make<Material>(Shader::Find("Foliage"))}, mesh}}}});
    GameObject::Create("wood").Add<TerrainTreeInstancingMgr>().AddTrees({&trees, 1}, prototypes);
    auto ours = [] {
        RunFrame();
        // Asking for a pixel makes the picture be drawn, so the time covers more than the filling
        // of the queue.
        Display::Pixel(0, 0);
    };
    const double drawn = bench::BestTimes(
                             ours, [] {}, 3)
                             .ours;
    const auto target = Make<RenderTexture>(512, 512, 24, RenderFormat::RGB24);
    Camera::Main()->target = target;
    Camera::Main()->Render();   // leaves its framebuffer and the shader with all its values in use

    GLuint vertexArray = 0;
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    auto point = [](GLuint location, GLint size, GLsizei stride, std::size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, size, GL_FLOAT, GL_FALSE, stride, reinterpret_cast<const void*>(offset));
        // Locations 0 and 1 advance with each vertex, and those from 2 on once for each instance.
        glVertexAttribDivisor(location, location >= 2);
    };
    // The vertex array must be bound by now, because it records which index buffer is in use.
    Upload(GL_ELEMENT_ARRAY_BUFFER, mesh->SubMeshes().front().indices);
    Upload(GL_ARRAY_BUFFER, mesh->Vertices());
    point(0, 3, 0, 0);
    Upload(GL_ARRAY_BUFFER, mesh->Normals());
    point(1, 3, 0, 0);
    std::vector<Vector4> instances;   // three rows and a tint each
    for (const Matrix& m : trees.TreeWorldMats) {
        for (int row = 0; row < 3; ++row)
            instances.push_back({m(row, 0), m(row, 1), m(row, 2), m(row, 3)});
        instances.push_back({1, 1, 1, 1});
    }
    // Uploaded last, so it is still bound when bare sets its instance pointers.
    Upload(GL_ARRAY_BUFFER, instances);
    auto bare = [&] {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        // Makes 20 draws: 19 of 1,023 trees and one of the remaining 563.
        for (int first = 0; first < count; first += 1023) {
            // There is no first instance to pass to the draw call, so the pointers move instead:
            // the second batch starts 4 * 1023 vectors into the buffer. Three rows go to locations
            // 8 to 10 and the tint to 13.
            for (GLuint i = 0; i < 4; ++i)
                point(i < 3 ? 8 + i : 13, 4, 4 * sizeof(Vector4), (4 * first + i) * sizeof(Vector4));
            glDrawElementsInstanced(GL_TRIANGLES, GLsizei(mesh->SubMeshes().front().indices.size()), GL_UNSIGNED_INT,
                                    nullptr, std::min(1023, count - first));
        }
        // Waits until the drawing is done, as the time would otherwise be that of issuing the
        // calls.
        glFinish();
    };
    bench::Report("20,000 trees, drawn",
                  {drawn, bench::BestTimes(
                              bare, [] {}, 3)
                              .ours},
                  "bare GLES calls with the same shader", {.times = 1.3});
}

}   // namespace
}   // namespace world

int main()
{
    script::DescribeEngine(script::ScriptRegistry::Instance());
    world::DescribeWorld(script::ScriptRegistry::Instance());
    world::Props();
    world::Crowd();
    world::Trees();
}
