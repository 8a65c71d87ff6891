-- A fire burns where the map has its fireplace. It is a stable effect: the pool never evicts it. Standing in
-- it costs the hero health, of which a part comes back by itself.
local hero = require("hero")
local visit = require("visit")
local walker = require("shown.walker")

local fire = {}

local fx

local function burn(place)
    local host = walker.host
    if host and (host.object.position - place):Length() < 1 then
        hero.health = math.max(hero.health - 100, 50)
    elseif hero.health < 400 then
        hero.health = hero.health + 10
    end
end

function fire.Start()
    fx = GameUtil.RequestFx("arts/effects/fire.prefab.z3kext"):GetComponent("FxOne")
    fx.Stable = true
    local place = Scene.Find("fireplace").position
    fx:SetPosition(place)
    fx:Play(-1)
    visit.Every(0.3, function() burn(place) end)
end

function fire.Stop()
    fx:Stop()
end

return fire
