-- The game's camera rig with a main camera to drive and a host at the origin to follow. Frames last 0.1 s.
local units = require("units")
driver.step(0.1)

local cameras = { rig = GameUtil.GetMainCamera(), eye = GameObject.New("eye"), host = GameObject.New("host") }
cameras.eye.tag = "MainCamera"
cameras.lens = cameras.eye:AddComponent("Camera")
cameras.lens.fieldOfView = 45
cameras.rig.camera = cameras.lens
cameras.follow = cameras.rig.camMain
cameras.follow.target = cameras.host.transform
cameras.follow:ForcePosition()
driver.wait()
units.at(cameras.eye, 6, 1.5, 0)

cameras.close = units.close

-- A shake's record of a class, with these fields.
function cameras.record(class, fields)
    local record = _G[class][class]()
    for name, value in pairs(fields) do record[name] = value end
    return record
end

return cameras
