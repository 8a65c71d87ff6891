-- What is wrong with the last picture is logged, though no frame follows. A second client runs the rest alone.
if not os.getenv("IS_SECOND") then
    local output = io.popen("IS_SECOND=1 " .. os.getenv("CLIENT") .. " 2>&1"):read("*a")
    assert(output:find("none of number 2", 1, true), output)
    return
end
local eye = GameObject.New("eye")
eye:AddComponent("Camera")
local vignette = eye:AddComponent("Vignette")
driver.wait()
vignette.enabled, vignette.EnableVignette, vignette.Sharptype = true, true, 2
driver.pixel(1, 1)
