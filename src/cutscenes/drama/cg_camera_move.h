#pragma once

#include "cutscenes/drama/w_event_move.h"
#include "script/lua_callback.h"

namespace cutscenes {

/// Flies the main camera along named paths for a script, outside any drama.
class CGCameraMove final : public Component
{
public:
    static void Describe(ClassRecord<CGCameraMove>& c);

    /// The object below which the paths lie. Clears first.
    void SetGameObject(GameObject* obj);
    /// From the next frame on; `callback` gets the name at the end. A path that is under way is dropped, and its callback
    /// isn't called. An unknown name is logged and changes nothing.
    void MoveOnPath(const std::string& pathName, script::LUACALLBACKFUNC callback);
    /// Leaves the camera where it is, without calling back.
    void Clear();

private:
    void Created() override;
    void Update(float dt) override;

    Handle<GameObject> cgObject;
    Handle<WDrama> m_drama;   // a move runs only in one
    Handle<WEventMove> eventMove;
    bool isPlaying = false;
    script::LUACALLBACKFUNC m_cbref;
    std::string currentPath;
};

}   // namespace cutscenes
