-- Projected warnings on black ground, seen from above: the fan, the box, their overlays, the fade and the spin.
local units, view = require("units"), require("flat_view")
local v, black, red, green, blue = units.v, view.black, { 255, 0, 0 }, { 0, 255, 0 }, { 0, 0, 255 }
local function color(r, g, b, a) return Color.Color(r, g, b, a or 1) end
view.fromAbove()

local ground = GameObject.CreatePrimitive(Primitive.Plane)
ground:GetComponent("MeshRenderer").material.color = color(0, 0, 0)

local function new(name)
    local object = GameUtil.SyncLoad("arts/" .. name .. ".prefab.z3kext"):Instantiate()
    return object, object:GetComponent("FXTweenProjectorMan")
end
local function piece(object, name) return object:FindChild(name):GetComponent("Projector") end
-- White where `isCovered(x, y)`, of 64 by 64 texels.
local function texture(isCovered)
    local made = Texture2D.Texture2D(64, 64, TextureFormat.RGBA32, false, false)
    made.wrap = TextureWrap.Clamp
    for i = 0, 64 * 64 - 1 do
        local x, y = i % 64, math.floor(i / 64)
        made:SetPixel(x, y, color(1, 1, 1, isCovered(x, y) and 1 or 0))
    end
    return made
end
local function towards(degrees, distance, expected)
    view.shows(distance * math.sin(math.rad(degrees)), distance * math.cos(math.rad(degrees)), expected)
end

local fan, man = new("fan")
local shared = piece(fan, "base").material
assert(shared:IsEq(piece(fan, "base_l").material) and not fan:FindChild("base_l").activeSelf)
man.radius, man.angle, man.baseColor = 1.5, 90, color(1, 0, 0)
man.circleLeftTexture = texture(function(x, y) return x < 32 and (y == 31 or y == 32) end)
man.circleRightTexture = texture(function(x, y) return x >= 32 and (y == 31 or y == 32) end)
man.colorFrom, man.colorTo = color(0, 1, 0), color(0, 0, 1)
man:ReInitFx()
assert(not shared:IsEq(piece(fan, "base").material))
for _, slope in ipairs({ 25, 0 }) do
    ground.eulerAngles = v(slope, 0, -slope)
    driver.wait()
    for _, degrees in ipairs({ -40, 0, 40 }) do towards(degrees, 1.4, red) end
    for _, degrees in ipairs({ -44, 44 }) do towards(degrees, 1.4, { 255, 255, 255 }) end
    for _, degrees in ipairs({ -49, 49, 136, 180 }) do towards(degrees, 1.4, black) end
    towards(0, 1.53, black)
end
ground.layer = 4
driver.wait()
towards(0, 1, black)
ground.layer = 0

-- It lies on a terrain's hill as on a mesh.
local hill, heights = GameObject.New("hill"), TerrainData.TerrainData()
heights.size, heights.heights = v(4, 0.8, 4), { 0, 0, 0, 0, 1, 0, 0, 0, 0 }
local terrain = hill:AddComponent("Terrain")
hill.position, terrain.terrainData, terrain.material = v(-2, -0.4, -2), heights, ground:GetComponent("MeshRenderer").material
ground:SetActive(false)
driver.wait()
for _, distance in ipairs({ 0.3, 1.4 }) do towards(20, distance, red) end
towards(60, 1, black)
hill:Destroy()
ground:SetActive(true)

-- The overlay grows to the radius while its colour changes.
man:PlayTween()
driver.wait(function() return piece(fan, "base_anim").orthographicSize >= 0.75 end)
assert(piece(fan, "base_anim").orthographicSize == 0.75)
towards(0, 0.7, { 0, 127, 127 })
towards(0, 0.8, red)
towards(60, 0.5, black)
driver.wait(4)
towards(0, 1.45, blue)
local growth = fan:FindChild("base_anim"):GetComponent("FXTweenScale")
assert(not growth.enabled and growth.scale == 1.5)
man:PlayTweenScale(0.5, 2, 4)
assert(growth.enabled and growth.from == 0.75 and growth.to == 3 and growth.duration == 4)
man:PlayTweenColor_2(color(0, 0, 0), color(0, 1, 0), 0.25)
driver.wait(3)
towards(0, 0.5, green)
man.duration = 0
man:InitFx(false)
man:PlayTween()
assert(not fan:FindChild("base_anim").activeSelf and not growth.enabled)

driver.log()
for angle, text in pairs({ [400] = "不能大于360", [-1] = "不能小于0" }) do
    man:SetFxRadius(1, angle, 0.5, 0.2, false)
    assert(driver.log()[1].text == "错误警告：预警圆形特效角度" .. text)
    driver.wait()
    towards(180, 0.9, angle > 0 and red or black)
    assert(fan:FindChild("base_r").activeSelf == (angle < 0) and growth.to == 1 and growth.duration == 0.5)
end

man:SetFxRadius(1, 60, 1, 0, false)
man:FadeColorAlpha(0, 2)
man:SetRotate(90)
driver.wait(8)
towards(90, 0.9, { 127, 0, 0 })
towards(0, 0.9, black)
man:FadeColorAlpha(1, 0)
man:SetRotate(0 / 0)
man:SetPosition(v(0 / 0, 0, 0), 0)
driver.wait(2)
towards(90, 0.9, red)
man:SetPosition(v(1, 2, 3), 0.5)
units.at(fan, 1, 2.5, 3)
fan:Destroy()

-- The box begins at its root; the head stands before it, and the overlay's tiling brings the texture's end forward.
local box
box, man = new("box")
box.position = v(0, 0, -1.5)
man.width, man.height, man.headWidth, man.headHeight, man.headOffset = 1, 2, 2, 0.5, 0.25
man.baseColor, man.colorFrom, man.colorTo = color(0, 1, 0), color(0, 0, 1), color(0, 0, 1)
man.animTexture, man.scaleFrom = texture(function(_, y) return y < 63 end), 3
man:ReInitFx()
driver.wait()
for _, case in ipairs({
    { 0.45, -1.45, green }, { -0.45, 0.45, green }, { 0.55, 0, black }, { 0, -1.55, black }, { 0, 0.6, black },
    { 0.95, 0.8, green }, { -0.95, 1.2, green }, { 0, 1.3, black }, { 1.05, 1, black },
}) do view.shows(unpack(case)) end
man:PlayTween()
driver.wait(function() return piece(box, "base_anim").material:GetTextureScale("_MainTex").y == 2 end)
view.shows(0, -0.6, blue)
view.shows(0, -0.4, green)
driver.wait(4)
view.shows(0, 0.4, blue)

man:SetFxSize(1, 4, 0, 1, 0, false)
assert(piece(box, "base").aspectRatio == 0.25 and not box:FindChild("head").activeSelf)
man:SetFxSize(0 / 0, 1 / 0, 1, 1, 0, false)
units.near(box:FindChild("base").localPosition, 0, 0, 2)
man:SetFxSize(1, 0, 1, 0, 0, false)
driver.wait()
view.shows(0, -1.45, black)

-- Without its pieces it does nothing.
local bare = GameObject.New("bare"):AddComponent("FXTweenProjectorMan")
for _, shape in ipairs({ 0, 1 }) do
    bare.mType = shape
    bare:ReInitFx()
    bare:PlayTween()
    bare:FadeColorAlpha(0, 1)
    driver.wait()
end

-- FXTweenControl shows a projector after its delay, and hides it after its time.
local holder = GameObject.New("timed")
local shown = GameObject.New("projector")
shown:AddComponent("Projector")
shown.transform.parent = holder.transform
local control = holder:AddComponent("FXTweenControl")
control.startDelay, control.duration, control.isHideWhenTimeEnded = 0.25, 0.375, true
local states = ""
for _ = 1, 7 do
    driver.wait()
    states = states .. (shown.activeSelf and "+" or "-")
end
assert(states == "--+++--", states)

-- The other tweens, half way; two of their Begin functions start another kind.
local turn, grow = holder:AddComponent("FXTweenRotation"), holder:AddComponent("FXTweenGameObjectScale")
turn.to, grow.from, grow.to = v(0, 270, 0), v(1, 1, 1), v(3, 5, 1)
grow:Sample(0.5, false)
units.near(holder.localScale, 2, 3, 1)
turn:Sample(0.5, false)
units.faces(holder, 135)
turn.quaternionLerp = true
turn:Sample(0.5, false)
units.faces(holder, -45)
assert(FXTweenGameObjectScale.Begin(shown, 0, 7):IsEq(shown:GetComponent("FXTweenScale")))
assert(shown:GetComponent("Projector").orthographicSize == 7)
FXTweenRotation.Begin(shown, 0, holder.rotation)
assert(shown:GetComponent("TweenRotation") and not shown:GetComponent("FXTweenRotation"))
units.faces(shown, -90)
for _, line in ipairs(driver.log()) do assert(line.kind == "Message", line.text) end
