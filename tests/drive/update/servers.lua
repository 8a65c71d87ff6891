-- Whatever the server does, the player gets a box; and confirming goes on once it is well.
--! options --early --set IsBeta=true
local updates = require("updates")
local bank = ("0123456789"):rep(1000)
local index = updates.banks({ { "music/a.bnk", bank } })
local function hasBox() return updates.find("panel_updatemessagebox") end

-- Each step: the server's habit, the seconds until the client gives up, and what it logs.
local steps = {
    { "version silent", 10, "Warning: RequestHttpVersion get dir info time out" },
    { "version.txt 404", 10, "time out", awaits = "Get ok 2" },   -- else version.xml may come in the next attempt
    { "version.xml 500", 10, "time out" },
    { "version.xml cut", 10, "time out" },
    { "version.xml stall", 10, "time out" },
    { "/ login", 0, "Warning: version.xml is no version document" },
    { "version.xml pause version.txt login", 10, "time out" },
    { "index.idx silent", 30, "Error: no answer from", comes = "Get ok 2" },   -- the pause ends before the player confirms
    { "index.idx 404", 0, "404" },
    { "index.idx cut", 0, "Error: " },
    { "index.idx login", 0, "a version number expected in line 3" },
}
for number, step in ipairs(steps) do
    local habit, seconds, text = unpack(step)
    updates.habits(habit)
    updates.forget()
    updates.requests()
    if step.comes then updates.wait(function() return updates.logged(step.comes) end) end
    if number > 1 then updates.confirm() end
    if seconds > 0 then
        local path = habit:match("%S+")
        updates.wait(function() return (updates.read(updates.web .. "/requests") or ""):find(path, 1, true) end)
        if step.awaits then updates.wait(function() return updates.logged(step.awaits) end) end
        assert(not hasBox(), habit)
        updates.pass(seconds + 1)
    end
    updates.box("can't be reached", "MB_OK")
    assert(updates.logged(text), habit)
    -- Only the list is fetched again, by the patcher: a login page had come in its place.
    if step.comes then updates.same(updates.requests(), "/version.txt /audio/index.idx") end
end

-- An empty index is fetched again without a box.
updates.habits("index.idx empty")
updates.requests()
updates.confirm()
updates.wait(function() return #(updates.read(updates.web .. "/requests") or "") > 3 * #"/audio/index.idx" end)
assert(not hasBox())

local failure = "WebException occurs when downloading " .. updates.url .. "/audio/music/a.bnk. Exception.Status:"
for number, step in ipairs({ { "404", failure .. "7. Response.StatusCode:404" },
                             { "500", failure .. "7. Response.StatusCode:500" },
                             { "login", "a.bnk: 10000 bytes expected, found" },
                             { "empty", "a.bnk: 10000 bytes expected, found 0" },
                             { "cut", failure .. "8" } }) do
    updates.habits(".bnk " .. step[1])
    if number > 1 then updates.answer(true) end
    updates.box("try again", "MB_YESNO")
    assert(updates.logged(step[2]), step[1])
    assert(not updates.read(updates.assets .. "/music/a.bnk"), step[1])
    updates.same(updates.panel().sub_progressText.text, "0.0 B/9.8 KB")
    updates.same(updates.read(updates.assets .. "/index.idx"), updates.seed)
end
updates.habits("")
updates.answer(true)
updates.finish()
assert(updates.requests():find("/audio/music/a.bnk from 5000$"))
assert(updates.read(updates.assets .. "/music/a.bnk") == bank)
updates.same(updates.read(updates.assets .. "/index.idx"), index)
