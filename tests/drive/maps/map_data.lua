-- What a map brings to the picture: two walls and a mirror, 10 in front of the camera, under the sky.
--! options --size 200x100
local V = _Vector3Ctor_
local function load(name) return GameUtil.SyncLoad("maps/" .. name .. ".z3kext") end
local function logged(text)
    for _, line in ipairs(driver.log()) do
        if line.text:find(text, 1, true) then return true end
    end
end
local camera = GameObject.New("eye"):AddComponent("Camera")
camera.orthographic, camera.depth = true, 1000
local left, mirror, right, sky = 70, 100, 130, 10
local function shows(x, red, green, blue)
    driver.wait()
    local r, g, b = driver.pixel(x, 50)
    if math.abs(r - red) + math.abs(g - green) + math.abs(b - blue) > 2 then error(("%d %d %d"):format(r, g, b), 2) end
end
SceneSettings.skyColor = Color.Color(0, 0, 1)

local template = load("day.prefab")
local day = template:Instantiate()
local map = day:GetComponent("MapDynLoadSavingData")
shows(left, 0, 0, 102)   -- the probe
shows(sky, 255, 255, 0)
shows(mirror, 255, 255, 0)
assert(Scene.Find("mirror"):GetComponent("MeshRenderer").lightmap == -1)
map:LoadLightMapSetting()
assert(Scene.Find("mirror"):GetComponent("MeshRenderer").lightmap == 7)

map.overrideTextureDatas = {}
map:UpdateLightMapConfig()
shows(left, 100, 0, 0)
shows(right, 0, 100, 0)
assert(Scene.Find("sun"):GetComponent("Light").baking.maskChannel == 2)
local override = TextureData.TextureData()
override.lightmapFar = load("yellow.png")
map.overrideTextureDatas = { override }
map:UpdateLightMapConfig()
shows(left, 255, 255, 0)
map.notDynLoadDatas[1].lightmapScaleOffset = { x = 0.5, y = 1, z = 0.5, w = 0 }
map:ReplaceData(true)
shows(left, 100, 0, 0)
map:ReplaceData(false)
shows(left, 0, 100, 0)
assert(template:GetComponent("MapDynLoadSavingData").notDynLoadDatas[1].lightmapScaleOffset.z == 0, "a copy's own")

GameUtil.SetLightmaps({ day, load("yellow.png") })
assert(logged("SetLightmaps #1 must be a Texture2D"))
assert(select(2, pcall(GameUtil.SetLightmaps, 5)):find("SetLightmaps: param 1 must be table"))
assert(select(2, pcall(GameUtil.SetLightmaps, { 5 })):find("Lua traceback:"))
shows(left, 255, 255, 0)
GameUtil.SetLightmaps(nil)
shows(left, 0, 0, 102)

-- A second map replaces it all.
local night = load("night.prefab"):Instantiate()
local second = night:GetComponent("MapDynLoadSavingData")
shows(sky, 0, 0, 255)
shows(mirror, 0, 0, 191)
for mode, red in pairs({ 191, 255 * math.exp(-0.5), 255 * math.exp(-0.25), [9] = 255 * math.exp(-0.25) }) do
    second.renderSettings.fogMode = mode
    second.enabled = false
    second.enabled = true
    shows(left, red, 0, 0)
end
second.renderSettings.fog, second.ambient_mode, second.enabled = -1, 1, false
second.enabled = true
shows(left, 0, 255, 0)

-- Streaming, as scripts see it.
assert(#SceneQuadtree.GetSwapInQueueObjs() == 0 and not SceneQuadtree.Init(camera.gameObject, V(0, 0, 0), 50, 60))
assert(SceneQuadtree.Init(day, V(0, 0, 0), 50, 60))
driver.step(0.25)
driver.wait(13)
SceneQuadtree.Update(V(0, 0, 0))
for _, x in ipairs({ 1e9, 1 / 0, 0 / 0 }) do
    second.maxMapPos = V(x, 0, 0)
    assert(not pcall(SceneQuadtree.Init, night, V(0, 0, 0), 50, 60))
end
assert(table.concat(SceneQuadtree.GetSwapInQueueObjs()) == "12")
assert(table.concat(SceneQuadtree.GetHoldingLeavesObjs()) == "1")
SceneQuadtree.GetSwapOutQueueObjs()
driver.wait(9)
SceneQuadtree.Update(V(500, 0, 0))
local gone = SceneQuadtree.GetSwapOutQueueObjs()
assert(#gone == 2 and gone[2].gridIndex == 2 and gone[2]:GetExtends().x == 1.5)
assert(#SceneQuadtree.GetSwapOutQueueObjs() == 0)

-- A map without any data does no harm, and records what the scene has set.
map:UpdateLightMapConfig()
local blank = GameObject.New("blank"):AddComponent("MapDynLoadSavingData")
driver.wait()
for _, name in ipairs({
    "LoadData", "ReplaceData", "UpdateLightMapConfig", "LoadLightMapSetting", "UpdateSphericalHarmonicsL2Data",
}) do
    blank[name](blank)
end
assert(blank.textureDatas == nil and blank.renderSettings == nil)
map.enabled = false
map.enabled = true
map:ReplaceData(false)
blank:SaveMapDynData(day, true, false)
assert(math.abs(blank.renderSettings.shb2 + 0.2) < 1e-6 and blank.renderSettings.ambientIntensity == 0.5)
assert(blank.SkyBoxCubeMap == map.SkyBoxCubeMap and blank.textureDatas[1].lightmapFar == load("light.png"))
assert(blank.minMapPos.x == -3 and blank.maxMapPos.z == 10 and blank.mLightList[1].is_baked)
assert(#blank.notDynLoadDatas == 1 and blank.notDynLoadDatas[1].vertexCount == 4 and #blank.dynamicLoadDatas == 0)

local entry = map.dynamicLoadDatas[1]
MapDynLoadSavingData.CaculateBoundSize(Scene.Find("right"), entry)
MapDynLoadSavingData.SetRenderDatas(Scene.Find("right"), entry)
assert(entry.objType == 5 and entry.boundCenter.x == 3 and entry.isLightMap)
assert(entry.renderDatas[1].objectName == "right")
local renderers = driver.objects("MeshRenderer")
map:ExportSceneToPrefab(day, false)
driver.wait()
assert(driver.objects("MeshRenderer") == renderers + 2, "the copy lacks what is loaded on demand")

map.notDynLoadDatas[1].renderer.gameObject:Destroy()
driver.wait()
driver.log()
map:ReplaceData(false)
map:LoadLightMapMesh()
assert(#driver.log() == 0)
map:LoadData()
assert(logged("rendererData is null,it's gameObject is:left"))

assert(load("uneven.cubemap") == nil and logged("faces of 1 x 1 pixels expected"))
