#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"

namespace effects {

using namespace engine;

/// On the root of a piece of a scene: its lightmaps, and where its renderers lie in them. Renderers that are gone are
/// skipped.
class LightmapSavingData final : public Component
{
public:
    /// In files and scripts "LightmapTextureData", and so the other two.
    struct TextureData
    {
        static void Describe(ClassRecord<TextureData>& c);

        AssetRef<Texture2D> lightmapFar;    // colour
        AssetRef<Texture2D> lightmapNear;   // direction
        AssetRef<Texture2D> lightmapmask;   // shadow mask
    };
    struct RendererData
    {
        static void Describe(ClassRecord<RendererData>& c);

        Handle<Renderer> renderer;
        int lightmapIndex = 0;   // among this piece's textures; -1: none
        Vector4 lightmapScaleOffset;
    };
    /// Only stored.
    struct DynamicLoadData
    {
        static void Describe(ClassRecord<DynamicLoadData>& c);

        int guid = 0;
        int gridIndex = 0;
        Vector3 position;
        Quaternion rotation = Quaternion::Identity();
        std::string path;
        bool isLightMap = false;
    };

    static void Describe(ClassRecord<LightmapSavingData>& c);

    /// Appends the effective textures to the scene's lightmaps, and points the renderers at them.
    void LoadData() { Append(EffectiveTextureDatas(), false); }
    /// The same; the renderers keep their scale and offset.
    void LoadLightmapIndex() { Append(EffectiveTextureDatas(), true); }
    /// `textureDatas` become the scene's only lightmaps.
    void ReplaceData(bool indexOnly);
    /// Records the scene's lightmaps, and all renderers on and below the object that are in no static batch.
    void SaveData(GameObject& sceneObj, bool bSaveLightmapTextures);

    bool HasOverrideTextureDatas() const { return !overrideTextureDatas.empty(); }
    const std::vector<TextureData>& EffectiveTextureDatas() const
    {
        return HasOverrideTextureDatas() ? overrideTextureDatas : textureDatas;
    }

    int lightmapsMode = 0;
    std::vector<TextureData> overrideTextureDatas;
    std::vector<TextureData> textureDatas;
    std::vector<RendererData> rendererDatas;
    std::vector<DynamicLoadData> dynamicLoadDatas;

private:
    void Append(const std::vector<TextureData>& textures, bool indexOnly) const;
    void SaveTextures();
};

}   // namespace effects
