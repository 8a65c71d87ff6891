-- Area culling. A and B overlap and share the renderer m; C is turned by 90 degrees; n lies in no area's unturned box.
--
--     x:  5 [ A  a   12 [ m ] 15   B  b] 22        35 [ C  c ] 45
local V = _Vector3Ctor_
driver.log()
GameUtil.SyncLoad("maps/rooms.prefab.z3kext"):Instantiate()
local eye = GameObject.New("eye")
eye.position = V(8, 0, 0)
local culling = eye:AddComponent("CullingCamera_Auto")

local function shown()
    return (("ambcn"):gsub(".", function(name)
        local object = Scene.Find(name)
        return object and object:GetComponent("MeshRenderer").enabled and name or ""
    end))
end
local function walk(x, z, wanted)
    local before = shown()
    eye.position = V(x, 0, z)
    for _ = 1, 12 do
        driver.wait()
        assert(shown() == before or shown() == wanted, "in between: " .. shown())
    end
    assert(shown() == wanted, ("at %g, %g: %s"):format(x, z, shown()))
end

walk(8, 0, "amn")
walk(13, 0, "ambn")   -- A hides C, whatever B says
walk(20, 0, "mbcn")
walk(44, 0, "n")   -- beside the turned box
walk(40, 4, "cn")
culling.outsideAllAreas = 3
walk(60, 0, "ambcn")
culling.disableCullingForTest = true
walk(8, 0, "ambcn")
culling.disableCullingForTest = false

-- A calculation that is broken off is made again, though the camera stands still.
driver.wait(2)
eye:SetActive(false)
driver.wait(2)
eye:SetActive(true)
walk(8, 0, "amn")

-- An area and a renderer go in the middle of one.
eye.position = V(20, 0, 0)
driver.wait(2)
Scene.Find("C"):Destroy()
Scene.Find("a"):Destroy()
driver.wait(10)
assert(shown() == "mbn", shown())
walk(8, 0, "mn")
eye.position = V(20, 0, 0)
driver.wait(2)
eye:Destroy()
driver.wait(10)
assert(#driver.log() == 0)
