-- The toolkit router: its table, its tick, who owns a widget, and handlers that fail or destroy what called them.
local units, ui = require("units"), require("touchables")
local heard, note = units.heard, units.note
local panel = ui.panel("panel")
local buy = ui.control(panel, "buy", 100, 100)
local router, messages = ui.route(panel, "onClick")
local function tap() driver.wait(3) ui.tap(100, 100) end
units.raises("SetMsgTable #3 must be a table", router.SetMsgTable, router, {})
units.raises("Touch #2 must be GameObject", router.Touch, router, router)

-- Touched twice, heard once; the object form comes first, and a double click has none.
router:Touch(panel)
tap()
messages.onClickObj, messages.onDoubleClickObj = function(_, object) note("object")(object == buy) end, note("never")
ui.tap(100, 100)
heard("onClick:buy object:true")
messages.onClickObj = nil

-- A widget has one router, and its copy none.
local otherRouter = ui.panel("other"):AddComponent("GUIMsgHandler")
otherRouter:SetMsgTable({ onClick = function() note("other")() end }, {})
otherRouter:Touch(buy)
tap()
router:UnTouch(panel)
tap()
router:Touch(panel)
local copy = buy:InstantiateWithParent(panel.transform)
copy.transform.localPosition = units.v(300, 100, 0)
ui.tap(300, 100)
tap()
heard("other onClick:buy")

-- "tick" is looked for when the table is set.
messages.tick = function(_, name) note(name)(driver.frame() % 3) end
driver.wait(3)
heard("")
router.m_tickCount = 3
router:SetMsgTable(messages, messages)
driver.wait(6)
heard("panel:0 panel:0")
router:UnSetMsgTable()
tap()
heard("")
messages.tick = nil
router:SetMsgTable(messages, messages)

-- Tweeners are heard when they were there as the object was first hooked.
local door, player = ui.control(panel, "door", 500, 100, "UIPlayTween")
local tween = door:AddComponent("TweenAlpha")
tween.identity, tween.duration, tween.to, tween.enabled = "fade", 0.25, 0.5, false
messages.onTweenerFinish = function(_, ...) note("tweener")(...) end
messages.onPlayTweenFinish = function(_, name) note("player")(name, UIPlayTween.current == player) end
router:Touch(panel)
door:AddComponent("TweenScale").duration = 0.125
ui.tap(500, 100)
driver.wait(3)
heard("onClick:door tweener:door:fade player:door:true")
assert(door:GetComponent("UITexture").alpha == 0.5)

local click = messages.onClick
messages.onPress = function() error("out of order") end
tap()
units.logged("out of order")
heard("onClick:buy")
messages.onPress = function() panel:DestroyImmediate() end
messages.onClick = click
tap()
heard("")
units.logged()
