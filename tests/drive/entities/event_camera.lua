-- An event camera on the world camera sends presses and clicks to the nearest entity among its layers.
local view, units, panels = require("flat_view"), require("units"), require("panels")
local function unit(name, z)
    local object, entity = units.new(0, 0, z)
    object:AddComponent("SphereCollider")
    entity.OnClick, entity.OnPress = function() units.note("click")(name) end, function() units.note("press")(name) end
    return object
end
local front = unit("front", 0)
unit("back", 3)
panels.tap(960, 540)
units.heard("")

view.lens.layerMask = 1
view.eye:AddComponent("UICamera")
panels.tap(960, 540)
panels.tap(100, 100)
units.heard("press:front press:front click:front")
front.layer = 5
panels.tap(960, 540)
units.heard("press:back press:back click:back")
units.logged()
