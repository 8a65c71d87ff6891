/*
 * Post effects for a camera's picture, and the registration of their classes. Enabled volumes
 * stand in one shared list; a PostLayer reads it anew for each question and merges the global ones
 * that its mask admits into one bloom and one blur amount. From these it tells whether it is idle,
 * whether it wants high range, and what to draw. GradingEffect works from its own fields and needs
 * no volumes.
 */
#include "engine/post/post.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/image/bloom.h"

namespace engine {

namespace {

std::vector<PostVolume*>& EnabledVolumes()
{
    // Never freed, so a volume that is disabled while the program exits still finds the list.
    static auto& volumes = *new std::vector<PostVolume*>;
    return volumes;
}

}   // namespace

void PostBloom::Describe(ClassRecord<PostBloom>& c)
{
    c.Value().Constructor<>();
    c.Field("intensity", &PostBloom::intensity);
    c.Field("threshold", &PostBloom::threshold);
    c.Field("softKnee", &PostBloom::softKnee);
    c.Field("diffusion", &PostBloom::diffusion);
    c.Field("color", &PostBloom::color);
}

void PostRadialBlur::Describe(ClassRecord<PostRadialBlur>& c)
{
    c.Value().Constructor<>();
    c.Field("amount", &PostRadialBlur::amount);
}

void PostProfile::Describe(ClassRecord<PostProfile>& c)
{
    c.Constructor<>();
    c.Field("bloom", &PostProfile::bloom);
    c.Field("radialBlur", &PostProfile::radialBlur);
    c.Method("AddBloom", &PostProfile::AddBloom);
    c.Method("RemoveBloom", &PostProfile::RemoveBloom);
}

void PostProfile::AddBloom()
{
    // Settings that are already there are kept, so a second call resets nothing.
    if (!bloom)
        bloom.emplace();
}

void PostVolume::Describe(ClassRecord<PostVolume>& c)
{
    c.Field("isGlobal", &PostVolume::isGlobal);
    c.Field("profile", &PostVolume::profile);
}

void PostVolume::Enabled()
{
    EnabledVolumes().push_back(this);
}

void PostVolume::Disabled()
{
    // A volume that is enabled again goes to the end of the list, and its bloom then wins.
    std::erase(EnabledVolumes(), this);
}

void PostLayer::Describe(ClassRecord<PostLayer>& c)
{
    c.Field("volumeLayers", &PostLayer::volumeLayers);
    c.Field("volumeTrigger", &PostLayer::volumeTrigger);
    c.Field("antialiasing", &PostLayer::antialiasing);
    c.Field("stopsNaN", &PostLayer::stopsNaN);
}

PostLayer::Settings PostLayer::Gather() const
{
    Settings settings;
    for (const PostVolume* volume : EnabledVolumes()) {
        // The shift binds tighter than &: with mask 8, layer 3 gives 8 >> 3 & 1 = 1 and is taken,
        // layer 2 gives 2 & 1 = 0 and is not.
        if (!volume->isGlobal || !volume->profile || !(volumeLayers >> volume->Object().Layer() & 1))
            continue;
        // Points into the profile, so it is good only while that bloom exists. Later volumes
        // overwrite it.
        if (volume->profile->bloom)
            settings.bloom = &*volume->profile->bloom;
        settings.blur = std::max(settings.blur, volume->profile->radialBlur.amount);
    }
    return settings;
}

bool PostLayer::IsIdle() const
{
    const Settings settings = Gather();
    return !settings.bloom && settings.blur == 0;
}

bool PostLayer::WantsHighRange() const
{
    const PostBloom* bloom = Gather().bloom;
    // From a threshold of 1 on, bloom needs values brighter than white, which only a high range
    // picture can hold. The default of 0.9 doesn't ask for it.
    return bloom && bloom->threshold >= 1;
}

void PostLayer::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    const auto [bloom, blur] = Gather();
    if (!bloom)
        return Blur(source, destination, blur);
    const BloomPyramid pyramid{.threshold = bloom->threshold,
                               .softKnee = bloom->softKnee,
                               .diffusion = bloom->diffusion,
                               .strength = bloom->intensity,
                               .tint = bloom->color,
                               .format = source.Format()};
    if (blur == 0)
        return pyramid.Draw(source, destination, material);
    // The blur has to read the finished bloom, so that goes to a texture in between, and the glow
    // is smeared along with the picture.
    const BorrowedTexture bloomed(source, 1);
    pyramid.Draw(source, bloomed, material);
    Blur(*bloomed, destination, blur);
}

void PostLayer::Blur(RenderTexture& source, const ImageTarget& destination, float amount)
{
    if (Material* material = m_blur.Get())
        material->SetFloat("_Amount", Clamp01(amount));
    Blit(source, destination, m_blur.Get());
}

void GradingEffect::Describe(ClassRecord<GradingEffect>& c)
{
    c.Field("lut", &GradingEffect::lut);
    c.Field("contribution", &GradingEffect::contribution);
    c.Field("useLut", &GradingEffect::useLut);
}

void GradingEffect::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    material.SetTexture("_LutTex", lut);
    material.SetFloat("_Contribution", Clamp01(contribution));
    Blit(source, destination, &material);
}

void ScreenEnhancement::Describe(ClassRecord<ScreenEnhancement>& c)
{
    c.Field("profile", &ScreenEnhancement::profile);
    c.Field("quality", &ScreenEnhancement::quality);
}

void DescribePost(Registry& registry)
{
    registry.Class<PostBloom>().Class<PostRadialBlur>().Class<PostProfile>().Class<PostVolume>().Class<PostLayer>();
    registry.Class<GradingEffect>().Class<EnhancementProfile>().Class<ScreenEnhancement>();
}

}   // namespace engine
