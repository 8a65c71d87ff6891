-- A program that is too old: each update method to its last screen.
--! options --early --set IsBeta=true
--! case msg: --set UserName=msg
--! case open_url: --set UserName=open_url
--! case local_url: --set UserName=local_url
--! case unknown: --set UserName=unknown
--! case install: --set UserName=install
--! case no md5: --set UserName=unchecked
--! case wrong md5: --set UserName=unchecked --set "Password=md5='0123'"
--! case no space: --set UserName=full
--! case iphone: --set UserName=iphone
--! case windows: --set UserName=windows
--! case current: --set UserName=current
local updates = require("updates")
local same = updates.same
local installer, temp = "#!/bin/sh\necho started > \"$0.started\"\n", updates.assets .. "/temp/launcher/"
updates.put("new.apk", installer)
local md5 = io.popen("md5sum '" .. updates.web .. "/new.apk'"):read("*a"):sub(1, 32)
local function install(digest) return ("method='install' url='%s/new.apk' %s"):format(updates.url, digest) end
local function offer(update)
    updates.announce("1.6.2", update)
    updates.agree(true)
end
require("write_file")(temp .. "installer_4.apk", "old")

local cases = {}
function cases.msg()
    updates.announce("1.6.2", "method='msg' url='Ask [ff0000]us[-]'")
    updates.agree(false)
    updates.agree(false)
    driver.wait(2)
    local view = "panel_updatechoose/Widget/Group_UpdateChoose/Scroll View/"
    same(updates.text(view .. "Txt_UpdateMessageTitle"), "Version 1.6.2 is available")
    same(updates.text(view .. "Txt_UpdateMessage"), "New hats")
    same(driver.objects("UpdateMsgBoxSleepControl"), 1)
    local panel = updates.panel()
    same(panel.sub_programLocalVersion.text .. " " .. panel.sub_programNewestVersion.text, "1.5.0 1.6.2")
    assert(updates.logged("has new version: 6") and not io.open(temp .. "installer_4.apk"))
    updates.agree(true)
    updates.box("Ask [ff0000]us[-]")

    -- The screen stays on for 30 seconds, then it may sleep in spite of the update.
    updates.stays()
    same(Screen.sleepTimeout, -1)
    updates.pass(11)
    same(Screen.sleepTimeout, -2)
    updates.find("panel_updatemessagebox"):Destroy()
    updates.stays()
    same(Screen.sleepTimeout, -1)
end

function cases.open_url()
    offer("method='open_url' url='HTTPS://example.com/new'")
    updates.box("finish the update in your browser")
    local call = updates.call("OpenUrl")
    same(call.class .. " " .. call.arguments[1], "System HTTPS://example.com/new")
    assert(not updates.logged("only http"))
    updates.stays()
end

function cases.local_url()
    offer("method='open_url' url='file:///bin/sh'")
    updates.box("finish the update")
    assert(updates.logged("only http and https addresses are opened, not file:///bin/sh"))
end

function cases.unknown()
    offer("method='Install'")
    updates.stays()
    assert(updates.logged("unsupported program_update method: Install"))
end

function cases.install()
    updates.habits("new.apk cut")
    offer(install("md5='" .. md5:upper() .. "'"))
    updates.box("try again", "MB_YESNO")
    same(updates.panel().sub_progressText.text, "19.0 B/38.0 B   0.0 B/s")
    updates.habits("")
    updates.answer(true)
    updates.box("waiting for finish install")
    assert(updates.requests():find("/new.apk from 19"))
    driver.wait()
    same(updates.call("install").arguments[1], temp .. "installer_6.apk")
    same(updates.panel().sub_progress.value, 1)
    updates.stays()
end

function cases.unchecked()
    offer(install(EntryPoint.Password))
    updates.box("try again", "MB_YESNO")
    assert(not updates.call("install") and not io.open(temp .. "installer_6.apk"))
    updates.quits(function() updates.answer(false) end)
    driver.quit(0)
end

function cases.full()
    updates.habits("new.apk huge")
    offer(install("md5='" .. md5 .. "'"))
    updates.box("no disk space")
    updates.stays()
    assert(not updates.call("install") and driver.objects("UpdateMsgBoxSleepControl") == 1)
end

function cases.iphone()
    driver.device{ platform = 1 }
    offer(install(""))
    updates.box("install the new version by hand", "MB_OK")
    updates.confirm()
    updates.box("The update has failed")
    updates.stays()
end

function cases.windows()
    driver.device{ platform = 2 }
    updates.quits(function() offer(install("md5='" .. md5 .. "'")) end)
    updates.run("timeout 60 sh -c \"until [ -e '%sinstaller_6.exe.started' ]; do sleep 0.05; done\"", temp)
    driver.quit(0)
end

-- Only the middle number counts.
function cases.current()
    updates.announce("1.5.0")
    updates.put("version.txt", "Version:    1.5.0/2.0.0\nProject:    game\n")
    EntryPoint.SepFile = true
    updates.finish()
    assert(not io.open(temp .. "installer_4.apk"))
end

cases[EntryPoint.UserName]()
