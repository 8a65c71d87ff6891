--! options --lua @DRIVE@/effects/lua
-- The tweens in an effect last as long as the effect, and begin anew at each of its plays.
local stage = require("stage")
local path = "arts/swell.prefab.z3kext"
local function size(object) return object.transform:GetChild(0):Find("ball").localScale.x end
for _, seconds in ipairs({ 2, 1 }) do
    local object = GameUtil.RequestFx(path)
    local fx = object:GetComponent("FxOne")
    fx:Play(seconds)
    driver.wait(function() return object.childCount > 0 end)
    driver.wait(30)
    assert(math.abs(size(object) - (1 + 4 / seconds)) < 0.4, seconds .. " s: " .. size(object))
    driver.wait(120)
end

-- So do those that nobody plays, also after a play that was cut short, and its sounds.
stage.load()
local heard = ""
function PlayUISound(name) heard = heard .. name .. " " end
for _, frames in ipairs({ 40, 15, 15 }) do
    local fx, object = stage.play(-1, stage.pulse)
    driver.wait(frames)
    assert(math.abs(size(object) - math.min(1 + frames / 30 * 8, 9)) < 0.4, frames .. " frames: " .. size(object))
    fx:Stop(false)
    driver.wait(5)
end
assert(heard == "on off on off on off ", heard)

-- It ends without a sound on somebody who is switched off.
local unit = GameObject.New("unit")
local buff = stage.play(-1, stage.pulse)
buff:SetParent(unit)
unit:SetActive(false)
heard = ""
buff:Stop(false)
assert(heard == "", heard)

-- Without an effect they stand until they are played.
local alone = GameUtil.SyncLoad(path):Instantiate()
driver.wait(30)
local ball = alone.transform:Find("ball")
assert(ball.localScale.x == 1)
alone:GetComponent("ECPlayTween"):Play(-1)
driver.wait()
assert(ball.localScale.x == 9)
