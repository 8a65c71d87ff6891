/*
 * Sets up the blinking and speaking animations and lets a preset hold them on fixed tiles. A
 * preset arrives as data or as a file name; the name goes to the Lua global MakeFace if there is a
 * Lua state, and is otherwise read into data by PlotHelper. A held tile stays until MakeFaceNormal
 * goes back to the default one and lets the animation run.
 */
#include "cutscenes/faces/player_face.h"

#include "cutscenes/plot/plot_helper.h"
#include "engine/core/log.h"
#include "script/script_values.h"

namespace cutscenes {

void PlayerWink::InitData()
{
    m_animationIndex = {0, 1, 2, 1, 0};
    // Sized from the index list, so the two stay equally long when a tile is added.
    m_animationDuration.assign(m_animationIndex.size(), 0.06f);
    m_animationTimes = {1, -4, 2, -5, 1, -2};
    m_animationRate = 0.5f;
    duration = -1;
}

void PlayerSpeak::InitData()
{
    m_animationIndex = {0, 1, 2, 3, 4, 5, 2, 1};
    m_animationDuration.assign(m_animationIndex.size(), 0.06f);
    m_animationTimes = {1};
    m_animationRate = 0.5f;
    duration = 0;
}

void PlayerFaceData::Describe(ClassRecord<PlayerFaceData>& c)
{
    c.Constructor<>();
    c.Field("controlEyes", &PlayerFaceData::controlEyes);
    c.Field("eyes", &PlayerFaceData::eyes);
    c.Field("controlMouth", &PlayerFaceData::controlMouth);
    c.Field("mouth", &PlayerFaceData::mouth);
}

void PlayerFace::Describe(ClassRecord<PlayerFace>& c)
{
    c.Static("MakeFace", [](Arguments& in, Results&) {
        GameObject* obj = in.Read<GameObject*>(1);
        // The second argument may be a preset object or a file name; where Find yields nothing, it
        // is read as a name.
        if (in.Find(2))
            MakeFace(obj, in.Read<PlayerFaceData>(2));
        else
            MakeFace(obj, in.Read<std::string>(2));
    });
    c.Static("MakeFaceNormal", &PlayerFace::MakeFaceNormal);
}

void PlayerFace::MakeFace(GameObject* obj, const std::string& faceConfigFile)
{
    if (faceConfigFile.empty())
        return;
    if (!script::wLua::L)
        return MakeFace(obj, PlotHelper::ImportPlayerFaceData(faceConfigFile));

    lua_State* L = script::wLua::L->L();
    const int top = lua_gettop(L);
    script::LuaState::PushGlobal(L, "MakeFace");
    if (lua_isfunction(L, -1)) {
        script::Push(L, obj);
        script::Push(L, faceConfigFile);
        if (lua_pcall(L, 2, 0, 0) != 0)
            Log::Error("failed to call MakeFace: " + script::LuaState::ErrorText(L));
    }
    // Drops whatever is left on the stack, be it a global that is no function or the error text of
    // a failed call.
    lua_settop(L, top);
}

void PlayerFace::MakeFace(GameObject* obj, const PlayerFaceData& faceData)
{
    if (!obj)
        return;
    // The animation is fetched, and added if missing, even when the preset doesn't control the
    // eyes; only the hold depends on the flag. The mouth works the same way.
    if (auto* eyes = AnimationOf<PlayerWink>(*obj); faceData.controlEyes)
        Hold(eyes, static_cast<float>(faceData.eyes));
    if (auto* mouth = AnimationOf<PlayerSpeak>(*obj); faceData.controlMouth)
        Hold(mouth, static_cast<float>(faceData.mouth));
}

void PlayerFace::MakeFaceNormal(GameObject* obj)
{
    if (!obj)
        return;
    // Get adds nothing, so a model that never had these animations stays without them.
    Release(obj->Get<PlayerWink>());
    Release(obj->Get<PlayerSpeak>());
}

void PlayerFace::Hold(effects::PlayerMaterialAnimation* animation, float tile)
{
    if (animation)
        animation->SetMatIndex(tile, true);
}

void PlayerFace::Release(effects::PlayerMaterialAnimation* animation)
{
    if (animation)
        animation->SetMatIndex(animation->GetDefaultMatIndex(), false);
}

}   // namespace cutscenes
