-- A server with updates, and a player at the update's screens, for scripts that begin with `--early`. The client is at
-- version 1.5.0 and has the index 1 of its sound banks; so has the server at first.
local write = require("write_file")
require("Types.Vector3")   -- the start-up sequence loads it only later
local updates = { assets = GameUtil.GetAssetsPath() }
local assets, web = updates.assets, updates.assets .. "-web"
updates.web = web .. "/Patch"

function updates.run(command, ...) assert(os.execute(command:format(...)) == 0, command) end
function updates.read(path)
    local file = io.open(path, "rb")
    return file and file:read("*a"), file and file:close()
end
function updates.same(found, expected)
    if found ~= expected then error(('"%s" expected, found "%s"'):format(tostring(expected), tostring(found)), 2) end
end

-- The server.

function updates.put(path, text) write(updates.web .. "/" .. path, text) end
function updates.ship(path, text) write(assets .. "/streamingassets/" .. path, text) end
-- See tests/engine/web/loopback_http_server.h: updates.habits(".bnk cut").
function updates.habits(text) updates.put("habits", text) end
-- Since the last call, each once where it comes several times in a row.
function updates.requests()
    local list = {}
    for line in (updates.read(updates.web .. "/requests") or ""):gmatch("[^\n]+") do
        if line ~= list[#list] then list[#list + 1] = line end
    end
    os.remove(updates.web .. "/requests")
    return table.concat(list, " ")
end

-- The newest program, with the attributes of <update> and <maintenance>.
function updates.announce(version, update, maintenance)
    updates.put("version.txt", ("Version:    %s/%s\r\nProject:    game\r\n"):format(version, version))
    updates.put("version.xml", ("<v><maintenance %s/><update %s/><description content='New hats'/></v>"):format(
        maintenance or "status='True' reason=''", update or "method='msg'"))
end
-- Publishes these files, by their paths, as the patch from 1.5.0.
function updates.patch(to, files)
    for path, text in pairs(files) do write(("%s/Q7-1.5.0-%s/element/%s"):format(web, to, path), text) end
    os.remove(updates.web .. "/version.txt")
    updates.run("'%s' patch '%s' 1.5.0 %s game > /dev/null", os.getenv("PACK"), web, to)
end
-- Publishes these banks, each as { name, bytes }, as the index 2. Returns its text.
function updates.banks(banks)
    local index = ""
    for _, bank in ipairs(banks) do
        if not bank[1]:find("%.%.") then updates.put("audio/" .. bank[1], bank[2]) end
        index = index .. ("%s,new,%d\n"):format(bank[1], #bank[2])
    end
    updates.put("audio/index.idx", index .. "2")
    return index .. "2"
end

updates.run("rm -rf '%s'", web)
updates.habits("")
updates.announce("1.5.0")
updates.seed = "a.bnk,old,1\nb.bnk,old,1\n1"
updates.put("audio/index.idx", updates.seed)
updates.ship("Audio/GeneratedSoundBanks/Android/index.idx", updates.seed)
updates.ship("res_base/res_base_version.xml", "<v value='1.5.0'/>")
updates.url = require("http_server")(updates.web)
write(web .. "/config.xml", ("<all><android><resource_update address='%s' project='game' packext='.QHVZP' " ..
    "importantlist=''/></android></all>"):format(updates.url))
EntryPoint.platform_config_path_by_web = web .. "/config.xml"
EntryPoint.SepFile, EntryPoint.NoAudioUpdate = false, false

-- Starts another client with this one's files and server, and these further options, after the shell's commands
-- `before`. The first line that it writes is its process id.
function updates.secondClient(options, before)
    return io.popen(("%s; echo $$; exec %s --set SepFile=false --set NoAudioUpdate=false " ..
        "--set 'platform_config_path_by_web=%s/config.xml' %s 2>&1"):format(before or ":",
        os.getenv("CLIENT"):gsub(" '%-%-early'", ""):gsub(" '%-%-drive' .*", ""), web, options or ""))
end

-- The screens.

function updates.wait(condition) driver.wait(condition, 60) end
function updates.finish() updates.wait(driver.started) end
-- An active object below the toolkit's root: "panel_update/Widget".
function updates.find(path) return Scene.Find("/UI Root(2D)/" .. path) end
function updates.text(path) return assert(updates.find(path), path):GetComponent("UILabel").text end
function updates.panel() return updates.find("panel_update"):GetComponent("UIPanelUpdate") end
-- In pixels.
function updates.place(path)
    local position = assert(updates.find(path), path).position
    return (Screen.width + position.x * Screen.height) / 2, (1 + position.y) * Screen.height / 2
end
function updates.tap(path)
    driver.wait(2)
    local x, y = updates.place(path)
    for _, phase in ipairs({ "began", "ended" }) do
        driver.touch(1, phase, x, y)
        driver.wait()
    end
end

local box = "panel_updatemessagebox/Widget"
-- Waits for the message box, and checks a part of its text and its group of buttons: "MB_OK", "MB_YESNO" or none.
function updates.box(part, buttons)
    updates.wait(function() return updates.find(box) end)
    local text = updates.text(box .. "/Txt_Message")
    if not text:find(part, 1, true) then error(('a box with "%s" expected, found "%s"'):format(part, text), 2) end
    for _, group in ipairs({ "MB_OK", "MB_YESNO", "MB_OKCANCEL" }) do
        assert((updates.find(box .. "/" .. group) ~= nil) == (group == buttons), group)
    end
end
function updates.confirm() updates.tap(box .. "/MB_OK/Btn_OK") end
function updates.answer(isYes) updates.tap(box .. "/MB_YESNO/" .. (isYes and "Btn_Yes" or "Btn_No")) end
-- Waits for the question about a new program, and answers it.
function updates.agree(isYes)
    updates.wait(function() return updates.find("panel_updatechoose") end)
    updates.tap("panel_updatechoose/Widget/Group_UpdateChoose/" .. (isYes and "Btn_Yes" or "Btn_No"))
end

-- Lets so many seconds pass at once.
function updates.pass(seconds)
    driver.step(0.25)
    driver.wait(seconds * 4)
    driver.step(1 / 60)
end
-- Checks that the start-up doesn't go on.
function updates.stays()
    updates.pass(20)
    assert(not driver.started())
end
-- Checks that the client quits during `action`, or soon after; the script then ends with its exit code.
function updates.quits(action)
    local _, text = pcall(function()
        action()
        updates.finish()
    end)
    assert(text and text:find("the client has quit", 1, true), text)
end

local log = ""
-- Whether a line with this text was logged since the last `forget`.
function updates.logged(text)
    for _, line in ipairs(driver.log()) do log = log .. line.kind .. ": " .. line.text .. "\n" end
    return log:find(text, 1, true) ~= nil
end
function updates.forget()
    driver.log()
    log = ""
end
-- The first call of this name to the Android side since the last `driver.calls`.
function updates.call(name)
    for _, call in ipairs(driver.calls()) do
        if call.name == name then return call end
    end
end

return updates
