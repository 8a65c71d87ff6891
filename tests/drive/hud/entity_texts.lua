-- The texts of entities: they borrow a text object, follow, wait out of sight, and leave nothing behind.
local u, view = require("units"), require("hud_view")
local v = u.v
local first, second = u.new(1, 1, 5.4), u.new(-2, 0, 5.4)
local root = view.add("texts", view.toolkit)
local function say(unit) GameUtil.SetHudText(unit, "Miss", "", 40, 0.5, v(0, 0, 0), false, true) end

u.raises("SetHudText: param 6 must be Vector3", GameUtil.SetHudText, first, "", "", 1, 1, 1)
u.raises("SetHudText: param 8 must be bool", GameUtil.SetHudText, first, "", "", 1, 1, v(0, 0, 0), true)
u.raises("Lua traceback:", say, GameObject.New("no entity"))
GameUtil.EnableHudText(nil)
say(first)
assert(not first:GetComponent("ECPateTextComponent"))
GameUtil.EnableHudText(0)
ECPateTextComponent.gameCamera, ECPateTextComponent.uiCamera = view.camera, GUIRoot.GetCamera()
u.raises("hudRoot is not set", say, first)
ECPateTextComponent.hudRoot, ECPateTextComponent.delatPos = root.transform, v(0, 1, 0)

say(first)
driver.wait()
local texts, plate = root:FindChild("HUDText2"), first:GetComponent("ECPateTextComponent")
u.near(texts.transform.localPosition, 100, 200, 0, 0.01)
for _, outOfSight in ipairs({ v(0, 5, 5.4), v(0, -1, -5), v(-10, 0, 5.4) }) do
    first.position = outOfSight
    driver.wait(10)
    assert(not texts.activeSelf and not plate._isVisible and texts:GetComponent("HUDText2").isVisible)
end
first.position = v(0, 0, 5.4)
driver.wait(3)
assert(texts.transform.parent.name == "HudTextCache" and not texts.activeSelf)

-- The next one takes the same object, with its label.
say(second)
driver.wait(4)
assert(root.transform.childCount == 1 and texts.activeInHierarchy and texts.transform.childCount == 1)
local ink = 0
for x = 360, 400 do ink = ink + (driver.pixel(x, 318) > 100 and 1 or 0) end
assert(ink > 4)
second:Destroy()
driver.wait()
assert(root.transform.childCount == 0 and not texts:GetComponent("HUDText2").isVisible)

-- A text object that was destroyed while it was lent is replaced.
say(first)
driver.wait()
texts:Destroy()
driver.wait()
say(first)
driver.wait()
assert(root:FindChild("HUDText2").activeSelf)

-- They end in time without the world's camera, too.
local eye = GameObject.New("eye")
ECPateTextComponent.gameCamera = eye:AddComponent("Camera")
eye:DestroyImmediate()
driver.wait(8)
assert(root.transform.childCount == 0)
ECPateTextComponent.gameCamera = view.camera

HUDFollowTarget.gameCamera, HUDFollowTarget.uiCamera = view.camera, GUIRoot.GetCamera()
local function countsAfter(rounds)
    for _ = 1, rounds do
        local unit, namePlate = u.new(0, 0, 5), view.add("plate", root)
        view.add("name", namePlate):AddComponent("UILabel").text = "Miss"
        namePlate:AddComponent("HUDFollowTarget").target = unit.transform
        say(unit)
        driver.wait()
        unit:Destroy()
        namePlate:Destroy()
        driver.wait()
    end
    collectgarbage()
    local references = 0
    for _, value in pairs(debug.getregistry()) do references = references + (type(value) == "table" and 1 or 0) end
    return table.concat({ driver.objects("GameObject"), driver.objects("Material"), driver.objects("Texture2D"), references }, " ")
end
local before = countsAfter(2)
assert(countsAfter(1000) == before)
u.logged()
