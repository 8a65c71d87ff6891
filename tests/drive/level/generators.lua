-- The block landscape, and where a minimap lies.
local u, view = require("units"), require("flat_view")
local v = u.v
local function material(r, g, b)
    local cube = GameObject.CreatePrimitive(Primitive.Cube)
    local made = require("paint")(cube, "Unlit", r, g, b)
    cube:SetActive(false)
    return made
end

-- Heights 0 to 5, the far row first.
local heights = {
    { 0, 0, 0, 5, 5, 5, 0 },
    { 0, 1, 2, 5, 5, 5, 2 },
    { 1, 1, 2, 2, 5, 2, 2 },
    { 1, 1, 2, 2, 2, 2, 2 },
}
local map = Texture2D.Texture2D(14, 8, TextureFormat.RGBA32, false, false)
for x = 0, 13 do
    for y = 0, 7 do
        map:SetPixel(x, y, Color.Color(heights[4 - math.floor(y / 2)][math.floor(x / 2) + 1] / 5, 1, 1, 1))
    end
end

local land = GameObject.New("land")
land.position = v(-3, 0, -1.5)
local maker = land:AddComponent("RandomMapMaker")
maker._width, maker._depth, maker._maxHeight = 6.5, 4, 5
maker._isPerlinNoiseMap, maker._heightMap = false, map
maker:CreateCube()
maker:SetY()
local cubes = maker._cubeList
assert(#cubes == 28 and cubes[1]:GetComponent("BoxCollider"))
for _, cube in ipairs(cubes) do
    local place = cube.localPosition
    assert(place.y == heights[4 - place.z][place.x + 1])
end

-- Bands in capitals, their edges in small letters. The lowest has no edge material.
local colors = { H = { 255, 0, 0 }, h = { 255, 0, 255 }, M = { 0, 255, 0 }, m = { 0, 255, 255 }, L = { 0, 0, 255 } }
local plain = cubes[1]:GetComponent("Renderer").sharedMaterial
maker._heightestProportion, maker._middleProportion = 0.5, 0.25
maker._heightestMat01, maker._heightestEdgeMat = material(1, 0, 0), material(1, 0, 1)
maker._middleMat01, maker._middleEdgeMat = material(0, 1, 0), material(0, 1, 1)
maker:SettingsChanged()
assert(cubes[12]:GetComponent("Renderer").sharedMaterial == plain, "a band has no material")
maker._lowestMat01 = material(0, 0, 1)
maker:SettingsChanged()
view.fromAbove()
driver.wait()
for row, letters in ipairs({ "LLLhhhL", "LLmhHhm", "LLmMhMm", "LLmmmmm" }) do
    for x = 1, 7 do view.shows(x - 4, 2.5 - row, colors[letters:sub(x, x)]) end
end

-- With the level at 2.5, the 7 cubes of height 5 get fill at 4, 3 and 2.
maker._filledHeight, maker._filledMat, maker._needToCollider = 0.5, material(1, 1, 0), false
maker:CreateFilledCube()
local fill = maker._filledCubeList
assert(#fill == 21 and not fill[1]:GetComponent("BoxCollider"))
assert(fill[1]:GetComponent("Renderer").sharedMaterial == maker._filledMat)
u.at(fill[1], 0, 4, 0.5)
u.at(fill[3], 0, 2, 0.5)
maker:DestroyFilledCube()
assert(land.transform.childCount == 28)

-- Noise is 0.5 at whole coordinates: halves go to the even neighbour. Without a height map it takes over.
maker._heightMap, maker._relief, maker._seedX, maker._seedZ = nil, 1, 0, 0
driver.log()
maker:SetY()
assert(maker._isPerlinNoiseMap and cubes[1].localPosition.y == 0 and driver.log()[1].text == "放入高度图，且设置为可读写。")
for _, case in ipairs({ { 5, false, 2 }, { 7, false, 4 }, { -3, false, 0 }, { 7, true, 3.5 } }) do
    maker._maxHeight, maker._isSmoothness = case[1], case[2]
    maker:SettingsChanged()
    assert(cubes[28].localPosition.y == case[3])
end
maker._relief = 0
u.raises("_relief", maker.SettingsChanged, maker)
assert(cubes[1].localPosition.y == 3.5)
maker._filledHeight = -math.huge
u.raises("at most", maker.CreateFilledCube, maker)

-- Every variant that is set comes up.
maker._width, maker._depth, maker._relief, maker._maxHeight = 10, 10, 15, 0
maker._lowestMat04 = material(1, 1, 1)
maker:DestroyCube()
maker:CreateCube()
maker._cubeList[1]:DestroyImmediate()
maker:SettingsChanged()
local counts = { [maker._lowestMat01] = 0, [maker._lowestMat04] = 0 }
for _, cube in ipairs(maker._cubeList) do
    local used = cube:GetComponent("Renderer").sharedMaterial
    counts[used] = counts[used] + 1
end
assert(land.transform.childCount == 99 and counts[maker._lowestMat01] > 15 and counts[maker._lowestMat04] > 15)

maker.enabled, maker._fixedPosition, maker._mapSize = false, true, 2
maker.enabled = true
u.at(land, 0, 0, 0)
u.near(land.localScale, 2, 2, 2)

-- The turned corner is what the camera sees at its lower left.
local minimap = view.eye:AddComponent("MinimapMaker")
view.eye.position, view.eye.eulerAngles = v(10, 50, 20), v(90, 30, 0)
view.lens.orthographicSize = 100
minimap:CaculatePositions()
u.near(v(minimap.minimapWidth, minimap.minimapHeight, minimap.minimapRotation), 355.556, 200, -30, 0.01)
u.near(v(minimap.startPos.x, 0, minimap.startPos.y), -167.778, 0, -80)
local corner = view.eye.transform:TransformPoint(v(-100 * 1024 / 576, -100, 50))
u.near(corner, minimap.startPosTarget.x, 0, minimap.startPosTarget.y, 0.01)
local blind = land:AddComponent("MinimapMaker")
u.raises("a camera expected", blind.CaculatePositions, blind)
u.logged()
