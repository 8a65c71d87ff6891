-- driver.quit ends the script wherever it is called, at the latest with the frame.
--! exit 7
function TickGame() driver.quit(7) end
pcall(driver.wait, 10)
driver.wait()
error("not reached")
