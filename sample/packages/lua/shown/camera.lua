-- The scene's camera follows an object. It keeps the angles that the scene gave it.
local camera = {}

local distance = 11
local above = _Vector3Ctor_(0, 2, 0)   -- what it looks at, from the object's feet
local lag = 0.15   -- seconds
local view, target

local function layer(name) return 2 ^ LayerMask.NameToLayer(name) end

-- Behind the target, but in front of hills and bridges.
local function place()
    local focus, back = target.position + above, view.forward * -1
    local _, hit = Physics.RayCastByVec(focus, back, distance, layer("Terrain") + layer("Building"))
    return focus + back * (hit and math.max(hit.distance - 0.5, 0) or distance)
end

function camera.Follow(object)
    view, target = Scene.FindWithTag("MainCamera"), object
    view.position = place()
end

function camera.LateTick(dt)
    if target then view.position = GameUtil.Lerp(view.position, place(), 1 - math.exp(-dt / lag)) end
end

-- The way over the ground that the player sees as so much to the right and so much ahead.
function camera.Direction(right, ahead)
    local r = view.right
    return _Vector3Ctor_(r.x * right - r.z * ahead, 0, r.z * right + r.x * ahead)
end

-- The point of the ground that is seen at a pixel; nil for the sky.
function camera.GroundAt(pixel)
    local scale = math.tan(math.rad(view:GetComponent("Camera").fieldOfView / 2)) / (Screen.height / 2)
    local x, y = (pixel.x - Screen.width / 2) * scale, (pixel.y - Screen.height / 2) * scale
    local direction = view.forward + view.right * x + view.up * y
    local _, hit = Physics.RayCastByVec(view.position, direction, 200, layer("Terrain"))
    return hit and hit.point
end

return camera
