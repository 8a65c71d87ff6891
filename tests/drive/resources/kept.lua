-- What the scripts list at the start stays loaded, over sweeps and scene loads, until all is released.
--! options --lua @DRIVE@/resources/lua
local loads = require("loads")
loads.ask("gate")
Scene.Load("world")
loads.same(loads.told(10), "gate")
loads.sweep()
loads.same(loads.open(), "gate")
loads.ask("gate")
loads.same(loads.told(), "gate")

loads.ask("tent")
GameUtil.ReleaseAll()
collectgarbage()
driver.wait(10)
loads.same(loads.open(), "delayed")
loads.ask("gate")   -- the client quits with this in flight
loads.same(loads.told(), "tent")
