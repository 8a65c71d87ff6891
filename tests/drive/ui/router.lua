-- The message table's convention, overrides, tips, and handlers that fail or destroy what called them.
local units, panels = require("units"), require("panels")
local heard, note = units.heard, units.note
local function tap() panels.tap(100, 100) end
local function method(word) return function(_, ...) note(word)(...) end end
local function newPanel(messages)
    local panel, router = panels.panel("panel", nil, "QGUIMsgHandler")
    local buy = panels.control(panel, "buy", 100, 100, "Button")
    router:SetMsgTable(messages, messages)
    router:Touch(panel)
    return panel, router, buy
end

local messages = { onClick = method("click"), onGuideClick = method("guide") }
local panel, router, buy = newPanel(messages)
units.raises("SetMsgTable #2 must be a table", router.SetMsgTable, router, 1, {})
units.raises("SetMsgTable #3 must be a table", router.SetMsgTable, router, {})
units.raises("Touch #1 must be GUIMsgHandler obj", router.Touch, panel, panel)
units.raises("Touch #2 must be GameObject", router.Touch, router, router)

-- The object form comes first; the tips come last, also without a table.
messages.onClickObj = function(_, object) note("object")(object == buy) end
ShowCommonTips = note("tips")
local tips = buy:AddComponent("CommonTips")
tap()
tips.tips_string = "abc"
tap()
router:UnSetMsgTable()
tap()
heard("object:true guide:buy object:true guide:buy tips:abc tips:abc")
tips.tips_string, messages.onClickObj = "", nil
router:SetMsgTable(messages, messages)

-- Overrides get no widget, and hide the usual name also when their function is missing.
messages.Pressed = method("pressed")
router:AddLuaEventHandler(buy, "onDownDetail", "Pressed")
router:AddLuaEventHandler(buy, "onClick", "Missing")
router:AddLuaEventHandler(nil, "onClick", "Pressed")
tap()
heard("pressed:0:0:100:100 guide:buy")
router:UnTouch(panel)
tap()
router:Touch(panel)
tap()
heard("click:buy guide:buy")

-- A control has one router; a copy of it has none.
local other, otherRouter = panels.panel("other", nil, "QGUIMsgHandler")
otherRouter:SetMsgTable({ onClick = method("other") }, {})
otherRouter:Touch(buy)
router:UnTouch(buy)
tap()
heard("other:buy")
local copy = buy:InstantiateWithParent(panel.transform)
copy.name = "copy"
tap()
router:Touch(panel)
tap()
heard("click:copy guide:copy")
copy:DestroyImmediate()
other:DestroyImmediate()
units.raises("nullobj call", otherRouter.AddLuaEventHandler, otherRouter, buy, "onClick", "x")

router:AddCustomClickEventHandler(buy, note("custom"))
router:Touch(panel)
tap()
router:AddCustomClickEventHandler(buy, 5)
tap()
heard("custom")
panel:DestroyImmediate()
units.logged()

-- What fails is logged, and the next event is routed.
local failures = {
    ["out of gold"] = { onClick = function() error("out of gold") end },
    ["attempt to call"] = { onClick = 5 },
    ["no onClickObj"] = setmetatable({}, { __index = function(_, name)
        assert(name ~= "onClickObj", "no " .. name)
    end }),
}
for text, failing in pairs(failures) do
    failing.onGuideClick = method("guide")
    panel = newPanel(failing)
    tap()
    heard("guide:buy")
    units.logged(text)
    panel:DestroyImmediate()
end

-- Any handler may end its panel, its widget or its table, or touch the panel again.
local order = { "onEnter", "onSelect", "onDown", "onDownDetail", "onUp", "onUpDetail", "onClick",
                "onGuideClick", "onExit" }
local deeds = {
    function() panel:DestroyImmediate() end,
    function() buy:DestroyImmediate() end,
    function() router:DestroyImmediate() end,
    function() router:UnSetMsgTable() collectgarbage() end,
    touchAgain = function() router:Touch(panel) end,
}
for kind, deed in pairs(deeds) do
    for last = 1, #order do
        messages = {}
        for i, name in ipairs(order) do
            messages[name] = function()
                note(name)()
                if i == last then deed() end
            end
        end
        panel, router, buy = newPanel(messages)
        tap()
        heard(table.concat(order, " ", 1, kind == "touchAgain" and #order or last))
        if not panel.isnil then panel:DestroyImmediate() end
    end
end
units.logged()
