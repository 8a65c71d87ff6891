-- The bag, worked as a person would: tabs, a list that scrolls and springs, a long press, the hero, and a world that
-- feels none of it.
--! options --lua @SAMPLE@/packages/lua
driver.wait(function() return Scene.Find("walker") end)
driver.resize(1000, 700)   -- not the shape that the panels were laid out for
driver.wait(10)
driver.log()

local function pixelOf(object) return math.floor(500 + object.position.x * 350), math.floor(350 + object.position.y * 350) end
local function touch(phase, x, y, frames)
    driver.touch(1, phase, x, y)
    driver.wait(frames)
end
local function tap(object, frames)
    local x, y = pixelOf(object)
    touch("began", x, y, frames)
    touch("ended", x, y, 3)
end
local function drag(object, way)
    local x, y = pixelOf(object)
    touch("began", x, y)
    for i = 1, 5 do touch("moved", x + 4 * i, y + way * i / 5) end
    touch("stationary", x + 20, y + way, 40)
    touch("ended", x + 20, y + way)
end

local host, rig = Scene.Find("walker"), GameUtil.GetMainCamera().camMain
local place, yaw = host.position, rig.targetYaw
tap(Scene.Find("bag button"))
driver.wait(function() return Scene.Find("bag hero") end)
local bag = Scene.Find("bag")
local view, list = bag:FindChild("view").transform, bag:FindChild("items"):GetComponent("UIList")
local details = bag:FindChild("details"):GetComponent("UILabel")
local top = view.localPosition.y
assert(#list.children == 60)

local x, y = pixelOf(bag:FindChild("stage"))
local r, g, b = driver.pixel(x, y + 20)
assert(r > 70 and r > 1.5 * g and r > 1.5 * b, "the hero's red coat")

drag(bag:FindChild("item_3"), -100)
assert(view.localPosition.y < top - 20, "pulled past its top")
driver.wait(60)
assert(math.abs(view.localPosition.y - top) < 1, "and sprung back")
drag(bag:FindChild("item_18"), 150)
driver.wait(20)
assert(view.localPosition.y > top + 200, view.localPosition.y - top)
assert(not details.text:find("rank"), "a drag is no long press")

tap(bag:FindChild("item_28"), 20)
assert(not details.text:find("rank"), "too short")
tap(bag:FindChild("item_28"), 40)
assert(details.text:find("Sword[-], rank 4", 1, true), details.text)

tap(bag:FindChild("gear"))
assert(#list.children == 21 and not bag:FindChild("all"):GetComponent("UIToggle").value)
assert(math.abs(view.localPosition.y - top) < 1)
assert(list.children[2]:FindChild("icon"):GetComponent("UISprite").spriteName == "shield")
tap(bag:FindChild("supplies"))
tap(bag:FindChild("item_2"), 40)
assert(#list.children == 39 and details.text:find("Gem"))

drag(bag:FindChild("card"), 0)
assert(rig.targetYaw == yaw and GameUtil.DistanceH(host.position, place) < 0.01, "the world has felt nothing")
tap(bag:FindChild("shut"))
assert(not bag.activeSelf and not Scene.Find("bag hero"))
drag(bag:FindChild("stage"), 0)
assert(rig.targetYaw ~= yaw, "now it does")
for _, line in ipairs(driver.log()) do assert(line.kind ~= "Error" and line.kind ~= "Exception", line.text) end
