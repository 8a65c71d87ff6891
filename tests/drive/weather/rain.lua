-- Rain and its splashes follow the host, and look as their materials say.
--! options --lua @DRIVE@/image/lua
local studio, units = require("studio"), require("units")
local V, set, eye, shows, at = studio.V, studio.set, studio.eye, studio.shows, units.at
local template = GameUtil.SyncLoad("maps/weather.prefab.z3kext")
local top = template:Instantiate()
local function find(path) return top.transform:Find(path).gameObject end
local host = set(GameObject.New("host"), { position = V(100, 2, 50) })
top:GetComponent("Weather"):SetFollowTarget(host)

local rain, lower, upper = find("rain"), find("rain/lower"), find("rain/upper")
rain:SetActive(true)
at(lower, 0, 2, 0)
at(upper, 0, 42, 0)
driver.wait(8)
at(lower, 100, 2 - 23, 50)
assert(lower:GetComponent("MeshRenderer").sharedMesh ~= upper:GetComponent("MeshRenderer").sharedMesh)
driver.wait(21)
at(lower, 100, 2 - 23 * 29 / 8 + 80, 50)
at(upper, 100, 42 - 23 * 29 / 8, 50)

-- A streak is 1 by 6, from the front and from the side.
rain:GetComponent("RainManager").fallingSpeed = 0
eye.position = V(105, lower.position.y, 30)
shows(100, 100, 204, 204, 204, 5)
studio.red(100, 120, 90, 130)
shows(106, 100, 0, 0, 0)
shows(100, 132, 0, 0, 0)
set(eye, { position = V(125, lower.position.y, 50), eulerAngles = V(0, -90, 0) })
studio.red(101, 100, 200, 255)
rain:SetActive(false)

local splashes = find("splashes")
local function centered(x, y, z)
    driver.wait()
    for k = 0, 8 do at(find("splashes/" .. k), x + (k % 3 - 1) * 40, y + 0.1, z + (math.floor(k / 3) - 1) * 40) end
end
splashes:SetActive(true)
centered(100, 2, 50)
host.position = V(119, 5, 31)
centered(100, 2, 50)
host.position = V(121, 5, 31)
centered(140, 5, 50)
host.position = V(-500, 0, 7)
centered(-500, 0, 7)

-- From above: each ring's radius and brightness.
set(eye, { position = V(-500, 20, 7), eulerAngles = V(90, 0, 0) })
local function ring(x)
    local radius, most = 0, 0
    for y = 0, 40 do
        local r = driver.pixel(x, 100 + y)
        if r > most then radius, most = y, r end
    end
    return radius, most
end
driver.step(0.05)
local grown, apart, last, lastLight = 0, 0, 99, 0
for _ = 1, 10 do
    driver.wait()
    local radius, light = ring(50)
    grown = grown + (radius > last and light < lastLight and 1 or 0)
    apart = apart + (math.abs(ring(150) - radius) > 1 and 1 or 0)
    last, lastLight = radius, light
end
assert(grown >= 6 and apart >= 8, grown .. " " .. apart)

-- Too few areas, no meshes, no manager.
studio.remove(find("splashes/8"))
host.position = V(0, 0, 0)
driver.wait(2)
at(find("splashes/4"), -500, 0.1, 7)
top = template:Instantiate()
find("rain"):GetComponent("RainManager").preGennedMeshes = {}
find("rain"):SetActive(true)
host:Destroy()
driver.wait(2)
units.logged()
GameObject.New("stray"):AddComponent("RainBox")
driver.wait()
units.logged("a RainManager on its parent expected")
driver.wait()
units.logged()
