-- The sounds of tests/media for driver scripts, and checks of what is heard. Frames last 1/20 s.
local ears = { folder = GameUtil.GetAssetsPath() }
driver.step(0.05)
assert(os.execute(("cp -r '%s/tests/media/assets/.' '%s'"):format(os.getenv("BUILD"), ears.folder)) == 0)

-- Every test tone has this loudness; a mono one straight ahead reaches each side with `ahead` of it.
local tone = 0.2 / math.sqrt(2)
ears.ahead = 0.596

function ears.path(name) return "sounds/" .. name .. ".z3kext" end
function ears.clip(name) return assert(GameUtil.SyncLoad(ears.path(name)), name) end

-- Lets a frame pass, in which changes settle, and listens for `seconds`. Returns left and right in parts of a test tone.
function ears.listen(hertz, seconds)
    driver.wait()
    driver.sound()
    driver.wait(math.floor((seconds or 0.1) / 0.05 + 0.5))
    local left, right = driver.sound(hertz)
    return left / tone, right / tone
end

local function check(hertz, left, right, tolerance)
    local foundLeft, foundRight = ears.listen(hertz)
    tolerance = tolerance or 0.03
    if not (math.abs(foundLeft - left) <= tolerance and math.abs(foundRight - right) <= tolerance) then
        error(("%s Hz: %.3f and %.3f expected, heard %.3f and %.3f"):format(hertz or "all", left, right, foundLeft,
            foundRight), 3)
    end
end
-- Each takes 0.15 s. Without `hertz`: all that sounds.
function ears.sides(hertz, left, right, tolerance) check(hertz, left, right, tolerance) end
function ears.mono(hertz, volume, tolerance) check(hertz, volume * ears.ahead, volume * ears.ahead, tolerance) end
function ears.silence() check(nil, 0, 0, 0.002) end

return ears
