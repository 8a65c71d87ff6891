-- A screen of 960 x 540, on which a unit of both user interfaces is half a pixel, and a camera at the origin that looks
-- along +z: at z = 5.4 a unit of the world is 100 of theirs. Frames last 1/8 s, and game time stands still.
local units = require("units")
local view = {}

driver.resize(960, 540)
driver.timescale(0)
view.camera = GameObject.New("eye"):AddComponent("Camera")
view.camera.fieldOfView, view.camera.layerMask = 90, 0
view.camera.clear, view.camera.background = 2, Color.Color(0, 0, 0, 1)
view.toolkit, view.canvas = GUIRoot.GetUIRootObj(), GUIRoot.GetQGUIRootObj()
driver.wait()

function view.add(name, parent)
    local object = GameObject.New(name)
    object.layer = parent.layer
    object.transform:SetParent(parent.transform, false)
    return object
end

-- An object's place in the units of `root`, from the middle of the screen.
function view.place(object, root)
    local point = root.transform:InverseTransformPoint(object.position)
    return units.v(point.x, point.y, 0)
end

return view
