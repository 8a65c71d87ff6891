-- What scripts are told of the device: by the engine, by the Android side, and by its late answers.
driver.device{ processorCount = 8, gpu = "Adreno (TM) 640", reach = NetworkReach.Carrier }
assert(SysInfo.getCpuCoreNumber() == "8" and SysInfo.getGPUDeviceName() == "Adreno (TM) 640")
assert(math.abs(SysInfo.GetTotalMemory() - Device.memory) < 8, "both in MB")
assert(SysInfo.Instance.GetAvailMemory() == "0")
driver.answer("availMem", 1536)
assert(SysInfo.GetAvailMemory() == "1.5K")
assert(SysInfo.Instance == SysInfo.Instance and PermissionMgr.Instance == PermissionMgr.Instance)
driver.log()
assert(SysInfo.getBRAND() == "UnKnown" and PermissionMgr.HasRecordPermission())
assert(SystemInfoBridge.GetChannelId() == "100001" and SystemInfoBridge.GetHostIp() == "0.0.0.0")
assert(#driver.log() == 0)
local host, family = SystemInfoBridge.getIPType("10.0.0.1", "80")
assert(host == "10.0.0.1" and family == 2)

local url = require("http_server")(EntryPoint.AssetsPath)
local function outside(page)
    require("write_file")(EntryPoint.AssetsPath .. "/page", page)
    return SystemInfoBridge.GetExtenalIpAddress_0()
end
local unknown = "未获取到外网ip"
assert(outside("") == unknown, "no page is set")
EntryPoint.externalAddressPage = url .. "/page"
assert(outside("<b>You: [198.51.100.7] [2]</b>") == "198.51.100.7")
assert(outside("who knows]") == unknown and outside("Sorry [busy") == unknown)
for _, page in ipairs{ "/none", "/stalls" } do
    EntryPoint.externalAddressPage = url .. page
    local start = os.time()
    assert(SystemInfoBridge.GetExtenalIpAddress_0() == unknown)
    assert(os.time() - start < 8, "the game waits for 5 s at most")
end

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

-- The rank holds once it is known, whatever table comes later.
local rows = { HWInfoCfgData.HWInfoCfgData("Mali-G76", 1.5, "chip", "model", 2),
               HWInfoCfgData.HWInfoCfgData("Adreno 640", 1, "", "", 3) }
assert(rows[1].GFlops == 1.5 and rows[1].MODEL == "model")
assert(not pcall(Performance.getRank, { HWInfoCfgData.HWInfoCfgData(nil, 1, "", "", 3) }), "a row needs its name")
assert(Performance.estimateRank(rows) == 3 and Performance.getRank({}) == 1 and Performance.getRank(rows) == 1)
assert(Performance.FXRank == 1)
