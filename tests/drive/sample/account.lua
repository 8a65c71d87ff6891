-- The sample asks the publisher's SDK to log in, and only a login that succeeds names the hero.
--! options --lua @SAMPLE@/packages/lua
local sdk = require("sdk")
assert(sdk.calls():find("ZevanoLogin()", 1, true))

local function shownNames()
    local names = {}
    for _, text in ipairs(GUIRoot.GetQGUIRootObj():GetComponentsInChildren("Text")) do names[text.text] = true end
    return names
end
driver.wait(function() return shownNames().Rowan end)
sdk.send("ZVCallback", "ZVLogin", '{"code":"-1","account_name":"Mallory"}')
driver.wait()
assert(shownNames().Rowan)
sdk.send("ZVCallback", "ZVLogin", '{"code":"0","account_name":"Alder"}')
driver.wait()
assert(shownNames().Alder and not shownNames().Rowan)
