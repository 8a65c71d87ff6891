-- A game without a task system reads what is for it, and goes on.
driver.log()
TaskInterface.Init()
assert(driver.log()[1].text:find("there is no task system", 1, true))

local payload = BinaryReader.CreateFromLuaString(("\0"):rep(16) .. "\2\0ab!")
TaskInterface.OnCmd_TaskData(payload)
TaskInterface.OnCmd_HostTaskData(payload)
assert(payload:ReadBytes(9) == "!")
assert(not pcall(TaskInterface.OnCmd_TaskData, payload), "nothing is left")
assert(not pcall(TaskInterface.OnCmd_TaskData, nil))
assert(not pcall(TaskInterface.OnCmd_TaskData, Scene.Find("Boot")))
