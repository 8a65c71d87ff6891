/*
 * Fills the engine's registry and the script registry in turn, module by module. Where a module
 * has a pair of calls, the first describes its classes to the engine and the second extends them
 * for scripts, so the order within a pair matters. Tweens and particles need only enumerations for
 * scripts, which are registered here directly.
 */
#include "script/engine/engine_classes.h"

#include "engine/animation/animation_player.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/canvas/canvas.h"
#include "engine/core/core.h"
#include "engine/device/device.h"
#include "engine/movies/movie_players.h"
#include "engine/particles/particle_system.h"
#include "engine/particles/particles.h"
#include "engine/physics/physics.h"
#include "engine/post/post.h"
#include "engine/quads/sprite.h"
#include "engine/render/render.h"
#include "engine/terrain/terrain.h"
#include "engine/text/font.h"
#include "engine/timeline/timeline.h"
#include "engine/toolkit/toolkit.h"
#include "engine/tweens/tween.h"
#include "engine/tweens/tweens.h"

// The eases outnumber what an enumeration usually has.
template <>
inline constexpr int engine::EnumLimit<engine::Ease> = 40;

namespace script {

void DescribeEngine(ScriptRegistry& r)
{
    Registry& engine = Registry::Instance();

    DescribeCore(engine);
    DescribeMathsClasses(r);
    DescribeCoreClasses(r);
    DescribeInputClasses(r);

    DescribeDevice(engine);
    DescribeDeviceClasses(r);

    DescribeAssets(engine);
    DescribeAssetClasses(r);

    DescribeAnimation(engine);
    DescribeAnimationClasses(r);
    DescribeTweens(engine);
    // The raised EnumLimit for Ease has to stand above this first use, as a template can't be
    // specialized once it has been instantiated.
    r.Enumeration<Ease>().Enumeration<LoopType>();

    DescribeRender(engine);
    DescribeRenderClasses(r);
    DescribeParticles(engine);
    r.Enumeration<ParticleShape>().Enumeration<ParticleScaling>();
    DescribePost(engine);

    DescribeQuads(engine);
    DescribeText(engine);
    DescribeCanvas(engine);
    // RectTransform takes over the members that Transform has by then, so whatever describes or
    // extends Transform belongs before this call.
    DescribeCanvasClasses(r);
    DescribeToolkit(engine);
    DescribeToolkitClasses(r);

    DescribeAudio(engine);
    DescribeMovies(engine);
    DescribeTimeline(engine);

    DescribePhysics(engine);
    DescribePhysicsClasses(r);
    DescribeTerrain(engine);
}

}   // namespace script
