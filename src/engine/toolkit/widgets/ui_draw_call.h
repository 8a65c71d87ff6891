#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/quads/quad_batch.h"
#include "engine/quads/soft_clips.h"

namespace engine {

/// How a panel's vertices get into the picture.
struct PanelView
{
    static constexpr float FaintestAlpha = 0.001f;   // that is drawn

    bool isShown = false;
    int layer = 0;
    Matrix toWorld;
    std::optional<Box2> scissor;   // in the panel's space
    SoftClips clips;
};

/// What follows the render queue of a draw call: a 3D object that is drawn among the widgets.
class UIQueueFollower
{
public:
    virtual ~UIQueueFollower() = default;

    /// Returns how many queues it takes.
    virtual int SetRenderQueue(int start) = 0;
    /// The draw call ends.
    virtual void Destroy() = 0;
};

/// Draws one run of a panel's widgets that share a material and a picture; text joins any run of the built-in
/// material. The render queues of all draw calls rise in their order, so an effect can be put between two.
///
/// Each has an object at the top of the scene, which waits inactive in a pool while no panel needs it.
class UIDrawCall final : public Component
{
public:
    static void Describe(ClassRecord<UIDrawCall>& c);

    /// Destroys the pooled ones at once, from the last, until `keep` are left.
    static void ReleaseInactive(int keep);
    static int InactiveCount();

    int RenderQueue() const { return m_batch.renderQueue; }
    void SetRenderQueue(int queue);

    /// Optional; told of every change of the queue, and of the end.
    std::shared_ptr<UIQueueFollower> particleData;

private:
    friend class PanelContent;

    class Batch final : public QuadBatch
    {
    public:
        PanelView view;
        int renderQueue = 3000;

    private:
        std::optional<Place> PlaceFor(const Camera* camera) const override;
        Matrix ToWorld() const override { return view.toWorld; }
        void Draw() override;
    };

    /// Out of the pool, or a new one.
    static UIDrawCall& Take();
    void PutBack();
    void Disabled() override { m_batch.view = {}; }
    void Destroyed() override;

    Batch m_batch;
};

}   // namespace engine
