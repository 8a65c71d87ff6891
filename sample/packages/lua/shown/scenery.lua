-- A lawn with a few simple shapes on it.
local assets = require("assets")

local scenery = {}

function scenery.Start()
    assets.Load("models/scenery.prefab", function(model) model:Instantiate() end)
end

return scenery
