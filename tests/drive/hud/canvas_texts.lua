-- HUDText4 and HUDText3: curves, stacking, pictures, clips, the pool, and what may be missing.
local u, view = require("units"), require("hud_view")
local v = u.v
local object = view.add("hud", view.canvas)
local hud = object:AddComponent("HUDText4")
local function add(fontSize, picture, isCrit, velocity)
    hud:Add("120", "", fontSize, 2, velocity or v(0, 0, 0), velocity ~= nil, picture or "", isCrit, v(1, 2, 5.4))
end
local function group(i) return object.transform:GetChild(i - 1).gameObject:FindChild("canvasgroup") end

u.raises("gameCamera is not set", add, 20)
QGUIPateTextComponent.gameCamera, QGUIPateTextComponent.uiCamera = view.camera, GUIRoot.GetQGUICamera()
u.raises("hudTextPrefab must be set", add, 20)
QGUIPateTextComponent.hudTextPrefab = GameObject.New("empty")
u.raises('expected on "canvasgroup"', add, 20)
assert(not hud.isVisible and object.transform.childCount == 0)
QGUIPateTextComponent.hudTextPrefab = Resources.Load("hud/text")

-- A life of 2 s. The scale of a font of 20 stands still while its curve is above 20 / 32.
add(20, "", false, v(8, 100, 0))
local lived = 0
for _, case in ipairs({ { 0.5, 1, 0.001 }, { 1, 0.519, 0.001 }, { 1.5, 0, 0.604 }, { 1.875, 0, 0.508 } }) do
    local t, alpha, scale = unpack(case)
    driver.wait((t - lived) / u.dt)
    lived = t
    u.near(view.place(group(1), view.canvas), 100 + 8 * t, 200 + 100 * t - 70 * t * t, 0, 0.05)
    u.near(v(group(1):GetComponent("CanvasGroup").alpha, group(1).transform.localScale.y, 0), alpha, scale, 0, 0.002)
end
assert(hud.isVisible)
driver.wait(2)
assert(not hud.isVisible and not group(1).activeSelf)

-- The older one stands on the newer, and both stay at their point of the world.
add(100)
add(90)
view.camera.transform.position = v(1, 0, 0)
driver.wait(2)
assert(object.transform.childCount == 2, "the first entry is used again")
u.near(view.place(group(2), view.canvas), 0, 200, 0, 0.05)
u.near(view.place(group(1), view.canvas), 0, 200 + 158, 0, 0.05)   -- 1.75 times 90, rounded to even
view.camera.transform.position = v(0, 0, 0)
hud.enabled = false
hud:Clear()
add(20)
assert(not hud.isVisible and not group(1).activeSelf and not group(2).activeSelf)
hud.enabled = true

local function warning(register, name, path)
    driver.log()
    register(name, "hud/" .. path .. ".z3kext")
    driver.wait(10)
    local lines = driver.log()
    return #lines > 0 and lines[#lines].text or ""
end
for _, case in ipairs({
    { "Font", "f", "none", "Failed to load Font f" },
    { "Font", "f", "marks.prefab", "The font asset hud/marks.prefab.z3kext is not font asset" },
    { "Sprite", "sun", "marks.prefab", "The sprite asset sun not in Atlas" },
    { "Sprite", "star", "number.prefab", "" }, { "Sprite", "star", "marks.prefab", "" },
    { "Anim", "rise", "none", "Failed to load hud anim rise" },
    { "Anim", "rise", "marks.prefab", "The anim asset hud/marks.prefab.z3kext is not AnimationClip asset" },
    { "Anim", "rise", "rise.anim", "" },
}) do
    local found = warning(GameUtil["PreloadUHUD" .. case[1]], case[2], case[3])
    assert(found == case[4], found)
end
u.raises("PreloadHUDFont: param 2 must be string", GameUtil.PreloadUHUDFont, "f")
HUDText4.AddEffectSpriteObj("moon", GameUtil.SyncLoad("hud/marks.prefab.z3kext"))
collectgarbage()
GameUtil.ClearResourceCache()
GameUtil.UnloadUnusedAssets()

-- The picture's name, whether it is a critical hit; the widths of the effect's picture and of the hit's.
for i, case in ipairs({ { "star", false, 40, 0 }, { "moon", true, 0, 30 }, { "sun", true, 0, 30 }, { "sun", false, 0, 0 } }) do
    hud:Clear()
    add(100, case[1], case[2])
    for k, name in ipairs({ "effect", "crit" }) do
        local picture = group(2):FindChild(name)
        assert((picture.activeSelf and picture:GetComponent("RectTransform").sizeDelta.x or 0) == case[2 + k], i)
    end
    driver.wait(3)
    assert((driver.pixel(480 + 50 - 65, 270 + 100) == 255) == (i == 1))
end

-- An entry whose objects are gone ends, and gets new ones.
group(2):Destroy()
driver.wait(2)
assert(not hud.isVisible)
hud:Add("1", "", 20, 0 / 0, v(0 / 0, 0, 0), true, "", false, v(0, 0, 0 / 0))
driver.wait(2)
assert(object.transform.childCount == 2 and group(2) and not hud.isVisible)

-- A text also ages when the world's camera has ended before it.
local eye = GameObject.New("eye")
QGUIPateTextComponent.gameCamera = eye:AddComponent("Camera")
add(20)
eye:DestroyImmediate()
driver.wait(18)
assert(not hud.isVisible)
u.logged()

-- HUDText3 lives for its life time and the clip's length; 3 s without a clip.
driver.timescale(1)
object = view.add("older", view.canvas)
local older = object:AddComponent("HUDText3")
for _, case in ipairs({ { "none", 3.5, 0 }, { "rise", 1.5, 50 }, { "none", 1.5, 50 } }) do
    older:Add("7", "", 20, 0.55, "", false, case[1], v(30, 0, 0))
    driver.wait(4)
    u.near(view.place(group(1):FindChild("textroot"), view.canvas), 30, case[3], 0, 0.05)
    driver.wait(case[2] / u.dt - 4)
    assert(older.isVisible and group(1).activeInHierarchy)
    driver.wait()
    assert(not older.isVisible and not group(1).activeInHierarchy and object.transform.childCount == 1)
end
u.logged()
