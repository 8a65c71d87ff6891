-- The sound banks' step where it has nothing to do, or can't do it.
--! options --early --set IsBeta=true
--! case names: --set UserName=names
--! case unchanged: --set UserName=unchanged
--! case seedless: --set UserName=seedless
--! case damaged: --set UserName=damaged
--! case full: --set UserName=full
--! case begun: --set UserName=begun
--! case filling: --set UserName=filling
--! case declined: --set UserName=declined
--! case resumed: --set UserName=resumed
--! case killed: --set UserName=killed
--! case withdrawn: --set UserName=withdrawn
--! case mobile: --set UserName=mobile
--! case off: --set UserName=off
local updates = require("updates")
local same, assets = updates.same, updates.assets
local function stored() return (updates.read(assets .. "/index.idx")) end
local function endsWith(text, index)
    updates.finish()
    assert(updates.logged(text), text)
    assert(not updates.requests():find(".bnk", 1, true))
    same(stored(), index)
end
local index = updates.banks({ { "a.bnk", "first" }, { "b.bnk", ("second"):rep(100) } })

local cases = {}
function cases.names()
    local outside = assets .. "-outside.bnk"
    require("write_file")(outside, "kept")
    updates.banks({ { "../" .. outside:match("[^/]+$"), "x" }, { "package/lua.png", "x" }, { outside, "x" },
                    { "b.bnk", "good" } })
    updates.finish()
    assert(updates.logged('found "package/lua.png"'))
    same(updates.requests(), "/version.txt /version.xml /audio/index.idx /audio/b.bnk")
    same(updates.read(outside) .. updates.read(assets .. "/b.bnk"), "keptgood")
end

function cases.unchanged()
    updates.put("audio/index.idx", "b.bnk,old,1\r\n13\r\n")
    endsWith("After init game over", updates.seed)
end

function cases.seedless()
    updates.ship("Audio/GeneratedSoundBanks/Android/index.idx", "")
    endsWith("Error: Read content of StreamingAssets/Audio/GeneratedSoundBanks/Android/index.idx failed.", nil)
end

function cases.damaged()
    require("write_file")(assets .. "/index.idx", "a.bnk\n1")
    endsWith("Error: Read content of " .. assets .. "/index.idx failed.", "a.bnk\n1")
end

function cases.full()
    updates.put("audio/index.idx", ("a.bnk,new,9223372036854775807\n"):rep(2) .. "2")
    endsWith("Error: [update audio] not enough space", updates.seed)
end

-- What has come before an interruption needs no room again; this beginning would fill any disk, but has holes only.
function cases.begun()
    updates.put("audio/index.idx", "b.bnk,new,8796093022208\n2")
    updates.run("mkdir -p '%s/temp/audio' && truncate -s 8T '%s/temp/audio/b.bnk'", assets, assets)
    driver.device{ reach = NetworkReach.Carrier }
    updates.box("mobile network", "MB_YESNO")
    updates.answer(false)
    endsWith("After init game over", updates.seed)
    os.remove(assets .. "/temp/audio/b.bnk")   -- else a copy of the build folder may take 8 TB
end

-- The disk fills in the middle of a bank; a limit of 1,536,000 bytes a file stands in for that. The next start goes on.
function cases.filling()
    local bytes = ("0123456789"):rep(300000)
    local wanted = updates.banks({ { "a.bnk", bytes } })
    local client = updates.secondClient("--frames 30", "trap '' XFSZ; ulimit -f 3000")
    local output = client:read("*a")
    client:close()
    assert(output:find("File too large") and not output:find("After Update"), output)
    same(stored(), "b.bnk,old\n0")
    updates.finish()
    assert(updates.requests():find("/a.bnk from 1536000") and updates.read(assets .. "/a.bnk") == bytes)
    same(stored(), wanted)
end

function cases.off()
    EntryPoint.NoAudioUpdate = true
    endsWith("After init game over", nil)
end

function cases.declined()
    updates.run("mkdir '%s/b.bnk' '%s/b.bnk/in the way'", assets, assets)
    updates.box("try again", "MB_YESNO")
    assert(updates.logged("Error: Exception occurs when downloading " .. updates.url .. "/audio/b.bnk: "))
    updates.quits(function() updates.answer(false) end)
    same(stored(), "0")
    driver.quit(0)
end

-- A download that breaks off after a pause of the application goes on without a question.
function cases.resumed()
    updates.habits("b.bnk cut")
    driver.step(5)
    driver.wait()
    driver.step(1 / 600)
    updates.wait(function() return updates.logged("Error: downloadFileResumable retry because IsProcessJustResumed") end)
    updates.habits("")
    updates.finish()
    same(stored(), index)
end

-- Another client, in the middle of this bank.
local function killAt(bank)
    updates.habits(bank .. " stall")
    local client = updates.secondClient()
    local process = client:read("*l")
    updates.run("timeout 60 sh -c \"until [ -e '%s/temp/audio/%s' ]; do sleep 0.05; done\"; kill -9 %s", assets, bank, process)
    client:close()
    updates.habits("")
end

function cases.killed()
    killAt("b.bnk")
    same(stored(), "0")
    updates.finish()
    same(updates.read(assets .. "/a.bnk") .. updates.read(assets .. "/b.bnk"), "first" .. ("second"):rep(100))
    same(stored(), index)
end

-- The studio puts the first index back. Its server has the old banks, but none that the client was shipped with.
function cases.withdrawn()
    local seed = "a.bnk,old,1\nb.bnk,old,1\nvalley.bnk,old,1\n1"
    updates.ship("Audio/GeneratedSoundBanks/Android/index.idx", seed)
    updates.banks({ { "a.bnk", "first" }, { "valley.bnk", "second" } })
    killAt("valley.bnk")
    updates.put("audio/index.idx", seed)
    updates.put("audio/a.bnk", "a")
    os.remove(updates.web .. "/audio/valley.bnk")
    updates.finish()
    same(updates.read(assets .. "/a.bnk"), "a")
    same(updates.read(assets .. "/valley.bnk"), nil)
    assert(not io.open(assets .. "/temp/audio"), "what has come of it is gone")
    same(stored(), seed)
end

-- Who wants no download plays with the old banks, also after one that was cut short.
function cases.mobile()
    require("write_file")(assets .. "/b.bnk", "old")
    killAt("b.bnk")
    updates.requests()
    driver.device{ reach = NetworkReach.Carrier }
    updates.box("mobile network", "MB_YESNO")
    updates.answer(false)
    endsWith("After init game over", "0")
    same(updates.read(assets .. "/b.bnk"), "old")
end

cases[EntryPoint.UserName]()
