-- 1,000 panels with every kind of callback are made, touched and destroyed: no object and no reference stays.
local units, panels = require("units"), require("panels")
local function nothing() end

local kept = setmetatable({}, { __mode = "k" })
local function watched(value)
    kept[value] = true
    return value
end
local function callback()
    local own = {}
    return watched(function() return own end)
end

local function round(count)
    local made = {}
    for i = 1, count do
        local panel, router = panels.panel("panel", nil, "QGUIMsgHandler")
        panel:SetActive(i % 10 ~= 0)   -- some never run a step
        local buy, button = panels.control(panel, "buy", 100, 100, "Button")
        local _, view = panels.scrollView(panel, "list", 500, 500)
        local _, dragable = panels.control(panel, "icon", 300, 100, "Dragable")
        local _, extend = panels.control(panel, "name", 700, 100, "InputField", "InputFieldExtend")
        router:SetMsgTable(watched({ onClick = nothing }), watched({ panel = panel }))
        router:SetMsgTable(watched({ onDown = nothing, tick = nothing }), watched({ panel = panel, router = router }))
        router:Touch(panel)
        router:AddLuaEventHandler(buy, "onUp", "onDown")
        router:AddCustomClickEventHandler(buy, callback())
        panel:AddOzmicEventListener(button.onClick, callback())
        buy:CopyOzmicEventListener(view.onValueChanged, panel)
        GameUtil.OnScrolling(view, callback())
        GameUtil.AddDragListener(dragable, callback(), callback(), callback())
        extend:RegisterCommitCallback(callback())
        made[i] = panel
    end
    panels.tap(100, 100)
    for _, panel in ipairs(made) do panel:Destroy() end
    driver.wait()
end

local function counts()
    for _ = 1, 3 do collectgarbage() end
    local references = 0
    for key, value in pairs(debug.getregistry()) do
        if type(key) == "number" and type(value) ~= "number" then references = references + 1 end
    end
    return ("%d objects, %d components, %d references"):format(driver.objects("GameObject"),
        driver.objects("Component"), references)
end

round(10)
local before = counts()
for _ = 1, 10 do round(100) end
local after = counts()
assert(after == before, before .. " before, " .. after .. " after")
assert(next(kept) == nil, "a table or a function is still held")
units.logged()
