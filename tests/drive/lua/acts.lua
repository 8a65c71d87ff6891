-- Timelines for driver scripts, on the assets in tests/drive/acts/resources. Frames last 1/8 s.
local acts = {}
local units = require("units")

acts.Kind = { ActorEffect = 1, AnimationQueue = 2, CameraAnimation = 3, Audio = 4, ShaderEffect = 5, ImageEffect = 6,
              ScreenEffect = 7, FlyEffect = 8, Line = 9, AreaWarning = 10, ChangeMaterial = 11, ChangeFace = 12,
              Pause = 13, FollowingEffect = 14, Scale = 15, Shadow = 16, Move = 999 }

-- The text of a file: a life time, then the name of a kind and its JSON for each act.
function acts.text(lifeTime, ...)
    local lines = { lifeTime, ... }
    for i = 2, #lines, 2 do lines[i], lines[i + 1] = acts.Kind[lines[i]], lines[i + 1]:gsub("%s*\n%s*", " ") end
    return table.concat(lines, "\n")
end

function acts.actor(x, y, z)
    local actor = PlayerEntity.PlayerEntity("hero")
    actor:SetPosition({ x = x or 0, y = y or 0, z = z or 0 })
    driver.wait()
    return actor
end

-- Makes it the actor's current timeline. Returns that and its first act.
function acts.load(actor, ...)
    actor:SetCurSkillAct(SkillActEntityData.Parse(acts.text(...)))
    local timeline = actor:GetCurSkillAct()
    return timeline, timeline:GetSkillActs()[1]
end

function acts.play(actor, ...)
    local timeline, first = acts.load(actor, ...)
    actor:PlayCurSkill(0, 3)
    return timeline, first
end

acts.near = units.close

function acts.same(found, expected)
    if found ~= expected then error(("%s expected, found %s"):format(tostring(expected), tostring(found)), 2) end
end

return acts
