-- Figures throw their shadows along the sunlight. One rig serves all that are near the host: they stand below the object
-- "Players", on the layer "Player".
local scenery = require("shown.scenery")

local shadows = {}

local textureWidth, reach = 512, 10   -- pixels; units from the host to each side
local players, rig

local function setLayer(transform, layer)
    transform.gameObject.layer = layer
    for i = 0, transform.childCount - 1 do setLayer(transform:GetChild(i), layer) end
end

-- With all that is below the object now.
function shadows.Add(object)
    object.transform:SetParent(players.transform, true)
    setLayer(object.transform, LayerMask.NameToLayer("Player"))
end

function shadows.Follow(object)
    rig:SetProjectorShadowForElsePlayer(object, scenery.sun.eulerAngles, textureWidth, reach)
end

function shadows.Start()
    players = GameObject.New("Players")
    rig = GameUtil.SyncLoad("models/shadow/rig.prefab.z3kext"):Instantiate():GetComponent("AddProjector")
end

return shadows
