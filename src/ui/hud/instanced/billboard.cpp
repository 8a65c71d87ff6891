/*
 * Turns an object to a camera that is looked up once, at creation, and followed each frame; the
 * other two types only register their stored fields.
 */
#include "ui/hud/instanced/billboard.h"

#include "engine/core/scene/scene.h"

namespace ui {

void Billboard::Describe(ClassRecord<Billboard>& c)
{
    c.Field("cameraToLookAt", &Billboard::cameraToLookAt);
    c.Field("srcRotationX", &Billboard::srcRotationX);
    c.Field("RotationY", &Billboard::RotationY);
}

void Billboard::Created()
{
    srcRotationX = Transform().LocalEulerAngles().x;
    const GameObject* named = Scene::Find("Main Camera");
    // The main camera is the fallback only when no object has that name.
    cameraToLookAt = named ? named->Get<Camera>() : Camera::Main();
}

void Billboard::Update(float)
{
    if (!cameraToLookAt)
        return;
    const Vector3 eye = cameraToLookAt->Transform().Position();
    if (!RotationY)
        return Transform().LookAt(eye);
    // Aiming at the eye's place on the object's own height gives a pure yaw. LookAt replaces the
    // whole rotation, so the tilt is restored after it.
    Transform().LookAt({eye.x, Transform().Position().y, eye.z});
    Transform().SetLocalEulerAngles({srcRotationX, Transform().LocalEulerAngles().y, 0});
}

void YBillboard::Describe(ClassRecord<YBillboard>& c)
{
    c.StaticField("IsUpdate", &IsUpdate);
    c.Field("cacheTrans", &YBillboard::cacheTrans);
    c.Field("cacheCameraTrans", &YBillboard::cacheCameraTrans);
}

void billboard::Describe(ClassRecord<billboard>& c)
{
    c.Field("cacheTrans", &billboard::cacheTrans);
    c.Field("cacheCameraTrans", &billboard::cacheCameraTrans);
}

}   // namespace ui
