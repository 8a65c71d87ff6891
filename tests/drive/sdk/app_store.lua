-- The game's scripts reach the app store too; the object for its answers is made again after a scene load.
local sdk = require("sdk")
for _, ask in ipairs({ GameUtil.YYBCheckNeedUpdate, GameUtil.YYBPopup }) do
    assert(not Scene.Find("ProgramUpdateYYB"))
    ask()
    ask()
    sdk.expect(driver.objects("ProgramUpdateYYB"), 1)
    sdk.log()
    local xml = "<a><receiveDataLen>1</receiveDataLen><totalDataLen>2</totalDataLen></a>"
    sdk.send("ProgramUpdateYYB", "OnDownloadAppProgressChanged", xml)
    sdk.expect(sdk.log(), "OnDownloadAppProgressChanged: " .. xml)
    Scene.Load("world")
    driver.wait()
end
