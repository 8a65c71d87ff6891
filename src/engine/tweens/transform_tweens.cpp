/*
 * Builds the tweens that move, turn, scale and shake a Transform. Plain ones hand a getter, a
 * setter and an end value to Tweens::To. The others give Tweens::Along a function that works out
 * the pose from the start value and the progress, and doesn't write a result that is no number. As
 * each step begins at the start value, errors don't add up.
 */
#include "engine/tweens/transform_tweens.h"

#include "engine/maths/random.h"

namespace engine {

namespace {

/// The offsets of a shake: straight lines from zero over its swings back to zero.
class ShakePath
{
public:
    ShakePath(const Shake& shake, float seconds)
    {
        constexpr float mostSwings = 1000;
        const float wanted = static_cast<float>(shake.vibrato) * seconds;
        // At least 2 swings and at most 1000; NaN fails the comparison and gives 2, so it never
        // reaches the cast. A vibrato of 10 over half a second makes 5 swings, which is 6 points.
        const int swings = wanted > 2 ? static_cast<int>(std::min(wanted, mostSwings)) : 2;
        // 1 for each axis that has strength, else 0. Scaling by it before normalizing keeps
        // directions from losing length to an axis that doesn't shake.
        const Vector3 axes{float(shake.strength.x != 0), float(shake.strength.y != 0), float(shake.strength.z != 0)};
        Random& random = GlobalRandom();
        Vector3 direction = Scale(random.InUnitSphere(), axes).Normalized();
        m_points.resize(static_cast<std::size_t>(swings) + 1);
        // The first and last points are left at zero, so that the shake starts and ends at rest.
        for (int i = 1; i < swings; ++i) {
            // Fades out evenly: with 5 swings the four points get 4/4, 3/4, 2/4 and 1/4 of the
            // strength.
            m_points[i] = Scale(direction, shake.strength) * (float(swings - i) / float(swings - 1));
            // The next swing goes the opposite way, turned aside by at most `randomness` degrees;
            // 0 gives a straight back and forth.
            const float deviation = random.Fraction() * 180 * Clamp01(shake.randomness / 180);
            const Vector3 turned = Quaternion::AngleAxis(deviation, random.InUnitSphere()) * -direction;
            const Vector3 next = Scale(turned, axes).Normalized();
            // Nothing may be left once the turned direction is cut down to the shaking axes, for
            // instance with a single axis; then it simply reverses.
            direction = next == Vector3() ? -direction : next;
        }
    }

    Vector3 At(float progress) const
    {
        // Only the fraction counts, so progress beyond 1 runs through the path again. Exactly 1
        // lands on the first point, which is zero like the last.
        const float place = (progress - std::floor(progress)) * static_cast<float>(m_points.size() - 1);
        // Rounding can bring the fraction up to 1; the limit keeps i + 1 inside the list.
        const std::size_t i = std::min(Narrow<std::size_t>(place), m_points.size() - 2);
        return Lerp(m_points[i], m_points[i + 1], place - static_cast<float>(i));
    }

private:
    std::vector<Vector3> m_points;
};

/// `angles(progress)` on top of the local rotation at the start.
template <class F>
std::shared_ptr<Tweener> TurnBy(Transform& transform, float seconds, F angles)
{
    auto show = [angles = std::move(angles)](Transform& t, const Quaternion& start, float progress) {
        if (const Vector3 turn = angles(progress); Tweens::IsNumber(turn))
            t.SetLocalRotation(start * Quaternion::Euler(turn));
    };
    return Tweens::Along(transform, &Transform::LocalRotation, seconds, std::move(show));
}

/// The shortest way; `progress` may lie outside 0 to 1.
Quaternion TurnBetween(const Quaternion& start, const Quaternion& end, float progress)
{
    // Gives the end itself, free of rounding.
    if (progress == 1)
        return end;
    const Quaternion turn = Inverse(start) * end;
    // A quaternion and its negative are the same rotation, and a negative w means more than 180
    // degrees. A turn of 270 about y so becomes one of 90 about -y.
    const Vector3 axis = Vector3{turn.x, turn.y, turn.z} * (turn.w < 0 ? -1.0f : 1.0f);
    const float degrees = 2 * std::atan2(axis.Length(), std::abs(turn.w)) * RadToDeg;
    return start * Quaternion::AngleAxis(degrees * progress, axis);
}

}   // namespace

std::shared_ptr<Tweener> TweenWorldPosition(Transform& transform, const Vector3& end, float seconds)
{
    return Tweens::To(transform, &Transform::Position, &Transform::SetPosition, end, seconds);
}

std::shared_ptr<Tweener> TweenLocalPosition(Transform& transform, const Vector3& end, float seconds)
{
    auto set = [](Transform& t, const Vector3& position) { t.SetLocalPosition(position); };
    return Tweens::To(transform, &Transform::LocalPosition, set, end, seconds);
}

std::shared_ptr<Tweener> TweenLocalScale(Transform& transform, const Vector3& end, float seconds)
{
    auto set = [](Transform& t, const Vector3& scale) { t.SetLocalScale(scale); };
    return Tweens::To(transform, &Transform::LocalScale, set, end, seconds);
}

std::shared_ptr<Tweener> TweenLocalScaleY(Transform& transform, float end, float seconds)
{
    auto get = [](Transform& t) { return t.LocalScale().y; };
    // Reads x and z anew at each step, so other changes to them during the tween survive.
    auto set = [](Transform& t, float y) { t.SetLocalScale({t.LocalScale().x, y, t.LocalScale().z}); };
    return Tweens::To(transform, get, set, end, seconds);
}

std::shared_ptr<Tweener> TweenWorldRotation(Transform& transform, const Vector3& end, float seconds)
{
    auto show = [end = Quaternion::Euler(end)](Transform& t, const Quaternion& start, float progress) {
        const Quaternion rotation = TurnBetween(start, end, progress);
        // The dot product folds all components into one number, which NaN in any of them spoils.
        if (Tweens::IsNumber(Dot(rotation, end)))
            t.SetRotation(rotation);
    };
    return Tweens::Along(transform, &Transform::Rotation, seconds, show);
}

std::shared_ptr<Tweener> TweenLocalTurn(Transform& transform, const Vector3& angles, float seconds)
{
    return TurnBy(transform, seconds, [angles](float progress) { return angles * progress; });
}

std::shared_ptr<Tweener> TweenJump(Transform& transform, const Vector3& end, float height, int jumps, float seconds)
{
    auto show = [end, height, arcs = float(std::max(jumps, 1))](Transform& t, const Vector3& start, float progress) {
        // How far the present arc has come. 4 * part * (1 - part) is 0 at both ends and 1 in the
        // middle: with 2 jumps and height 3, progress 0.25 is mid-arc and 3 up.
        const float part = progress * arcs - std::floor(progress * arcs);
        const Vector3 position = Tweens::Between(start, end, progress) + Vector3{0, 4 * part * (1 - part) * height, 0};
        if (Tweens::IsNumber(position))
            t.SetPosition(position);
    };
    auto tween = Tweens::Along(transform, &Transform::Position, seconds, show);
    // Progress drives the arcs as well as the way, so another ease would make the jumps differ in
    // length of time.
    tween->ease = Ease::Linear;
    return tween;
}

std::shared_ptr<Tweener> TweenShakePosition(Transform& transform, const Shake& shake, float seconds)
{
    // The path is drawn here, once, when the tween is made; the steps only read it.
    auto show = [path = ShakePath(shake, seconds)](Transform& t, const Vector3& start, float progress) {
        if (const Vector3 position = start + path.At(progress); Tweens::IsNumber(position))
            t.SetLocalPosition(position);
    };
    return Tweens::Along(transform, &Transform::LocalPosition, seconds, std::move(show));
}

std::shared_ptr<Tweener> TweenShakeRotation(Transform& transform, const Shake& shake, float seconds)
{
    // The same kind of path, with its offsets taken as Euler angles on top of the starting
    // rotation.
    return TurnBy(transform, seconds, [path = ShakePath(shake, seconds)](float progress) { return path.At(progress); });
}

}   // namespace engine
