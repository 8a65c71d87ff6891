-- A black terrain of 625 by 850 at (1000, 0, 0), seen from above at 0.4 pixels a unit. Under 8 by 8 cells, the one in row r
-- and column c has its centre at x = 50 + 75c and z = 100r + 100, less 50 in odd columns.
local map = {}

driver.resize(250, 340)
map.eye = GameObject.New("Main Camera")
map.eye.tag = "MainCamera"
map.eye.position, map.eye.eulerAngles = { x = 1312.5, y = 500, z = 425 }, { x = 90, y = 0, z = 0 }
map.lens = map.eye:AddComponent("Camera")
map.lens.orthographic, map.lens.orthographicSize, map.lens.clear = true, 425, 2

local function black()
    local material = Resources.Load("Materials/GridBackground"):Instantiate()
    material.color = Color.Color(0, 0, 0, 1)
    return material
end

-- `kind`: "terrain" or "mesh".
function map.Spawn(kind)
    local ground
    if kind == "mesh" then
        ground = GameObject.CreatePrimitive(4)
        ground.position, ground.localScale = { x = 1312.5, y = 0, z = 425 }, { x = 62.5, y = 1, z = 85 }
        ground:GetComponent("MeshRenderer").sharedMaterial = black()
    else
        ground = GameObject.New("ground")
        ground.position = { x = 1000, y = 0, z = 0 }
        local data, terrain = TerrainData.TerrainData(), ground:AddComponent("Terrain")
        data.resolution, data.size = 65, { x = 625, y = 50, z = 850 }
        terrain.terrainData, terrain.material = data, black()
    end
    GameObject.New("spawner"):AddComponent("VMRSingleTerrainSpawner").terrain = ground
    driver.wait()
end

function map.Center(row, column)
    return { x = 1050 + 75 * column, y = 0, z = 100 * row + 100 - 50 * (column % 2) }
end

-- A digit a cell, the top row first. Camp 1 is red, camp 2 blue.
function map.Load(rows)
    local count = 0
    for digit in table.concat(rows):gmatch("%d") do count = math.max(count, digit + 1) end
    GameUtil.InitVMR(#rows, #rows[1], count)
    for cell = 0, #rows * #rows[1] - 1 do
        local column = cell % #rows[1] + 1
        GameUtil.VMRCellInitTerritory(cell, tonumber(rows[#rows - math.floor(cell / #rows[1])]:sub(column, column)))
    end
    GameUtil.VMRCampInitColor(1, 1, 0, 0, 1)
    GameUtil.VMRCampInitColor(2, 0, 0, 1, 0.9)
    GameUtil.VMRNotifyDataIsInit()
end

-- Territory 3 is a wall with a way round its top.
map.usual = { "00000000", "00000000", "11223440", "11223440", "11223440", "11223440", "11223440", "11223440" }

function map.At(point)
    return driver.pixel(math.floor((point.x - 1000) * 0.4), math.floor(point.z * 0.4))
end

function map.Shows(row, column, color)
    local found = { map.At(map.Center(row, column)) }
    for i = 1, 3 do
        if math.abs(found[i] - color[i]) > 6 then
            error(("cell %d, %d: %s expected, found %s"):format(row, column, table.concat(color, " "), table.concat(found, " ")), 2)
        end
    end
end

-- What was logged since the last call, a line each.
function map.Logged()
    local lines = {}
    for i, entry in ipairs(driver.log()) do lines[i] = entry.text end
    return table.concat(lines, "\n")
end

return map
