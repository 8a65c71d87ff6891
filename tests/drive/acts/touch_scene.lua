-- The tool scene in which a click on a body part plays the act that it was given.
local acts, u, view, write = require("acts"), require("units"), require("flat_view"), require("write_file")
local data = SkillHelper.get_ActFilePath():match("(.*)/")
for _, path in ipairs({ "hero.prefab", "toys/doll.prefab", "notes.txt" }) do write(data .. "/arts/avatar/prefab/" .. path, "") end
for _, name in ipairs({ "doll_nod", "hero_bow" }) do
    write(data .. "/SkillConfig/" .. name .. ".txt", acts.text(9, "ActorEffect",
        '{"EffectData":{"EffectName":"dart","BindPoint":"ui_head","LifeTime":5}}'))
end

local stage = GameObject.New("stage")
local tool = stage:AddComponent("TouchScene")
tool.PlayerParent, tool.Camera = stage.transform, view.lens
acts.same(table.concat(tool.Players, " "), "doll hero")
local function load(name)
    tool.PlayerName = name
    tool:LoadPlayer()
    driver.wait()
end
load("doll")
acts.same(table.concat(tool.Acts, " "), "doll_nod")
assert(tool.ActSelects[1].key == "ui_head" and tool.ActSelects[1].value == -1)
tool:SetTouchAction("ui_head", "doll_nod")
u.raises("no part ui_hand", tool.SetTouchAction, tool, "ui_hand", "doll_nod")
load("hero")
load("doll")
assert(stage.transform.childCount == 1 and tool.ActSelects[1].value == 0)

for _, case in ipairs({ { 100, false }, { 300, true } }) do
    driver.mouse(0, true, 400, case[1])
    driver.wait()
    driver.mouse(0, false, 400, case[1])
    driver.wait(3)
    assert((Scene.Find("Dart") ~= nil) == case[2])
end
u.logged()
