--! options --lua @SAMPLE@/packages/lua --size 320x180
-- The sample's two cutscenes play to their ends, and give the camera, the host and the time back.
local cutscenes, walker = require("shown.cutscenes"), require("shown.walker")
driver.step(0.05)
driver.wait(function() return walker.host end)
driver.wait(5)
local host, view = walker.host.object, Scene.FindWithTag("MainCamera")

-- Calls `watch` in every frame of the cutscene, and returns their number.
local function play(key, watch)
    driver.key(key, true)
    driver.wait(function() return cutscenes.isPlaying end)
    driver.key(key, false)
    for frame = 1, 400 do
        driver.wait()
        if not cutscenes.isPlaying then return frame end
        watch(frame)
    end
    error("it doesn't end")
end
local function heightOf(bone) return host:FindChild(bone).position.y - host.position.y end
local function hasBar()
    local camera = GameUtil.GetMainCamera().camera
    local place = camera.transform:InverseTransformPoint(host.position + _Vector3Ctor_(0, 2.05, 0))
    local pixels = 90 / math.tan(math.rad(camera.fieldOfView / 2)) / place.z   -- of a unit there
    local r, g, b = driver.pixel(math.floor(160 + place.x * pixels), math.floor(90 + place.y * pixels))
    return g > 1.5 * r and g > 1.5 * b
end

assert(hasBar())
local nearest, hand, lids, hasSpoken = math.huge, 0, 0, false
local home, yaw = host.position, GameUtil.GetMainCamera().camMain.targetYaw
play("c", function(frame)
    local phase = ({ "began", "moved", "moved", "ended", "began", "ended" })[frame]   -- a swipe and a tap
    if phase then driver.touch(0, phase, 250 - 10 * math.min(frame, 4), 40) end
    driver.key("Space", frame == 8)
    nearest = math.min(nearest, GameUtil.Distance(view.position, host.position))
    hand = math.max(hand, heightOf("hand_l"))
    lids = math.max(lids, host:FindChild("eyelids"):GetComponent("MeshRenderer").material:GetFloat("_Tile"))
    hasSpoken = hasSpoken or Scene.Find("subtitle") ~= nil
    assert(not hasSpoken or not (Scene.Find("chat") or Scene.Find("menu button")), "no panel lies over a drama")
end)
driver.wait(2)
assert(nearest < 3 and hand > 1.4 and lids == 2 and hasSpoken, ("%g %g %g"):format(nearest, hand, lids))
assert(GameUtil.Distance(host.position, home) == 0 and GameUtil.GetMainCamera().camMain.targetYaw == yaw)
assert(hasBar())
assert(not Scene.Find("subtitle") and GameUtil.GetMainCamera().enabled)
assert(Scene.Find("chat") and Scene.Find("menu button"))

hand = 0
local frames = play("t", function() hand = math.max(hand, heightOf("hand_r")) end)
driver.wait(2)
assert(hand > 1.5 and frames > 70, "2.4 s, with slow motion")
assert(not host.isnil and not Scene.Find("strike"))
assert(play("t", function() end) == frames, "the time scale was back at 1")

-- So it is when the world is loaded anew in the middle of the slow motion.
driver.key("t", true)
driver.wait(function() return Scene.Find("strike") and Scene.Find("strike"):GetComponent("TimelineDirector").time > 1.65 end)
driver.key("F5", true)
driver.wait(2)
local clock = GameObject.New("clock"):AddComponent("CGLuaEventCustomer")
driver.wait()
assert(not Scene.Find("strike") and math.abs(clock.mTotalTime - 0.05) < 1e-4, clock.mTotalTime)
