-- Every figure carries an HP bar, green for players and red for others, and numbers pop out of those that are hit.
-- Whoever is left alone for a while is healed.
local Character = require("character")

local health = {}

local styles = { player = 0, other = 1 }
local attackTypes = { plain = 1, critical = 2, suffered = 3, shielded = 4, heal = 5 }   -- rows of the digits' sheet
local pictures = { none = 0, star = 1, shield = 2 }
local restTime = 6   -- seconds from the last hit to the healing

local bars, numbers
local states = {}   -- by object
local popped = 0

local function pop(object, amount, attackType, size, picture)
    popped = popped + 1
    local drift = 1.5 * math.sin(popped * 2.4)   -- to another side each time
    GameUtil.UpdateUHudOffset(numbers)
    GameUtil.SetUHudText(object, tostring(amount), "", 0, 1, "", attackType == attackTypes.critical,
        _Vector3Ctor_(drift, 3.5, 0), false, 0, states[object].height + 0.3, 0, numbers, attackType, size, picture)
end

local function show(object, state)
    bars:ChangeHp(object, state.points / state.full, state.shield * state.bars / state.full)
end

local function addBar(object, state)
    bars:Add(state.isPlayer and styles.player or styles.other, 1, 0, state.size, state.height - 2.5, object, state.bars)
    show(object, state)
end

-- `look` may have: isPlayer, full (points, 100), bars (1), shield (points), size (of the bar), height (units).
-- An object that has a bar gets the new one in its place.
function health.Add(object, look)
    health.Remove(object)
    local full = look.full or 100
    local state = { isPlayer = look.isPlayer, full = full, points = full, bars = look.bars or 1,
        shield = look.shield or 0, fullShield = look.shield or 0, size = look.size or 0.6, height = look.height or 2.05 }
    states[object] = state
    addBar(object, state)
end

function health.Remove(object)
    states[object] = nil
    bars:Remove(object)
end

-- The points that the object has left; nil without a bar.
function health.Of(object)
    return states[object] and states[object].points
end

-- A new list of the objects that have a bar and are no players.
function health.Others()
    local others = {}
    for object, state in pairs(states) do
        if not state.isPlayer then table.insert(others, object) end
    end
    return others
end

-- The shield takes what it can.
function health.Hit(object, damage, isCritical)
    local state = states[object]
    if not state then return end
    local absorbed = math.min(state.shield, damage)
    state.shield, state.points = state.shield - absorbed, math.max(state.points - damage + absorbed, 0)
    state.rest = restTime
    show(object, state)
    if isCritical then
        pop(object, damage, attackTypes.critical, 0.7, pictures.star)
    elseif absorbed == damage then
        pop(object, damage, attackTypes.shielded, 0.45, pictures.shield)
    else
        pop(object, damage, state.isPlayer and attackTypes.suffered or attackTypes.plain, 0.45, pictures.none)
    end
end

function health.Heal(object)
    local state = states[object]
    if state.points < state.full then pop(object, state.full - state.points, attackTypes.heal, 0.45, pictures.none) end
    state.points, state.shield, state.rest = state.full, state.fullShield, nil
    show(object, state)
end

-- Switched off, the component drops its bars and takes no new ones.
function health.ShowBars(areShown)
    if bars.gameObject.activeSelf == areShown then return end
    bars.gameObject:SetActive(areShown)
    if not areShown then return end
    for object, state in pairs(states) do addBar(object, state) end
end

function health.Start()
    bars = Resources.Load("hud/hp_bars"):Instantiate():GetComponent("BillboardLogic")
    numbers = Resources.Load("hud/numbers"):Instantiate()
    Character.Watch(function(character) health.Add(character.object, { isPlayer = character.isPlayer }) end,
        function(character) health.Remove(character.object) end)
end

function health.Tick(dt)
    for object, state in pairs(states) do
        if state.rest then
            state.rest = state.rest - dt
            if state.rest <= 0 then health.Heal(object) end
        end
    end
end

return health
