#pragma once

#include "engine/movies/movie_playback.h"
#include "engine/render/overlays/sheet.h"

namespace engine {

/// A movie stretched over the whole screen and all that is on it, black until it has opened. The frames go on behind it.
/// A touch or click ends it and reaches nobody else. Its object lasts as long as the movie, and survives scene loads.
class FullScreenMovie final : public Component, private Sheet
{
public:
    static void Describe(ClassRecord<FullScreenMovie>&) {}

    /// In place of the one that plays. Returns false for a file that isn't there.
    static bool Play(const std::string& path);

private:
    void Update(float dt) override;
    void Disabled() override { Close(); }
    void Quitting() override { Close(); }

    void Open(const std::string& path);
    void Close();

    std::optional<Place> PlaceFor(const Camera* camera) const override;
    void Draw() override;

    std::unique_ptr<MoviePlayback> m_playback;
    AssetRef<Texture2D> m_texture;
    AssetRef<Material> m_material;
    bool m_isCancelled = false;
};

}   // namespace engine
