-- A program that is too old and is updated through the app store: the store's messages, its silence and its failures.
--! options --early --set IsBeta=true
--! case in_game: --set UserName=in_game
--! case in_store: --set UserName=in_store
--! case at_once: --set UserName=at_once
--! case declined: --set UserName=declined
--! case silent: --set UserName=silent
--! case nothing_new: --set UserName=nothing_new
local updates = require("updates")
local same, logged = updates.same, updates.logged

local function send(method, values)
    local xml = "<data>"
    for tag, value in pairs(values) do xml = ("%s<%s>%s</%s>"):format(xml, tag, value, tag) end
    driver.message("ProgramUpdateYYB", method, xml .. "</data>")
    driver.wait()
end
local function answerCheck(method)
    send("OnCheckNeedUpdateInfo", { newApkSize = "5000000000", newFeature = "", patchSize = 0, status = 1,
                                    updateDownloadUrl = "", updateMethod = method })
end
-- Waits for the next calls to the store.
local function storeCalls()
    local found = ""
    updates.wait(function()
        for _, call in ipairs(driver.calls()) do
            if call.class == "com.appstore.msdk.api.WGPlatform" then
                found = ("%s%s(%s)"):format(found, call.name, #call.arguments > 0 and tostring(call.arguments[1]) or "")
            end
        end
        return found ~= ""
    end)
    return found
end
local function offer(method)
    updates.announce("1.6.2", "method='" .. method .. "'")
    updates.agree(true)
    return storeCalls()
end
local function choose(button)
    same(offer("yyb"), "WGCheckNeedUpdate()")
    answerCheck(2)
    updates.tap("panel_updatechoose/Widget/Group_UpdateTypeChoose/" .. button)
end
local function shown()
    local panel = updates.panel()
    return ("%s|%g|%s"):format(panel.sub_statusText.text, panel.sub_progress.value, panel.sub_progressText.text)
end
local function useMobileNetwork()
    GameUtil.SetNeedUpdateWirelessNetwork(true)
    driver.device { reach = NetworkReach.Carrier }
end

local cases = {}
function cases.in_game()
    useMobileNetwork()
    choose("Btn_Type01")
    updates.box("", "MB_YESNO")
    updates.answer(true)
    same(storeCalls(), "WGStartSaveUpdate(false)")
    same(shown(), "preparing to update|0|")
    send("OnDownloadAppProgressChanged", { receiveDataLen = 0, totalDataLen = 0 })
    same(shown(), "downloading installer|0|0.0 B/0.0 B")
    send("OnDownloadAppProgressChanged", { receiveDataLen = " 1073741824 ", totalDataLen = "4294967296" })
    local quarter = "downloading installer|0.25|1.0 GB/4.0 GB"
    same(shown(), quarter)

    send("OnDownloadAppStateChanged", { state = 3, errorCode = 0, errorMsg = "" })
    for fault, values in pairs({
        ["the element errorMsg is missing"] = { state = 5, errorCode = 1 },
        ["a number was expected in the element state"] = { state = "5x", errorCode = 1, errorMsg = "" },
        ["a number was expected in the element errorCode"] = { state = 5, errorCode = "4294967296", errorMsg = "" },
        [""] = { state = 5, errorCode = 1, errorMsg = "<open>" },
    }) do
        updates.forget()
        send("OnDownloadAppStateChanged", values)
        assert(logged("Error: OnDownloadAppStateChanged: " .. fault), fault)
    end
    same(shown(), quarter)

    send("OnDownloadAppStateChanged", { state = 4, errorCode = 0, errorMsg = "" })
    updates.stays()
    same(shown(), "waiting for finish install|1|")
    send("OnDownloadAppStateChanged", { state = 5, errorCode = 7, errorMsg = "" })
    updates.box("update failed")
    assert(logged("Warning: DownloadApp failed, state=5, errorCode=7, errorMsg=\n"))
end

-- The store asks about the network by itself.
function cases.in_store()
    useMobileNetwork()
    choose("Btn_Type02")
    same(storeCalls(), "WGStartSaveUpdate(true)")
    send("OnDownloadYYBStateChanged", { url = "u", state = 4, errorCode = 0, errorMsg = "" })
    same(shown(), "waiting for finish install|1|")
end

function cases.at_once()
    same(offer("pop_yyb"), "WGStartSaveUpdate(true)")
    send("OnDownloadYYBProgressChanged", { url = "u", receiveDataLen = 512, totalDataLen = 1024 })
    send("OnDownloadYYBStateChanged", { url = "u", state = 5, errorCode = -3, errorMsg = "disk &amp; card full" })
    updates.box("download error: disk & card full")
    assert(logged("Warning: DownloadYYB failed, state=5, errorCode=-3, errorMsg=disk & card full"))
    send("OnDownloadYYBProgressChanged", { url = "u", receiveDataLen = 1024, totalDataLen = 1024 })
    same(shown(), "downloading yyb|0.5|512.0 B/1.0 KB")
    updates.stays()
end

function cases.declined()
    useMobileNetwork()
    choose("Btn_Type01")
    updates.box("", "MB_YESNO")
    updates.answer(false)
    driver.wait(2)
    updates.box("The update has failed")
    assert(not updates.call("WGStartSaveUpdate"))
    updates.stays()
end

function cases.silent()
    offer("yyb")
    updates.pass(9)
    assert(not logged("CheckNeedUpdate timeout"))
    updates.pass(2)
    assert(logged("Warning: CheckNeedUpdate timeout"))
    answerCheck(1)
    updates.stays()
    updates.box("update failed")
    assert(logged("OnCheckNeedUpdateInfo: <data>") and not updates.find("panel_updatechoose"))
end

function cases.nothing_new()
    offer("yyb")
    answerCheck(0)
    updates.box("no update available")
    assert(logged("Warning: No Update Available"))
    updates.stays()
end

cases[EntryPoint.UserName]()
