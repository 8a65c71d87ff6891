-- The patch engine's questions and failures on the screen.
--! options --early --set IsBeta=true
--! case mobile yes: --set UserName=yes
--! case mobile no: --set UserName=no
--! case gap in the connection: --set UserName=gap
--! case failure and recovery: --set UserName=failure
--! case recovery during a download: --set UserName=busy
local updates = require("updates")
local case = EntryPoint.UserName
local function version() return table.concat(GameUtil.GetLocalResourceVersion(), ".") end
updates.patch("1.5.1", { ["lua/patched.lua"] = "return 1" })

if case == "yes" or case == "no" then
    updates.banks({ { "a.bnk", "first" } })
    driver.device{ reach = NetworkReach.Carrier }
    updates.box("mobile network", "MB_YESNO")
    assert(not updates.requests():find("/patches"))
    updates.answer(case == "yes")
    updates.finish()
    updates.same(version(), case == "yes" and "1.5.1" or "1.5.0")
    updates.same(updates.read(updates.assets .. "/a.bnk"), case == "yes" and "first" or nil)
    return
end

if case == "gap" then
    updates.habits("/patches cut")
    updates.box("try again", "MB_YESNO")
    updates.habits("")
    updates.answer(true)
    updates.finish()
    assert(updates.requests():find("QHVZP from %d"))
    updates.same(version(), "1.5.1")
    return
end

if case == "failure" then
    updates.habits("/patches login")
    updates.box("update failed")
    updates.stays()
    assert(updates.logged("Error: Error message: Q7-1.5.0-1.5.1.QHVZP"))
    updates.same(version(), "1.5.0")
else
    updates.banks({ { "a.bnk", "first" }, { "b.bnk", "second" } })
    updates.habits("b.bnk stall")
    updates.wait(function() return io.open(updates.assets .. "/temp/audio/b.bnk") end)
end

-- The button in the corner works beside a box, and its own box lies on top. The update doesn't go on behind it.
updates.habits("")
updates.tap("panel_update/Widget/Btn_Recovery")
updates.wait(function() return driver.objects("UpdateMsgBoxSleepControl") == (case == "failure" and 2 or 1) end)
updates.stays()
updates.same(io.popen("ls '" .. updates.assets .. "'"):read("*a"), "client_folder.sv\n")
updates.quits(function()
    driver.touch(1, "began", Screen.width / 2, Screen.height * (0.5 - 135 / 1080))
    driver.wait()
    driver.touch(1, "ended", Screen.width / 2, Screen.height * (0.5 - 135 / 1080))
end)
driver.quit(0)
