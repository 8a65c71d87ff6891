-- Warnings of meshes and lines, seen from above, and the alert range.
local units, view = require("units"), require("flat_view")
local v, black, white, red = units.v, view.black, { 255, 255, 255 }, { 255, 0, 0 }
local function color(r, g, b, a) return Color.Color(r, g, b, a or 1) end
view.fromAbove()
local material, square = GameUtil.SyncLoad("arts/flat.mat.z3kext"), GameUtil.SyncLoad("arts/square.mesh.z3kext")

local function child(name, parent)
    local object = GameObject.New(name)
    if parent then object.transform.parent = parent.transform end
    return object
end
-- A square of 2 by 2.
local function flat(name, parent)
    local object = child(name, parent)
    local renderer = object:AddComponent("MeshRenderer")
    renderer.sharedMesh, renderer.sharedMaterial = square, material
    return object, renderer
end
local function shows(cases)
    driver.wait()
    for _, case in ipairs(cases) do view.shows(unpack(case)) end
end
local function control(shape, ...)
    local object, pieces = child("warning"), {}
    local root = child("root", object)
    for i, name in ipairs({ ... }) do pieces[i] = flat(name, root) end
    local made = object:AddComponent("FxAreaWarningCtl")
    made.shapeType = shape
    return made, root, unpack(pieces)
end

local clear = Texture2D.Texture2D(1, 1, TextureFormat.RGBA32, false, false)
clear:SetPixel(0, 0, color(0, 0, 0, 0))
local circle, _, _, left, right = control(1, "base", "base_l", "base_r")
circle:SetCircleLTexture(clear)
circle:SetCircleRTexture(clear)
circle:SetCircleAngle(90)
circle:SetColor(color(1, 0, 0))
circle:SetCircleRadius(1.5)
circle:SetBoxBaseSize(9, 9)
shows({ { 1.2, 1.4, red }, { -1.2, 1.4, red }, { 1.4, 1.2, black }, { 0, -0.5, black }, { 0, 1.55, black } })
units.faces(left, -45)
units.faces(right, 45)
circle:SetFaceOffset(180)
circle:SetPosOffset(v(1, 0, 0))
circle:SetPosOffset(v(0 / 0, 0, 0))
shows({ { 1.5, -1, red }, { 1.5, 1, black } })
circle:SetCircleAngle(360)
shows({ { 1.5, 1, red } })
assert(not left.activeSelf and not right.activeSelf and material.color.g == 1)
circle:SetBaseTexture(clear)
shows({ { 1.5, 1, black } })
circle.gameObject:Destroy()

local box, _, base, head = control(0, "base", "head")
box:SetBoxBaseSize(0.5, 9)
box:SetBoxBaseSize(-1, 1)
box:SetBoxHeadSize(2, 0.25)
box:SetBoxHeadHeightOffset(0.5)
box:SetColor(color(1, 0, 0))
box:SetCircleAngle(10)
units.near(base.localScale, 0.5, 1, 1)
units.at(head, 0, 0, 1.5)
shows({ { 0.45, -0.9, red }, { 0.55, 0, black }, { 0, 1.1, black }, { 1.9, 1.5, red } })
box:SetBoxHeadTexture(clear)
shows({ { 0, 0, red }, { 1.9, 1.5, black } })
box.gameObject:Destroy()

local broken, root = control(1, "base", "base_l")
broken:SetPosOffset(v(1, 1, 1))
flat("base_r", root)
broken:SetPosOffset(v(1, 1, 1))
units.at(root, 0, 0, 0)
broken.gameObject:Destroy()

-- Made meshes lie along x.
local object, renderer = flat("area")
local area = object:AddComponent("SectorArea")
area.width, area.height = 1, 3
area:CreateMesh()
shows({ { -1.45, 0.45, white }, { 1.55, 0, black }, { 0, 0.55, black } })
area.myMeshType, area.isUpdateToChange = 0, true
shows({ { 1.95, 0, white }, { 2.05, 0, black }, { 1, 1.1, white }, { 1, -1.1, white }, { 1, 1.3, black } })
area.isUpdateToChange = false
local made = renderer.sharedMesh
assert(#made.vertices == 12)
driver.log()
for _, case in ipairs({
    { "radius", 2.0005 }, { "segments", -1, "segments" }, { "segments", 65001, "segments" }, { "radius", 0 / 0, "finite" },
}) do
    area.radius, area.segments = 2, 10
    area[case[1]] = case[2]
    area:CreateMesh()
    local line = driver.log()[1]
    assert(made:IsEq(renderer.sharedMesh) and (line and line.text:match(case[3])) == case[3])
end
area.myMeshType, area.width = 1, 0
area:CreateMesh()
assert(made:IsEq(renderer.sharedMesh) and driver.log()[1].text == "width or height is need big then zero! ")
area.myMeshType, area.radius, area.segments = 0, 2.01, 0
area:CreateMesh()
assert(#renderer.sharedMesh.vertices == 3)
object:Destroy()

object = flat("unit")
local under = object:AddComponent("UnitAreawarningComponent")
under:SetRadius(2.5)
under:FadeColorAlpha(0.5, 0)
shows({ { 0.45, 0.45, { 127, 127, 127 } }, { 0.6, 0, black } })
under.m_fRotateDegSpeed = 45
under:FadeColorAlpha(1, 2)
driver.wait(7)
shows({ { 0.6, 0, { 191, 191, 191 } }, { 0.45, 0.45, black } })
object:Destroy()

object = flat("tweened")
local tween = object:AddComponent("ECTweenWarningArea")
tween.Color, tween.fromAlpha, tween.toAlpha, tween.enabled = color(0, 1, 0, 0), 0.2, 1, false
tween:Sample(0.5, false)
shows({ { 0, 0, { 0, 153, 0 } } })
local materials = driver.objects("Material")
tween:Destroy()
driver.wait()
assert(driver.objects("Material") == materials - 1)
object:Destroy()

-- A monster's range: its outline only, before it.
object = child("monster")
object.eulerAngles = v(0, 90, 0)
local range = object:AddComponent("MonsterWarningArea")
local function isLit(x, y) return math.max(view.at(x, y)) > 0 end
for _, case in ipairs({
    { 1, 2, 3, on = { 3, 0 }, off = { 1.5, 0 } },
    { 2, 1.5, 0, on = { -1.5, 0 }, off = { 3, 0 } },
    { 3, 2, 90, on = { 1, 1 }, off = { -2, 0 } },
}) do
    range:Init(unpack(case))
    driver.wait()
    assert(isLit(unpack(case.on)) and not isLit(unpack(case.off)), case[1])
end
range:Show(false)
driver.wait()
assert(not isLit(1, 1))

-- The alert range checks in every frame until it has caught up with the clock, then by its intervals.
local target, alert, attack = child("target"), child("alert"), child("attack")
local watch = object:AddComponent("AlertRange")
driver.wait()
assert(not watch.enabled)
watch:Init(target.transform, 10, 3, alert, attack)
local function framesUntil(distance, isAlert, isAttack)
    target.position = v(0, distance, 0)
    for frames = 1, 20 do
        driver.wait()
        if alert.activeSelf == isAlert and attack.activeSelf == isAttack then return frames end
    end
end
assert(framesUntil(5, true, false) == 1 and framesUntil(2, false, true) == 1 and framesUntil(20, false, false) == 1)
driver.wait(40)
framesUntil(5, true, false)
assert(framesUntil(2, false, true) == 8, "the interval of the last check outside stays")
