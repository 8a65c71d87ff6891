-- Scripts choose their quality settings before anything is drawn: the GPU is known by then, also without a window.
local label, camera = GameObject.New("label"), GameObject.New("camera")
local text = label:AddComponent("Text")
label:AddComponent("DeviceInformationText")
camera:AddComponent("Camera")
camera.tag = "MainCamera"
driver.wait()
assert(text.text:find(" / %S.* / %d+x%d+$"), text.text)

assert(SysInfo.getGPUDeviceName() ~= "" and SysInfo.getGPUDeviceVendor() ~= "")
assert(SysInfo.getGPUShaderLevel() >= 30 and SysInfo.getGPUMemorySize() > 0)
