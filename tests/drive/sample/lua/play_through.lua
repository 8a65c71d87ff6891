-- Plays the sample for whole.lua as a person would: with fingers and keys, out of its packages, against its servers.
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
local press, tapWidget = hud.press, hud.tapWidget
local peer, sdk = require("peer"), require("sdk")
local port, server = peer.start("--echo 0")

local function waitFor(condition) driver.wait(condition, 60) end
local function loudness(frames)
    driver.sound()
    driver.wait(frames)
    local left, right = driver.sound()
    return left + right
end

local host, players
local chapters = {}
local function chapter(name, play) table.insert(chapters, { name = name, play = play }) end

chapter("the update", function()
    waitFor(function() return Scene.Find("/UI Root(2D)/panel_update") end)
    waitFor(driver.started)
    assert(table.concat(GameUtil.GetLocalResourceVersion(), ".") == "1.0.2" and not Scene.Find("panel_update"))
    assert(package.loaded.wind, "only version 2 has this module")
    SetUserName("anna", "", "127.0.0.1", port, 0)
    driver.step(1 / 20)
end)

chapter("the login", function()
    players = require("players")
    sdk.send("ZVCallback", "ZVLogin", '{"code":"0","account_name":"Alder"}')
    waitFor(function() return players.isInScene and Scene.Find("horseman") end)
    host = require("shown.walker").host.object
    assert(hud.find("portrait/name", "Text").text == "Alder")
end)

chapter("a skill", function()
    press("m")   -- the music would drown it
    driver.wait(60)
    local dummy, silence = require("shown.dummies").Nearest(host.position, 10), loudness(4)
    local effects, before = GameUtil.GetCurFxNum(), require("shown.health").Of(dummy)
    local numbers, show = {}, GameUtil.SetUHudText
    function GameUtil.SetUHudText(object, text, ...)
        numbers[object] = text
        return show(object, text, ...)
    end
    hud.touch("began", "skill 2")
    hud.touch("ended", "skill 2")
    local mostEffects, loudest = 0, 0
    for _ = 1, 30 do
        loudest, mostEffects = math.max(loudest, loudness(2)), math.max(mostEffects, GameUtil.GetCurFxNum())
    end
    assert(mostEffects > effects, "no effect")
    assert(loudest > silence + 0.01, "no sound")
    assert(require("shown.health").Of(dummy) == before - 40 and numbers[dummy] == "40", "no hit")
    waitFor(function() return Scene.Find("fan warning") end)
end)

chapter("a walk", function()
    local function streamed()
        local root, places = Scene.Find("streamed"), {}
        for i = 0, root.childCount - 1 do places[tostring(root:GetChild(i).position)] = true end
        return places
    end
    local start, before = host.position, streamed()
    hud.touch("began", "Joystick")
    hud.touch("moved", "Joystick", 1, 0.5)
    driver.wait(200)
    hud.touch("ended", "Joystick", 1, 0.5)
    driver.wait(40)
    assert(GameUtil.DistanceH(host.position, start) > 20, "it stands at " .. tostring(host.position))
    local new = 0
    for place in pairs(streamed()) do new = new + (before[place] and 0 or 1) end
    assert(new > 0, "nothing was streamed in")
end)

chapter("the panels", function()
    hud.tap("menu button")
    hud.tap("tabs/mall")
    local gold = require("hero").gold
    hud.tap(hud.find("goods"):GetChild(0).name)
    assert(require("hero").gold < gold)
    hud.tap("menu button")

    hud.tap("bag button")
    local items = Scene.Find("items"):GetComponent("UIList")
    assert(items.itemCount == 60)
    tapWidget(Scene.Find("gear"))
    assert(items.itemCount < 60)
    tapWidget(Scene.Find("shut"))
end)

chapter("the chat", function()
    local list = Scene.Find("chat"):FindChild("lines")
    local function lastLine() return list:GetChild(list.childCount - 1) end
    tapWidget(Scene.Find("chat"):FindChild("input"))
    driver.text("look: [item 1]")
    driver.wait()
    press("Return")
    driver.wait(10)
    tapWidget(lastLine():FindChild("item link"))
    assert(lastLine():GetComponent("KGUIHTML").html:find("never&nbsp;cools"))
end)

chapter("the territory map", function()
    press("k")
    driver.wait(10)
    local function redness() return (function(r, g) return r - g end)(driver.pixel(385, 45)) end
    local before = redness()
    hud.tapAt(370, 50)
    driver.wait(100)
    assert(redness() > before + 30)
    press("k")
end)

chapter("a cutscene", function()
    local cutscenes = require("shown.cutscenes")
    press("c")
    waitFor(function() return Scene.Find("subtitle") end)
    waitFor(function() return not cutscenes.isPlaying end)
end)

chapter("a pause, and another size", function()
    local told = {}
    function OnApplicationPause(paused) table.insert(told, tostring(paused)) end
    driver.pause(true)
    driver.wait(5)
    driver.pause(false)
    driver.resize(400, 400)
    driver.wait(3)
    assert(table.concat(told, " ") == "true false")
    local x, y = hud.pixel("menu button")
    assert(x > 300 and x < 400 and y < 400, "the panels follow")
    assert(driver.pixel(200, 200) > 0)
end)

chapter("a lost connection", function()
    server:close()
    waitFor(function() return not players.isInScene end)
    driver.wait(50)   -- a try in vain
    server = select(2, peer.start("--echo 0 --port " .. port))
    waitFor(function() return players.isInScene end)
end)

chapter("the release of everything", function()
    GameUtil.ReleaseAll()
    driver.wait(10)
    driver.pixel(200, 200)
    assert(not driver.started())
end)

for _, each in ipairs(chapters) do
    io.stderr:write("-- ", each.name, "\n")
    each.play()
    for _, entry in ipairs(driver.log()) do
        assert(entry.kind == "Message" or entry.kind == "Warning" or peer.isBrokenRead(entry.text), entry.text)
    end
end
io.write("played to the end")
