-- Both players under their controller, the end reporter, and files that are no good.
local units, ears, view, movies = require("units"), require("ears"), require("flat_view"), require("movies")
local note, heard, wait, shows = units.note, units.heard, movies.wait, movies.shows

local function screen(class, file)
    local object = GameUtil.SyncLoad("screen.prefab.z3kext"):Instantiate()
    local player, controller = object:AddComponent(class), object:AddComponent("PlayMovieMgr")
    controller:Init(movies.path "another.mp4")
    controller:Init(movies.path(file))
    controller:RegisterCall(note "end", note "start")
    return controller, player, object
end

for _, case in ipairs{ { "VideoPlayer", "corners.mp4" }, { "MovieTexturePlayer", "corners.webm" }, { "VideoPlayer", "corners.ogv" } } do
    local controller, player, object = screen(unpack(case))
    wait(0.2)
    controller:Play()
    heard ""
    driver.wait()
    heard "start"
    shows(0)
    ears.sides(400, 1, 0, 0.06)
    wait(0.8)
    shows(0)
    wait(0.1)
    shows(1)

    controller:Pause()
    assert(controller:GetPauseState() == (case[1] == "MovieTexturePlayer"))
    wait(2)
    ears.silence()
    controller:RecoverPlay()
    driver.pause(true)
    wait(2)
    driver.pause(false)
    ears.sides(600, 1, 0, 0.06)
    shows(1)
    wait(1.6)
    shows(2)
    heard ""
    wait(0.35)
    heard "end"
    ears.silence()

    -- One registration, one report. A stop reports nothing.
    controller:Play()
    wait(3.3)
    controller:RegisterCall(note "end")
    controller:Play()
    wait(1.5)
    controller:Pause()
    controller:Stop()
    assert(player.time == 0)
    ears.silence()
    wait(3)
    heard ""

    -- A loop keeps picture and sound together, and ends with the lap in which it is switched off.
    player.loop = true
    controller:Play()
    wait(7.4)
    shows(1)
    ears.sides(600, 1, 0, 0.06)
    heard ""
    player.loop = false
    wait(1.8)
    heard "end"

    -- Callbacks may start it again, and destroy it.
    controller:RegisterCall(function()
        controller:RegisterCall(note "never", function() object:Destroy() end)
        controller:Play()
    end)
    controller:Play()
    wait(3.5)
    assert(object.isnil)
    ears.silence()
    heard ""
    units.logged()
end

-- What can't be opened ends without a start; damage in the middle ends it early.
local write, whole = require("write_file"), assert(io.open(movies.path "corners.mp4", "rb")):read("*a")
write(movies.path "cut.mp4", whole:sub(1, math.floor(#whole * 0.7)))
write(movies.path "random.mp4", require("fuzz").bytes(5000))
write(movies.path "list.mp4", "ffconcat version 1.0\nfile corners.mp4\n")
for file, reports in pairs{ ["missing.mp4"] = "end", ["random.mp4"] = "end", ["list.mp4"] = "end", ["cut.mp4"] = "start end" } do
    local controller, _, object = screen("VideoPlayer", file)
    controller:SetLoop(true)
    controller:Play()
    wait(3)
    heard(reports)
    units.logged(movies.path(file))
    object:Destroy()
end

-- A file that comes between Init and Play is played. A sound that is shorter than the pictures keeps to them in a loop.
local controller, _, object = screen("VideoPlayer", "late.mp4")
os.execute("sleep 0.1")   -- for its thread to miss the file
assert(os.rename(movies.path "short_sound.mp4", movies.path "late.mp4"))
controller:SetLoop(true)
controller:Play()
wait(2)
heard "start"
ears.silence()
wait(1)
ears.sides(400, 1, 0, 0.06)
object:Destroy()

-- The end reporter: of the first player each end, of the second the first only; its loop flag waits for the control.
OnCGPlayEnd = note "over"
for _, case in ipairs{ { "MovieTexturePlayer", 1, false, "over over" }, { "VideoPlayer", 2, false, "over" }, { "VideoPlayer", 2, true, "" } } do
    local object = GameObject.New("movie")
    local player, reporter = object:AddComponent(case[1]), object:AddComponent("MobileMoviePlayEnd")
    player.path, player.playOnStart = movies.path "corners.webm", true
    reporter.m_version, reporter.m_loopValue, reporter.m_movieParent, reporter.m_camera = case[2], case[3], object, view.lens
    wait(3.3)
    player:Play()
    wait(3.3)
    heard(case[4])
    assert(object.layer == 29 and view.lens.layerMask == 0x20000000)
end   -- the client quits while the loop plays
