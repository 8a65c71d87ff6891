-- Opens the sample's windows all at once, and tells world.cpp what the heap holds then.
local panel = require("panel")

driver.wait(function() return Scene.Find("walker") end)
driver.wait(60)
local pages = panel.Open("menu").window:FindChild("pages")
for _, page in ipairs({ "hero", "mall", "settings" }) do panel.Open(page, pages) end
require("panels.bag").New(function() end)
driver.wait(60)
collectgarbage()
collectgarbage()
bench.heap(GameUtil.GetVeroTotalMemory())
