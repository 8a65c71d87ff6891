/*
 * Defines events that are little more than a set of fields and a Data() tuple that names them.
 * LuaEventKind reads the tuple twice: to describe the fields for templates, and to fill the Lua
 * table that goes out with DramaEvent_Start. A new member therefore needs an entry in Data(), or
 * neither templates nor scripts see it. The table is filled at the start, so later changes to a
 * field don't show up in it.
 */
#pragma once

#include "cutscenes/drama/cg_lua_event.h"

// The kinds of event that only hand their fields to the script, which ends them. What they mean is up to it.
namespace cutscenes {

class CGLuaAttachWeapon final : public LuaEventKind<CGLuaAttachWeapon>
{
public:
    enum class HANDPOS
    {
        LEFTHAND = 0,
        RIGHTHAND = 1
    };

    static auto Data()
    {
        using Self = CGLuaAttachWeapon;
        // The third argument gives the templates' name where it differs from the key: a template
        // sets handPos, the script reads hand.
        return std::tuple(SentField("resourceID", &Self::resourceID), SentField("hostid", &Self::hostid),
                          SentField("hand", &Self::handPos, "handPos"));
    }

    // Text here, whereas CGLuaEventCreatePlayer sends an integer under the same key.
    std::string resourceID;
    std::string hostid;
    HANDPOS handPos = HANDPOS::LEFTHAND;
};

class CGLuaEventAttachObj final : public LuaEventKind<CGLuaEventAttachObj>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventAttachObj;
        return std::tuple(SentField("hostid", &Self::hostid), SentField("attachmentid", &Self::attachmentid),
                          SentField("hp", &Self::hp), SentField("bonename", &Self::bonename),
                          SentField("attach", &Self::attach), SentField("offset", &Self::offset),
                          SentField("rotation", &Self::rotation));
    }

    std::string hostid;
    std::string attachmentid;
    std::string hp;
    std::string bonename;
    // Sent when false as well, so a script can tell that from a missing key.
    bool attach = true;
    Vector3 offset;
    Vector3 rotation;
};

class CGLuaEventCameraAttach final : public LuaEventKind<CGLuaEventCameraAttach>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventCameraAttach;
        return std::tuple(SentField("id", &Self::id));
    }

    std::string id;
};

class CGLuaEventControlInGameObj final : public LuaEventKind<CGLuaEventControlInGameObj>
{
public:
    enum class CONTROLACTION
    {
        SHOW = 0,
        HIDE = 1
    };
    enum class CONTROLOBJECT
    {
        HOSTPLAYER = 0,
        OTHERPLAYER = 1
    };

    static auto Data()
    {
        using Self = CGLuaEventControlInGameObj;
        // A template sets controlObject, the script reads object; action has one name for both.
        return std::tuple(SentField("action", &Self::action),
                          SentField("object", &Self::controlObject, "controlObject"));
    }

    CONTROLACTION action = CONTROLACTION::SHOW;
    CONTROLOBJECT controlObject = CONTROLOBJECT::HOSTPLAYER;
};

class CGLuaEventCreateHostPlayer final : public LuaEventKind<CGLuaEventCreateHostPlayer>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventCreateHostPlayer;
        // Only sexSchool changes its name on the way: the script reads it as bySexSchool.
        return std::tuple(SentField("id", &Self::id), SentField("scale", &Self::scale), SentField("hide", &Self::hide),
                          SentField("bySexSchool", &Self::sexSchool, "sexSchool"),
                          SentField("initPos", &Self::initPos));
    }

    // The other kinds here start with an empty id; this one sends a usable name even if the
    // template sets none.
    std::string id = "hostplayer";
    float scale = 1;
    bool hide = false;
    bool sexSchool = false;
    // Without a place, the script finds no initPos key and DrawGizmos draws no line.
    Handle<engine::Transform> initPos;

private:
    void DrawGizmos() override;
};

// Not final, because CGLuaEventRideOn derives from it and takes over its fields, their table
// entries and its gizmo line.
class CGLuaEventCreatePlayer : public LuaEventKind<CGLuaEventCreatePlayer>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventCreatePlayer;
        return std::tuple(SentField("id", &Self::id), SentField("resourceID", &Self::resourceID),
                          SentField("scale", &Self::scale), SentField("hide", &Self::hide),
                          SentField("initPos", &Self::initPos));
    }

    std::string id;
    int resourceID = 0;
    float scale = 1;
    bool hide = false;
    Handle<engine::Transform> initPos;

protected:
    void DrawGizmos() override;
};

// The table gets the base's fields first, as CGLuaEventCreatePlayer isn't abstract: id,
// resourceID, scale, hide and initPos, then driverid and shadow from here. A key that stood in
// both tuples would end up with this class's value, which is set last.
class CGLuaEventRideOn final : public LuaEventKind<CGLuaEventRideOn, CGLuaEventCreatePlayer>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventRideOn;
        return std::tuple(SentField("driverid", &Self::driverid), SentField("shadow", &Self::shadow));
    }

    std::string driverid;
    bool shadow = true;
};

class CGLuaEventRideDown final : public LuaEventKind<CGLuaEventRideDown>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventRideDown;
        return std::tuple(SentField("id", &Self::id));
    }

    std::string id;
};

// Carries a number and a text for the script, and nothing here interprets them.
class CGLuaEventCustomer final : public LuaEventKind<CGLuaEventCustomer>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventCustomer;
        return std::tuple(SentField("type", &Self::type), SentField("data", &Self::data));
    }

    int type = 0;
    std::string data;
};

class CGLuaEventHideObj final : public LuaEventKind<CGLuaEventHideObj>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventHideObj;
        return std::tuple(SentField("hide", &Self::hide), SentField("id", &Self::id));
    }

    bool hide = true;
    std::string id;
};

class CGLuaEventHideScene final : public LuaEventKind<CGLuaEventHideScene>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventHideScene;
        return std::tuple(SentField("hide", &Self::hide));
    }

    bool hide = true;
};

class CGLuaEventHostPlayerChangeWeapon final : public LuaEventKind<CGLuaEventHostPlayerChangeWeapon>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventHostPlayerChangeWeapon;
        return std::tuple(SentField("inHand", &Self::inHand), SentField("hostid", &Self::hostid));
    }

    bool inHand = false;
    std::string hostid;
};

class CGLuaEventSound final : public LuaEventKind<CGLuaEventSound>
{
public:
    enum class SoundType
    {
        SOUND2D = 0,
        SOUND3D = 1,
        BGMUSIC = 2
    };

    static auto Data()
    {
        using Self = CGLuaEventSound;
        // All three go out whatever the soundType is, so a field left at its default arrives as
        // empty text or 0.
        return std::tuple(SentField("sound", &Self::sound), SentField("soundType", &Self::soundType),
                          SentField("soundId", &Self::soundId));
    }

    std::string sound;
    SoundType soundType = SoundType::SOUND2D;
    int soundId = 0;
};

// The base CGLuaEventTrigger makes the script hear of this event in every update, with the table
// from the start. That base is abstract and has no fields to add, so the table holds just id and
// radius.
class CGLuaEventTrapTrigger final : public LuaEventKind<CGLuaEventTrapTrigger, CGLuaEventTrigger>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventTrapTrigger;
        return std::tuple(SentField("id", &Self::id), SentField("radius", &Self::radius));
    }

    std::string id;
    // Nothing here measures a distance: the radius goes to the script and sizes the gizmo.
    float radius = 2;

private:
    void DrawGizmos() override;
};

class CGLuaEventWaitLoading final : public LuaEventKind<CGLuaEventWaitLoading>
{
public:
    static auto Data()
    {
        using Self = CGLuaEventWaitLoading;
        return std::tuple(SentField("suspend", &Self::suspend));
    }

    bool suspend = false;
};

}   // namespace cutscenes
