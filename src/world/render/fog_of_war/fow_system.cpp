/*
 * Keeps the fog up to date with a worker thread. Three states pass the grid to and fro: in
 * Blending the main thread fills m_step and sets NeedUpdate, the worker computes the grid and sets
 * UpdateTexture, and the main thread uploads the picture and returns to Blending. Calls that need
 * the grid outside this cycle go through IdleGrid, which waits for the worker. Revealers arrive
 * and leave through static queues, and the worker sees only the circles copied from them.
 */
#include "world/render/fog_of_war/fow_system.h"

#include "engine/files/file.h"
#include "script/entry_point_settings.h"

#include <chrono>

namespace world {

namespace {

std::string FogFilePath()
{
    return script::EntryPointSettings::AssetsPath + "/localfow.sv";
}

/// Creates it empty when it is missing.
std::string ReadFogFile()
{
    if (!File::Exists(FogFilePath()))
        File::Write(FogFilePath(), "");
    return File::ReadAll(FogFilePath());
}

}   // namespace

void FOWSystem::Describe(ClassRecord<FOWSystem>& c)
{
    c.Property("mOrigin", &FOWSystem::mOrigin);
    c.Field("worldSize", &FOWSystem::worldSize);
    c.Field("worldPos", &FOWSystem::worldPos);
    c.Field("textureSize", &FOWSystem::textureSize);
    c.Field("updateFrequency", &FOWSystem::updateFrequency);
    c.Field("textureBlendTime", &FOWSystem::textureBlendTime);
    c.Field("blurIterations", &FOWSystem::blurIterations);
    c.Field("blurPixel", &FOWSystem::blurPixel);
    c.Field("radiusOffset", &FOWSystem::radiusOffset);
    c.Field("enableSystem", &FOWSystem::enableSystem);
    c.Field("enableRender", &FOWSystem::enableRender);
    c.Field("enableFog", &FOWSystem::enableFog);
    c.Field("enableDebug", &FOWSystem::enableDebug);
    c.Field("characterRadius", &FOWSystem::characterRadius);
    c.Field("fog_speed", &FOWSystem::fog_speed);
}

void FOWSystem::Update(float dt)
{
    // Drained even when the system is disabled, so that no removed revealer stays in the list. The
    // worker may be running meanwhile, as it does not read mRevealers.
    DrainQueues();
    if (!enableSystem)
        return;
    // With a blend time of 0.5, a frame of 0.1 and a speed of 1 this grows by 0.2, so it is full
    // after five frames. A time of 0 would divide by zero and counts as full.
    mBlendFactor = textureBlendTime > 0 ? Clamp01(mBlendFactor + dt / textureBlendTime * fog_speed) : 1;
    if (!m_grid)
        return;
    if (mState == State::Blending && mNextUpdate < Time::Now()) {
        mNextUpdate = Time::Now() + updateFrequency;
        PrepareStep();
        SetState(State::NeedUpdate);
    } else if (mState == State::UpdateTexture) {
        Upload();
    }
}

void FOWSystem::CreateBuffers()
{
    // Checked before Dispose, so a bad size leaves the present buffers working.
    if (textureSize < 1 || textureSize > Texture::LargestSide)
        throw std::invalid_argument("fog of war: no texture has a side of " + std::to_string(textureSize));
    Dispose();
    m_grid.emplace(textureSize);
    mTexture = Make<Texture2D>(textureSize, textureSize);
    mTexture->wrap = TextureWrap::Clamp;
    s_hasBuffers = true;
    // Set before the thread starts, or Work could find it false and return at once.
    mThreadWork = true;
    mThread = std::thread(&FOWSystem::Work, this);
}

void FOWSystem::Dispose()
{
    // Waits for a running step. No grid means that there is no thread to join either.
    if (!IdleGrid())
        return;
    mThreadWork = false;
    SetState(State::Blending);   // wakes the worker
    // The worker uses the grid, so it must have ended before the grid is destroyed.
    mThread.join();
    m_grid.reset();
    Destroy(mTexture.Get());
    mTexture = nullptr;
    s_hasBuffers = false;
    for (auto* list : {&mRevealers, &mAdded, &mRemoved})
        list->clear();
}

void FOWSystem::AddRevealer(IFOWRevealer* revealer)
{
    if (revealer && s_hasBuffers)
        mAdded.push_back(revealer);
}

void FOWSystem::RemoveRevealer(IFOWRevealer* revealer)
{
    if (revealer && s_hasBuffers)
        mRemoved.push_back(revealer);
}

void FOWSystem::DrainQueues()
{
    // Additions go in before removals, so a revealer queued for both since the last drain does not
    // stay behind.
    mRevealers.insert(mRevealers.end(), mAdded.rbegin(), mAdded.rend());
    for (IFOWRevealer* revealer : mRemoved) {
        // Only one entry: it may have come out of its pool again meanwhile.
        if (const auto found = std::ranges::find(mRevealers, revealer); found != mRevealers.end())
            mRevealers.erase(found);
    }
    mAdded.clear();
    mRemoved.clear();
}

void FOWSystem::SetRenderSize(float size)
{
    worldSize = size;
    // The origin is the corner with the lowest x and z: a centre at x = 50 and a size of 100 put
    // it at x = 0.
    mOrigin = worldPos - Vector3{size / 2, 0, size / 2};
}

void FOWSystem::SetRenderPos(float x, float z)
{
    worldPos = {x, 20, z};
    SetRenderSize(worldSize);
}

void FOWSystem::SetBlurIterations(int iterations, int pixel)
{
    blurIterations = iterations;
    blurPixel = pixel;
}

Vector2 FOWSystem::ToTexels(const Vector3& position) const
{
    // Needs a grid, which the callers make sure of. With 128 texels over a size of 512, a point 40
    // from the origin in x lies at texel 10.
    return Vector2{position.x - mOrigin.x, position.z - mOrigin.z} * (m_grid->Side() / worldSize);
}

void FOWSystem::PrepareStep()
{
    DrainQueues();
    // mElapsed is the measured time of the last step. It stands for how far the picture will have
    // blended on by the time this step is done.
    m_step.blend = textureBlendTime > 0 ? Clamp01(mBlendFactor + mElapsed / textureBlendTime) : 1;
    m_step.blurIterations = blurIterations;
    m_step.circles.clear();
    for (const IFOWRevealer* revealer : mRevealers) {
        // An invalid revealer can still be listed here until its removal has been queued and
        // drained.
        if (!revealer->IsValid())
            continue;
        const Vector2 centre = ToTexels(revealer->GetPosition());
        m_step.circles.push_back(
            {centre.x, centre.y, revealer->GetRadius() * (m_grid->Side() / worldSize) - radiusOffset});
    }
}

void FOWSystem::Upload()
{
    // Set first, so that with rendering off the upload stays due: Update tries again in each frame
    // and begins no new step until it succeeds.
    SetState(State::UpdateTexture);
    if (!enableRender || !mTexture)
        return;
    mTexture->SetPixels(m_grid->Picture());
    mBlendFactor = 0;
    SetState(State::Blending);
}

void FOWSystem::Work()
{
    for (;;) {
        {
            std::unique_lock lock(m_mutex);
            m_stateChanged.wait(lock, [&] { return mState == State::NeedUpdate || !mThreadWork; });
        }
        // The grid is computed below without the lock. The state NeedUpdate keeps the other thread
        // away from it, not the mutex.
        if (!mThreadWork)
            return;
        const auto start = std::chrono::steady_clock::now();
        m_grid->Update(m_step);
        mElapsed = std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
        SetState(State::UpdateTexture);
    }
}

void FOWSystem::SetState(State state)
{
    std::lock_guard lock(m_mutex);
    mState = state;
    // Wakes all, because the worker and IdleGrid wait on the same condition for different states.
    m_stateChanged.notify_all();
}

FogGrid* FOWSystem::IdleGrid()
{
    std::unique_lock lock(m_mutex);
    // Can block for as long as a step takes. Only Update sets NeedUpdate, so the grid stays idle
    // for a caller on the same thread.
    m_stateChanged.wait(lock, [&] { return mState != State::NeedUpdate; });
    return m_grid ? &*m_grid : nullptr;
}

void FOWSystem::RenderImmediately()
{
    if (FogGrid* grid = IdleGrid()) {
        PrepareStep();
        grid->Update(m_step);
        Upload();
    }
    // Upload has just set this to 0, which would start a slow blend; 1 shows the new fog at once.
    mBlendFactor = 1;
}

bool FOWSystem::IsVisible(const Vector3& position)
{
    const FogGrid* grid = IdleGrid();
    return grid && grid->IsVisible(ToTexels(position).x, ToTexels(position).y);
}

bool FOWSystem::IsExplored(const Vector3& position)
{
    const FogGrid* grid = IdleGrid();
    return grid && grid->IsExplored(ToTexels(position).x, ToTexels(position).y);
}

void FOWSystem::SaveFogOfWarTex()
{
    if (const FogGrid* grid = IdleGrid()) {
        const std::string text = grid->ToText();
        // Overwrites the beginning of the old text. If that was longer, its tail stays, but Parse
        // stops after one line for each texel.
        File::Write(FogFilePath(), ReadFogFile().replace(0, text.size(), text));
    }
}

void FOWSystem::SetFogOfWarTex()
{
    FogGrid* grid = IdleGrid();
    const std::string text = grid ? ReadFogFile() : "";
    if (text.empty())
        return;
    grid->Parse(text);
    Upload();
}

}   // namespace world
