/*
 * Runs two scenes for trying out effects by hand. Fx_Bonus plays a sequence as a job: it shows the
 * opening effect, waits, then goes through the directions in order and shows a missile and an
 * effect of random quality under each one's object; DisableFxAll hides them again and restores the
 * positions that Start recorded. AdjustMove drives a target along z in a loop and follows it with
 * its own object, while its other methods act only when called.
 */
#include "effects/small/test_rigs.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/maths/random.h"
#include "engine/render/facing/line_renderer.h"
#include "entities/animation/motiqan_control.h"

namespace effects {

namespace {

constexpr Vector3 trackStart{10, 0, 0};
// Units. It serves both as the z at which the target's run ends and as the size of the grid.
constexpr int gridSize = 100;

void ShowIfAny(const Handle<GameObject>& object, bool shown)
{
    if (object)
        object->SetActive(shown);
}

/// Returns whether there is such a child.
bool ShowChild(const Handle<GameObject>& parent, const std::string& name, bool shown)
{
    Transform* child = parent ? parent->Transform().Find(name) : nullptr;
    if (child)
        child->Object().SetActive(shown);
    return child != nullptr;
}

// The lists are fields that a template fills, so they may be shorter than the enumeration. With
// three entries, index 3 already throws, and the message names the list.
template <class T, class E>
T EntryFor(const std::vector<T>& list, E enumerator, const char* listName)
{
    const int index = static_cast<int>(enumerator);
    if (index < 0 || index >= std::ssize(list))
        throw std::out_of_range(std::string("PlaySubFx: ") + listName + " has no entry " + std::to_string(index));
    return list[static_cast<std::size_t>(index)];
}

}   // namespace

void Fx_Bonus::Describe(ClassRecord<Fx_Bonus>& c)
{
    c.Field("startKey", &Fx_Bonus::startKey);
    c.Field("resetKey", &Fx_Bonus::resetKey);
    c.Field("backGroundFx", &Fx_Bonus::backGroundFx);
    c.Field("fx1", &Fx_Bonus::fx1);
    c.Field("delay", &Fx_Bonus::delay);
    c.Field("eachDirectionDelay", &Fx_Bonus::eachDirectionDelay);
    c.Field("directionObjs", &Fx_Bonus::directionObjs);
    c.Field("order", &Fx_Bonus::order);
    c.Field("missleObjectName", &Fx_Bonus::missleObjectName);
    c.Field("fxObjectName", &Fx_Bonus::fxObjectName);
    // StartFx is a coroutine, so a script's call has to pass its Job to StartJob, as the key does.
    c.Method("StartFx", [](Fx_Bonus& self) { self.StartJob(self.StartFx()); });
    c.Method("Reset", &Fx_Bonus::Reset);
    c.Method("RandomQuality", &Fx_Bonus::RandomQuality);
    c.Method("PlaySubFx", &Fx_Bonus::PlaySubFx);
    c.Method("DisableFxAll", &Fx_Bonus::DisableFxAll);
}

void Fx_Bonus::Start()
{
    // A missing object gets an entry as well, so that the indexes stay those of directionObjs.
    for (const Handle<GameObject>& object : directionObjs)
        oriPositions.push_back(object ? object->Transform().LocalPosition() : Vector3());
    ShowIfAny(backGroundFx, true);
}

void Fx_Bonus::Update(float)
{
    if (Input::WentDown(startKey))
        StartJob(StartFx());
    if (Input::WentDown(resetKey))
        Reset();
}

Job Fx_Bonus::StartFx()
{
    ShowIfAny(fx1, true);
    ShowIfAny(backGroundFx, false);
    co_await Seconds(delay);
    for (std::size_t i = 0; i < order.size(); ++i) {
        // As an unsigned number a negative direction becomes huge, so this one comparison rejects
        // both ends. A rejected direction still waits its delay.
        if (static_cast<std::size_t>(order[i]) < directionObjs.size())
            PlaySubFx(order[i], static_cast<SubFxQuality>(RandomQuality()));
        // Directions beyond the list of delays follow at once: with one delay of 0.2 and three
        // directions, the second comes 0.2 seconds after the first, and the third together with
        // the second.
        if (i < eachDirectionDelay.size())
            co_await Seconds(eachDirectionDelay[i]);
    }
}

int Fx_Bonus::RandomQuality() const
{
    return GlobalRandom().Int(0, static_cast<int>(SubFxQuality::Purple) + 1);
}

void Fx_Bonus::PlaySubFx(SubFxDirection dir, SubFxQuality quality)
{
    // All three look-ups come before the first change, so an entry that is missing throws while
    // nothing has been shown yet.
    const Handle<GameObject> object = EntryFor(directionObjs, dir, "directionObjs");
    const std::string missile = EntryFor(missleObjectName, quality, "missleObjectName");
    const std::string effect = EntryFor(fxObjectName, quality, "fxObjectName");
    if (!object)
        return;
    object->SetActive(true);
    const std::string what = std::string(EnumeratorName(dir)) + "   " + EnumeratorName(quality);
    if (!ShowChild(object, missile, true))
        Log::Warning("can't find missle " + what);
    if (!ShowChild(object, effect, true))
        Log::Warning("can't find " + what);
}

void Fx_Bonus::DisableFxAll()
{
    for (std::size_t i = 0; i < directionObjs.size(); ++i) {
        const Handle<GameObject> object = directionObjs[i];
        // Which quality was shown is not remembered, so the children of all qualities are hidden.
        for (const std::vector<std::string>& names : {missleObjectName, fxObjectName}) {
            for (const std::string& name : names)
                ShowChild(object, name, false);
        }
        // The positions exist only after Start; before that the objects stay where they are.
        if (object && i < oriPositions.size())
            object->Transform().SetLocalPosition(oriPositions[i]);
        ShowIfAny(object, false);
    }
    ShowIfAny(backGroundFx, true);
    ShowIfAny(fx1, false);
}

void AdjustMove::Describe(ClassRecord<AdjustMove>& c)
{
    c.Field("target", &AdjustMove::target);
    c.Field("speed", &AdjustMove::speed);
    c.Field("followDis", &AdjustMove::followDis);
    c.Field("line", &AdjustMove::line);
    c.Field("timeScale", &AdjustMove::timeScale);
    c.Method("OnTargetChanged", &AdjustMove::OnTargetChanged);
    c.Method("OnTimeScaleChanged", &AdjustMove::OnTimeScaleChanged);
    c.Method("DrawLines", &AdjustMove::DrawLines);
}

void AdjustMove::Update(float dt)
{
    if (!target)
        return;
    Vector3 position = target->Position();
    // With a followDis of 10 it stands 7 units along x and 7 above the target, about 9.9 away. It
    // uses the target's place before this frame's step.
    Transform().SetPosition(position + Vector3{0.7f, 0.7f, 0} * followDis);
    Transform().LookAt(position);
    position.z += speed * dt;
    // Beyond z = 100 the target returns to the start of the track, which sets its x and y again
    // too.
    target->SetPosition(position.z > gridSize ? trackStart : position);
}

void AdjustMove::OnTargetChanged()
{
    if (!target)
        return;
    target->SetPosition(trackStart);
    target->Transform().SetLocalScale(Vector3::One());
    if (auto* player = target->Get<entities::MotiqanControl>())
        player->Play(std::string_view("@run02"));
}

void AdjustMove::OnTimeScaleChanged()
{
    // The scale is set on Time itself, so it is not limited to the target.
    Time::SetScale(timeScale);
}

void AdjustMove::DrawLines()
{
    // One line along x and one along z for each unit from 0 to 99, which makes 200 instances in a
    // call.
    for (int i = 0; i < gridSize; ++i) {
        const auto at = static_cast<float>(i);
        DrawLine({0, 0, at}, {gridSize, 0, at});
        DrawLine({at, 0, 0}, {at, 0, gridSize});
    }
}

void AdjustMove::DrawLine(const Vector3& from, const Vector3& to)
{
    // Each line is an object of its own, copied from the template, which need not have a
    // LineRenderer. Without a template nothing is drawn.
    if (const GameObject* source = line.Get())
        Instantiate(*source).GetOrAdd<LineRenderer>().positions = {from, to};
}

}   // namespace effects
