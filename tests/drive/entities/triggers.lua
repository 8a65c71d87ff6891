-- Trigger contacts reach the entity table and the function of an ECVeroEventBehavor.
local u = require("units")
GameUtil.AddRigidbody()

local trap, trapTable = u.new(0, 0, 0)
trap:AddComponent("BoxCollider").isTrigger = true
local events = trap:AddComponent("ECVeroEventBehavor")
events:SetCallBack(function(other, state) u.note(other.gameObject.name)(state) end)

local function addBody(parent)
    local body = GameObject.New("body")
    body:SetParent(parent, false)
    body:AddComponent("SphereCollider")
    body:AddComponent("Rigidbody").isKinematic = true
end
local walker, walkerTable = u.new(5, 0, 0)
addBody(walker)
function trapTable:OnTriggerEnterOrExit(other, entered) u.note("entity")(other == walkerTable, entered) end

GameUtil.AddClimbBehavior(walker, u.v(-5, 0, 0), 8)
driver.wait(12)
u.heard("entity:true:true body:1 entity:true:false body:0")

-- A body that belongs to no entity, and no function.
events:SetCallBack(nil)
addBody(GameObject.New("stone"))
driver.wait(2)
u.heard("")
u.logged()
