-- The host's name plate is drawn over its head, a far figure's is hidden, and a dummy that falls gives experience.
--! options --lua @SAMPLE@/packages/lua
local dummies = require("shown.dummies")
driver.wait(function() return Scene.Find("guard") and Scene.Find("walker") and dummies.all[1] end)
driver.resize(1280, 720)
driver.wait(20)
local host, guard = Scene.Find("walker"), Scene.Find("guard")
local function nameOver(object)
    local layer = Scene.Find("name plates").transform
    for i = 0, layer.childCount - 1 do
        local follower = layer:GetChild(i):GetComponent("HUDFollowTarget")
        if follower.target.gameObject == object then return follower.gameObject:FindChild("name") end
    end
end
local place, green = nameOver(host).position, 0
for x = -30, 30 do
    local r, g, b = driver.pixel(math.floor(640 + place.x * 360) + x, math.floor(360 + place.y * 360) + 9)
    if math.abs(r - 0x9b) + math.abs(g - 0xe5) + math.abs(b - 0x8c) < 40 then green = green + 1 end
end
assert(green >= 4, green)

local ahead = GameUtil.GetMainCamera().camera.transform
for _, case in ipairs({ { 20, true }, { 40, false } }) do
    guard.position = ahead.position + ahead.forward * case[1]
    driver.wait(5)
    assert(nameOver(guard).activeSelf == case[2])
end

dummies.Hit(dummies.all[1], host.position, 100)
driver.wait(20)
local text = Scene.Find("gains"):FindChild("text")
assert(text.activeInHierarchy and text:GetComponent("Text").text == "+120 EXP")
