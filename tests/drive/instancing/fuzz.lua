-- Scenery under hostile values, with objects, assets and managers that end at any moment. Nothing may crash, and what is
-- wrong is logged once, not in every frame.
local u, view, fuzz = require("units"), require("flat_view"), require("fuzz")
driver.resize(32, 32)
view.lens.orthographic = false
local pick = fuzz.pick
local numbers = { 0, 0, 1, 1, 2, -1, 0.5, 7, 1e-30, 1e30, -1e30, 1 / 0, 0 / 0 }
local function number() return pick(numbers) end
local function vector() return fuzz.random(3) == 1 and u.v(number(), number(), number()) or u.v(fuzz.random(5) - 3, -1, 0) end
local function load(name) return GameUtil.SyncLoad("models/" .. name .. ".z3kext") end

-- The number fields of each class, and what else scripts can do to it with another object.
local classes = {
    AnimationInstancing = { "playSpeed", "curFrame", "alpha", "lodCalculateFrequency",
        function(c) c:PlayAnimation(number()) end,
        function(c) c:CrossFadeNormalizedTime(fuzz.random(6) - 1, number(), number()) end,
        function(c, other) c:Attach("hand", other:GetComponent("AnimationInstancing")) end,
        function(c, other) c:Deattach(other:GetComponent("AnimationInstancing")) end,
        function(c) c:GetBonePosAndDir("hand") end,
        function(c) c:OnScaleChanged(number()) end,
        function(c) c.lodInfo = {} end },
    NormalInstancing = { "lodCalculateFrequency" },
    TerrainTreeInstancingMgr = { "InstancingPackageSize" },
    SceneAudience = { "playTime" },
    SceneAudienceMgr = {},
    Terrain = { "pixelError", "maximumLod",
        function(c) c.terrainData, c.material = TerrainData.TerrainData(), load("lit.mat") end,
        function(c) c.terrainData.resolution = pick({ 2, 3, 65, 129 }) end,
        function(c) c.terrainData.size = vector() end,
        function(c) c.terrainData:Destroy() end,
        function(c) c:SampleHeight(vector()) end,
        function(c, other) c[pick({ "leftNeighbor", "topNeighbor" })] = other:GetComponent("Terrain") end },
    TerrainCollider = { function() Physics.RayCastByVec(vector(), vector(), number(), -1) end },
    Ocean = { "WaveLength0", "WaveScale1", "WaveSpeed0", "windAngle", "ScreenSpaceMeshBoundsSize",
        function(c) c.ScreenSpaceMeshResolutionX, c.ScreenSpaceMeshResolutionY = number(), number() end,
        function(c) c:GetHeightAt(vector()) end },
    MirrorReflectionCSystem = { "m_ClipPlaneOffset", function(c) c.m_TextureSize = pick({ -1, 0, 16 }) end },
    BuildingFadeInOut = { "_fadetype" },
    CameraCoverTransparent = {},
    GameLogicDrawLine = { function(c) c:SetData(number(), fuzz.random(9) - 3, vector(), vector(), number(), number()) end,
        function(c) c.gameObject:AddComponent("LineRenderer") c.line = c.gameObject:GetComponent("LineRenderer") end },
    MapAnimTriggle = { "radius", "deltTime", function(c, other) c.playerTrans, c.targetGameobjects = other.transform, { other } end },
    RainManager = { "areaHeight", "fallingSpeed", function(c, other) c.followTarget = other end },
    RainBox = {},
    ECCameraPush = { function(c) c:PlayCameraPush(number(), number(), number(), number(), number(), number()) end },
    ECCameraShake = { function(c) c:Play(number(), number(), number(), number(), nil, number()) end },
    RoleShaker = { function(c) c:Play(number(), number(), number(), number()) end },
}
local names = {}
for name in pairs(classes) do names[#names + 1] = name end
table.sort(names)

local function make()
    if fuzz.random(2) == 1 then return GameObject.CreatePrimitive(Primitive.Cube) end
    return load(pick({ "baked_arm", "baked_arm", "flag", "grove", "wood", "broken" }) .. ".prefab"):Instantiate()
end
local function manager() return pick({ AnimationInstancingMgr, NormalInstancingMgr }).Instance end
local function use(object, other)
    local name = object:GetComponent("AnimationInstancing") and fuzz.random(2) == 1 and "AnimationInstancing" or pick(names)
    local component = object:GetComponent(name) or object:AddComponent(name)
    for _ = 1, #classes[name] > 0 and 3 or 0 do
        local step = pick(classes[name])
        if type(step) == "string" then component[step] = number() else pcall(step, component, other) end
    end
end
local accidents = {
    function(object) object:Destroy() end,
    function(object) object:SetActive(not object.activeSelf) end,
    function(object) object.position = vector() end,
    function(object) object.localScale = vector() end,
    function(object) object:Instantiate():Destroy() end,
    function(object, other) object.transform:SetParent(other.transform, false) end,
    function(object) object:GetComponent(pick(names)):Destroy() end,
    function(object) object:GetComponent("MeshRenderer").material:Destroy() end,
    function(object) GameUtil.CreateFencingMesh(object, { vector(), vector(), vector() }) end,
    function() manager().gameObject:Destroy() end,
    function() manager().InstancingPackageSize = number() end,
    function() manager().UseInstancing = fuzz.random(4) > 1 end,
    GameUtil.ReleaseInstanceResource,
}

local objects = {}
local function any()
    local slot = fuzz.random(10)
    if not objects[slot] or objects[slot].isnil then objects[slot] = make() end
    return objects[slot]
end
local function errorsOfAFrame()
    driver.log()
    driver.wait()
    driver.pixel(0, 0)
    local texts = {}
    for _, line in ipairs(driver.log()) do texts[line.text] = line.kind ~= "Message" or nil end
    return texts
end
local rounds, taken = fuzz.rounds(100), 0
for _ = 1, rounds do
    for _ = 1, 10 do
        if pcall(fuzz.random(3) == 1 and pick(accidents) or use, any(), any()) then taken = taken + 1 end
    end
    local first, second = errorsOfAFrame(), errorsOfAFrame()
    for text in pairs(errorsOfAFrame()) do assert(not (first[text] and second[text]), text) end
end
assert(taken > 7 * rounds, "only " .. taken .. " steps were taken")
