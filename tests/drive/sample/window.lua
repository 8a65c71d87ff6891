-- The sample's window and action buttons, worked as a player would. None of it reaches the world.
--! options --lua @SAMPLE@/packages/lua
--! case wide: --size 1170x540
--! case square: --size 1024x768
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
local find, tap, touch = hud.find, hud.tap, hud.touch
driver.wait(function() return Scene.Find("walker") end)
driver.wait(30)
driver.log()
local host, follow = require("shown.walker").host, GameUtil.GetMainCamera().camMain
local start = host.object.position
local function text(path) return find(path, "Text").text end
local function press(key)
    driver.key(key, true)
    driver.wait(2)
    driver.key(key, false)
    driver.wait()
end

-- A button gives under the finger, acts at once, and rests while its shadow sweeps off.
local function shadow(button) return find(button .. "/sweep", "Image").fillAmount end
touch("began", "attack")
driver.wait(10)
assert(find("attack").transform.localScale.x < 0.95 and host.figure.actions:GetCurrActionName() == "attack")
touch("ended", "attack")
assert(shadow("attack") > 0 and shadow("attack") < 1)
driver.wait(90)
assert(find("attack").transform.localScale.x == 1 and shadow("attack") == 0)
tap("skill 3")
driver.wait(120)
local left = shadow("skill 3")
tap("skill 3")
assert(left > 0 and shadow("skill 3") < left and shadow("skill 1") == 0)
press("1")
assert(shadow("skill 1") > 0.9)
driver.wait(240)

local function isShown(page) return Scene.Find(page .. " page") ~= nil end
local function showsOnly(page)
    for _, each in ipairs({ "hero", "mall", "settings" }) do assert(isShown(each) == (each == page), each) end
end
showsOnly(nil)
tap("menu button")
showsOnly("hero")
local right, bottom = hud.pixel("window", 1, 0)
assert(right < Screen.width and bottom > 0 and select(2, hud.pixel("actions", 0, 1)) < 1)

-- A drag turns the hero's likeness.
local likeness = find("figure", "QGUIModel")
local yaw = likeness.camYaw
touch("began", "figure", 0.2, 0.5)
touch("moved", "figure", 0.8, 0.5)
touch("ended", "figure", 0.8, 0.5)
assert(likeness.model and likeness.camYaw < yaw - 30)

-- Typed keys neither walk nor cast, and the name can't be empty.
tap("name field")
for _, key in ipairs({ "a", "2" }) do
    driver.text(key)
    press(key)
end
driver.text("龙")
press("Return")
assert(text("portrait/plate/name") == "Rowana2龙" and shadow("skill 2") == 0)
tap("name field")
for _ = 1, 8 do press("Backspace") end
assert(text("typed") == "")
GameUtil.EnableIOLog(true)
tap("mall")
assert(not GameUtil.GetIOLog():find("hud.atlas.png", 1, true), "the picture of all panels is read again")
GameUtil.EnableIOLog(false)
assert(find("name field", "InputField").text == "Rowana2龙")

showsOnly("mall")
assert(text("good 1/name"):find("Healing Potion.*治疗药水"))
tap("good 1")
assert(text("gold") == "1480" and find("health", "Slider").value == 1000 and text("points") == "1000 / 1000")
-- A drag that begins on a good scrolls, and buys nothing. The last one is too dear.
touch("began", "view", 0.5, 0.05)
for up = 0.15, 0.96, 0.1 do touch("moved", "view", 0.5, up) end
touch("ended", "view", 0.5, 0.95)
driver.wait(90)
tap("good 12")
assert(text("gold") == "1480")
tap("good 11")
assert(text("gold") == "1330")

tap("settings")
showsOnly("settings")
tap("frame rate")
assert(Scene.Find("frame rate display"))
tap("distance", 0.25, 0.5)
assert(math.abs(follow.defaultFollowDistance - 7.25) < 0.1)
follow:OnSetTouchDeltaZoom(-2)
driver.wait()
assert(math.abs(find("distance", "Slider").value - 9.25) < 0.1)
local sight = SceneSettings.fogEnd
tap("weather")
tap("weather", 0.5, -2.6)   -- the third line of the list
assert(SceneSettings.fogEnd == sight / 4 and text("caption"):find("Fog") and Scene.Find("frame rate display"))
tap("frame rate")
assert(not Scene.Find("frame rate display"))
assert(text("device"):find(Screen.width .. "x" .. Screen.height))

-- A second tap turns the window round on its way.
touch("began", "menu button")
touch("ended", "menu button")
tap("menu button")
showsOnly("settings")
tap("menu button")
showsOnly(nil)
assert(select(2, hud.pixel("attack", 0, 0)) > 0)

-- The window and the bag would cover each other.
tap("menu button")
tap("bag button")
showsOnly(nil)
assert(Scene.Find("bag"))
tap("menu button")
showsOnly("settings")
assert(not Scene.Find("bag"))

assert(GameUtil.Distance(host.object.position, start) == 0)
for _, line in ipairs(driver.log()) do assert(line.kind ~= "Error" and line.kind ~= "Exception", line.text) end
