-- A black picture of 200 x 200 with the world's origin in its middle, 10 pixels a unit, and effects to play there.
local stage = { V = _Vector3Ctor_ }
for _, name in ipairs{ "dot", "costly", "pulse" } do stage[name] = "arts/" .. name .. ".prefab.z3kext" end

driver.resize(200, 200)
stage.eye = GameObject.New("eye")
stage.eye.position = stage.V(0, 0, -20)
local camera = stage.eye:AddComponent("Camera")
camera.orthographic, camera.orthographicSize, camera.clear, camera.depth = true, 10, 2, 100
camera.background = Color.Color(0, 0, 0, 1)

-- "255 0 0" at a place in the world.
function stage.seen(x, y)
    return string.format("%d %d %d", driver.pixel(100 + x * 10, 100 + y * 10))
end

function stage.near(v, x, y, z)
    return math.abs(v.x - x) + math.abs(v.y - y) + math.abs(v.z - z) < 0.01
end

-- The handle, and its object.
function stage.request(path, priority)
    local object = GameUtil.RequestFx(path or stage.dot, priority)
    return object and object:GetComponent("FxOne"), object
end

-- A playing effect; `ends[fx]` counts how often its end was reported.
stage.ends = {}
function stage.play(duration, path, priority)
    local fx, object = stage.request(path, priority)
    if not fx then return end
    stage.ends[fx] = 0
    fx:SetEndLuaCallback(function() stage.ends[fx] = stage.ends[fx] + 1 end)
    fx:Play(duration)
    return fx, object
end

function stage.load()
    for _, path in ipairs{ stage.dot, stage.costly, stage.pulse } do stage.request(path):Stop(false) end
    driver.wait(10)
end

return stage
