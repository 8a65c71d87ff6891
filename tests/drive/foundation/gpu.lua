-- Scripts choose their quality settings before anything is drawn: the GPU is known by then, also without a window.
assert(SysInfo.getGPUDeviceName() ~= "" and SysInfo.getGPUDeviceVendor() ~= "")
assert(SysInfo.getGPUShaderLevel() >= 30 and SysInfo.getGPUMemorySize() > 0)
