-- The colours of the picture: a mild bloom and a warm table, in the cave a cold one; the build makes both of
-- sample/looks/tables.json. Blasts shimmer, and red closes in while the hero's health is low.
local hero = require("hero")
local walker = require("shown.walker")

local mood = {}

local V = _Vector3Ctor_
local lowHealth = 0.35   -- of the full one
local bloom, grading, vignette, cave

local function colorTable(name) return GameUtil.SyncLoad("arts/looks/" .. name .. ".png.z3kext") end

-- From the cave's bend to its end.
local function addCaveVolume()
    local depths = Scene.Find("cave depths")
    local object = GameObject.New("cave mood")
    object.layer, object.position = LayerMask.NameToLayer("IgnoreRaycast"), depths.position + V(0, 0, 5)
    local box = object:AddComponent("BoxCollider")
    box.size, box.isTrigger = depths.transform.localScale + V(0, 0, 10), true
    object:AddComponent("TessaryColorVolume").LutTexture = colorTable("cold")
    return object
end

function mood.Start()
    local view = Scene.FindWithTag("MainCamera")
    view:GetComponent("Camera").highRange = false   -- float pictures are slow without a graphics card
    view:AddComponent("PPDistortion").DownSample = 4
    bloom = view:AddComponent("ImageEffectBloom")   -- half the cost of the grading's own
    bloom.intensity, bloom.colorMixBlend = 0.15, 0
    UtilsForLua.AddTessaryPostProcessing(view, 1, colorTable("warm"))
    UtilsForLua.EnableTessaryBloom(view, false)
    grading = view:GetComponent("TessaryColorEffect")
    vignette = view:AddComponent("Vignette")
    cave = addCaveVolume()
end

local function showHealth()
    local danger = 1 - hero.health / hero.fullHealth / lowHealth
    if danger <= 0 then
        vignette.enabled = false
        return
    end
    if not vignette.enabled then vignette:PlayVignette2(Color.Color(0.7, 0, 0, 0.8)) end
    vignette.Darkness = 85 - 70 * danger
end

function mood.Tick()
    if not bloom.EnableBloom then bloom.enabled, bloom.EnableBloom = true, true end   -- its start switches it off
    showHealth()
    -- Volumes need the physics to step, which can wait until the host comes near one.
    local host = walker.host
    if host and not grading.UseVolumes and (host.object.position - cave.position):Length() < 30 then
        grading.UseVolumes, grading.TriggerVolumeProxy = true, host.object.transform
        GameUtil.AddRigidbody()
    end
end

return mood
