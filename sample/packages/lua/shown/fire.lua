-- A fire burns where the map has its fireplace. It is a stable effect: the pool never evicts it.
local fire = {}

function fire.Start()
    local fx = GameUtil.RequestFx("arts/effects/fire.prefab.z3kext"):GetComponent("FxOne")
    fx.Stable = true
    fx:SetPosition(Scene.Find("fireplace").position)
    fx:Play(-1)
end

return fire
