-- Scripts cast rays at what they have just moved.
local V = _Vector3Ctor_
local above, down = V(3, 10, 0), V(0, -2, 0)
assert(select("#", Physics.RayCastByVec(above, down, 100, -1)) == 0, "an empty world")

local cube = GameObject.CreatePrimitive(Primitive.Cube)
cube.layer = LayerMask.NameToLayer("Terrain")
cube.position = V(3, 1, 0)
local isHit, hit = Physics.RayCastByVec(above, down, 100, 2 ^ 8)
assert(isHit == true and hit.collider.gameObject == cube and hit.collider.bounds.center.y == 1)
assert(hit.distance == 8.5 and hit.point.y == 1.5 and hit.normal.y == 1 and hit.barycentricCoordinate.x == 0)
assert(Physics.RayCastByVec(above, down, 100, -1) and Physics.RayCastByVec(above, down, 100, 2 ^ 32 - 1))
assert(not Physics.RayCastByVec(above, down, 100, 2 ^ 9))

-- A copy has the collider's measures.
cube:GetComponent("BoxCollider").size = V(1, 3, 1)
cube:Instantiate().position = V(3, 4, 0)
assert(select(2, Physics.RayCastByVec(above, down, 100, -1)).point.y == 5.5)

local ok, text = pcall(Physics.RayCastByVec, above, down, 100)
assert(not ok and text:find("RayCastByVec must be >= 4 params", 1, true) and text:find("stack traceback"), text)

-- New colliders in a sorted row cost the next ray about as much as those in a square.
local function timeOfFirstRay(width)
    local scenery = GameObject.New("scenery")
    for i = 0, 4999 do
        local stone = GameObject.New("stone")
        stone.transform:SetParent(scenery.transform)
        stone.position = V(i % width * 2, 0, math.floor(i / width) * 2)
        stone:AddComponent("BoxCollider")
    end
    local start = os.clock()
    assert(Physics.RayCastByVec(V(100, 10, 0), down, 100, -1))
    local time = os.clock() - start
    scenery:DestroyImmediate()
    return time
end
local square, row = timeOfFirstRay(71), timeOfFirstRay(5000)
assert(row < 6 * square, ("%g s for a row, %g s for a square"):format(row, square))
