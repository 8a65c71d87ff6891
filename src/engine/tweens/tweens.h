#pragma once

#include "engine/tweens/tween.h"

namespace engine {

/// Makes tweens and plays them: once a frame in the Tweens phase, in the order of their making. None moves inside the
/// call that makes it, and one that a callback makes begins in the next frame. The result need not be kept.
///
///     auto fade = Tweens::To(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, 0.0f, 0.3f);
///     fade->ease = Ease::InOutQuad;
///     fade->OnComplete([panel] { Destroy(panel.Get()); });
///
/// transform_tweens.h has those of transforms.
class Tweens
{
public:
    /// A float or a vector of the owner's, from what `get(owner)` returns to `end`. `set(owner, value)` never gets
    /// infinity or not-a-number.
    template <class Owner, class Get, class Set, class V>
    static std::shared_ptr<Tweener> To(Owner& owner, Get get, Set set, V end, float seconds)
    {
        return Along(owner, get, seconds, [set, end](Owner& o, const V& start, float progress) {
            const V value = Between(start, end, progress);
            if (IsNumber(value))
                std::invoke(set, o, value);
        });
    }
    /// Any other way: `show(owner, start, progress)`, with what `get(owner)` returned when the tween began.
    template <class Owner, class Get, class Show>
    static std::shared_ptr<Tweener> Along(Owner& owner, Get get, float seconds, Show show)
    {
        return Play(std::make_shared<OwnedTweener<Owner, Get, Show>>(owner, get, seconds, std::move(show)));
    }
    /// A plain value that has no owner.
    static std::shared_ptr<Tweener> Float(float start, float end, float seconds, std::function<void(float)> set);
    static std::shared_ptr<Tween> DelayedCall(float seconds, Tween::Callback callback);
    /// Empty; it ends at its first step unless something is appended.
    static std::shared_ptr<Sequence> NewSequence() { return Play(std::make_shared<Sequence>()); }

    /// The frame's part.
    static void Step(float scaledSeconds, float unscaledSeconds);

    /// Not clamped, and exactly `end` at 1.
    template <class V>
    static V Between(const V& start, const V& end, float progress)
    {
        return progress == 1 ? end : start + (end - start) * progress;
    }
    static bool IsNumber(float value) { return std::isfinite(value); }
    static bool IsNumber(Vector2 v) { return std::isfinite(v.x + v.y); }
    static bool IsNumber(const Vector3& v) { return std::isfinite(v.x + v.y + v.z); }

private:
    template <class T, class Get, class ShowFunction>
    class OwnedTweener final : public Tweener
    {
    public:
        OwnedTweener(T& owner, Get get, float seconds, ShowFunction show)
            : Tweener(seconds), m_owner(&owner), m_show(std::move(show)), m_get(get)
        {}

    private:
        void Show(bool) override { Apply(Progress()); }
        void ShowStart() override { Apply(0); }
        [[gnu::always_inline]] void Apply(float progress)
        {
            T* owner = m_owner.Get();
            if (!owner)
                return Kill();
            if (!m_start)
                m_start = std::invoke(m_get, *owner);
            m_show(*owner, *m_start, progress);
        }
        EngineObject* Owner() const override { return m_owner.Get(); }

        Handle<T> m_owner;
        std::optional<std::decay_t<std::invoke_result_t<Get, T&>>> m_start;
        ShowFunction m_show;
        [[no_unique_address]] Get m_get;
    };

    template <class T>
    static std::shared_ptr<T> Play(std::shared_ptr<T> tween)
    {
        Playing().push_back(tween);
        return tween;
    }
    static std::vector<std::shared_ptr<Tween>>& Playing();
};

/// Describes the module's classes, and adds its work to the frame.
void DescribeTweens(Registry& registry);

}   // namespace engine
