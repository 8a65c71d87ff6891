#include "cutscenes/timeline/cutscene_clips.h"

#include "engine/animation/clip_player.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "foundation/scene/ec_ozmic_helper.h"

namespace cutscenes {

namespace {

class PlayCGAnimBehaviour final : public TimelineBehaviour
{
public:
    PlayCGAnimBehaviour(GameObject* character, AssetRef<AnimationClip> clip)
        : player(character), anim_clip(std::move(clip))
    {}

    void OnBehaviourPlay() override
    {
        if (Animator* animator = player ? player->Get<Animator>() : nullptr)
            ClipPlayer::Play(*animator, anim_clip);
    }
    void OnGraphStop() override { Log::Warning("OnGraphStop = " + ClipName()); }
    void OnPlayableDestroy() override { Log::Warning("OnPlayableDestroy = " + ClipName()); }

private:
    std::string ClipName() const { return anim_clip ? anim_clip->Name() : ""; }

    Handle<GameObject> player;
    AssetRef<AnimationClip> anim_clip;
};

class BulletTimeBehaviour final : public TimelineBehaviour
{
public:
    explicit BulletTimeBehaviour(float endScale) : m_endScale(endScale) {}

    void OnBehaviourPlay() override { _originalTimeScale = Time::Scale(); }
    void ProcessFrame(float localTime, float duration) override
    {
        if (localTime > 0 && IsFinite(m_endScale))
            Time::SetScale(Lerp(_originalTimeScale, m_endScale, localTime / duration));
    }

private:
    float m_endScale;
    float _originalTimeScale = 1;
};

}   // namespace

void PlayCGAnim::Describe(ClassRecord<PlayCGAnim>& c)
{
    c.Parent<PlayableAsset>();
    c.Field("anim_clip", &PlayCGAnim::anim_clip);
    c.Field("player_name", &PlayCGAnim::player_name);
    c.Computed(
        "player", [](PlayCGAnim& self) { return self.player; },
        [](PlayCGAnim& self, GameObject* chosen) {
            self.player = chosen;
            self.OnPlayerChange(chosen);
        });
    c.Method("OnPlayerChange", &PlayCGAnim::OnPlayerChange);
}

std::unique_ptr<TimelineBehaviour> PlayCGAnim::CreatePlayable(GameObject& owner)
{
    return std::make_unique<PlayCGAnimBehaviour>(foundation::ECOzmicHelper::FindChildRecursively(&owner, player_name),
                                                 anim_clip);
}

bool PlayCGAnim::OnPlayerChange(GameObject* obj)
{
    if (obj)
        player_name = obj->Name();
    return true;
}

void BulletTimePlayable::Describe(ClassRecord<BulletTimePlayable>& c)
{
    c.Parent<PlayableAsset>();
    c.Field("BulletTimeTimeScale", &BulletTimePlayable::BulletTimeTimeScale);
}

std::unique_ptr<TimelineBehaviour> BulletTimePlayable::CreatePlayable(GameObject&)
{
    return std::make_unique<BulletTimeBehaviour>(BulletTimeTimeScale);
}

}   // namespace cutscenes
