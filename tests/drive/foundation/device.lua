-- What scripts are told of the device: by the engine, by the Android side, and by its late answers.
driver.device{ processorCount = 8, gpu = "Adreno (TM) 640", reach = NetworkReach.Carrier }
assert(SysInfo.getCpuCoreNumber() == "8" and SysInfo.getGPUDeviceName() == "Adreno (TM) 640")
assert(math.abs(SysInfo.GetTotalMemory() - Device.memory) < 8, "both in MB")
assert(SysInfo.GetAvailMemory():match("^[%d.]+[KM]$"), SysInfo.GetAvailMemory())
assert(SysInfo.getBRAND() == "UnKnown" and PermissionMgr.HasRecordPermission())
assert(SystemInfoBridge.GetChannelId() == "100001" and SystemInfoBridge.GetHostIp() == "0.0.0.0")
local host, family = SystemInfoBridge.getIPType("10.0.0.1", "80")
assert(host == "10.0.0.1" and family == 2)
assert(SystemInfoBridge.GetExtenalIpAddress_0() == "未获取到外网ip")

local object = GameObject.New("bridge")
local bridge = object:AddComponent("SystemInfoBridge")
assert(bridge:UpdateNetwork() == 1 and bridge.netStatus == 1)
assert(bridge:GetSystemVersion() == 1)
assert(math.abs(bridge:UpdateTime() / 1000 - os.time()) < 60)

driver.calls()
assert(bridge:UpdateBattery() == 100, "full until the Android side answers")
assert(driver.calls()[1].name == "getBatteryLevel")
for answer, level in pairs{ ["42"] = 42, abc = 0 } do
    driver.message("bridge", "OnGetBattery", answer)
    driver.wait()
    assert(bridge.battery == level, bridge.battery)
end

assert(not SystemInfoBridge.HASNOTCH)
driver.message("bridge", "OnCheckNotch", "1_96")
driver.message("bridge", "OnCheckNotch", "0_")
driver.wait()
assert(SystemInfoBridge.HASNOTCH and SystemInfoBridge.NOTCH_HEIGHT == 96)
