-- With the debug flag each press lets one picture or data file pass; other assets load as ever.
--! options --lua @DRIVE@/resources/lua --set DebugFlag=true
local loads = require("loads")
local function press()
    driver.mouse(0, true, 5, 5)
    loads.same(loads.told(10), "")
    driver.mouse(0, false, 5, 5)
end

loads.ask("red")
loads.ask("floor")
loads.ask("square")
loads.same(loads.told(20), "square")
press()
loads.same(loads.told(10), "red")
assert(loads.logged():find(loads.path("red") .. "$"))
press()
loads.same(loads.told(10), "floor")
