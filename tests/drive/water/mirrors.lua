-- Mirrors: what is above shows at the right place, what is below doesn't; two of them, and the sea beside them.
--! options --lua @DRIVE@/image/lua
local studio, units = require("studio"), require("units")
local V, set, eye, camera, shows = studio.V, studio.set, studio.eye, studio.camera, studio.shows
local function load(name) return GameUtil.SyncLoad("maps/" .. name .. ".z3kext") end
local function showsAt(x, y, z, ...)
    local column, row = studio.place(x, y, z)
    shows(column, row, ...)
end
set(camera, { orthographic = false, clear = 1, sky = load("sky.mat") })
set(eye, { position = V(0, 6, -14), eulerAngles = V(20, 0, 0) })
local cameras, textures = driver.objects("Camera"), driver.objects("RenderTexture")

local pond = load("pond.prefab"):Instantiate()
local mirror, surface = pond:GetComponent("MirrorReflectionCSystem"), pond:GetComponent("MeshRenderer")
mirror.m_ClipPlaneOffset = 0.01
driver.wait(2)
assert(driver.objects("Camera") == cameras, "nothing is drawn for a frame without a picture")

studio.square(3, 3, 4, 1.5, 1, 0, 0)
studio.square(3, 3, 4.1, 1.5, 0, 0, 1)     -- hidden behind it
studio.square(-3, -2, 4, 1.5, 0, 0, 1)   -- under the surface
showsAt(3, -3, 4, 204, 0, 0)
showsAt(3, -4.2, 4, 204, 204, 0)
showsAt(-3, -3, 4, 204, 204, 0)
for x = 10, 190, 45 do shows(x, 45, 204, 204, 0) end
for y = 20, 120, 4 do assert(select(3, driver.pixel(70, y)) == 0, "from below") end
assert(driver.objects("Camera") == cameras + 1 and QualitySettings.pixelLightCount == 4)

-- The HP of who stands at the pond stays out of it.
local bars = Resources.Load("hud/hp_bars"):Instantiate():GetComponent("BillboardLogic")
local hero = set(GameObject.New("hero"), { position = V(-3, -0.5, 4) })
bars:Add(0, 1, 0, 4, 0, hero, 1)
showsAt(-3, 2, 4, 77, 217, 64)
showsAt(-3, -2, 4, 204, 204, 0)
set(camera, { orthographic = true, orthographicSize = 8 })
shows(60, 84, 204, 204, 0)
camera.orthographic = false
bars.gameObject:Destroy()
hero:Destroy()

-- Front faces: the pond's own mesh, facing down, shows in the mirror only.
local roof = set(GameObject.New("roof"), { position = V(-3, 2, 4), eulerAngles = V(180, 0, 0) })
roof.transform.localScale = V(0.2, 1, 0.2)
local paint = select(2, studio.square(0, -50, 0, 1, 0, 1, 0))
set(roof:AddComponent("MeshRenderer"), { sharedMesh = surface.sharedMesh, sharedMaterial = paint })
showsAt(-3, -2, 4, 0, 204, 0)
roof.eulerAngles = V(0, 0, 0)
showsAt(-3, -2, 4, 204, 204, 0)
roof:Destroy()

-- A terrain: the slope that faces the pond.
local cliff = set(GameObject.New("cliff"), { position = V(-5, 0.5, 4) })
local heights = set(TerrainData.TerrainData(), { size = V(4, 4, 0.1), heights = { 0, 0, 1, 1 } })
set(cliff:AddComponent("Terrain"), { terrainData = heights, material = paint })
showsAt(-3, -2, 4, 0, 204, 0)
cliff:Destroy()

-- The fog is that of the whole way, from the mirrored eye, and that of the water, which lies at two thirds of it.
set(SceneSettings, { fog = true, fogMode = 1, fogStart = 0, fogEnd = 40, fogColor = studio.color(0, 0, 0) })
local way = select(3, studio.place(3, -3, 4))
showsAt(3, -3, 4, 204 * (1 - way / 40) * (1 - way * 2 / 3 / 40), 0, 0, 4)
SceneSettings.fog = false
mirror.m_ReflectLayers = -2
showsAt(3, -3, 4, 204, 204, 0)
local first = surface.sharedMaterial:GetTexture("_Ref")
set(mirror, { m_ReflectLayers = -1, m_TextureSize = 128 })
showsAt(3, -3, 4, 204, 0, 0)
assert(surface.sharedMaterial:GetTexture("_Ref") ~= first and driver.objects("Camera") == cameras + 1)

-- Side by side, two of one material are one mirror.
local function lie(at, x, width) set(at, { position = V(x, 0, 0) }).transform.localScale = V(width, 1, 1) end
local neighbour = load("pond.prefab"):Instantiate()
lie(pond, -3, 0.5)
lie(neighbour, 3, 0.5)
showsAt(3, -3, 4, 204, 0, 0)
for x = 10, 190, 45 do shows(x, 45, 204, 204, 0) end
neighbour:GetComponent("MirrorReflectionCSystem").enabled = false   -- now a piece of the other
mirror.m_TextureSize = 256
for x = 10, 190, 45 do shows(x, 45, 204, 204, 0) end
neighbour:Destroy()
lie(pond, 0, 1)

-- A second one on the wall, on a layer that mirrors show.
local wall = set(load("pond.prefab"):Instantiate(), { layer = 0, position = V(0, 12, 12), eulerAngles = V(-90, 0, 0) })
wall:GetComponent("MeshRenderer").material.color = studio.color(0.4, 0.4, 0.4)
showsAt(3, 3, 20, 0, 0, 102)   -- the sign from behind
showsAt(3, -3, 4, 204, 0, 0)
wall:Destroy()

-- The sea stays where the outer camera wants it.
load("sea.prefab"):Instantiate().position = V(0, -20, 0)
showsAt(3, -3, 4, 204, 0, 0)
for y = 70, 100, 15 do
    local r, _, b = driver.pixel(0, y + 5)
    assert(r == 0 and b > 100, "no sea at " .. y)
end

-- The game's camera is mirrored whoever draws, and releases it all when it is switched off.
local root = GameObject.New("Main Camera Root")
local main = set(GameObject.New("Main Camera"), { position = eye.position, eulerAngles = eye.eulerAngles })
main.transform:SetParent(root.transform, true)
local lens = set(main:AddComponent("Camera"), { depth = -1, clear = 2, background = studio.color(0, 1, 1) })
showsAt(-3, -3, 4, 0, 204, 204)
lens.enabled = false
driver.wait(2)
assert(driver.objects("Camera") == cameras + 1 and surface.sharedMaterial:GetTexture("_Ref") == nil)
root:Destroy()
showsAt(3, -3, 4, 204, 0, 0)
pond:Destroy()
driver.wait(2)
assert(driver.objects("Camera") == cameras and driver.objects("RenderTexture") <= textures + 1)
units.logged()
