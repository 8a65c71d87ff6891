// A frame with 1,000 moving textured quads of 32 x 32 pixels on 1280 x 720, until the first pixel of it can be read: as a
// scene, beside what one would write with nothing but OpenGL ES.

#include "bare_program.h"
#include "bench.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/render.h"
#include "engine/render/renderer.h"

#include <random>

namespace engine {
namespace {

constexpr int quadCount = 1000;
constexpr float halfQuad = 16;
constexpr float width = 1280;
constexpr float height = 720;

// The corners lie around the origin, so a quad's place is its center. The two triangles share the
// diagonal from corner 0 to corner 2.
const Vector3 corners[] = {
    {-halfQuad, -halfQuad, 0}, {-halfQuad, halfQuad, 0}, {halfQuad, halfQuad, 0}, {halfQuad, -halfQuad, 0}};
const Vector2 cornerUvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
const std::uint32_t cornerIndices[] = {0, 1, 2, 0, 2, 3};

// The fixed seed gives the bare quads and the scene the same places, so both draw the same
// picture.
std::vector<Vector3> RandomPlaces()
{
    std::minstd_rand random(1);
    std::vector<Vector3> places(quadCount);
    for (Vector3& place : places)
        place = {static_cast<float>(random() % 1280), static_cast<float>(random() % 720), 0};
    return places;
}

// Both sides move their quads with this. A quad goes one pixel to the right per frame, from 1279
// to 1280, and from there back to 0.
Vector3 Moved(Vector3 place)
{
    place.x = place.x < width ? place.x + 1 : 0;
    return place;
}

// The casts keep the lowest 8 bits of each random number. The seed is fixed here too, so both
// textures have the same pixels.
std::vector<Color32> Noise()
{
    std::minstd_rand random(2);
    std::vector<Color32> pixels(64 * 64);
    for (Color32& pixel : pixels)
        pixel = {static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(random()), 128, 255};
    return pixels;
}

// Locations 0 and 1 are those that the constructor of BareQuads fills with positions and uvs. The
// texts start right after the bracket because nothing but the version may stand on the first line
// of a shader.
GLuint BareProgram()
{
    const char* texts[] = {R"(#version 300 es
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        uniform mat4 place;
        uniform mat4 viewProjection;
        out vec2 textureUv;
        void main() { textureUv = uv; gl_Position = viewProjection * (place * vec4(position, 1.0)); })",
                           R"(#version 300 es
        precision highp float;
        uniform sampler2D picture;
        uniform vec4 color;
        in vec2 textureUv;
        out vec4 result;
        void main() { result = texture(picture, textureUv) * color; })"};
    return bench::LinkProgram(texts);
}

/// The quads without an engine, on a picture of their own.
class BareQuads
{
public:
    BareQuads() : m_program(BareProgram())
    {
        GLuint renderbuffers[2], buffers[3];
        glGenRenderbuffers(2, renderbuffers);
        glGenFramebuffers(1, &m_framebuffer);
        glGenVertexArrays(1, &m_vertexArray);
        glGenBuffers(3, buffers);
        glGenTextures(1, &m_texture);

        // All that follows acts on what is bound: the framebuffer takes the attachments, the
        // vertex array records the attributes and the index buffer, and the uniforms go to the
        // program in use.
        BindAll();
        const GLenum formats[] = {GL_RGBA8, GL_DEPTH_COMPONENT24},
                     attachments[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
        for (int i = 0; i < 2; ++i) {
            glBindRenderbuffer(GL_RENDERBUFFER, renderbuffers[i]);
            glRenderbufferStorage(GL_RENDERBUFFER, formats[i], 1280, 720);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachments[i], GL_RENDERBUFFER, renderbuffers[i]);
        }
        Graphics::EditTexture(m_texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 64, 64, 0, GL_RGBA, GL_UNSIGNED_BYTE, Noise().data());
        // The default filter wants mipmaps. With only level 0 filled, the texture would count as
        // incomplete and be read as black.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, sizeof(corners), corners, GL_STATIC_DRAW);
        // An attribute remembers the buffer that is bound at this call, so each pointer must be
        // set before the next buffer is bound.
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ARRAY_BUFFER, sizeof(cornerUvs), cornerUvs, GL_STATIC_DRAW);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(0);
        glEnableVertexAttribArray(1);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[2]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, sizeof(cornerIndices), cornerIndices, GL_STATIC_DRAW);

        // One unit is one pixel, with the origin in a corner of the picture, so the places can be
        // used as they are.
        const Matrix viewProjection = Matrix::Orthographic(0, width, 0, height, -1, 1);
        // A program keeps its uniforms, so these two are set once and only the place changes from
        // quad to quad. The sampler is left at its initial 0, the unit that BindAll puts the
        // texture on.
        glUniformMatrix4fv(glGetUniformLocation(m_program, "viewProjection"), 1, GL_FALSE, viewProjection.m);
        glUniform4f(glGetUniformLocation(m_program, "color"), 1, 1, 1, 1);
        m_place = glGetUniformLocation(m_program, "place");
    }

    void DrawFrame()
    {
        // The scene draws in the same context and leaves its own state behind, so everything is
        // bound anew in each frame.
        BindAll();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (Vector3& at : m_places) {
            at = Moved(at);
            // OpenGL takes matrices column by column, so the translation is in the last four
            // numbers.
            const float matrix[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, at.x, at.y, at.z, 1};
            glUniformMatrix4fv(m_place, 1, GL_FALSE, matrix);
            glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_INT, nullptr);
        }
        std::uint32_t pixel = 0;
        // GL calls may return before anything is drawn. Reading a pixel back waits for the result,
        // so the time covers the drawing and not just the calls.
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    }

private:
    /// Through the engine, which remembers what is bound.
    void BindAll()
    {
        Graphics::SetTarget(m_framebuffer, {0, 0, width, height});
        Graphics::BindTexture(0, m_texture);
        Graphics::BindVertexArray(m_vertexArray);
        Graphics::UseProgram(m_program);
        Graphics::SetSurface({});
    }

    GLuint m_program;
    GLuint m_framebuffer = 0;
    GLuint m_vertexArray = 0;
    GLuint m_texture = 0;
    GLint m_place = 0;
    std::vector<Vector3> m_places = RandomPlaces();
};

/// The quads as scene objects.
class QuadScene
{
public:
    // All quads share one mesh, one texture and one material, as the bare ones do, and differ only
    // in their place.
    QuadScene() : m_root(GameObject::Create("root"))
    {
        auto mesh = Make<Mesh>();
        mesh->SetVertices(corners);
        mesh->SetUv(0, cornerUvs);
        mesh->SetTriangles(cornerIndices);
        auto texture = Make<Texture2D>(64, 64);
        texture->SetPixels(Noise());
        auto material = Make<Material>(Shader::Find("Unlit"));
        material->SetMainTexture(texture);
        for (const Vector3& place : RandomPlaces()) {
            GameObject& quad = GameObject::Create("quad", &m_root);
            quad.SetPosition(place);
            auto& renderer = quad.Add<MeshRenderer>();
            renderer.SetSharedMesh(mesh);
            renderer.SetSharedMaterial(material);
            m_quads.push_back(&quad);
        }
        GameObject& eye = GameObject::Create("camera", &m_root);
        // The camera stands over the middle of the picture, and half the height is 360, so it sees
        // y from 0 to 720. At 1280 x 720 that makes x go from 0 to 1280, the same view as the bare
        // projection.
        eye.SetPosition({width / 2, height / 2, -10});
        auto& camera = eye.Add<Camera>();
        camera.orthographic = true;
        camera.orthographicSize = height / 2;
        camera.clear = CameraClear::Color;
    }

    // Moves every quad through its scene object, then runs one whole engine frame with a step of a
    // sixtieth of a second.
    void RunFrame()
    {
        for (GameObject* quad : m_quads)
            quad->SetPosition(Moved(quad->Position()));
        Frame::Run(1.0 / 60);
    }

private:
    GameObject& m_root;
    std::vector<GameObject*> m_quads;
};

void Run()
{
    // Must come first: BareQuads creates its OpenGL objects in its constructor and binds them
    // through Graphics.
    Graphics::Start();
    BareQuads bare;
    QuadScene scene;
    auto drawScene = [&] {
        scene.RunFrame();
        // The counterpart of glReadPixels in DrawFrame, so that both sides are timed up to a pixel
        // that can be read.
        Display::Pixel(0, 0);
    };
    // All processors draw: on a busy machine it takes longer until both have had a good turn.
    const bench::Times times = bench::BestTimes(
        drawScene, [&] { bare.DrawFrame(); }, 5);
    bench::Report("a frame with 1,000 moving quads", times, "bare OpenGL ES", {.times = 1.29, .amount = 0.0027});
}

}   // namespace
}   // namespace engine

int main()
{
    engine::DescribeCore(engine::Registry::Instance());
    engine::DescribeRender(engine::Registry::Instance());
    engine::Run();
}
