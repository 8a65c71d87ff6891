-- A quick change of the acceleration is a shake; a quiet time follows it.
local shakes

-- Each number is an acceleration along x, 1/16 s after the one before.
local function count(...)
    shakes = 0
    for _, x in ipairs({ ... }) do driver.accelerate(x, 0, 0, 1 / 16) end
    driver.wait()
    return shakes
end
local function rest() count(0, 0, 0, 0, 0, 0, 0, 0) end

driver.log()
count(0, 5)
assert(#driver.log() == 0, "scripts need no OnShake")
function OnShake() shakes = shakes + 1 end
count(5, 5)

assert(count(9) == 0, "nothing to compare it with")
assert(count(10) == 1, "exactly the threshold")
assert(count(0, 9, 0) == 0, "two in the quiet time, and one that finds the queue empty")
assert(count(9) == 1)
rest()
assert(count(0.6, 1.2, 1.8) == 0, "too slow")

GameUtil.SetShakeDetectorParam(1, 0.2, 0)
rest()
assert(count(0.6, 1.2) == 1, "within the longer window")
assert(count(9, 0, 9) == 3, "no quiet time")

function OnShake() error("dizzy") end
count(0)
local log = driver.log()
assert(log[#log].text:find("^failed to call OnShake: .*dizzy"), log[#log].text)
