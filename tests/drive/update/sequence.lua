-- The whole update: a patch and a sound bank arrive while the screen shows them, and nothing of it is left afterwards.
--! options --early --set IsBeta=true
local updates = require("updates")
local same = updates.same
assert(driver.frame() == 0 and not driver.started())

local function bank(name) return updates.read(os.getenv("BUILD") .. "/tests/media/assets/" .. name .. ".bnk") end
local noise = io.open("/dev/urandom", "rb"):read(200 * 1024)
updates.patch("1.5.1", { ["lua/patched.lua"] = "return 'patched'", ["data/noise"] = noise })
local index = updates.banks({ { "a.bnk", ("a"):rep(1024) }, { "play_own.bnk", bank("play_own_new") } })
require("write_file")(updates.assets .. "/play_own.bnk", bank("play_own"))
SoundEventMan.Instance:LoadBank("play_own")

-- Half of the patch.
updates.habits("/patches pause")
updates.wait(function() return updates.find("panel_update") end)
local panel = updates.panel()
updates.wait(function() return panel.sub_progressText.text:find("^100%.%d KB/20%d%.%d KB") end)
updates.pass(1.5)
assert(panel.sub_progressText.text:find(" KB   %d+%.%d K?B/s$"), panel.sub_progressText.text)
same(panel.sub_statusText.text, "Downloading the update...")
same(panel.sub_resourceLocalVersion.text .. " " .. panel.sub_resourceNewestVersion.text, "1.5.0 1.5.1")
assert(not updates.find("panel_update/Widget/Group_Progress/VersionInfo/TextGroup1"))
local x, y = updates.place("panel_update/Widget/Group_Progress/Progress Bar")
assert(driver.pixel(x - 30, y) > 180 and driver.pixel(x + 30, y) < 60, "half of the bar is gold, over the background")
assert(select(3, driver.pixel(0, Screen.height - 1)) > 60, "the background's sky")

-- Half of the second bank.
updates.habits("play_own.bnk pause")
updates.wait(function() return panel.sub_progressText.text:find("^1%.0 KB/") and panel.sub_progress.value > 0.5 end)
same(panel.sub_statusText.text, "Updating the sounds...")
same(panel.sub_resourceLocalVersion.text .. " " .. panel.sub_resourceNewestVersion.text, "1 2")
same(updates.read(updates.assets .. "/index.idx"), "b.bnk,old\n0")
updates.habits("")
updates.finish()

same(updates.requests(),
    "/version.txt /version.xml /patches/Q7-1.5.0-1.5.1.QHVZP /audio/index.idx /audio/a.bnk /audio/play_own.bnk")
local events = {}
for _, call in ipairs(driver.calls()) do
    if call.name == "onEventCustomizeMsg" then events[#events + 1] = table.concat(call.arguments, ":") end
end
same(table.concat(events, ", "),
    "gameupdate:download addr url, ProgramUpdate:doing, ResourceUpdate:begin, AudioUpdate:begin, GameUpdate:Finish")
same(updates.read(updates.assets .. "/index.idx"), index)
same(dofile(updates.assets .. "/lua/patched.lua"), "patched")

SoundEventMan.Instance:PlaySound("play_own", function() end)
driver.wait(6)
driver.sound()
driver.wait(12)
assert(driver.sound(600) > 0.05, "the new bank's tone")

assert(not updates.find("panel_update") and driver.objects("UIPanelUpdate") + driver.objects("UILabel") == 0)
same(GUIRoot.GetCamera().depth, 3)
updates.pass(31)
same(Screen.sleepTimeout, -2)

local output = updates.secondClient("--frames 20"):read("*a")
assert(output:find("After init game over"), output)
same(updates.requests(), "/version.txt /version.xml /audio/index.idx")
