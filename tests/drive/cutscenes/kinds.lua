-- Every kind of event sends its keys with their defaults, and no others.
local d, u = require("dramas"), require("units")
local player = "hide=false id= resourceID=0 scale=1"
local kinds = {
    { "CGLuaAttachWeapon", "hand=0 hostid= resourceID=" },
    { "AttachObj", "attach=true attachmentid= bonename= hostid= hp= offset=table rotation=table" },
    { "CameraAttach", "id=" },
    { "Continue", "action=0 continueTime=0" },
    { "ControlInGameObj", "action=0 object=1", { controlObject = 1 } },
    { "CreateHostPlayer", "bySexSchool=false hide=false id=hostplayer scale=1" },
    { "CreatePlayer", "hide=false id= initPos=userdata resourceID=0 scale=1", { initPos = d.object("place").transform } },
    { "Customer", "data= type=0" },
    { "HideObj", "hide=true id=" },
    { "HideScene", "hide=true" },
    { "HostPlayerChangeWeapon", "hostid= inHand=false" },
    { "Move", "driverType=0 id= targetid=" },
    { "PlayAni", "animation= endtime=1 extraAni=false id= loop=1 resourceID=0 speed=1 starttime=0 type=1" },
    { "PlayFx", "id= resourceID=0 time=-1" },
    { "PlayOther", "event= type=0" },
    { "RideDown", "id=" },
    { "RideOn", "driverid= " .. player .. " shadow=true" },
    { "Scale", "id=x scale=1 time=1", { id = "x" } },
    { "ScreenTint", "color=userdata" },
    { "Shake", "amount=table target=userdata time=0" },
    { "ShowText", "resourceID=0 time=3" },
    { "Sound", "sound= soundId=0 soundType=0" },
    { "TrapTrigger", "id= radius=2" },
    { "UITween", "id=" },
    { "WaitLoading", "suspend=false" },
}

local drama, order = d.new("all"), { "init:all:all" }
local function class(kind) return kind[1]:find("^CG") and kind[1] or "CGLuaEvent" .. kind[1] end
for _, kind in ipairs(kinds) do
    local event = d.event(drama, kind[1], class(kind), kind[3])
    if kind[1] == "Move" then event.gameObject:AddComponent("WEventMove") end
    table.insert(order, "start:" .. kind[1] .. (kind[1] == "TrapTrigger" and " update:TrapTrigger" or ""))
end
d.on.Move = function(move, identity) assert(move:GetEventType() == "Move" and identity == "all") end
driver.wait()
u.heard(table.concat(order, " "))
u.logged("path is null:Move")

for _, kind in ipairs(kinds) do
    local found = {}
    for key, value in pairs(d.data[class(kind)]) do
        local isObject = type(value) == "table" or type(value) == "userdata"
        table.insert(found, key .. "=" .. (isObject and type(value) or tostring(value)))
    end
    table.sort(found)
    assert(table.concat(found, " ") == kind[2], kind[1] .. ": " .. table.concat(found, " "))
end
