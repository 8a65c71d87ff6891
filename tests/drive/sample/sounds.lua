--! options --lua @SAMPLE@/packages/lua --size 320x180
-- The sample is heard: music, steps, the brook and a button; and its board shows a movie.
local walker = require("shown.walker")
driver.step(0.05)
driver.wait(function() return walker.host and Scene.Find("board") and Scene.Find("brook") end)
local host = walker.host

local function listen(frames)
    driver.sound()
    driver.wait(frames)
    local left, right = driver.sound()
    return left + right
end

local movie = Scene.Find("screen"):GetComponent("VideoPlayer")
driver.wait(10)
assert(movie.isPlaying and movie.time > 0.2 and movie.texture.width == 320)

host.object.position = _Vector3Ctor_(-2, 0, -14)
assert(listen(20) > 0.03 and not movie.isPlaying, "music")
driver.key("m", true)
driver.wait()
driver.key("m", false)
assert(listen(20) > 0.01, "it fades")
driver.wait(22)
assert(listen(10) < 1e-4)

host:WalkTo(_Vector3Ctor_(-3, 0, -20), 4, function() host:Stop() end)
assert(listen(30) > 0.005, "steps")
driver.wait(20)
assert(listen(10) < 1e-4)

local button = Scene.Find("menu button"):GetComponent("QGUIPlaySound")
assert(button.canPlay)
button:Play()
assert(listen(4) > 0.02, "click")

local function brookFrom(x, z)
    host.object.position = _Vector3Ctor_(x, 0, z)
    driver.wait(20)
    return listen(20)
end
local far = brookFrom(18, 24)
assert(far > 0.005 and brookFrom(8.5, 22) > 1.5 * far, "the brook swells")
