-- Taps, drags and pinches reach the scripts, before their tick.
local heard = {}
for _, name in ipairs({ "OnClickScreen", "OnTouchDown", "OnTouchMoved", "OnTouchUp", "OnTouchZoom" }) do
    _G[name] = function(position, flag)
        heard[#heard + 1] = name .. (position and " " .. position.x or "") .. (flag ~= nil and " " .. tostring(flag) or "")
    end
end
local byTick
function TickGame() byTick, heard = table.concat(heard, ", "), {} end

-- One frame: what the scripts hear, then finger, phase and x of each touch.
local function frame(expected, ...)
    local touches = { ... }
    for i = 1, #touches, 3 do driver.touch(touches[i], touches[i + 1], touches[i + 2], 50) end
    driver.wait()
    if byTick ~= expected then error("heard: " .. byTick, 2) end
end

-- A tap may waver by 10 pixels.
frame("OnClickScreen 100, OnTouchDown 100", 1, "began", 100)
frame("", 1, "moved", 110)
frame("OnTouchUp 110", 1, "ended", 110)

-- A drag is told in every frame, also back at its start and at its end.
frame("OnClickScreen 100, OnTouchDown 100", 1, "began", 100)
frame("OnTouchMoved 111 false", 1, "moved", 111)
frame("OnTouchMoved 111 false")
frame("OnTouchMoved 100 false", 1, "moved", 100)
frame("OnTouchMoved 100 false, OnTouchUp 100", 1, "canceled", 100)
frame("")

-- A pinch; the finger that stays sends nothing.
frame("OnClickScreen 100, OnTouchDown 100", 1, "began", 100)
frame("", 2, "began", 200)
frame("", 1, "moved", 90)
frame("OnTouchZoom", 1, "moved", 85, 2, "moved", 206)
frame("OnTouchZoom", 1, "moved", 96)
frame("", 2, "moved", 300)   -- the first finger rests
frame("", 1, "ended", 96)
frame("", 2, "moved", 400)
frame("", 2, "ended", 400)
frame("")

-- More fingers than slots.
for finger = 1, 7 do driver.touch(finger, "began", finger, 50) end
frame("OnClickScreen 1")
for finger = 1, 7 do driver.touch(finger, "ended", finger, 50) end
frame("")
frame("")

-- A handler that fails keeps no other from its turn.
OnClickScreen = nil
driver.log()
frame("OnTouchDown 5", 1, "began", 5)
assert(#driver.log() == 1)
