-- The toolkit's tweens on objects of the canvas, and their end in the canvas router. Frames last 1/8 s.
local units, panels = require("units"), require("panels")
local v, near = units.v, units.near
local panel, router = panels.panel("panel", nil, "QGUIMsgHandler")
local box = panels.control(panel, "box", 100, 100)
local rect, image = box:GetComponent("RectTransform"), box:GetComponent("Image")
local function curve(value) return Curve.Curve({ CurveKey.CurveKey(0, value, 0, 0) }) end

local move = QGUITweenPosition.Begin(box, 1, v(300, 500, 0))
driver.wait(4)
near(rect.anchoredPosition3D, 200, 300, 0)
move:PlayTween(false)
driver.wait(2)
near(move.value, 150, 200, 0)
assert(not QGUITweenPosition.Begin_2(box, 0, v(1, 2, 3), true).enabled and move.cachedTransform == rect)
units.at(box, 1, 2, 3)

-- A scale follows a curve that overshoots, an alpha doesn't.
local scale, alpha = QGUITweenScale.Begin(box, 1, v(2, 2, 2)), QGUITweenAlpha.Begin(box, 1, 0.5)
scale.curve, alpha.curve, scale.updateTable = curve(1.2), curve(1.2), true
driver.wait()
near(box.transform.localScale, 2.2, 2.2, 2.2)
assert(image.color.a == 0.5 and not scale.updateTable)
driver.wait(8)
alpha:CustomBegin()
assert(alpha.enabled and alpha.progress == 0 and not scale.enabled)

-- A group comes before a graphic; with neither, an error is logged.
local grouped, group = panels.control(panel, "grouped", 0, 0, "CanvasGroup")
QGUITweenAlpha.Begin(grouped, 0, 0.25)
assert(group.alpha == 0.25 and grouped:GetComponent("Image").color.a == 1)
QGUITweenAlpha.Begin(GameObject.New("bare"), 0, 0)
units.logged("TweenAlpha need a Image or CanvasGroup Component")

local turned = panels.control(panel, "turned", 0, 0)
QGUITweenRotation.Begin(turned, 0, Quaternion.Euler(0, 0, 90))
assert(turned:GetComponent("TweenRotation") and not turned:GetComponent("QGUITweenRotation"))
local spin = turned:AddComponent("TweenRotation360")
spin.from, spin.to = v(0, 0, 10), v(0, 0, 730)
for step = 1, 8 do
    driver.wait()
    near(turned.transform.localEulerAngles, 0, 0, (10 + 90 * step) % 360)
end

-- A player's end is reported once, when the slowest of its group has ended; a tweener's own end is not.
local window = panels.control(panel, "window", 0, 0)
local player = window:AddComponent("UIPlayTween")
for class, seconds in pairs({ QGUITweenScale = 0.25, QGUITweenAlpha = 0.5, QGUITweenRotation = 9 }) do
    local tween = window:AddComponent(class)
    tween.duration, tween.enabled, tween.tweenGroup = seconds, false, seconds == 9 and 1 or 0
end
router:SetMsgTable({ onPlayTweenFinish = function(_, name) units.note("finish")(name) end }, {})
router:Touch(panel)
router:Touch(panel)
player:Play(true)
driver.wait(3)
units.heard("")
driver.wait()
units.heard("finish:window")
assert(not window:GetComponent("QGUITweenRotation").enabled)

-- A delayed notifier fires in the third late phase, and the next pending one three later.
local delay = window:AddComponent("UIDelayNotify")
local start = driver.frame()
delay.waitFrames, delay.onFinished = 2, { function() units.note("due")(driver.frame() - start) end }
delay:BeginInvoke()
delay:BeginInvoke()
driver.wait(10)
units.heard("due:3 due:6")
units.logged()
