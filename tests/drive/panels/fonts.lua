-- Fonts that scripts register for floating labels.
local u = require("units")
local function preload(name, path)
    driver.log()
    GameUtil.PreloadHUDFont(name, path)
    driver.wait(10)
    local lines = driver.log()
    return #lines > 0 and lines[#lines].text or ""
end
assert(preload("score", "ui/none.prefab.z3kext") == "Failed to load Font score")
assert(preload("score", "ui/card.prefab.z3kext") == "The font prefab ui/card.prefab.z3kext has no UIFont Component")
u.raises("PreloadHUDFont: param 2 must be string", GameUtil.PreloadHUDFont, "score")

driver.resize(960, 540)
local object = UITools.AddChild(GUIRoot.GetUIRootObj(), GameObject.New("hud"))
local hud = object:AddComponent("HUDText2")
local function fontOfText()
    hud:Clear()
    hud:Add("7", "score", 64, 1, u.v(0, 0, 0), false, true)
    driver.wait(3)
    return object:FindChild("0"):GetComponent("UILabel").bitmapFont
end
assert(fontOfText() == nil)

assert(preload("score", "ui/digits.prefab.z3kext") == "")
local first = fontOfText()
local r, g, b = driver.pixel(480 - 12, 270 - 12)
assert(r == 0 and g == 255 and b == 255 and first.transform.parent.name == "FontsRoot")
preload("score", "ui/digits.prefab.z3kext")
assert(fontOfText() == first, "the first registration stays")

GameObject.Find("FontsRoot"):Destroy()
driver.wait()
preload("score", "ui/digits.prefab.z3kext")
assert(not fontOfText().isnil, "until its font is gone")
u.logged()
