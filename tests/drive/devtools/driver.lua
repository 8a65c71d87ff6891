-- The driver itself: frames, clocks, input and the log as a script sees them.
assert(driver.started(), "the start-up sequence reached StartGame")
local log = driver.log()
assert(log[1].text:find("AssetsPath: ", 1, true) == 1 and log[1].kind == "Message", log[1].text)
assert(#driver.log() == 0, "a message is told once")

local ticks, seconds = 0, 0
function TickGame(dt) ticks, seconds = ticks + 1, seconds + dt end
local frame = driver.frame()
driver.step(0.25)
driver.wait(4)
assert(driver.frame() == frame + 4 and ticks == 4)
assert(math.abs(seconds - 1) < 1e-5, "clocks follow the frame time")

driver.key("w", true)
driver.touch(3, "began", 10, 20)
assert(not Input.IsKeyHeld(Key.W), "input counts from the next frame on")
driver.wait()
assert(Input.KeyWentDown(Key.W) and Input.touches[1].fingerId == 3 and Input.touches[1].position.y == 20)

local sizes
function OnScreenSizeChange(...) sizes = { ... } end
driver.resize(640, 360)
driver.wait()
assert(table.concat(sizes, " ") == "1280 720 640 360", table.concat(sizes, " "))

driver.device{ name = "Test phone" }
assert(Device.name == "Test phone")

local before = driver.objects("GameObject")
GameObject.New("one more")
assert(driver.objects("GameObject") == before + 1)

local ok, text = pcall(driver.wait, function() return false end, 0.05)
assert(not ok and text:find("in vain", 1, true), text)

-- What runs in a frame can't wait for the next one; the condition of a wait can.
local inFrame
function TickGame() inFrame = inFrame or { pcall(driver.wait) } end
frame = driver.frame()
driver.wait(function() driver.wait(2) return true end)
assert(driver.frame() == frame + 2)
assert(inFrame[1] == false and inFrame[2]:find("between two", 1, true), inFrame[2])

assert(not pcall(driver.mouse, 3, true, 0, 0) and not pcall(driver.objects, "Octets"))
