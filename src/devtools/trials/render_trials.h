#pragma once

#include "engine/assets/text_asset.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/image/command_buffer.h"
#include "engine/render/textures/borrowed_texture.h"

// Components that try shader values, cameras and textures.
namespace devtools {

using namespace engine;

/// Hands a vector to a material in every frame, so that a clip which moves the field moves the material's value.
class test_Animation final : public Component
{
public:
    static void Describe(ClassRecord<test_Animation>& c);

    AssetRef<Material> Cz;
    std::string propertiesName;
    Vector4 propertiesset;

private:
    void Update(float dt) override;
};

/// Restarts an effect that a shader counts from a time, whenever it is enabled.
class test_shader_time final : public Component
{
public:
    static void Describe(ClassRecord<test_shader_time>& c) { c.Field("mesh", &test_shader_time::mesh); }

    /// Its SkinnedMeshRenderer's material gets "_StartTime", its AnimationInstancing `_HitPower`.
    Handle<GameObject> mesh;

private:
    void Enabled() override;
};

/// While it is enabled, shaders find in "_DepthBuffer" what the camera beside it has drawn when its depth is ready.
class TestDepth final : public Component
{
public:
    static void Describe(ClassRecord<TestDepth>&) {}

private:
    void Created() override { m_camera = Object().Get<Camera>(); }
    void Enabled() override;
    void Disabled() override;

    Handle<Camera> m_camera;
    BorrowedTexture m_copy;
    std::optional<CommandBuffer> m_commands;
};

/// Bends plants away from the object named "body".
class TestGrass final : public Component
{
public:
    static void Describe(ClassRecord<TestGrass>& c) { c.Field("_pos", &TestGrass::_pos); }

    Vector4 _pos;   // the shaders' "_Obstacle"

private:
    void Start() override { _pos = {1, 1, 1, 1}; }
    void Update(float dt) override;
};

/// Gives the camera beside it a cull distance for each layer, in every frame.
class TestLayerDistance final : public Component
{
public:
    static void Describe(ClassRecord<TestLayerDistance>& c);

    /// Units; 0 is the camera's far plane. Scenes and scripts have a field for each: `Layer0Default` and so on.
    std::array<float, 32> distances{};

private:
    void Update(float dt) override;
};

/// Shows a picture file on the renderer beside it.
class TextAssetExample final : public Component
{
public:
    static void Describe(ClassRecord<TextAssetExample>& c) { c.Field("imageTA", &TextAssetExample::imageTA); }

    AssetRef<TextAsset> imageTA;   // the bytes of a PNG or JPG file

private:
    void Start() override;
};

}   // namespace devtools
