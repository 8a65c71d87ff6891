-- A flat figure that faces away from the camera: a red left arm and a green right one, each 4 long from (-1, 4) and
-- (1, 4), and at the height 10.5 a blue nose that points ahead, so that it shows only when the head turns.
local dummy = {}

function dummy.Load(name) return GameUtil.SyncLoad(name .. ".z3kext") end

-- Returns the object and its ActionComponent, which starts in the next frame.
function dummy.New()
    local object = dummy.Load("dummy"):Instantiate()
    return object, object:GetComponent("ActionComponent")
end

-- Degrees by which a bone is turned about z.
function dummy.Angle(object, bone) return (object:FindChild(bone).localEulerAngles.z + 180) % 360 - 180 end

function dummy.Near(found, wanted, tolerance)
    if not (math.abs(found - wanted) <= (tolerance or 0.01)) then error(wanted .. " expected, found " .. found, 2) end
end

return dummy
