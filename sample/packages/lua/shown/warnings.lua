-- Shows on the ground before an object where its blow will land. The warning fills up, and goes when it is full.
local assets = require("assets")
local visit = require("visit")

local warnings = {}

local paths = { fan = "arts/warnings/fan.prefab", box = "arts/warnings/box.prefab" }
local templates = {}

local function show(shape, object, seconds, settings)
    if not templates[shape] then return end
    local warning = assets.Spawn(paths[shape], templates[shape])
    warning.position, warning.eulerAngles = object.position, _Vector3Ctor_(0, object.eulerAngles.y, 0)
    local pieces = warning:GetComponent("FXTweenProjectorMan")
    pieces.duration = seconds
    for name, value in pairs(settings) do pieces[name] = value end
    pieces:ReInitFx()
    pieces:PlayTween()
    visit.After(seconds, function() assets.Park(paths[shape], warning, templates[shape]) end)
end

-- The angle is the whole opening, in degrees.
function warnings.Fan(object, radius, angle, seconds)
    show("fan", object, seconds, { radius = radius, angle = angle })
end

function warnings.Box(object, width, length, seconds)
    show("box", object, seconds, { width = width, height = length, headWidth = width })
end

function warnings.Start()
    for shape, path in pairs(paths) do
        assets.Load(path, function(template) templates[shape] = template end)
    end
end

return warnings
