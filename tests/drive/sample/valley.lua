-- The sample's map streams its objects around the host, and its cave culls the outside.
--! options --lua @SAMPLE@/packages/lua --size 320x180
local V = _Vector3Ctor_
driver.wait(function() return Scene.Find("walker") and Scene.Find("wanderer 20") end)
driver.step(1 / 4)
driver.log()
local host, streamed = Scene.Find("walker"), Scene.Find("streamed")
local function stay(x, z)
    host.position = V(x, 0, z)
    driver.wait(28)
    return driver.objects("MeshRenderer")
end

local function standsAt(x, z)
    for i = 0, streamed.transform.childCount - 1 do
        if GameUtil.DistanceH(streamed.transform:GetChild(i).position, V(x, 0, z)) < 0.01 then return true end
    end
end

local before = stay(-1, -1)
stay(74, -4)
assert(not standsAt(-21, -6) and standsAt(21.5, -5), "the westmost house has gone")
stay(-76, -24)
assert(standsAt(-21, -6) and not standsAt(21.5, -5), "the eastmost house has gone")
assert(stay(-1, -1) == before)

local bridge = Scene.Find("masonry"):GetComponent("MeshRenderer")
stay(-50, -42)
assert(not bridge.enabled and not streamed.activeSelf and Scene.Find("cave"):GetComponent("MeshRenderer").enabled)
assert(not Scene.Find("sea"))
assert(#RecastMove.findPath(host.position, V(0, 0, 0)) > 2, "a way leads out")
assert(stay(-1, -1) == before and bridge.enabled and streamed.activeSelf and Scene.Find("sea"))
assert(#driver.log() == 0)
