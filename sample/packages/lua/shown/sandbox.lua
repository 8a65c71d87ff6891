-- The key B opens the skill sandbox and closes it again. Its skills are the files in sample/SkillConfig, which are read
-- anew at every opening; docs/skills.md tells how to change them. The scene stands far off, so the world can stay.
local panel = require("panel")
local realm = require("shown.realm")
local walker = require("shown.walker")

local sandbox = {}

local place = _Vector3Ctor_(0, 0, 2000)
local monsterPlaces = { { -2, 4 }, { 0.5, 5 }, { 2.5, 3.5 } }
local keys = { [0] = Key.Digit1, Key.Digit2 }   -- by skill button, beside the keypad
local scene, hidden

local function actorData(prefab, skills)
    local data = PlayerData.PlayerData()
    data.Prefab = prefab
    data:AddSkill(skills)
    return data
end

function sandbox.Open()
    for _, kind in ipairs({ "SkillData", "SkillConditionData", "SkillBuffData", "SkillSummonedData" }) do
        local records = SkillHelper.LoadFileText(SkillHelper.get_ActFilePath() .. "/tables/" .. kind .. ".json")
        SkillPlayDataMgr.get_Instance():AddRecords(kind, records)
    end

    hidden = { Scene.FindWithTag("MainCamera"), GUIRoot.GetQGUIRootObj() }
    for _, object in ipairs(hidden) do object:SetActive(false) end
    scene = Resources.Load("scenes/sandbox"):Instantiate()
    scene.position = place

    local actors = SkillPlayerMgr.get_Instance()
    actors:CreatePlayer(actorData("hero", "1|3")):PlayAnimationIdle()
    for _, at in ipairs(monsterPlaces) do
        local monster = actors:CreateMonster(actorData("monster", ""))
        monster.m_player.parent.localPosition = _Vector3Ctor_(at[1], 0, at[2])
        monster:SetRotate(_Vector3Ctor_(0, 180, 0))
        monster:PlayAnimationIdle()
    end

    local view = scene:FindChild("Sandbox Camera"):GetComponent("PlayerCamController").cameraController
    view.targetYaw, view.targetPitch, view.defaultFollowDistance = 280, 28, 9
    view:ForcePosition()
end

function sandbox.Close()
    scene:DestroyImmediate()
    scene = nil
    for _, object in ipairs(hidden) do object:SetActive(true) end
end

-- A scene load would leave it.
function sandbox.Stop()
    if scene then sandbox.Close() end
end

function sandbox.Tick()
    local mayOpen = walker.host and not realm.isOpen and GameUtil.GetMainCamera().enabled   -- not in a drama
    if Input.KeyWentDown(Key.B) and (scene or mayOpen) and not panel.IsTyping() then
        if scene then sandbox.Close() else sandbox.Open() end
    end
    -- A camera push ends where it began, though the hero has moved on.
    if scene then scene:FindChild("moved by skills").localPosition = _Vector3Ctor_(0, 0, 0) end
    for index, key in pairs(keys) do
        if scene and Input.KeyWentDown(key) then SkillPlayerMgr.get_Instance():GetPlayer():UseSkill(index) end
    end
end

return sandbox
