-- There is one start-up object and one script state, whatever scripts load or add.
local ticks = 0
function TickGame() ticks = ticks + 1 end
local assets = EntryPoint.AssetsPath
EntryPoint.ServerID = 77

for _, makeSecond in ipairs{
    function() Scene.Load("start") end,
    function() GameObject.New("other"):AddComponent("EntryPoint") end,
    function() Scene.Find("Boot"):Instantiate() end,
} do
    driver.log()
    makeSecond()
    driver.wait(3)
    local log = driver.log()
    assert(#log == 1 and log[1].kind == "Error" and log[1].text:find("second start-up object", 1, true), #log)
    ticks = 0
    driver.wait(5)
    assert(ticks == 5, ticks)
    assert(EntryPoint.AssetsPath == assets and EntryPoint.ServerID == 77, "the settings stay")
end

assert(EntryPoint.FTPHost and EntryPoint.FTPPass == nil and mtEntryPoint.get_FTPPass == nil)

-- A class-wide field takes its value through an object, too.
local debugger = Scene.Find("Boot"):GetComponent("ECDebug")
for _, value in ipairs{ true, false } do
    debugger.IsClientMove = value
    assert(ECDebug.IsClientMove == value)
end

local top, below = GameObject.New("top"), GameObject.New("below")
below.parent = top
local camera = below:AddComponent("Camera", "Color")
assert(getmetatable(camera) == Camera, "a further text doesn't name the class table here")
below:SetActive(false)
assert(top:GetComponentInChildren("Camera") == camera, "inactive ones are found")
