-- Bullets, flights, beams, lines, slides and hits, given odd values and started from each other's end functions.
local hostile, u = require("hostile"), require("units")
local function new(name) return GameUtil.SyncLoad("flight/" .. name .. ".prefab.z3kext"):Instantiate() end
local function child(parent, name)
    local object = GameObject.New(name)
    object.parent = parent
    return object
end
local unit, entity = u.new(0, 0, 0)
function entity.RequestReplayStandOrRunAnimation() end
local target, arrow, effect = GameObject.New("target"), GameObject.New("arrow"), GameObject.New("effect")
local owner, hawk, body = child(unit, "model"), new("hawk"), new("body")
child(child(owner, "hand"), "@curveBullet")
arrow:AddComponent("SkillEasyBulletUpdater")
local function part(class) return function() return effect:GetComponent(class) or effect:AddComponent(class) end end
local function always(value) return function() return value end end

hostile.run(600, { unit, target, arrow, effect, hawk, body }, {
    { GameUtil, "BulletUpdater Avvnnnnvnobf", "SetCurveBulletData HOoPCCCCCCCCCCCCf", "PlayFlyFx ooovlnnf",
      "SetBeamFxData oooPPvvf", "AddDieFlyEffect BvN", "CalcBeHitBoxSurroundWorldPos ovvnnn", "PointInRange vvvnnnnnin" },
    { part("SkillBeamFx"), "Stop", "Play", "ChangeEndGo o", "SetStOffset v", "AddNormalStateLimitItem nnc" },
    { part("SkillLineFx"), "Stop", "Play oonvf", "ChangeTarget o" },
    { body:AddComponent("DieFlyEffect"), "SetEffectData nnn", "Velocity= n", "Play vN" },
    { BehitFxEmitor.get_Instance(), "Emit Svvvn", "PlayFxOnTarget Sonvvvn", "Clear" },
}, { A = always(arrow), H = always(hawk), O = always(owner), P = always("hand"), C = always("slow"), B = always(body),
     N = always("clip"), S = always("flight/sparks.prefab.z3kext") })
u.logged()
