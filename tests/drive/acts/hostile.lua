-- The sandbox's actors and movers, given odd values.
local hostile, acts = require("hostile"), require("acts")
local tables, actors = SkillPlayDataMgr.get_Instance(), SkillPlayerMgr.get_Instance()
SkillHelper.CreateFileToDefaultPath("leap", acts.text(0.5, "Move", '{"Distance":1}', "Scale", '{"Scale":2}'))
tables:AddRecords("SkillData", [=[[{"id":1,"lock_target_distance":1e39,"lock_max_count":2,"magic_performance_id":"leap",
    "logic_datas":[{"logic_type_":1,"logic_id_":1},{"logic_type_":2,"logic_id_":1}]}]]=])
tables:AddRecords("SkillConditionData", '[{"id":1,"hit_effect_":[1],"hit_data":{"beat_dis":3e38,"beat_back_move_time":1}}]')
tables:AddRecords("SkillSummonedData", '[{"id":1,"offset_z":3e38,"speed":3e38,"move_dir":1e39,"exist_time":250}]')
GameObject.New("scene"):AddComponent("SkillPlayScene")
local data = PlayerData.PlayerData()
data.Prefab, data.Skills = "hero", { 1, 1 }
local player, monster = actors:CreatePlayer(data), actors:CreateMonster(data)
assert(not pcall(actors.CreatePlayer, actors, nil) and actors:GetPlayer(), "a refused player replaces nobody")
player:UseSkill(0)
assert(player.m_curSkillData:Clone().id == 1)
local function calls(actor)
    return { actor, "UseSkill i", "Move v", "BeAttackedMove vnn", "SkillMoveToDest nnn", "SetPosition v", "SetRotate v",
             "ChangeState i", "SetAnimationSpeed n", "PlayAnimationRun", "SetCurrentClipPosition n",
             "PlayShaderEffect ncncnn" }
end
local function part(class)
    return function() return player.m_player:GetComponent(class) or player.m_player:AddComponent(class) end
end

hostile.run(400, { Scene.Find("Player"), Scene.Find("Monsters"), Scene.Find("Sommoneds") }, {
    calls(player), calls(monster),
    { part("SkillMove"), "PlaySkillMove nnvv", "PlayJoystickMove v" },
    { part("PlayerMove"), "Play nnnb" },
})
