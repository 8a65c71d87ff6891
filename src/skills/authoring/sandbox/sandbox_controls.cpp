/*
 * Turns knob drags, held keys, button clicks and keypad presses into moves and skills of the
 * player, and forwards pointer events to methods chosen by name. The player is fetched from
 * SkillPlayerMgr at each use and not kept, so input without a player does nothing.
 */
#include "skills/authoring/sandbox/sandbox_controls.h"

#include "engine/canvas/controls/button.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "skills/authoring/sandbox/skill_player_mgr.h"

namespace skills::sandbox {

void SkillJoysticks::Start()
{
    PreviewJoysticks::Start();
    ChangeTo3d();
}

void SkillJoysticks::Update(float dt)
{
    const auto player = SkillPlayerMgr::Instance().GetPlayer();
    if (!player)
        return;
    EaseKnobBack(dt);

    // A drag takes precedence over the keys. Without either, only the Move state is ended, so that
    // a skill in progress isn't cut short by idle input.
    if (const std::optional<Vector3> direction = _onDrag ? _moveDir : HeldDirection())
        player->OnFsmEvent(FsmMoveEvent(AsCameraSees(*direction) * _speed));
    else if (player->GetCurSteteType() == FsmStateType::Move)
        player->ChangeState(FsmStateType::Idle);
}

std::optional<Vector3> SkillJoysticks::HeldDirection()
{
    // Returns at the first held key, so two keys together give no diagonal.
    for (const auto& [key, direction] : DirectionKeys) {
        if (Input::IsHeld(key))
            return direction;
    }
    return {};
}

void SkillJoysticks::OnDragDirBtnEnd()
{
    PreviewJoysticks::OnDragDirBtnEnd();
    if (const auto player = SkillPlayerMgr::Instance().GetPlayer())
        player->ChangeState(FsmStateType::Idle);
}

void SkillBtnPanel::Start()
{
    for (int index = 0; index <= 4; ++index) {
        const std::string path = index == 0 ? "atkbtn" : "skill_group/skill" + ToText(index);
        if (Button* button = foundation::ECOzmicHelper::FindChild<Button>(&Object(), path)) {
            // The listener holds a handle and tests it, since the button may still call it when
            // the panel is gone.
            button->onClick->Add([self = Handle(this), index] {
                if (self)
                    self->OnClickSkillBtn(index);
            });
        }
    }
}

void SkillBtnPanel::Update(float)
{
    // Counts on the keypad's key values being consecutive: Keypad0 + 3 uses skill 3. The lowest
    // key that went down wins, so one frame starts at most one skill.
    for (int index = 0; index <= 8; ++index) {
        if (Input::WentDown(static_cast<Key>(static_cast<int>(Key::Keypad0) + index)))
            return OnClickSkillBtn(index);
    }
}

void SkillBtnPanel::OnClickSkillBtn(int index)
{
    if (const auto player = SkillPlayerMgr::Instance().GetPlayer())
        player->UseSkill(index);
}

void SkillEventRelay::Describe(ClassRecord<SkillEventRelay>& c)
{
    c.Field("target", &SkillEventRelay::target);
    c.Field("onClick", &SkillEventRelay::onClick);
    c.Field("onBeginDrag", &SkillEventRelay::onBeginDrag);
    c.Field("onDrag", &SkillEventRelay::onDrag);
    c.Field("onEndDrag", &SkillEventRelay::onEndDrag);
}

void SkillEventRelay::Pass(const std::string& method, const PointerEventData& data) const
{
    if (!target || method.empty())
        return;
    const Value event = ObjectRef::Shared(ClassOf<PointerEventData>(), SharedEventData(data));
    target->Object().SendMessage(method, {&event, 1});
}

}   // namespace skills::sandbox
