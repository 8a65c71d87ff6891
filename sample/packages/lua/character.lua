-- A figure that is an entity of the world: the client moves and turns it, and this table tells it where to.
local Figure = require("figure")
local shadows = require("shown.shadows")

local Character = {}
Character.__index = Character

local turnSpeed = 540   -- degrees a second
local slots = { hostMove = 1, shadowMove = 9 }   -- of behaviours
local arrived = 1   -- what a finish function gets when its behaviour has ended by itself

local watchers, present = {}, {}

-- Both are called with every character: when it is made (at once for those that are there), and when it leaves.
function Character.Watch(onEnter, onLeave)
    table.insert(watchers, { onEnter = onEnter, onLeave = onLeave })
    for character in pairs(present) do onEnter(character) end
end

-- Characters can be made once this has called back.
function Character.Load(callback)
    Figure.Load(callback)
end

function Character.New(name, coat, position, isHost)
    local figure = Figure.New(name, coat)
    local self = setmetatable({ figure = figure, object = figure.object, isHost = isHost }, Character)
    self.isPlayer = coat == "red" or coat == "yellow"
    self.object.position = position
    shadows.Add(self.object)
    if isHost then shadows.Follow(self.object) end
    GameUtil.AddECObjectComponent(self, self.object, isHost)
    figure:Move(0)
    present[self] = true
    for _, watcher in ipairs(watchers) do watcher.onEnter(self) end
    return self
end

-- `onTurned`, when the character has one, is called at the end.
function Character:Turn(direction)
    GameUtil.AddTurnBehavior(self.object, direction, turnSpeed, self.onTurned)
end

-- Straight there over the ground, whatever is in the way, in place of the walk before. Calls `onArrival` unless another
-- takes its place. The host's walks are reported through SendPlayerMove; anybody else jumps to a goal over 40 units away.
function Character:WalkTo(goal, speed, onArrival)
    local function finished(state)
        if state == arrived and onArrival then onArrival() end
    end
    if self.isHost then
        GameUtil.AddHPMoveBehavior(self.object, goal, speed, false, finished)
    else
        GameUtil.AddShadowMoveBehavior(self.object, goal, speed, 0, 0, 0, finished)
    end
    self.figure:Move(speed)
end

-- Along the shortest path, as near to the goal as one can get, and stops there.
function Character:GoTo(goal, speed, onArrival)
    local path = RecastMove.findPath(self.object.position, goal)
    local function walkLeg(i)
        if not path[i] then
            self:Stop()
            return onArrival and onArrival()
        end
        self:Turn(path[i] - self.object.position)
        self:WalkTo(path[i], speed, function() walkLeg(i + 1) end)
    end
    walkLeg(2)
end

function Character:Stop()
    GameUtil.RemoveBehavior(self.object, self.isHost and slots.hostMove or slots.shadowMove)
    self.figure:Move(0)
end

function Character:Leave()
    present[self] = nil
    for _, watcher in ipairs(watchers) do watcher.onLeave(self) end
    self:Stop()
    self.figure:Leave()
end

return Character
