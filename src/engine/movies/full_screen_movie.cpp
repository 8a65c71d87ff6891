/*
 * Shows one movie at a time over the whole screen, on an object that the code makes itself and
 * destroys at the end. Play replaces the current movie and Open builds its playback, texture and
 * material; after that Update feeds the texture and Draw stretches it over a quad. Finishing,
 * failing and being cancelled all pass through Close, which also gives presses back.
 */
#include "engine/movies/full_screen_movie.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/device/screen.h"
#include "engine/files/file.h"
#include "engine/input/input.h"

#include <limits>

namespace engine {

bool FullScreenMovie::Play(const std::string& path)
{
    static Handle<GameObject> playing;
    if (!File::Exists(MoviePlayback::FileOf(path)))
        return false;
    // Done before Open sets the new interception, because the old movie's Close clears whichever
    // one is set.
    DestroyNow(playing.Get());
    playing = &GameObject::Create("full-screen movie");
    playing->KeepOverSceneLoads();
    playing->Add<FullScreenMovie>().Open(path);
    return true;
}

void FullScreenMovie::Open(const std::string& path)
{
    m_playback = std::make_unique<MoviePlayback>(path);
    m_texture = Make<Texture2D>(1, 1);
    m_texture->Fill({0, 0, 0, 1});
    m_texture->wrap = TextureWrap::Clamp;
    m_material = Make<Material>(Shader::Find("Quads"));
    m_material->SetMainTexture(m_texture);
    m_material->SetFloat("_SrcBlend", 1);
    m_material->SetFloat("_DstBlend", 0);
    Input::InterceptPresses([this] { m_isCancelled = true; });
}

void FullScreenMovie::Close()
{
    // The exchange makes a second call do nothing, so a late Disabled can't clear the interception
    // of a newer movie.
    if (std::exchange(m_playback, nullptr))
        Input::InterceptPresses(nullptr);
}

void FullScreenMovie::Update(float)
{
    if (m_playback && !m_isCancelled && m_playback->Advance(*m_texture) != MoviePlayback::Report::Finished)
        return;
    // Copied first, since Close destroys the playback that owns the text.
    const std::string error = m_playback ? m_playback->Error() : "";
    Close();
    Destroy(&Object());
    if (!error.empty())
        Log::Error(error);
}

std::optional<Sheet::Place> FullScreenMovie::PlaceFor(const Camera* camera) const
{
    // Only the pass without a camera gets a place, and loses it once the movie is closed.
    if (camera || !m_playback)
        return {};
    constexpr int top = std::numeric_limits<int>::max();
    return Place{.sortingLayer = top, .sortingOrder = top};
}

void FullScreenMovie::Draw()
{
    const auto corner = [](float u, float v) {
        const Vector3 position{u * static_cast<float>(Screen::Width()), v * static_cast<float>(Screen::Height()), 0};
        return SheetVertex{.position = position, .color = {255, 255, 255, 255}, .uv = {u, v}};
    };
    const SheetVertex corners[] = {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
    // Both triangles share the diagonal from corner 0 to corner 2.
    static constexpr std::uint32_t indices[] = {0, 1, 2, 0, 2, 3};
    UploadVertices(corners, 0, std::size(corners));
    UploadIndices(indices);
    DrawTriangles(0, std::size(indices), Matrix::Identity(), *m_material, {}, {});
}

}   // namespace engine
