#pragma once

#include "engine/render/textures/texture.h"
#include "foundation/containers/singleton.h"
#include "world/render/fog_of_war/fog_grid.h"
#include "world/render/fog_of_war/revealers.h"

#include <atomic>
#include <condition_variable>
#include <thread>

namespace world {

/// The fog of war over a square of the map: its grid, its texture, and the worker thread that updates the grid.
///
/// It is dormant: the client never calls CreateBuffers, so nothing is visible or explored, and there is no file.
///
/// All calls belong to the main thread. `mState` hands the grid over: the worker has it in NeedUpdate, with copies of the
/// revealers' circles; whatever else needs the grid waits until that state has ended.
class FOWSystem final : public foundation::VeroSingleton<FOWSystem>
{
public:
    enum class State
    {
        Blending = 0,
        NeedUpdate = 1,
        UpdateTexture = 2
    };

    static void Describe(ClassRecord<FOWSystem>& c);

    /// Makes grid and texture, of `textureSize`, and starts the worker. Only revealers that are added afterwards count.
    /// Throws std::invalid_argument for a size that no texture can have.
    void CreateBuffers();

    // A revealer must not be freed before it is removed. Nothing is queued without buffers.
    static void AddRevealer(IFOWRevealer* revealer);
    static void RemoveRevealer(IFOWRevealer* revealer);

    void SetRenderSize(float size);
    /// The centre; its height becomes 20.
    void SetRenderPos(float x, float z);
    void SetCharacterRadius(float radius) { characterRadius = radius; }
    void SetBlurIterations(int iterations, int pixel);

    /// Updates the grid on this thread, and shows it without a blend.
    void RenderImmediately();
    bool IsVisible(const Vector3& position);
    bool IsExplored(const Vector3& position);

    /// Writes the grid over the beginning of "localfow.sv" in the asset folder.
    void SaveFogOfWarTex();
    /// Reads that file. Throws for a damaged one, see FogGrid::Parse.
    void SetFogOfWarTex();

    /// Null without buffers.
    Texture2D* texture() const { return mTexture.Get(); }
    float blendFactor() const { return mBlendFactor; }
    /// Seconds that the worker's last update took.
    float elapsed() const { return mElapsed; }

    Vector3 mOrigin;                 // the low corner, in the world
    float worldSize = 512;           // the side, in units
    Vector3 worldPos;                // the centre
    int textureSize = 512;           // texels a side
    float updateFrequency = 0.1f;    // seconds between two updates
    float textureBlendTime = 0.5f;   // seconds to blend a new fog in
    int blurIterations = 2;
    float radiusOffset = 0;   // texels taken off every radius
    bool enableSystem = true;
    bool enableRender = true;   // off: the fog's objects are hidden, and the texture stays as it is
    bool enableFog = true;      // off: unexplored ground looks explored
    float fog_speed = 1;        // multiplies the speed of the blend

    // Only stored.
    int blurPixel = 1;
    bool enableDebug = false;
    float characterRadius = 35;

private:
    void Update(float dt) override;
    void Dispose() override;
    void Destroyed() override { Dispose(); }

    static void DrainQueues();
    Vector2 ToTexels(const Vector3& position) const;
    void PrepareStep();
    void Upload();
    void Work();
    void SetState(State state);
    /// Null without buffers. Waits for the worker's step.
    FogGrid* IdleGrid();

    inline static bool s_hasBuffers = false;
    inline static std::vector<IFOWRevealer*> mRevealers, mAdded, mRemoved;

    std::optional<FogGrid> m_grid;
    FogGrid::Step m_step;
    AssetRef<Texture2D> mTexture;
    float mBlendFactor = 0;   // from the old fog to the new, 0 to 1
    float mNextUpdate = 0;    // game time
    std::atomic<float> mElapsed = 0;
    std::atomic<State> mState = State::Blending;   // written under the mutex
    std::atomic<bool> mThreadWork = false;
    std::mutex m_mutex;
    std::condition_variable m_stateChanged;
    std::thread mThread;
};

}   // namespace world
