-- A panel out of a template, with a packed atlas, and what scripts do to it.
local u = require("units")
local function shows(x, y, red, green, blue)
    local r, g, b = driver.pixel(x, y)
    if math.abs(r - red) + math.abs(g - green) + math.abs(b - blue) > 6 then error(r .. " " .. g .. " " .. b, 2) end
end
driver.resize(960, 540)   -- a unit is half a pixel
local card = UITools.AddChild(GUIRoot.GetUIRootObj(), GameUtil.SyncLoad("ui/card.prefab.z3kext"))
local frame, title = card:FindChild("frame"), card:FindChild("title")
local sprite = frame:GetComponent("UISprite")

-- It keeps to its corner, and its atlas stays loaded.
for _, width in ipairs({ 960, 1200 }) do
    driver.resize(width, 540)
    collectgarbage()
    GameUtil.ClearResourceCache()
    GameUtil.UnloadUnusedAssets()
    driver.wait(3)
    shows(width - 11, 60, 255, 255, 0)
    shows(width - 16, 60, 0, 0, 255)
    shows(width - 9, 60, 0, 0, 0)
end
local ink = 0
for x = 1000, 1090 do ink = ink + (driver.pixel(x, 60) > 240 and 1 or 0) end
assert(ink >= 10, "four stems of H")
assert(card:GetComponent("UIPanel").drawCallCount == 1)
u.raises("UISprite has no IsLayerChanglable getter", function() return sprite.IsLayerChanglable end)
assert(sprite.modelGameObject == nil)

-- Depths count inactive objects too.
assert(card:BringUIPanelTopDepth(10) == 12 and card:GetComponent("UIPanel").depth == 12)
assert(title:BringUIPanelTopDepth(5) == 5)
u.raises("BringUIPanelTopDepth #2 must be a integer", card.BringUIPanelTopDepth, card, "top")
assert(GameUtil.GetMaxKGUIDepthRecursively(card) == 9)
GameUtil.AddKGUIDepthRecursively(card, -20)
assert(sprite.depth == -18 and GameUtil.GetMaxKGUIDepthRecursively(card) == 0)
u.raises("AddKGUIDepthRecursively: param 2 must be number", GameUtil.AddKGUIDepthRecursively, card)
assert(select("#", GameUtil.GetMaxKGUIDepthRecursively(nil)) == 0)
GameUtil.AddKGUIDepthRecursively(nil)

for _, case in ipairs({
    -- the arguments; fill, direction
    { { 0, 10 }, 0, 0 }, { { 5, 10 }, 0.5, 0 }, { { 0, 0 }, 0, 0 }, { { 30, 10, 1 }, 1, 1 }, { { 1, 4, 1, 1 }, 0.25, 0 },
}) do
    GameUtil.SetProgress(frame, unpack(case[1]))
    assert(sprite.type == 3 and sprite.fillAmount == case[2] and sprite.fillDirection == case[3])
    assert(frame.activeSelf == (case[2] > 0))
end
u.raises("SetProgress: param 3 must be float", GameUtil.SetProgress, frame, 1)
u.raises("SetProgress: gameobject must have UISprite Component", GameUtil.SetProgress, card, 1, 1)

-- A cool-down turns the sprite into a dial, and greys another one.
local icon = GameObject.New("icon"):AddComponent("UISprite")
GameUtil.AddCoolDownData(7, 875, 3000)
GameUtil.AddCoolDownComponent(frame, 7, true, icon.gameObject)
driver.wait()
assert(sprite.fillDirection == 4 and sprite.fillAmount == 0.25 and math.abs(icon.color.g - 110 / 255) < 1e-4)
driver.wait(6)
assert(not frame.activeSelf and icon.color.g == 1)
GameUtil.AddCoolDownData(7, 250, 1000)
GameUtil.AddCoolDownComponent(frame, 7, false)
assert(sprite.fillAmount == 0.75)
driver.wait(3)
assert(frame.activeSelf and sprite.fillAmount == 0, "a backward dial stays, empty")
frame:SetActive(false)
driver.wait()
u.raises("param 4 must be gameobject", GameUtil.AddCoolDownComponent, frame, 7, true, 1)
u.raises("gray gameobject must have UISprite", GameUtil.AddCoolDownComponent, frame, 7, true, card)

assert(driver.objects("UIDrawCall") == 1)
GameUtil.UIReleaseInactive(0)
assert(driver.objects("UIDrawCall") == 0)
u.logged()
