/*
 * Components that work on what sits beside them on their object: the renderer's material or the
 * camera. The two that animate a material fetch it once in Start through OwnMaterialOn and write
 * shader properties from then on, one in each Update, the other from a job that waits between
 * cells. The camera's texture is borrowed, so it has to be detached from the camera and given back
 * before another takes its place. The last component reads the shared material and changes
 * nothing.
 */
#include "effects/small/texture_effects.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/render/renderer.h"

namespace effects {

namespace {

Material* OwnMaterialOn(const GameObject& object)
{
    Renderer* renderer = object.Get<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

}   // namespace

void UVAnim::Describe(ClassRecord<UVAnim>& c)
{
    c.Field("scrollSpeed_X", &UVAnim::scrollSpeed_X);
    c.Field("scrollSpeed_Y", &UVAnim::scrollSpeed_Y);
}

void UVAnim::Start()
{
    mat = OwnMaterialOn(Object());
    if (!mat || !mat->HasProperty("_MainTex"))
        SetEnabled(false);
}

void UVAnim::Update(float)
{
    static const ShaderName mainTexture = "_MainTex";
    // The offset comes from the time itself and is not added up: at a speed of 0.5 and a time of
    // 10 it is 5. A new speed therefore moves the texture at once to where that speed would have
    // brought it.
    if (mat)
        mat->SetTextureOffset(mainTexture, {Time::Now() * scrollSpeed_X, Time::Now() * scrollSpeed_Y});
}

void AssistSpriteShaderaa::Describe(ClassRecord<AssistSpriteShaderaa>& c)
{
    c.Field("amountX", &AssistSpriteShaderaa::amountX);
    c.Field("amountY", &AssistSpriteShaderaa::amountY);
    c.Field("Speed", &AssistSpriteShaderaa::Speed);
    c.Field("playOnce", &AssistSpriteShaderaa::playOnce);
    c.Field("delayTime", &AssistSpriteShaderaa::delayTime);
}

void AssistSpriteShaderaa::Start()
{
    mMaterial = OwnMaterialOn(Object());
    Play();
}

void AssistSpriteShaderaa::Play()
{
    // Both Enabled and Start come here. Before Start there is no material, so CanPlay turns the
    // call away and Start repeats it. The check of the job keeps two runs from writing the same
    // indexes.
    if (!CanPlay() || !IsActiveAndEnabled() || m_playing.IsRunning())
        return;
    mMaterial->SetFloat("_CellWidth", 1 / static_cast<float>(amountX));
    mMaterial->SetFloat("_CellHeight", 1 / static_cast<float>(amountY));
    m_playing = StartJob(PlayCells());
}

Job AssistSpriteShaderaa::PlayCells()
{
    static const ShaderName indexX = "_IndexX", indexY = "_IndexY";
    if (delayTime > 0)
        co_await Seconds(delayTime);
    // CanPlay is asked again after each wait, since the fields may have changed meanwhile; it also
    // keeps the division by `cells` from meeting 0.
    for (std::int64_t shown = 0; CanPlay(); ++shown) {
        const std::int64_t cells = std::int64_t(amountX) * amountY, cell = shown % cells;
        mMaterial->SetFloat(indexX, static_cast<float>(cell % amountX));
        // Rows are played from the top but numbered from the bottom. With 4 columns and 2 rows,
        // cell 5 has column 1 and row 2 - 1 - 1 = 0.
        mMaterial->SetFloat(indexY, static_cast<float>(amountY - 1 - cell / amountX));
        // A sheet of a single cell is at its last cell from the beginning; `shown > 0` lets it
        // stay for one interval before the object goes.
        if (playOnce && shown > 0 && cell == cells - 1) {
            Object().SetActive(false);
            break;
        }
        co_await Seconds(1 / Speed);
    }
}

void EffectTexture::Describe(ClassRecord<EffectTexture>& c)
{
    c.Field("width", &EffectTexture::width);
    c.Field("height", &EffectTexture::height);
    c.Field("supportDepthBuffer", &EffectTexture::supportDepthBuffer);
    // Can be read by name; the setter ignores what is assigned, as the texture belongs to
    // CreateTexture and ReleaseTexture.
    c.Computed(
        "tempA", [](EffectTexture& self) { return self.TempA; }, [](EffectTexture&, Arguments&, Results&) {});
    c.Method("CreateTexture", &EffectTexture::CreateTexture);
}

void EffectTexture::CreateTexture()
{
    if (width < 1 || height < 1) {
        throw std::invalid_argument("CreateTexture: a width and a height above 0 expected, found " +
                                    std::to_string(width) + " x " + std::to_string(height));
    }
    width = std::min(width, LargestSide);
    height = std::min(height, LargestSide);
    // Looked up before the release, so that a call without a camera leaves the earlier texture in
    // use.
    Camera* camera = Object().Get<Camera>();
    if (!camera)
        return;
    ReleaseTexture();
    cam = camera;
    camera->target = TempA = RenderTexture::Borrow(width, height, supportDepthBuffer ? 16 : 0, RenderFormat::RGB565);
}

void EffectTexture::ReleaseTexture()
{
    // The camera may have gone before this component. If it is there, it lets go of the texture
    // first, so that it doesn't draw into one that was given back.
    if (cam)
        cam->target = nullptr;
    RenderTexture::GiveBack(std::move(TempA));
}

void ArtMaterialData::Describe(ClassRecord<ArtMaterialData>& c)
{
    c.Value().Constructor<>();
    c.Field("name", &ArtMaterialData::name);
    c.Field("value", &ArtMaterialData::value);
    c.Field("offset", &ArtMaterialData::offset);
    c.Field("color", &ArtMaterialData::color);
}

void ArtMaterial::Describe(ClassRecord<ArtMaterial>& c)
{
    c.Field("propertyNames", &ArtMaterial::propertyNames);
}

void ArtMaterial::Start()
{
    const Renderer* renderer = Object().Get<Renderer>();
    const AssetRef<Material> material = renderer ? renderer->SharedMaterial() : nullptr;
    // By index: whoever hears the log may change the list.
    for (std::size_t i = 0; material && i < propertyNames.size(); ++i) {
        const std::string& name = propertyNames[i].name;
        // An entry "MainTex" matches a property "MainTex" as well as "_MainTex".
        if (material->HasProperty(name) || material->HasProperty("_" + name))
            Log::Warning("propertyNames =" + name);
    }
}

}   // namespace effects
