-- The key K opens the territory map and closes it again. A click sends the scout, and the territory in which he arrives
-- goes to his camp; G blinks the camps and H hides their colours. The map lies far off, so the world can stay.
local Figure = require("figure")
local panel = require("panel")
local walker = require("shown.walker")

local realm = { isOpen = false }   -- and `scout`, a figure

local place = _Vector3Ctor_(2000, 0, 0)   -- of its south-western corner
local colors = { { 0.95, 0.15, 0.1 }, { 0.1, 0.35, 1 }, { 1, 0.85, 0.1 } }   -- by camp
local holdings = { "mstn", "efkld", "abg" }                                    -- the camps' letters at the start
local blocked = "~^"
local scoutCamp, scoutSpeed = 1, 16   -- units a second
local follow, bigWorld = 0, 3         -- camera modes
local tableColor = Color.Color(0.09, 0.12, 0.17, 1)   -- around the map

local size, view, minimap, terrainCopy
local territories = {}   -- by letter
local way = {}           -- the points that the scout has yet to reach
local showPanels, showsColors

local function give(territory, camp)
    GameUtil.VMRSetTerritoryToCamp(territory, camp)
    GameUtil.VMRSetTerritoryToCamp_InMiniMap(territory, camp)
    minimap:UpdateSurfaceColor(territory, camp)
end

local function onGround(point)
    local above = _Vector3Ctor_(point.x, place.y + 2 * size.y, point.z)
    local _, hit = Physics.RayCastByVec(above, _Vector3Ctor_(0, -1, 0), 3 * size.y, 2 ^ LayerMask.NameToLayer("Terrain"))
    return hit and hit.point or point
end

-- Territory 0 is always neutral, so the letters count from 1.
local function loadCells()
    local rows, count = {}, 0
    for row in GameUtil.SyncLoad("maps/realm/cells.bytes.z3kext").text:gmatch("%S+") do table.insert(rows, 1, row) end
    local cells = table.concat(rows)
    for letter in cells:gmatch(".") do
        if not territories[letter] then count, territories[letter] = count + 1, count + 1 end
    end
    GameUtil.InitVMR(#rows, #rows[1], count + 1)
    for i = 1, #cells do GameUtil.VMRCellInitTerritory(i - 1, territories[cells:sub(i, i)]) end
    for camp, color in ipairs(colors) do GameUtil.VMRCampInitColor(camp, color[1], color[2], color[3], 1) end
    GameUtil.VMRNotifyDataIsInit()
    for letter in blocked:gmatch(".") do GameUtil.VMRSetTerritoryWalkable(territories[letter], false) end
end

local function build()
    loadCells()
    minimap:CreateColoredSurfaceForMap()
    local paper = minimap.gameObject.parent:GetComponent("RectTransform").sizeDelta
    minimap:SetScale(_Vector3Ctor_(paper.x, paper.y, 1))
    for camp, letters in ipairs(holdings) do
        for letter in letters:gmatch(".") do give(territories[letter], camp) end
    end

    realm.scout = Figure.New("scout", "red")
    realm.scout.object.localScale = _Vector3Ctor_(3, 3, 3)
    realm.scout.object.position = onGround(place + _Vector3Ctor_(0.3 * size.x, 0, 0.15 * size.z))
end

local function spawn()
    local map = GameUtil.SyncLoad("maps/realm/map.prefab.z3kext"):Instantiate()
    map.position = place
    size = map:GetComponent("VMRSingleTerrainSpawner").terrain:GetComponent("Terrain").terrainData.size
    view = panel.Template("realm"):InstantiateWithParent(GUIRoot.GetQGUIRootObj().transform)
    minimap = panel.Find(view, "minimap", "VMRSurfaceUIPlugin")

    local free = GameUtil.GetMainCamera().camBigWorldFreeView
    free.MinPosition = { x = place.x, y = place.z }
    free.MaxPosition = { x = place.x + size.x, y = place.z + size.z }
    free.target.position = place + _Vector3Ctor_(0.5 * size.x, 0, 0.42 * size.z)
    free.maxFollowDistance = 110   -- first: it bounds the others
    free.minFollowistance, free.defaultFollowDistance = 30, 85
    free.targetYaw, free.targetPitch = 270, 58   -- looking north
    free.fov = 50
end

local function send(goal)
    way = realm.scout and GameUtil.VMRGetPathPosList(realm.scout.object.position, goal) or way
end

local function walk(dt)
    local object = realm.scout.object
    realm.scout:Move(way[1] and 4 or 0)
    if not way[1] then return end
    local ahead, step = way[1] - object.position, scoutSpeed * dt
    local distance = GameUtil.DistanceH(object.position, way[1])
    if distance > step then
        object.eulerAngles = _Vector3Ctor_(0, math.deg(math.atan2(ahead.x, ahead.z)), 0)
        object.position = onGround(object.position + ahead * (step / distance))
        return
    end
    object.position = onGround(table.remove(way, 1))
    if not way[1] then give(GameUtil.VMRGetTerritoryID(object.position), scoutCamp) end
end

function realm.SetOpen(isOpen)
    realm.isOpen = isOpen
    if isOpen then
        showPanels = panel.HideAll()
        if not view then spawn() end
    else
        showPanels()
    end
    view:SetActive(isOpen)
    GameUtil.VMRSwitchEnable(isOpen)
    local rig = GameUtil.GetMainCamera()
    rig.camMode = isOpen and bigWorld or follow
    rig.camera.clear, rig.camera.background = isOpen and CameraClear.Color or CameraClear.Sky, tableColor
    SceneSettings.fog = not isOpen
    walker.onClick = isOpen and send or nil
end

local function showColors(isShown)
    showsColors = isShown
    GameUtil.VMRSwitchTerritoryShowState(isShown)
end

function realm.Tick(dt)
    if view and not terrainCopy then terrainCopy = Scene.Find("VMRSingleTerrain") end   -- once the spawner has started
    if realm.isOpen and terrainCopy and not realm.scout then
        build()
        showColors(true)
    end
    if not walker.host or panel.IsTyping() then return end
    local rig = GameUtil.GetMainCamera()
    local isWorldShown = rig.enabled and rig.camera.gameObject.activeSelf   -- not in a drama or the sandbox
    if Input.KeyWentDown(Key.K) and isWorldShown then realm.SetOpen(not realm.isOpen) end
    if not (realm.isOpen and realm.scout) then return end

    walk(dt)
    if Input.KeyWentDown(Key.G) then GameUtil.VMRBlinkAllTerritoryExceptCampNeutral(0.6, 3) end
    if Input.KeyWentDown(Key.H) then showColors(not showsColors) end
end

function realm.Stop()
    if realm.isOpen then realm.SetOpen(false) end
    if terrainCopy then terrainCopy.parent.gameObject:DestroyImmediate() end   -- its manager builds only one
end

return realm
