-- Trees follow the look target chunk by chunk, have their tints, and sway while their feet stand still.
local u, view = require("units"), require("flat_view")
local v, black, red, green, blue, white = u.v, view.black, { 255, 0, 0 }, { 0, 255, 0 }, { 0, 0, 255 }, { 255, 255, 255 }
local function new(name) return GameUtil.SyncLoad("models/" .. name .. ".prefab.z3kext"):Instantiate() end
local function shows(...)
    driver.wait()
    for i, x in ipairs({ -2, -1, 1, 2 }) do view.shows(x, 0.4, select(i, ...) or black) end
end
new("daylight")
local wood, host, rig = new("wood"), GameObject.New("host"), GameUtil.GetMainCamera()
shows(black, black, black, black)
rig.camera = GameObject.New("unused"):AddComponent("Camera")
rig.camera.enabled = false
rig.camMain.target = host.transform
host.position = v(-5, 0, 0)   -- on the grown edge of the second chunk
shows(red, green, black, black)
u.logged()
host.position = v(-4.9, 0, 0)
shows(red, green, blue, black)
assert(#driver.log() == 2, "an unknown prototype, and a tree without a tint")
host.position = v(6, 0, 0)
shows(black, black, blue, black)
u.logged()
rig.camMain.target = nil
shows(black, black, blue, black)
rig.camMain.target = host.transform
wood:SetActive(false)
shows(black, black, black, black)
wood:SetActive(true)
shows(black, black, blue, black)

GameUtil.SetUNSeeker(wood, 1, 2, 3)
local seeker = wood:GetComponent("FoliageSeeker")
assert(seeker.treesCheckDistance == 1 and seeker.seekingDistance == 2 and seeker.grassCheckDistance == 3)
assert(seeker.camera:IsEq(rig.camera) and seeker.receiveGrass)
wood:SetActive(false)

local grove = new("grove")
driver.wait()
assert(not grove:FindChild("authored").activeSelf)
grove:SetActive(false)
grove:SetActive(true)
driver.wait()
view.shows(0, 0.4, white)

local function leftEdge(y)
    for x = -1, 1, 0.01 do
        if view.at(x, y) > 0 then return x end
    end
end
local wind = grove:AddComponent("WindSetting")
wind.WindAngle, wind.Amplitude = 90, 0.5
local least, most = 1, -1
for _ = 1, 10 do
    driver.wait(4)
    least, most = math.min(least, leftEdge(0.75)), math.max(most, leftEdge(0.75))
    assert(math.abs(leftEdge(0.01) + 0.2) < 0.03)
end
assert(most - least > 0.2 and most > 0)
u.logged()
