/*
 * Sets up a small lit scene for tests that compare rendered pixels with numbers, and collects what
 * is logged meanwhile. A test adds a figure, changes its material or components, lets frames pass
 * with Wait and then checks a pixel with Shows. Under the white ambient light the figure's grey of
 * 0.4 is expected as 0.4 * 255 = 102, the number the colour checks build on.
 */
#pragma once

#include "described.h"
#include "engine/core/log.h"
#include "engine/render/render_test.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"

#include <gmock/gmock.h>

namespace effects {

using namespace engine;

/// RenderTest's picture, under a white ambient light. Frames last 1/8 s.
class MaterialTest : public RenderTest
{
protected:
    static constexpr float dt = 0.125f;

    static void SetUpTestSuite() { DescribeOnce(); }
    void SetUp() override
    {
        RenderTest::SetUp();
        SceneSettings::Current().ambientLight = Color::White();
        // The recorder holds `this`, so TearDown has to replace it before the fixture is gone; a
        // later message would otherwise go into a dead vector.
        Log::SetRecorder([this](LogKind, std::string_view text) { logged.emplace_back(text); });
    }
    void TearDown() override { Log::SetRecorder({}); }

    static void Wait(int frames = 1)
    {
        while (frames-- > 0)
            Frame::Run(dt);
    }

    /// A ball of 40 units on one bone, in a grey material named "skin".
    static SkinnedMeshRenderer& AddFigure(const Vector3& position = {160, 90, 0}, GameObject* parent = nullptr)
    {
        GameObject& figure = GameObject::Create("figure", parent);
        figure.SetPosition(position);
        figure.Transform().SetLocalScale({40, 40, 40});
        // The bone data goes into a copy, so that the primitive itself stays without bones.
        auto mesh = Make<Mesh>(*PrimitiveMesh(Primitive::Sphere));
        mesh->SetBonesOfVertices(std::vector<BoneIndices>(mesh->Vertices().size()));
        mesh->SetBoneWeights(std::vector<Vector4>(mesh->Vertices().size(), {1, 0, 0, 0}));
        mesh->SetBindPoses(std::vector<Matrix>(1));
        auto material = Make<Material>(Shader::Find("Lumen Crest/Character"));
        material->SetName("skin");
        material->SetColor("_MainColor", {0.4f, 0.4f, 0.4f});
        auto& body = figure.Add<SkinnedMeshRenderer>();
        body.SetSharedMesh(mesh);
        body.SetSharedMaterial(material);
        body.bones = {&GameObject::Create("bone", &figure).Transform()};
        return body;
    }

    /// Pixels row by row from the lower left, unfiltered.
    static AssetRef<Texture2D> TextureOf(int width, const std::vector<Color>& pixels)
    {
        // With a width of 2, pixel 2 lands at (0, 1), the start of the second row from below. If
        // the count is no multiple of the width, the division drops the last pixels.
        const int height = static_cast<int>(pixels.size()) / width;
        auto texture = Make<Texture2D>(width, height);
        for (int i = 0; i < width * height; ++i)
            texture->SetPixel(i % width, i / width, pixels[static_cast<std::size_t>(i)]);
        texture->filter = TextureFilter::Point;
        return texture;
    }

    static testing::AssertionResult Shows(int x, int y, int r, int g, int b, int tolerance = 2)
    {
        const Color32 p = PixelAt(x, y);
        if (std::max({std::abs(p.r - r), std::abs(p.g - g), std::abs(p.b - b)}) <= tolerance)
            return testing::AssertionSuccess();
        // The unary plus makes a byte channel print as a number and not as a character.
        return testing::AssertionFailure() << "found " << +p.r << " " << +p.g << " " << +p.b;
    }

    std::vector<std::string> logged;
};

}   // namespace effects
