-- Scripts hear of the back key, and game masters' scripts of the mouse.
local heard = ""
local function hear(what) heard = heard .. tostring(what) .. " " end
local function frame(expected)
    driver.wait()
    assert(heard == expected, heard)
    heard = ""
end
OnReturnFunction, Observe = hear, hear
local hooks = GameObject.New("hooks")
hooks:AddComponent("ShowQuitTips")
hooks:AddComponent("GMObserveInputHdl").notifyString = "Observe"

driver.key("Escape", true)
frame("true ")
frame("")
driver.key("Escape", false)
frame("false ")

local left, right = 0, 1
driver.mouse(left, true, 10, 10)
driver.mouse(right, true, 10, 10)
frame("")
driver.wheel(2)
driver.mouse(left, false, 10, 10)
driver.mouse(right, false, 10, 10)
frame("1 1 -1 ")
driver.wheel(-1)
frame("-1 ")

driver.calls()
hooks:GetComponent("ShowQuitTips"):ShowQuitHint()
assert(driver.calls()[1].name == "showQuitTips")

-- Tools find one hook, whoever asks first.
assert(driver.objects("GameAutomator") == 0)
local automator = GameAutomator.Instance
automator:RegisterCallBack("tool")
assert(GameAutomator.Instance == automator and driver.objects("GameAutomator") == 1)
