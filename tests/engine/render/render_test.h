/*
 * Gives the picture tests a cleared scene and an orthographic camera that looks along z from (160,
 * 90, -100) onto a black background. Its half height of 90 units over 180 pixels makes one unit
 * one pixel. Tests add squares, change their materials or transforms, and then call PixelAt, which
 * runs a frame and reads from it. `camera` is made anew in SetUp, so a test that calls SetUp again
 * must not keep older references.
 */
#pragma once

#include "colors.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/render.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_settings.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {

/// A picture of 320 x 180, one unit a pixel, that begins black. Its origin is the lower left corner, as in the world.
class RenderTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        setenv("LP_NUM_THREADS", "2", 0);   // several tests run at once
        // Several suites call this function in one process; the flag lets the types be described
        // only once.
        static bool described = false;
        if (!std::exchange(described, true)) {
            DescribeCore(Registry::Instance());
            DescribeRender(Registry::Instance());
        }
    }
    void SetUp() override
    {
        Scene::Clear();
        SceneSettings::Current() = {};
        Screen::Resize(320, 180);
        camera = &AddCamera();
    }

    static Camera& AddCamera()
    {
        GameObject& object = GameObject::Create("camera");
        object.SetPosition({160, 90, -100});
        auto& camera = object.Add<Camera>();
        camera.orthographic = true;
        camera.orthographicSize = 90;
        camera.clear = CameraClear::Color;
        camera.background = Color::Black();
        return camera;
    }

    /// An upright square that the camera sees, evenly coloured.
    static MeshRenderer& AddSquare(const Vector3& center, float size, const Color& color, const char* shader = "Unlit")
    {
        // All squares share this mesh, so tests must not write into it directly. Its corners run
        // clockwise as the camera sees them, which makes this side the front, and its size of 1
        // lets the scale be the size in pixels.
        static const auto mesh = [] {
            auto square = Make<Mesh>();
            const Vector3 corners[] = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
            const Vector2 uv[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
            const std::uint32_t indices[] = {0, 1, 2, 0, 2, 3};
            square->SetVertices(corners);
            square->SetUv(0, uv);
            square->SetTriangles(indices);
            return square;
        }();
        GameObject& object = GameObject::Create("square");
        object.SetPosition(center);
        object.Transform().SetLocalScale({size, size, size});
        auto& renderer = object.Add<MeshRenderer>();
        renderer.SetSharedMesh(mesh);
        renderer.SetSharedMaterial(Make<Material>(Shader::Find(shader)));
        renderer.SharedMaterial()->SetMainColor(color);
        return renderer;
    }

    static void MakeTransparent(Renderer& renderer)
    {
        // Changes the material itself, so other renderers that share it become transparent as
        // well.
        Material& material = *renderer.SharedMaterial();
        material.SetFloat("_SrcBlend", 5);
        material.SetFloat("_DstBlend", 10);
        material.SetFloat("_ZWrite", 0);
        material.SetRenderQueue(3000);
    }

    /// Of the next frame's picture.
    static Color32 PixelAt(int x, int y)
    {
        Frame::Run(0);
        return Display::Pixel(x, y);
    }

    Camera* camera = nullptr;
};

}   // namespace engine
