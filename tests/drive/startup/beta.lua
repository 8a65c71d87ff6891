-- While the client may be updating itself, and for 30 seconds more, the screen stays on.
assert(driver.started())
assert(Screen.sleepTimeout == -1)
driver.step(0.25)
driver.wait(115)
assert(Screen.sleepTimeout == -1)
driver.wait(6)
assert(Screen.sleepTimeout == -2)
