/*
 * Computes a parabola between two points and writes it into a line renderer each frame. Update
 * derives flight time, height and gravity from the ends, `speed` and `aspectratio`, and
 * GetPosition evaluates the arc from these, so it reflects new data only after the next Update.
 * Cast is separate from the drawing: it tests the path between successive points and shares only
 * `prevPoint` with Start and SetData.
 */
#include "world/render/helpers/game_logic_draw_line.h"

#include "engine/core/scene/game_object.h"
#include "engine/physics/physics.h"

namespace world {

void GameLogicDrawLine::Describe(ClassRecord<GameLogicDrawLine>& c)
{
    c.Field("line", &GameLogicDrawLine::line);
    c.Field("density", &GameLogicDrawLine::density);
    c.Field("speed", &GameLogicDrawLine::speed);
    c.Field("startpos", &GameLogicDrawLine::startpos);
    c.Field("endpos", &GameLogicDrawLine::endpos);
    c.Field("aspectratio", &GameLogicDrawLine::aspectratio);
    c.Field("progress", &GameLogicDrawLine::progress);
    c.Method("SetData", &GameLogicDrawLine::SetData);
    c.Method("ChangeMatColor", &GameLogicDrawLine::ChangeMatColor);
}

void GameLogicDrawLine::Start()
{
    if (!line)
        line = Object().Get<LineRenderer>();
    if (line)
        line->positions.resize(PointCount());
    speed = 50;
    prevPoint = startpos = endpos = Transform().Position();
}

void GameLogicDrawLine::Update(float)
{
    if (!line)
        return;
    line->positions.resize(PointCount());

    const float length = std::hypot(endpos.x - startpos.x, endpos.z - startpos.z);
    time = length / speed;
    height = length * aspectratio;
    const float half = time / 2;
    // Ends that lie above each other give no flight time, and a speed of 0 gives an infinite or
    // undefined one; the division below needs a finite value other than 0.
    if (half == 0 || !IsFinite(half))
        return;
    // Chosen so that the fall over half the time equals the height. For 20 units at speed 50 and
    // ratio 0.5, the time is 0.4, the height 10 and this 500: 0.5 * 500 * 0.2² = 10.
    addspeed = 2 * height / (half * half);
    for (int i = 0; i <= density && i < progress * (density + 1.0f) && i < std::ssize(line->positions); ++i)
        SetLine(i, GetPosition(i));
}

int GameLogicDrawLine::PointCount() const
{
    constexpr int mostPoints = 65536;   // scripts may give any number
    // A negative `progress` or `density` can lead below 0, which must not reach resize.
    return std::clamp(Narrow<int>(progress * (density + 1.0f)), 0, mostPoints);
}

Vector3 GameLogicDrawLine::GetPosition(float index) const
{
    // Also keeps a `density` of 0, whose only point is this one, away from the division by n.
    if (index == 0)
        return startpos;
    const float n = density;
    const float fromPeak = time / n * index - time / 2;   // seconds
    const Vector3 way = endpos - startpos;
    // The parabola is 0 at both ends and `height` in the middle; the last term adds the slope
    // between the ends. At 50 segments the last point gets 50/51 of the height difference.
    const float rise = height - 0.5f * addspeed * fromPeak * fromPeak + index / (n + 1) * way.y;
    return startpos + Vector3{way.x / n * index, rise, way.z / n * index};
}

void GameLogicDrawLine::SetData(float _speed, float _density, const Vector3& _endpos, const Vector3& _startpos,
                                float _aspectratio, float _progress)
{
    speed = _speed;
    density = Narrow<int>(_density);
    endpos = _endpos;
    startpos = _startpos;
    aspectratio = _aspectratio;
    progress = _progress;
    // The next Cast starts from the object, not from the end of an earlier path.
    prevPoint = Transform().Position();
}

void GameLogicDrawLine::ChangeMatColor(float r, float g, float b, float a)
{
    // Before Start has run, `line` may still be unset, so the object's own renderer is looked up.
    LineRenderer* renderer = line ? line.Get() : Object().Get<LineRenderer>();
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr)
        material->SetColor("_MainColor", {r, g, b, a});
}

void GameLogicDrawLine::SetLine(int index, const Vector3& position)
{
    if (line && index >= 0 && index < std::ssize(line->positions))
        line->positions[index] = position;
}

bool GameLogicDrawLine::Cast(const Vector3& currentPoint)
{
    const Vector3 way = currentPoint - prevPoint;
    // The ray is as long as the step itself, with every layer in its mask.
    const bool isHit = Physics::Raycast(prevPoint, way, way.Length(), ~0u).has_value();
    prevPoint = isHit ? Transform().Position() : currentPoint;
    return isHit;
}

}   // namespace world
