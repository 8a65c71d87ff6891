-- The adventurer: an action that plays once tells its moment and gives way to the loop, and the head follows a target.
--! options --lua @SAMPLE@/packages/lua
local Figure = require("figure")
local isLoaded = false
Figure.Load(function() isLoaded = true end)
driver.wait(function() return isLoaded end)

local hero, told = Figure.New("hero", "blue"), {}
function hero.onEvent(text) table.insert(told, text) end
driver.wait()
for _, action in ipairs({ "attack", "cast", "jump" }) do
    hero:Play(action)
    hero:Move(4)
    assert(hero.actions:GetCurrActionName() == action)
    driver.wait(90)
    assert(hero.actions:GetCurrActionName() == "run")
end
assert(table.concat(told, " ") == "hit done spell done done")

local target = GameObject.New("target")
target.position = _Vector3Ctor_(10, 1.5, 0)
hero:Move(0)
hero:LookAt(target)
for _ = 1, 3 do
    driver.wait(60)
    assert(math.abs(hero.object:FindChild("head").eulerAngles.y - 55) < 15)
end
