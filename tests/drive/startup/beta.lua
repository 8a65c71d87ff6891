-- A beta client hides the scene while it may be updating itself; the screen stays on then, and for 30 seconds more.
--! options --lua @DRIVE@/startup/lua --set IsBeta=true --set NoResourceUpdate=true
assert(called[1]:find("^5 preload"), called[1])
assert(Scene.Find("/QGUIRoot/Canvas/main_bg"))
local red, _, blue = driver.pixel(0, Screen.height - 1)
assert(blue > 2 * red and driver.pixel(Screen.width * 0.625, Screen.height * 0.45) > 240, "an evening sky and its sun")
GameUtil.DestroyGameUpdateBackgroundDialog()
driver.wait()
assert(not Scene.Find("main_bg"))
GameUtil.DestroyGameUpdateBackgroundDialog()

assert(Screen.sleepTimeout == -1)
driver.step(0.25)
driver.wait(115)
assert(Screen.sleepTimeout == -1)
driver.wait(6)
assert(Screen.sleepTimeout == -2)
