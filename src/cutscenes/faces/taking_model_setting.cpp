/*
 * Places the three anchors on which the models of a dialogue stand, from positions and rotations
 * kept here for each side. Init finds the anchors and tells from the parent's name which side this
 * model is on, so it has to succeed before a side can be used. Importing and the defaults write to
 * the anchors, UpdateInEditor shows the stored position plus an offset, and SaveSetting takes the
 * result back into the fields.
 */
#include "cutscenes/faces/taking_model_setting.h"

#include "engine/core/scene/scene.h"

namespace cutscenes {

void TakingModelSetting::Describe(ClassRecord<TakingModelSetting>& c)
{
    using Self = TakingModelSetting;
    c.Field("LeftPosition", &Self::LeftPosition);
    c.Field("LeftRotation", &Self::LeftRotation);
    c.Field("MiddlePosition", &Self::MiddlePosition);
    c.Field("MiddleRotation", &Self::MiddleRotation);
    c.Field("RightPosition", &Self::RightPosition);
    c.Field("RightRotation", &Self::RightRotation);
    c.Field("offsetValueX", &Self::offsetValueX);
    c.Field("offsetValueY", &Self::offsetValueY);
    c.Field("offsetValueZ", &Self::offsetValueZ);
    c.Field("type", &Self::type);
    c.Method("Init", &Self::Init);
    c.Method("ImportSetting", &Self::ImportSetting);
    c.Method("DefaultSetting", &Self::DefaultSetting);
    c.Method("AllDefaultSetting", &Self::AllDefaultSetting);
    c.Method("UpdateInEditor", &Self::UpdateInEditor);
    c.Method("SaveSetting", &Self::SaveSetting);
}

void TakingModelSetting::Init()
{
    if (!Object().IsActiveSelf())
        return;
    // Every dialogue view has anchors of these names, also one that is hidden or about to end. The model's own stand beside
    // its parent.
    const engine::Transform* view = Transform().Parent() ? Transform().Parent()->Parent() : nullptr;
    auto find = [view](const char* name) {
        const engine::Transform* own = view ? view->Find(name) : nullptr;
        return own ? &own->Object() : Scene::Find(name);
    };
    GameObject *left = find(rootLeftName), *middle = find(rootMiddleName), *right = find(rootRightName);
    // The anchors are taken over all together or not at all, since SideOf may be asked for each of
    // them.
    if (!left || !middle || !right)
        return;
    LeftTrans = &left->Transform();
    MiddleTrans = &middle->Transform();
    RightTrans = &right->Transform();
    // The model sits exactly on its parent, so that moving the anchor alone places it.
    Transform().SetLocalPosition({});
    Transform().SetLocalRotation(Quaternion::Identity());

    const std::string parent = Object().Parent() ? Object().Parent()->Name() : "";
    // Under a parent of another name the type keeps its value.
    if (parent == rootLeftName)
        type = ModelDirection::LEFT;
    else if (parent == rootMiddleName)
        type = ModelDirection::MIDDLE;
    else if (parent == rootRightName)
        type = ModelDirection::RIGHT;
}

void TakingModelSetting::ImportSetting()
{
    Init();
    if (!HasAnchors())
        return;
    // An offset that was not saved is lost here, and the anchor returns to the stored values.
    ClearOffset();
    SideOf(type).Place();
}

void TakingModelSetting::DefaultSetting()
{
    Init();
    if (HasAnchors())
        SetDefault(type);
}

void TakingModelSetting::AllDefaultSetting()
{
    Init();
    if (!HasAnchors())
        return;
    for (ModelDirection direction : {ModelDirection::LEFT, ModelDirection::MIDDLE, ModelDirection::RIGHT})
        SetDefault(direction);
}

void TakingModelSetting::UpdateInEditor()
{
    // Looks the anchors up only while they are missing, which spares repeated calls the search by
    // name.
    if (!HasAnchors())
        Init();
    if (HasAnchors())
        SideOf(type).Place(Offset());
}

void TakingModelSetting::SaveSetting()
{
    Init();
    if (!HasAnchors())
        return;
    const Side side = SideOf(type);
    // Side refers to the fields, so this changes the stored values although the object is const.
    // The position comes from the field and the offset, say 0.9 + 0.1 = 1, but the rotation from
    // the anchor itself, so turning the anchor by hand is saved and moving it is not.
    side.position += Offset();
    side.rotation = side.anchor.EulerAngles();
    // The offset is now part of the position and would be added a second time if it stayed.
    ClearOffset();
}

void TakingModelSetting::Side::Place(const Vector3& offset) const
{
    anchor.SetPositionAndRotation(position + offset, Quaternion::Euler(rotation));
}

// Needs the anchors, as it dereferences them. A direction that is neither middle nor right counts
// as left.
TakingModelSetting::Side TakingModelSetting::SideOf(ModelDirection direction)
{
    if (direction == ModelDirection::MIDDLE)
        return {MiddlePosition, MiddleRotation, *MiddleTrans};
    if (direction == ModelDirection::RIGHT)
        return {RightPosition, RightRotation, *RightTrans};
    return {LeftPosition, LeftRotation, *LeftTrans};
}

void TakingModelSetting::SetDefault(ModelDirection direction)
{
    // Mirrors the sides: right stands at x = 0.9 turned to 190 degrees, left at -0.9 and 170,
    // middle at 0 and 180. The stored values of that side are overwritten.
    const float toRight = direction == ModelDirection::MIDDLE  ? 0.0f
                          : direction == ModelDirection::RIGHT ? 1.0f
                                                               : -1.0f;
    const Side side = SideOf(direction);
    side.position = {0.9f * toRight, -1.35f, 6};
    side.rotation = {0, 180 + 10 * toRight, 0};
    side.Place();
    ClearOffset();
}

}   // namespace cutscenes
