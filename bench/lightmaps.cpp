// A frame with 1,000 meshes in fog, each with its own part of one lightmap, until the first pixel of it can be read: as
// a scene, beside the same instanced draw in nothing but OpenGL ES.

#include "bare_program.h"
#include "bench.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/combine.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/render.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_settings.h"

#include <dlfcn.h>

namespace {
// Grows with each call that passes through glDrawElementsInstanced below, and CountDrawCalls sets
// it back to zero. Draws made through other GL functions aren't counted.
int drawCalls = 0;
}

/// Counts the calls on their way to the driver.
extern "C" void glDrawElementsInstanced(GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei instances)
{
    // RTLD_NEXT finds the definition that follows this one in load order, which is the driver's
    // side. Calling the function by its name would come straight back here and recurse without
    // end. Being static, the pointer is looked up once, at the first call.
    static auto* draw = reinterpret_cast<PFNGLDRAWELEMENTSINSTANCEDPROC>(dlsym(RTLD_NEXT, "glDrawElementsInstanced"));
    ++drawCalls;
    draw(mode, count, type, indices, instances);
}

namespace engine {
namespace {

// 40 x 25 makes the 1,000 tiles. At a pitch of 32 x 28 units they cover 1280 x 700 of the 1280 x
// 720 target. `side` is the edge of both textures in texels.
constexpr int columns = 40, rows = 25, side = 256;
const Vector3 corners[] = {{0, 0, 0}, {0, 28, 0}, {32, 28, 0}, {32, 0, 0}};
const Vector2 cornerUvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
const std::uint32_t cornerIndices[] = {0, 1, 2, 0, 2, 3};
const std::vector<Color32> greyPixels(side* side, {100, 110, 120, 255});

// BareTiles uploads an array of these as it lies in memory, and attributes 2 and 3 read it with
// sizeof(Tile) as stride. Moving or adding a field changes what the shader sees.
struct Tile
{
    Vector3 position;
    // The tile's part of the lightmap: x and y scale the mesh's uv, z and w are then added.
    Vector4 placement;
};

// The counters are floats so that x / columns keeps its fraction. Column 10 in row 5 gets the
// position 320, 140 and the placement 0.025, 0.04, 0.25, 0.2.
std::vector<Tile> Tiles()
{
    std::vector<Tile> tiles;
    for (float y = 0; y < rows; ++y) {
        for (float x = 0; x < columns; ++x)
            tiles.push_back({{x * 32, y * 28, 0}, {1.0f / columns, 1.0f / rows, x / columns, y / rows}});
    }
    return tiles;
}

// Does in one shader pair what the scene needs a camera, a material and fog for. Positions from 0
// to 1280 and 0 to 720 map to clip space from -1 to 1. A tile at z = 0 is 10 away, so with a
// density of 0.01 the fog factor is exp(-0.01), and about 99 % of its own colour remains.
GLuint BareProgram()
{
    // The version directive has to be the very first thing in a shader, so the raw strings start
    // with it directly after the parenthesis.
    const char* texts[] = {R"(#version 300 es
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec3 place;
        layout(location = 3) in vec4 placement;
        out vec4 uvs;
        out float away;
        void main() {
            vec3 world = position + place;
            uvs = vec4(uv, uv * placement.xy + placement.zw);
            away = world.z + 10.0;
            gl_Position = vec4(world.xy / vec2(640, 360) - 1.0, 0.0, 1.0);
        })",
                           R"(#version 300 es
        precision highp float;
        uniform sampler2D picture, lightmap;
        uniform vec4 fog;
        in vec4 uvs;
        in float away;
        out vec4 result;
        void main() {
            vec4 color = texture(picture, uvs.xy) * vec4(2.0 * texture(lightmap, uvs.zw).rgb, 1.0);
            float way = away * fog.w;
            result = vec4(mix(fog.rgb, color.rgb, exp(-way * way)), color.a);
        })"};
    return bench::LinkProgram(texts);
}

// The rival of the scene: the same tiles, textures and fog in one instanced draw. Its constructor
// already makes GL calls, so main creates it after Graphics::Start.
class BareTiles
{
public:
    BareTiles()
    {
        GLuint renderbuffers[2];
        glGenRenderbuffers(2, renderbuffers);
        glGenFramebuffers(1, &m_framebuffer);
        glGenVertexArrays(1, &m_vertexArray);
        glGenTextures(2, m_textures);
        // Comes before the set-up because that works on what is bound: the attachments go to the
        // framebuffer, the element buffer and attributes into the vertex array, and the uniforms
        // to the program in use.
        BindAll();
        // Round 0 makes the colour buffer and the picture, round 1 the depth buffer and the
        // lightmap.
        for (int i = 0; i < 2; ++i) {
            glBindRenderbuffer(GL_RENDERBUFFER, renderbuffers[i]);
            glRenderbufferStorage(GL_RENDERBUFFER, i ? GL_DEPTH_COMPONENT24 : GL_RGBA8, 1280, 720);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, i ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER,
                                      renderbuffers[i]);
            Graphics::EditTexture(m_textures[i]);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, side, side, 0, GL_RGBA, GL_UNSIGNED_BYTE, greyPixels.data());
            // The default minifying filter wants mipmaps. With level 0 alone the texture would be
            // incomplete and sample as black.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        }
        Upload(GL_ELEMENT_ARRAY_BUFFER, cornerIndices, sizeof(cornerIndices));
        Upload(GL_ARRAY_BUFFER, corners, sizeof(corners));
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
        Upload(GL_ARRAY_BUFFER, cornerUvs, sizeof(cornerUvs));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
        // The temporary vector lives until the end of this statement, and glBufferData has copied
        // it by then.
        Upload(GL_ARRAY_BUFFER, Tiles().data(), columns * rows * sizeof(Tile));
        glVertexAttribPointer(2, 3, GL_FLOAT, GL_FALSE, sizeof(Tile), nullptr);
        glVertexAttribPointer(3, 4, GL_FLOAT, GL_FALSE, sizeof(Tile),
                              reinterpret_cast<void*>(offsetof(Tile, placement)));
        for (GLuint i = 0; i < 4; ++i) {
            glEnableVertexAttribArray(i);
            // i / 2 gives 0, 0, 1, 1: corner and uv advance with each vertex, place and placement
            // with each instance.
            glVertexAttribDivisor(i, i / 2);
        }
        // Unit 1 is where BindAll puts the second texture. The sampler `picture` keeps its initial
        // value, unit 0.
        glUniform1i(glGetUniformLocation(m_program, "lightmap"), 1);
        glUniform4f(glGetUniformLocation(m_program, "fog"), 0.5f, 0.5f, 0.5f, 0.01f);
    }

    void DrawFrame()
    {
        BindAll();
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glDrawElementsInstanced(GL_TRIANGLES, 6, GL_UNSIGNED_INT, nullptr, columns * rows);
        std::uint32_t pixel = 0;
        // Reading into client memory waits until the draw is finished. Without it the time would
        // cover little more than handing over the commands.
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    }

private:
    // Leaves the new buffer bound, which the glVertexAttribPointer after it relies on. `size` is
    // in bytes.
    static void Upload(GLenum target, const void* data, std::size_t size)
    {
        GLuint buffer = 0;
        glGenBuffers(1, &buffer);
        glBindBuffer(target, buffer);
        glBufferData(target, static_cast<GLsizeiptr>(size), data, GL_STATIC_DRAW);
    }
    /// Through the engine, which remembers what is bound.
    void BindAll()
    {
        Graphics::SetTarget(m_framebuffer, {0, 0, 1280, 720});
        Graphics::BindTexture(0, m_textures[0]);
        Graphics::BindTexture(1, m_textures[1]);
        Graphics::BindVertexArray(m_vertexArray);
        Graphics::UseProgram(m_program);
        Graphics::SetSurface({});
    }

    // Member initialisers run before the constructor's body, so the program exists when BindAll
    // first uses it.
    GLuint m_program = BareProgram();
    GLuint m_framebuffer = 0;
    GLuint m_vertexArray = 0;
    GLuint m_textures[2] = {};
};

// Makes a new texture at each call, so the material's picture and the lightmap are two objects, as
// in BareTiles.
AssetRef<Texture2D> GreyTexture()
{
    auto texture = Make<Texture2D>(side, side);
    texture->SetPixels(greyPixels);
    return texture;
}

// The tiles share one mesh and one material and differ in position and lightmap placement alone.
// The camera isn't under the returned root, so main can hand just the tiles to StaticBatch.
GameObject& MakeScene()
{
    auto mesh = Make<Mesh>();
    mesh->SetVertices(corners);
    mesh->SetUv(0, cornerUvs);
    mesh->SetTriangles(cornerIndices);
    auto material = Make<Material>(Shader::Find("Lit"));
    material->SetMainTexture(GreyTexture());
    GameObject& root = GameObject::Create("root");
    for (const Tile& tile : Tiles()) {
        auto& renderer = GameObject::Create("tile", &root).Add<MeshRenderer>();
        renderer.Object().SetPosition(tile.position);
        renderer.SetSharedMesh(mesh);
        renderer.SetSharedMaterial(material);
        // An index into the scene's list of lightmaps, whose single entry CountDrawCalls sets.
        renderer.lightmap = 0;
        renderer.lightmapPlacement = tile.placement;
    }
    auto& camera = GameObject::Create("camera").Add<Camera>();
    // Matches the bare shader, where 640, 360 lands in the middle of the picture and the distance
    // for the fog is z + 10.
    camera.Object().SetPosition({640, 360, -10});
    camera.orthographic = true;
    camera.orthographicSize = 360;
    SceneSettings::Current().fog = true;
    return root;
}

void DrawScene()
{
    Frame::Run(1.0 / 60);
    Display::Pixel(0, 0);
}

// Without a lightmap the list still has its one entry, a null, so index 0 stays within it. The
// setting outlasts the call.
double CountDrawCalls(bool withLightmap)
{
    SceneSettings::Current().lightmaps = {{withLightmap ? GreyTexture() : nullptr}};
    drawCalls = 0;
    DrawScene();
    return drawCalls;
}

void ReportDrawCalls(const char* what)
{
    // The count without the lightmap comes first, so the one with it runs last and leaves the
    // lightmap in the scene. The timing in main depends on that.
    const double without = CountDrawCalls(false);
    bench::Report(what, {CountDrawCalls(true), without}, "without the lightmap", {.times = 1}, bench::Unit::Pieces);
}

}   // namespace
}   // namespace engine

int main()
{
    using namespace engine;
    DescribeCore(Registry::Instance());
    DescribeRender(Registry::Instance());
    Graphics::Start();
    BareTiles bare;
    GameObject& root = MakeScene();
    ReportDrawCalls("1,000 lightmapped meshes: draw calls");
    const bench::Times times = bench::BestTimes(
        DrawScene, [&] { bare.DrawFrame(); }, 5);
    bench::Report("a frame with 1,000 lightmapped meshes in fog", times, "bare OpenGL ES", {.times = 1.3});
    // Changes the scene itself, so it comes after the timing of the separate meshes.
    StaticBatch(root);
    ReportDrawCalls("the same as a static batch: draw calls");
}
