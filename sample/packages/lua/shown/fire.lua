-- A fire burns where the map has its fireplace. It is a stable effect: the pool never evicts it.
local fire = {}

function fire.Start()
    local place = Scene.Find("fireplace")
    local fx = GameUtil.RequestFx("arts/effects/fire.prefab.z3kext"):GetComponent("FxOne")
    fx.Stable = true
    fx:SetPosition(place and place.position or _Vector3Ctor_(3.6, 0, -4.4))
    fx:Play(-1)
end

return fire
