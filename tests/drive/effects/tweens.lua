--! options --lua @DRIVE@/effects/lua
-- The tweens in an effect last as long as the effect, whenever they are shown.
require("stage")
local path = "arts/swell.prefab.z3kext"
local function size(object) return object.transform:GetChild(0):Find("ball").localScale.x end
for _, seconds in ipairs({ 2, 1 }) do
    local object = GameUtil.RequestFx(path)
    local fx = object:GetComponent("FxOne")
    fx:Play(seconds)
    driver.wait(function() return object.childCount > 0 end)
    if seconds == 1 then object:SetActive(false) object:SetActive(true) end   -- the same instance again
    driver.wait(30)
    assert(math.abs(size(object) - (1 + 4 / seconds)) < 0.4, seconds .. " s: " .. size(object))
    driver.wait(120)
end

-- Without an effect they stand until they are played.
local alone = GameUtil.SyncLoad(path):Instantiate()
driver.wait(30)
local ball = alone.transform:Find("ball")
assert(ball.localScale.x == 1)
alone:GetComponent("ECPlayTween"):Play(-1)
driver.wait()
assert(ball.localScale.x == 9)
