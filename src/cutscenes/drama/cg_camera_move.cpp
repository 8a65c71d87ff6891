/*
 * Runs a WEventMove on behalf of a script. Created adds the WDrama that the move needs, MoveOnPath
 * finds the path below cgObject and points the event at it, and Update calls the script back when
 * the event is finished. The event is kept and reused from move to move until Clear lets it go.
 */
#include "cutscenes/drama/cg_camera_move.h"

#include "cutscenes/drama/w_drama.h"
#include "script/engine/scene_search.h"

namespace cutscenes {

void CGCameraMove::Describe(ClassRecord<CGCameraMove>& c)
{
    c.Property("isPlaying", &CGCameraMove::isPlaying);
    c.Method("SetGameObject", &CGCameraMove::SetGameObject);
    c.Method("MoveOnPath", &CGCameraMove::MoveOnPath);
    c.Method("Clear", &CGCameraMove::Clear);
}

void CGCameraMove::Created()
{
    m_drama = &Object().Add<WDrama>();
    m_drama->mayCarryEvents = true;
}

void CGCameraMove::Update(float)
{
    if (!isPlaying || !eventMove || !eventMove->IsFinish())
        return;
    // Cleared before the call, because the callback may start the next move, whose flag would
    // otherwise be lost.
    isPlaying = false;
    m_cbref.CallOnce(currentPath);
}

void CGCameraMove::SetGameObject(GameObject* obj)
{
    Clear();
    cgObject = obj;
}

void CGCameraMove::MoveOnPath(const std::string& pathName, script::LUACALLBACKFUNC callback)
{
    GameObject* found = cgObject ? script::FindChild(*cgObject, pathName) : nullptr;
    WPath* path = found ? found->Get<WPath>() : nullptr;
    if (!path)
        return Log::Error("failed to find path name in CameraMove prefab:" + pathName);

    m_cbref = std::move(callback);
    currentPath = pathName;
    isPlaying = true;
    path->InitPathPoints();
    if (!eventMove) {
        eventMove = &Object().Add<WEventMove>();
        eventMove->mDirType = WEventMove::DIRTIONTYPE::POINT;
        eventMove->SetDrama(m_drama.Get());
    }
    if (m_drama)
        m_drama->UnRegisterEvent(*eventMove);   // it registers at every start
    eventMove->mPath = &path->Transform();
    eventMove->Reset();
}

void CGCameraMove::Clear()
{
    m_cbref.unRef();
    if (eventMove) {
        eventMove->Finish();
        eventMove->SetEnabled(false);   // one that hasn't had its first frame would start all the same
    }
    // With the handle empty, the next MoveOnPath adds a new event instead of reusing the disabled
    // one.
    eventMove = nullptr;
    isPlaying = false;
    currentPath.clear();
}

}   // namespace cutscenes
