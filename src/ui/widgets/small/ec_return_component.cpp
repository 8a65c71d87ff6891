/*
 * Finds the object that a step back should click, and passes the click on. A target set beforehand
 * wins; otherwise the start takes the own object or looks one up by its names, a single time. A
 * click before that, or after a lookup without result, does nothing.
 */
#include "ui/widgets/small/ec_return_component.h"

#include "engine/core/classes/enumeration.h"
#include "engine/core/scene/scene.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "script/engine/scene_search.h"

namespace ui {

void ECReturnComponent::Describe(ClassRecord<ECReturnComponent>& c)
{
    c.Field("nType", &ECReturnComponent::nType);
    c.Field("TargetObj", &ECReturnComponent::TargetObj);
    c.Field("TargetPanelName", &ECReturnComponent::TargetPanelName);
    c.Field("TargetObjName", &ECReturnComponent::TargetObjName);
    c.Field("nPriority", &ECReturnComponent::nPriority);
    c.Method("InvokeClick", &ECReturnComponent::InvokeClick);
}

void ECReturnComponent::Start()
{
    if (!TargetObj)
        TargetObj = nType == Type::Self ? &Object() : FindOther();
}

GameObject* ECReturnComponent::FindOther() const
{
    using foundation::ECOzmicHelper;
    if (TargetPanelName.empty() || TargetObjName.empty())
        return nullptr;
    // The panel comes first, so that an equal name in another panel isn't taken.
    GameObject* panel = ECOzmicHelper::FindChild(Scene::Find("UI Root(2D)"), TargetPanelName);
    return panel ? script::FindChildDirect(*panel, TargetObjName, true) : nullptr;
}

void ECReturnComponent::InvokeClick()
{
    if (TargetObj)
        TargetObj->SendMessage("OnClick");
}

}   // namespace ui
