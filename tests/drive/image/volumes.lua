--! options --lua @DRIVE@/image/lua
-- A walk into, out of and between colour volumes. The world's table is black, and each volume's one colour.
local studio = require("studio")
local shows, set, record, eye, V = studio.shows, studio.set, studio.record, studio.eye, studio.V
driver.step(0.25)
driver.wait(60)   -- blends go by the smoothed frame time
GameUtil.AddRigidbody()

local walker = GameObject.New("walker")
local vignette = studio.add("Vignette", { Darkness = 100, enabled = false })
local flagged = {}
for _, name in ipairs({ "Darkness", "Center", "_Color", "EnableVignette", "none such" }) do
    table.insert(flagged, record("VolumeEffectFieldFlags", { fieldName = name, blendFlag = true }))
end
table.insert(flagged, record("VolumeEffectFieldFlags", { fieldName = "Sharpness" }))
local grade = set(eye:AddComponent("TessaryColorEffect"), {
    IsBloom = false, LutTexture = studio.flat(0, 0, 0), UseVolumes = true, TriggerVolumeProxy = walker.transform,
    ExitVolumeBlendTime = 1.99, VolumeCollisionMask = 1,
    EffectFlags = record("VolumeEffectFlags", { components = {
        record("VolumeEffectComponentFlags", { componentName = "Vignette", componentFields = flagged, blendFlag = true }),
        record("VolumeEffectComponentFlags", { componentName = "none such", componentFields = flagged, blendFlag = true }),
    } }),
})

local function volume(x, table)
    local object = GameObject.New("volume")
    object.position = V(x, 0, 0)
    set(object:AddComponent("BoxCollider"), { size = V(12, 2, 2), isTrigger = true })
    return set(object:AddComponent("TessaryColorVolume"), { LutTexture = table, EnterBlendTime = 0.99 }), object
end
local reds, redPlace = volume(10, studio.flat(1, 0, 0))
local greens, greenPlace = volume(20, studio.flat(0, 1, 0))   -- both cover 15
reds.Exposure = 3
reds.EffectContainer = record("VolumeEffectContainer", { volumes = { record("VolumeEffect", { gameObject = grade, components = {
    record("VolumeEffectComponent", { componentName = "Vignette", fields = {
        record("VolumeEffectField", { fieldName = "Darkness", valueSingle = 0 }),
        record("VolumeEffectField", { fieldName = "Sharpness", valueSingle = 0 }),
        record("VolumeEffectField", { fieldName = "Center", valueVector2 = _Vector2Ctor_(1.5, 0.5) }),
        record("VolumeEffectField", { fieldName = "_Color", valueColor = studio.color(0, 0, 1) }),
        record("VolumeEffectField", { fieldName = "EnableVignette", valueBoolean = true }),
    } }),
} }) } })
driver.wait(2)

-- Returns after the frame in which the component has switched to the new winner.
local function go(x)
    walker.position = V(x, 0, 0)
    driver.wait(3)
end
local function near(found, expected) assert(math.abs(found - expected) < 0.03 * math.max(expected, 1), found) end

go(10)
for _, red in ipairs({ 0, 64, 128 }) do shows(9, 9, red, 0, 0) end
near(grade.Exposure, 2)
near(vignette.Darkness, 49.5)
near(vignette.Center.x, 1)
near(vignette._Color.b, 0.5)
assert(vignette.EnableVignette and vignette.Sharpness == 200)
driver.wait(2)
assert(grade.LutTexture == reds.LutTexture and grade.Exposure == 3 and vignette.Darkness == 0)

-- Among equals the one entered last wins, else the higher priority.
go(15)
driver.wait(5)
shows(9, 9, 0, 255, 0)
assert(grade.Exposure == 1 and vignette.Darkness == 100, "a volume without a set brings the world's")
reds.Priority = 1
driver.wait(5)
shows(9, 9, 255, 0, 0)
go(0)
driver.wait(9)
shows(9, 9, 0, 0, 0)

-- Left halfway, the blend turns back from where it is, at the pace of the exit.
go(10)
shows(9, 9, 0, 0, 0)
grade:ExitVolume(reds)
shows(9, 9, 64, 0, 0)
for _, red in ipairs({ 128, 96, 64, 32, 0 }) do shows(9, 9, red, 0, 0, 3) end
driver.wait()
assert(grade.Exposure == 1 and vignette.Darkness == 100 and not vignette.EnableVignette)

-- Interrupted, it goes on from the mix.
grade:EnterVolume(reds)
driver.wait(3)
reds.Priority = 0
grade:EnterVolume(greens)
for _, step in ipairs({ { 128, 0 }, { 128, 0 }, { 96, 64 }, { 64, 128 } }) do shows(9, 9, step[1], step[2], 0, 3) end

-- A volume that is switched off or destroyed counts as left; a blend without time ends in its first step.
reds.EnterBlendTime, grade.ExitVolumeBlendTime = 0, 0
greenPlace:SetActive(false)
driver.wait()
shows(9, 9, 255, 0, 0)
studio.remove(redPlace)
driver.wait()
shows(9, 9, 0, 0, 0)

greens.EnterBlendTime, greenPlace.layer = 0, 1
greenPlace:SetActive(true)
go(20)
shows(9, 9, 0, 0, 0)   -- its layer is not in the mask

-- Disabled, a volume still knows who comes and goes. Without its collider it counts as left.
go(0)
greenPlace.layer, greens.enabled = 0, false
go(20)
shows(9, 9, 0, 0, 0)
greens.enabled = true
driver.wait()
shows(9, 9, 0, 255, 0)
greens.enabled = false
go(0)
greens.enabled = true
driver.wait()
shows(9, 9, 0, 0, 0)
go(20)
shows(9, 9, 0, 255, 0)
studio.remove(greenPlace:GetComponent("BoxCollider"))
driver.wait(2)
shows(9, 9, 0, 0, 0)

-- A walker with a flat collider sets off flat volumes.
grade.UseVolumes = false
driver.wait()
assert(driver.objects("TessaryColorTriggerProxy") == 0)
walker:AddComponent("BoxCollider2D")
local flat = GameObject.New("flat")
flat.position = V(40, 0, 0)
flat:AddComponent("BoxCollider2D").isTrigger = true
set(flat:AddComponent("TessaryColorVolume2D"), { LutTexture = studio.flat(0, 0, 1), EnterBlendTime = 0 })
grade.UseVolumes = true
go(40)
shows(9, 9, 0, 0, 255)
studio.remove(grade)
driver.wait()
assert(driver.objects("TessaryColorTriggerProxy2D") == 0)
studio.logged()
