-- The greeting's link answers; what is typed is shown in the list and in the bubble, and none of it moves the host.
--! options --lua @SAMPLE@/packages/lua
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
local units = require("units")
driver.resize(1280, 720)
driver.wait(function() return Scene.Find("walker") end)
driver.wait(10)
driver.log()
local host, list = Scene.Find("walker"), Scene.Find("chat"):FindChild("lines")
local start = host.position

local function lastLine() return list.transform:GetChild(list.transform.childCount - 1):GetComponent("KGUIHTML") end
local function say(text)
    hud.tapWidget(Scene.Find("chat"):FindChild("input"))
    driver.key("w", true)
    driver.text(text)
    driver.wait(5)
    driver.key("w", false)
    hud.press("Return", 3)
end

hud.tapWidget(list:FindChild("item link"))
assert(lastLine().html:find("never&nbsp;cools"), lastLine().html)

say("[ff0000]<b>[0] [item 2]")
assert(lastLine().html:find('&lt;b&gt;[0]&nbsp;<a href="2"', 1, true), lastLine().html)
local bubble = Scene.Find("bubble")
assert(bubble:FindChild("words"):GetComponent("InlineText").text == "<b>[0] Valley Map")

for i = 1, 6 do say("line " .. i) end
local last, input = lastLine().transform.position.y, Scene.Find("chat"):FindChild("input").position.y
assert(last > input + 0.1 and last < input + 0.2, "the last line stands at the bottom of the list")

-- A drag on the list moves that; beside the window it turns the camera.
local view = Scene.FindWithTag("MainCamera")
local function turnByDragAt(x, y)
    local before = view.eulerAngles.y
    for i, phase in ipairs({ "began", "moved", "moved", "moved", "ended" }) do
        driver.touch(1, phase, x + 10 * i, y - 10 * i)
        driver.wait()
    end
    driver.wait(10)
    return math.abs(view.eulerAngles.y - before)
end
for _, place in ipairs({ { 15, 595 }, { 335, 450 } }) do assert(turnByDragAt(unpack(place)) < 0.01) end
assert(lastLine().transform.position.y < last - 0.05)
assert(turnByDragAt(350, 450) > 1)
assert(host.position.x == start.x and host.position.z == start.z, "the host stays")
driver.wait(320)
assert(not bubble.activeSelf)
units.logged()
