-- Skill-act files: read, written, and read again; and what is wrong with them.
local acts, u, fuzz = require("acts"), require("units"), require("fuzz")
local same = acts.same

local effect = [[{"EffectName":"dart","BindPoint":"pa_head","Position":{"x":1,"y":2,"z":3},]] ..
               [["Rotation":{"x":0,"y":-90,"z":0},"Scale":{"x":2,"y":2,"z":0.5},"LifeTime":0.7}]]
local point = [[{"x":1,"y":0.5,"z":4}]]
local all = acts.text(2.5,
    "ActorEffect", [[{"TriggerTime":0.1,"EffectData":]] .. effect .. [[,"AttachToActor":true,"SyncDestroy":false}]],
    "AnimationQueue", [[{"TriggerTime":0.2,"Animation":[{"AnimationName":"@wave","Times":2,"Speed":1.5}]}]],
    "CameraAnimation", [[{"TriggerTime":0.3,"ShakeType":0,"CameraAnimation":"drift","ShakeTime":2,"ShakeAmount":3,]] ..
        [["Reduction":4,"Increase":5,"ReductionTime":6,"IncreaseTime":7}]],
    "Audio", [[{"TriggerTime":0.4,"AudioName":"hum","FadeInLength":1,"FadeOutLength":2,"Volume":0.3,"AudioType":1}]],
    "ShaderEffect", [[{"TriggerTime":0.5,"Hit":1,"MainColor":{"r":1,"g":0.5,"b":0,"a":1},"FresnelPower":2,]] ..
        [["FresnelColor":{"r":0,"g":0,"b":1,"a":0.2},"ColorId":13,"LifeTime":3,"TweenDuration":4,"SyncDestroy":false}]],
    "ImageEffect", [[{"TriggerTime":0.6,"ImageEffectType":1,"Para":[1,0.14]}]],
    "ScreenEffect", [[{"TriggerTime":0.7,"EffectData":]] .. effect .. [[,"SyncDestroy":false}]],
    "FlyEffect", [[{"TriggerTime":0.8,"EffectData":]] .. effect .. [[,"DefaultPoint":]] .. point ..
        [[,"ReferencePoints":[]] .. point .. [=[],"Pow":2,"AttackIndex":3,"TargetPoint":"pa_head"}]=],
    "Line", [[{"TriggerTime":0.9,"EffectData":]] .. effect .. [[,"TargetPoint":"arm","SyncDestroy":false,"LineType":2}]],
    "AreaWarning", [[{"TriggerTime":1,"Offset":]] .. point .. [[,"Rotation":{"x":0,"y":-30,"z":0},"Scale":]] .. point ..
        [[,"AreaWarningType":6,"Time":2}]],
    "ChangeMaterial", [[{"TriggerTime":1.1,"LifeTime":1,"MaterialDatas":[{"Render":"body","Material":"gold"}]}]],
    "ChangeFace", [[{"TriggerTime":1.2,"FaceConfig":"怒"}]],
    "Pause", [[{"TriggerTime":1.3,"LifeTime":0.5}]],
    "FollowingEffect", [[{"TriggerTime":1.4,"EffectName":"dart","Distance":1,"Speed":2,"Offset":]] .. point .. "}",
    "Scale", [[{"TriggerTime":1.5,"Scale":2,"ChangeTime":3,"RevertTime":4,"LifeTime":5}]],
    "Shadow", [[{"TriggerTime":1.6,"Interval":1,"LifeCycle":3,"FadeSpeed":4,"LifeTime":5}]],
    "Move", [[{"TriggerTime":1.7,"LifeTime":1,"Distance":2}]])

SkillHelper.CreateFileToDefaultPath("all", "\239\187\191" .. all)
assert(SkillHelper.GetDefaultPath("all"):match("/SkillConfig/all%.txt$"))
local data = SkillHelper.LoadFileFormDefaultPath("all")
same(#data.SkillActDatas, 17)
same(data.Acceleration, 1.25)
same(data:ToString(), all)
same(data.SkillActDatas[8]:GetFx() .. data.SkillActDatas[7]:GetFx() .. data.SkillActDatas[4]:GetAudio(), "darthum")

-- Saving changes nothing, wherever the actor stands and looks.
local actor = acts.actor(5, 1, -3)
actor:SetRotate(u.v(0, 70, 0))
actor:SetCurSkillAct(data)
same(actor:GetCurSkillAct():GetActEntityData():ToString(), all)

-- Acts whose assets are missing are left out.
local bare = all:gsub('"dart"', '"x"'):gsub('"hum"', '"x"'):gsub('"gold"', '"x"'):gsub('"drift"', '"x"'):gsub("@wave", "x")
actor:SetCurSkillAct(SkillActEntityData.Parse(bare))
same(actor:GetCurSkillAct():GetActEntityData():ToString():gsub("\n{[^\n]*", ""), "2.5\n5\n6\n10\n12\n13\n15\n16\n999")

-- A copy shares nothing but the elements of lists.
local copy = SkillHelper.DeepCopy(data.SkillActDatas[17])
copy.Distance = 9
assert(copy.ActType == 999 and copy.LifeTime == 1 and data.SkillActDatas[17].Distance == 2)
copy = SkillHelper.DeepCopy(data)
assert(copy ~= data and copy.SkillActDatas[1] == data.SkillActDatas[1] and SkillHelper.DeepCopy("text") == "text")

for text, expected in pairs({
    ["2"] = "2", ["soon"] = "0", ["NaN"] = "0",
    [' 1.5\r\n 13 \r\n{"Unknown":1}\r'] = '1.5\n13\n{"TriggerTime":0,"LifeTime":0.1}',
    ["1\n0\nno JSON\n17\n{}\n12\n{}"] = '1\n12\n{"TriggerTime":0,"FaceConfig":""}',
}) do
    same(SkillActEntityData.Parse(text):ToString(), expected)
end
same(SkillActEntityData.Parse(acts.text(1, "Pause", '{"LifeTime":1}')).Acceleration, 1)
for text, message in pairs({ ["1\n13\n{}\n"] = "line 4", ["1\n13"] = "line 3", ["1\nPause\n{}"] = "line 2",
                             ["1\n13\n{"] = "line 3: JSON", ["1\n13\n[]"] = "line 3: JSON" }) do
    u.raises(message, SkillActEntityData.Parse, text)
end

local path = SkillHelper.GetDefaultPath("all")
SkillHelper.CreateFile(path, "")
assert(SkillHelper.LoadFile(path) == nil)
SkillHelper.DeleteFile(path)
SkillHelper.DeleteFile(path)
assert(SkillHelper.LoadFile(path) == nil)
u.logged()
same(SkillHelper.LoadFileText(path), "")
u.logged("no file " .. path)

-- Whatever a file says, the frame goes on and every transform holds numbers.
local function checkBelow(transform)
    local p, f = transform.position, transform.forward
    assert(math.abs(p.x + p.y + p.z + f.x + f.y + f.z) < math.huge, transform.name)
    for i = 0, transform.childCount - 1 do checkBelow(transform:GetChild(i)) end
end
local eye, holder = require("flat_view").eye, GameObject.New("holder").transform
eye.transform:SetParent(holder)
local hostile, target = { "0", "-1", "1e39", "-1e39", "3e38", "1e-40", "null", '"x"', "[]" }, acts.actor(0, 0, 5)
for round = 1, fuzz.rounds(150) do
    local text = round % 3 == 0 and fuzz.damaged(all) or all:gsub("([:%[])(%-?[%d.]+)", function(before)
        return fuzz.random(5) == 1 and before .. hostile[fuzz.random(#hostile)] or nil
    end)
    local ok, parsed = pcall(SkillActEntityData.Parse, text)
    if ok then
        actor:SetCurSkillAct(parsed)
        local timeline = actor:GetCurSkillAct()
        timeline:SetTarget({ target, target, target })
        timeline:SetLocalTime(1)
        actor:PlayCurSkill(-1.5, 1 + round % 3)
        for _ = 1, 5 do
            driver.wait()
            checkBelow(actor.m_player.transform)
            checkBelow(holder)
        end
        SkillActEntityData.Parse(timeline:GetActEntityData():ToString())
        actor:StopCurSkill()
    end
end
u.logged()
