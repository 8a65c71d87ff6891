-- During maintenance the notice shows in place of the panel, and nothing else is fetched.
--! options --early --set IsBeta=true
local updates = require("updates")
updates.announce("1.5.0", nil, "status='true' reason='Back at noon'")
updates.wait(function() return updates.find("panel_maintenanceinfo") end)
updates.same(updates.text("panel_maintenanceinfo/Widget/Txt_Announcement"), "Back at noon")
assert(not updates.find("panel_update"))
updates.stays()
updates.same(updates.requests(), "/version.txt /version.xml")
updates.pass(11)
updates.same(Screen.sleepTimeout, -2)
