-- The sandbox, played by keys, knob and buttons.
local acts, u, panels = require("acts"), require("units"), require("panels")
local same, near, v = acts.same, acts.near, u.v
local State = FsmStateType
local tables, actors = SkillPlayDataMgr.get_Instance(), SkillPlayerMgr.get_Instance()

for name, effect in pairs({ slash = "dart", flinch = "dart", chill = "spark", glow = "spark", burst = "dart" }) do
    SkillHelper.CreateFileToDefaultPath(name, acts.text(0.5, "ActorEffect",
        ('{"AttachToActor":true,"EffectData":{"EffectName":"%s"}}'):format(effect)))
end
SkillHelper.CreateFileToDefaultPath("garbled", "1\n")
local swing = '"cast_swing_time":375,"cast_stiff_time":750,"cast_back_swing_time":1000'
tables:AddRecords("SkillData", '[{"id":1}]')
tables:AddRecords("SkillData", [[[
    {"id":1,"next_skill":2,"next_skill_time":1250,"magic_performance_id":"slash",]] .. swing .. [[},
    {"id":2,]] .. swing .. [[}, {"id":3,"next_change_skill":2}, {"id":4,"next_change_skill":44},
    {"id":5,"magic_performance_id":"garbled"},
    {"id":10,"range_type":3,"range_para1":5,"range_para2":90,"lock_target_distance":7,"lock_max_count":2},
    {"id":11,"move_datas":[{"move_type":7},{"move_type":8,"move_distance":9},
                           {"move_type":25,"move_point":250,"move_distance":5,"move_time":500},
                           {},{"move_type":8,"move_distance":9,"move_time":500}]},
    {"id":12,"lock_target_distance":20,"lock_max_count":1,
     "move_datas":[{"move_type":9,"adjust_distance":-1,"move_distance":9,"move_time":500}]},
    {"id":13,"target_type":3,"base_pos":1,"logic_datas":[{"logic_type_":1,"logic_time_":250,"logic_id_":1}]},
    {"id":14,"target_type":3,"logic_datas":[{"logic_type_":1,"logic_id_":2},{},{"logic_type_":2,"logic_id_":1}]},
    {"id":15,"logic_datas":[{"logic_type_":2,"logic_id_":1}]},
    {"id":16,"lock_target_distance":20,"lock_max_count":1,"base_pos":2,
     "logic_datas":[{"logic_type_":1,"logic_time_":250,"logic_id_":3}]},
    {"id":17,"lock_target_distance":20,"lock_max_count":1,"base_pos":3,
     "logic_datas":[{"logic_type_":1,"logic_time_":250,"logic_id_":3}]},
    {"id":18,"target_type":3,"logic_datas":[{"logic_type_":1,"logic_id_":4}]}]] .. "]")
tables:AddRecords("SkillConditionData", [=[[
    {"id":1,"range_type":1,"range_offset_z":1,"range_para1":2,"range_para2":6,"hit_effect_":[0,1],"hit_buff":[9,1],
     "hit_data":{"am_beaten":"flinch","am_beaten_eff":"burst","beaten_time":750,"beat_dis":2,"beat_back_move_time":500}},
    {"id":2,"hit_buff":[1,2]}, {"id":4,"hit_buff":[3]},
    {"id":3,"range_type":2,"range_para1":1,"hit_effect_":[1],"hit_data":{"beaten_time":500}}]]=])
tables:AddRecords("SkillBuffData", [=[[
    {"id":1,"delay_time":500,"exist_time":2000,"buff_effect":"chill","buff_run":"limp"},
    {"id":2,"exist_time":3000,"buff_effect":"chill"},
    {"id":3,"exist_time":4000,"period_num":4,"radius":3,"hit_data":{"effect_target":2,"beaten_time":250}},
    {"id":4,"exist_time":-1,"period_tick_time":9000,"enter_buff":2,"radius":1,
     "hit_data":{"effect_target":2,"beaten_time":250}}]]=])
tables:AddRecords("SkillSummonedData", [=[[
    {"id":1,"ring":4,"offset_z":2,"speed":1,"exist_time":3000,"eff_keep":"glow","eff_destroy":"burst"},
    {"id":2,"random_angle":30,"random_r":4,"exist_time":125},
    {"id":3,"is_scene_pos":true,"scene_x":3,"speed":1,"move_dir":90,"exist_time":250}]]=])
u.raises("no table", tables.AddRecords, tables, "PlayerData", "[]")
u.raises("array of objects", tables.AddRecords, tables, "SkillData", '[{"id":1},2]')
local clone = tables:GetSkillData("SkillData", 11):Clone()
assert(#clone.move_datas == 8 and clone.move_datas[3].move_distance == 5 and #clone.logic_datas == 12)

-- The scene: a camera that looks along -x, so that +z is to its right, and controls on a canvas without a camera.
local data = PlayerData.PlayerData()
data.Prefab = "hero"
data:AddSkill("1|x||3|1|4|99|5")
same(table.concat(data.Skills, " "), "1 3 4 99 5")
local player = actors:CreatePlayer(data)
local body, actions = Scene.Find("Player"), player.m_player:GetComponent("ActionComponent")
local camera = GameObject.New("camera"):AddComponent("PlayerCamController")
camera._target = GameObject.New("pivot").transform
GameObject.New("driver"):AddComponent("SkillPlayScene")
GUIRoot.GetQGUIRootObj()
local canvas = GameObject.New("canvas")
for _, class in ipairs({ "RectTransform", "Canvas", "GraphicRaycaster" }) do canvas:AddComponent(class) end
local sticks = canvas:AddComponent("SkillJoysticks")
local function relay(parent, name, x, y, methods, ...)
    local object, component = panels.control(parent, name, x, y, ...)
    component = object:AddComponent("SkillEventRelay")
    component.target = sticks
    for event, method in pairs(methods) do component[event] = method end
    return object
end
local knob = relay(panels.box(canvas, "stick", 200, 200, 100, 100), "knob", 50, 50,
                   { onBeginDrag = "OnDragDirBtnBegin", onDrag = "OnDragDirBtn", onEndDrag = "OnDragDirBtnEnd" })
relay(canvas, "view", 900, 900, { onDrag = "OnDragCamDir" })
relay(canvas, "flat", 500, 900, { onClick = "OnClick2dCamBtn" })
relay(canvas, "Button_OriOne", 300, 900, { onClick = "OnClickLoadScene" }, "Button")
sticks._dirBtn, sticks._camController, sticks._speed = knob.transform, camera, 8
panels.control(canvas, "atkbtn", 1800, 100, "Button")
panels.control(panels.panel("skill_group", canvas), "skill1", 1600, 100, "Button")
canvas:AddComponent("SkillBtnPanel")
driver.wait(10)

local function home()
    driver.wait(40)
    body.position, player.m_player.eulerAngles = v(0, 0, 0), v(0, 0, 0)
end
local function shown(actor)   -- the live effects on it
    local names, point = {}, actor:GetPlayerBindPoint("pa_position")
    for i = 0, point.childCount - 1 do
        if point:GetChild(i).gameObject.activeSelf then names[#names + 1] = point:GetChild(i).name end
    end
    return table.concat(names, " ")
end

-- Of W and D, W counts.
driver.key("w", true)
driver.key("d", true)
driver.wait(2)
u.at(body, -2, 0, 0)
u.faces(player.m_player, -90)
same(actions:GetCurrActionName(), "@run01")
driver.key("w", false)
driver.wait()
driver.key("d", false)
driver.wait()
u.at(body, -2, 0, 1)
same(actions:GetCurrActionName(), "@idle")

-- The knob goes 100 pixels at most; at its middle there is no direction.
panels.press(200, 200)
panels.move(500, 600)
u.at(knob, 260, 280, 0)
u.at(body, -2.8, 0, 1.6)
panels.move(200, 200)
u.at(body, -2.8, 0, 1.6)
panels.move(210, 200)
panels.release(210, 200)
same(player:GetCurSteteType(), State.Idle)
u.at(knob, 200, 200, 0)

local function turn()
    panels.press(900, 900)
    panels.move(940, 930)
    panels.release(940, 930)
    near(camera.cameraController.targetYaw, -4)
    near(camera.cameraController.targetPitch, 3)
end
turn()
panels.tap(500, 900)
turn()

-- A second press, so many frames after the first: the skill that follows, and when.
for _, case in ipairs({ { 2, 1800, 1, 0 }, { 2, 1600, 2, 2 }, { 4, 1800, 2, 6 }, { 4, 1600, 2, 6 },
                        { 8, 1800, 2, 8 }, { 11, 1800, 1, 11 } }) do
    home()
    panels.tap(1800, 100)
    local start = player.m_skillStartTime
    driver.wait(case[1] - 2)
    panels.tap(case[2], 100)
    driver.wait(6)
    same(player.m_curSkillData.id .. " at " .. (player.m_skillStartTime - start) / u.dt, case[3] .. " at " .. case[4])
end

-- A move cancels a skill and its timeline, unless the caster is stiff.
for frames, cancels in pairs({ [2] = true, [3] = false, [5] = false, [6] = true }) do
    home()
    player:UseSkill(0)
    driver.wait(2)
    same(shown(player), "Dart")
    driver.wait(frames - 2)
    player:OnFsmEvent(FsmMoveEvent.FsmMoveEvent(v(0, 0, 8)))
    same(player:GetCurSteteType(), cancels and State.Move or State.Skill)
    driver.wait()
    same(shown(player), "")
end
home()
same(player:GetCurSteteType(), State.Idle)
u.logged()
for key, message in pairs({ Keypad2 = "next_change_skill = 44, data = null", Keypad3 = "skillid = 0",
                            Keypad4 = "garbled.txt", Keypad8 = "skillid = 0" }) do
    panels.type(key)
    u.logged(message)
end

-- Moves: up to the entry of type 0, none without a time, shorter before a wall, and up to a target.
local function use(id, frames)
    home()
    player:UseSkillInner(id, 7)
    driver.wait(frames)
end
use(11, 1)
u.at(body, 0, 0, 0)
driver.wait(9)
near(body.position.z, 5, 1.26)
local free, wall = body.position.z, GameObject.New("wall")
wall.position = v(0, 0, 2.5)
wall:AddComponent("BoxCollider")
use(11, 10)
near(body.position.z, free * 2 / 5)
wall.localScale = v(1, 9, 1)
home()
for _ = 1, 30 do player:Move(v(0, 0, 1)) end
near(body.position.z, 1.45, 0.1)
wall:DestroyImmediate()

local monsters = { actors:CreateMonster(data), actors:CreateMonster(data), actors:CreateMonster(data) }
u.at(monsters[1].m_player, 0, 0, body.position.z)
local function place(...)
    home()
    for i, at in ipairs({ ... }) do monsters[i].m_player.parent.position = v(at[1], 0, at[2]) end
end
local function states()
    local text = ""
    for _, monster in ipairs(monsters) do text = text .. (monster:GetCurSteteType() == State.BeAttacked and "x" or ".") end
    return text
end
for expected, places in pairs({ ["3 2"] = { { 0, 4 }, { 1, 3 }, { 0, 1 } }, ["1 3"] = { { 0, 4 }, { 0, -3 }, { 2, 0 } },
                                ["2"] = { { 0, 8 }, { 0, -6 }, { 9, 0 } } }) do
    place(unpack(places))
    local found = player:CalculateTargets(tables:GetSkillData("SkillData", 10))
    for i, target in ipairs(found) do found[i] = target == monsters[1] and 1 or target == monsters[2] and 2 or 3 end
    same(table.concat(found, " "), expected)
end
place({ 5, 0 }, { 0, 30 }, { 0, 30 })
use(12, 9)
u.at(body, 4, 0, 0)
place({ 0.5, 0 })
use(12, 9)
u.at(body, 0, 0, 0)

-- A timeline that moves the model itself leaves it on its parent: beside it, each further step would throw both away.
SkillHelper.CreateFileToDefaultPath("dash", acts.text(1, "Move", '{"Distance":3}'))
tables:AddRecords("SkillData", "[" .. [[{"id":6,"magic_performance_id":"dash",]] .. swing .. [[},
    {"id":7,"target_type":3,"base_pos":1,"logic_datas":[{"logic_type_":1,"logic_id_":5},
                                                        {"logic_type_":1,"logic_time_":500,"logic_id_":6}]}]] .. "]")
tables:AddRecords("SkillConditionData", [=[[
    {"id":5,"range_type":2,"range_para1":9,"hit_effect_":[1],"hit_data":{"am_beaten":"dash","beaten_time":1000}},
    {"id":6,"range_type":2,"range_para1":9,"hit_effect_":[1],
     "hit_data":{"am_beaten":"flinch","beaten_time":1000,"beat_dis":1,"beat_back_move_time":250}}]]=])
place({ 0, 2 }, { 0, 30 }, { 0, 30 })
use(6, 9)
player:Move(v(0, 0, 8))
u.at(player.m_player, 0, 0, 1)
use(7, 16)
u.at(monsters[1].m_player, 0, 0, 3)

-- Other timelines leave it where a script has put it.
player:SetPosition(v(0, 0, 1))
use(1, 9)
u.at(player.m_player, 0, 0, 1)
player:Reset()

-- A condition hits those in its range: they flinch, are knocked back, and get a buff after its delay.
place({ 0, 2 }, { 0.5, 3 }, { 3, 3 })
use(13, 1)
same(states(), "...")
driver.wait()
same(states(), "xx.")
driver.wait(2)
same(shown(monsters[1]), "Dart Dart")
driver.wait(5)
same(states() .. shown(monsters[1]) .. monsters[2]:GetRunAnimationName(), "...Sparklimp")
near(monsters[1]:GetPos().z, 4, 0.51)
driver.wait(10)
same(shown(monsters[1]) .. monsters[2]:GetRunAnimationName(), "@run01")

-- A range where the target was, or where it is.
for id, expected in pairs({ [16] = ".x.", [17] = "x.." }) do
    place({ 0, 2 }, { 0, 2.5 }, { 9, 9 })
    use(id, 1)
    monsters[1].m_player.parent.position = v(5, 0, 5)
    driver.wait()
    same(states(), expected)
end

-- Two buffs share a timeline until the second ends; a running actor changes its animation.
use(14, 8)
same(shown(player) .. #player:GetBuffEffectList(), "Spark1")
driver.key("s", true)
driver.wait()
same(actions:GetCurrActionName(), "limp")
driver.wait(10)
same(shown(player) .. actions:GetCurrActionName(), "Spark@run01")
driver.key("s", false)
driver.wait(8)
same(shown(player) .. Scene.Find("Sommoneds").transform.childCount, "0")

-- Counts the hits that the first two monsters take, by frame.
local function hits(frames)
    local log, before = {}, states()
    for frame = 1, frames do
        driver.wait()
        local now = states()
        for i = 1, 2 do
            if now:sub(i, i) == "x" and before:sub(i, i) == "." then log[#log + 1] = i .. "@" .. frame end
        end
        before = now
    end
    return table.concat(log, " ")
end
place({ 0, 2 }, { 0, 4 })
use(18, 0)
same(hits(50), "1@1 1@9 1@17 1@25 1@33")

-- A summoned object flies off, hits each monster that it comes near once, and goes with a last timeline.
place({ 0, 4.1 }, { 0.5, 6 })
use(15, 0)
same(hits(20), "1@6 2@14")
local orb = Scene.Find("Summoned")
u.at(orb, 0, 0, 2 + 19 * u.dt * 2)
assert(orb:FindChild("Spark"))
driver.wait(6)
assert(orb:FindChild("Dart") and not orb:FindChild("Spark"))
driver.wait(4)
assert(orb.isnil)
same(shown(monsters[2]), "Spark")
tables:GetSkillData("SkillSummonedData", 1).disappear_when_trigger = true
use(15, 0)
same(hits(12), "1@6")
assert(Scene.Find("Summoned") == nil)

for _ = 1, 20 do
    actors:CreateSummoned(player:GeTransform(), tables:GetSkillData("SkillSummonedData", 2))
    local p = Scene.Find("Summoned").position
    assert(p.x ^ 2 + p.z ^ 2 <= 16.01 and math.abs(math.deg(math.atan2(p.x, p.z))) <= 30.01)
    driver.wait(3)
end
actors:CreateSummoned(player:GeTransform(), tables:GetSkillData("SkillSummonedData", 3))
driver.wait()
u.at(Scene.Find("Summoned"), 3, 0, -3 * u.dt)

-- What a player that is replaced has begun ends without effect; so does all when the scene goes.
place({ 0, 2 }, { 0, 9 })
use(18, 5)
player:UseSkillInner(13, 7)
local before = player
player = actors:CreatePlayer(data)
same(hits(20), "")
before:UseSkill(0)
player:UseSkillInner(15, 7)
driver.wait()
panels.tap(300, 900)
driver.wait(2)
assert(Scene.Find("one") and Scene.Find("driver") and actors:GetPlayer() == nil and #actors:GetMonsters() == 0)
same(actors:CreatePlayer(data).m_player.parent.name, "Player")
u.logged()
