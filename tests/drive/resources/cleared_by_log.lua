-- Scripts hear the printed resource log at once, and may empty the cache in the middle of a look into it.
--! options --lua @DRIVE@/resources/lua
local loads = require("loads")

for _, name in ipairs({ "wall", "paint" }) do
    local held = GameUtil.SyncLoad(loads.path(name), false)
    GameUtil.EnableResLog(true, true)
    function OnOzmicLog(_, text)
        if text:find("(cached)", 1, true) or text:find("HasAllTexture") then
            OnOzmicLog = function() end
            GameUtil.ClearResourceCache()
        end
    end
    loads.read()
    loads.ask(name)
    loads.same(loads.told(20), held.name)
    assert(loads.read():find(name), "it is loaded afresh")
    GameUtil.EnableResLog(false, false)
    loads.same(loads.open(), "")
end
