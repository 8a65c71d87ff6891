-- Every function of DOSwingUtils: what it moves, with which ease and loops, and when it calls back.
local units = require("units")
local v, note, heard, D = units.v, units.note, units.heard, DOSwingUtils
driver.log()

local function new(class)
    local object = GameObject.New("tweened")
    return object:AddComponent(class or "RectTransform"), object
end
local function near(found, wanted, what)
    assert(math.abs(found - wanted) < 1e-3, ("%s: %g expected, found %g"):format(what, wanted, found))
end

-- Each lasts 8 frames. The value after 2 and after 8; out-quadratic has come 7/16 of the way after a quarter.
local function alpha(_, object) return object:GetComponent("CanvasGroup").alpha end
local cases = {
    { "AnchorPos", { v(16, 0), 1 }, function(r) return r.anchoredPosition.x end, 7, 16 },
    { "AnchorX", { 16, 1 }, function(r) return r.anchoredPosition.x end, 4, 16 },
    { "AnchorY", { 16, 1 }, function(r) return r.anchoredPosition.y end, 7, 16 },
    { "AnchorWorldPos", { v(0, 0, 16), 1 }, function(r) return r.position.z end, 7, 16 },
    { "SizeDelta", { v(116, 0), 1 }, function(r) return r.sizeDelta.x end, 107, 116 },
    { "ScaleY", { 17, 1 }, function(r) return r.localScale.y * r.localScale.x end, 8, 17, returnsNothing = true },
    { "Jump", { v(0, 4, 0), 1, 5, 2 }, function(r) return r.position.y end, 6, 4, returnsNothing = true },
    { "Move", { v(16, 0, 0), 1 }, function(r) return r.position.x end, 7, 16, silent = true },
    { "LocalMove", { v(16, 0, 0), 1 }, function(r) return r.localPosition.x end, 7, 16, silent = true },
    { "Scale", { v(17, 1, 1), 1 }, function(r) return r.localScale.x end, 8, 17, silent = true },
    { "Rotate", { v(0, 0, 344), 1 }, function(r) return r.eulerAngles.z end, 353, 344, silent = true },
    { "Fade", { 0, 1 }, alpha, 0.875, 0 },
    { "FadeOptimized", { 0, 1 }, alpha, 0.875, 0, class = "CanvasGroup" },
    { "FillAmount", { 0.75, 0.5, 2 }, function(i) return i.fillAmount end, 1 - 0.25 * 0.75, 0.5, class = "Image" },
    { "FillAmount", { 0, 0.5, -1 }, function(i) return i.fillAmount end, 0.5, 1, class = "Image", endless = true },
    { "SliderValue", { 0.25, 0.5, 2 }, function(s) return s.value end, 65 / 256, 0.5, class = "Slider", early = true },
    { "SliderValue", { 1, 0.5, -1 }, function(s) return s.value end, 0.5, 0, class = "Slider", early = true },
    { "SliderValueWithEase", { 1, 1, 1, 8 }, function(s) return s.value end, 1 / 64, 1, class = "Slider" },
}
for _, case in ipairs(cases) do
    local name, arguments, read = case[1], case[2], case[3]
    local target, object = new(case.class)
    arguments[#arguments + 1] = not case.silent and note("done") or nil
    local tween = D[name](target, unpack(arguments))
    assert((tween == nil) == (case.returnsNothing == true), name)
    driver.wait(2)
    near(read(target, object), case[4], name)
    driver.wait(5)
    heard(case.early and "done" or "")
    driver.wait()
    near(read(target, object), case[5], name)
    heard((case.silent or case.endless or case.early) and "" or "done")
    object:Destroy()
end

-- A scroll view is moved along the way it scrolls.
local view, viewObject = new("ScrollView")
local content = new()
content:SetParent(viewObject.transform, false)
content.sizeDelta = v(300, 300)
view.content = content
D.NormalizedPos(view, 1, 1)
view.vertical = false
D.NormalizedPos(view, 0, 1)
view.vertical = true
driver.wait(4)
near(view.normalizedPosition.x, 0.25, "horizontal")
near(view.normalizedPosition.y, 0.75, "vertical")

-- Shakes end where they began.
local rect, object = new()
D.ShakePosition(rect, 5, 1, note("shaken"))
D.ShakeRotation(rect, v(0, 0, 30), 1, 10, 90)
driver.wait()
assert(rect.position.x ~= 0 and rect.eulerAngles.z ~= 0 and rect.eulerAngles.x == 0)
driver.wait(7)
assert(rect.position.x == 0 and rect.eulerAngles.z == 0)
heard("shaken")

-- Only Rotate goes on while the game's time stands still.
driver.timescale(0)
D.Rotate(rect, v(0, 0, 90), 0.25)
local move = D.AnchorX(rect, 8, 1, note("replaced"))
driver.wait(2)
near(rect.eulerAngles.z, 90, "unscaled")
assert(rect.anchoredPosition.x == 0)
driver.timescale(1)

-- The handle is the tween itself, and harmless after its end.
assert(D.AddOnComplete(move, note("done")) == move and move.target == rect and move.id == nil)
move.id, move.position, move.timeScale = "slide", 0.5, 2
driver.wait()
assert(move.id == "slide" and move.position == 0.75 and rect.anchoredPosition.x == 6)
move:Kill(true)
heard("done")
move.position = 0
move:Kill(true)
D.SetLoops(move, 5)
driver.wait()
assert(rect.anchoredPosition.x == 8)

-- A sequence goes on after a failing callback, and calls each only in its first loop.
local sequence = D.GetSequence()
assert(D.Append(sequence, nil) == sequence and D.Append(nil, nil) == nil and D.FadeOptimized(nil, 0, 1, error) == nil)
D.Append(sequence, D.AnchorX(rect, 0, 0.25, function() error("broken step") end))
D.AppendCallback(D.AppendInterval(sequence, 0.25), note("step"))
D.SetLoops(D.AddOnComplete(sequence, note("done")), 2)
driver.wait(5)
units.logged("broken step")
heard("step")
assert(rect.anchoredPosition.x == 4)
driver.wait(3)
heard("done")

-- A target that dies takes the callback with it.
local callbacks = setmetatable({}, { __mode = "k" })
local function callback()
    local f = note("never")
    callbacks[f] = true
    return f
end
local kept = D.Fade(rect, 0, 1, callback())
assert(D.Fade(rect, 0, 1).target == kept.target, "one group")
object:Destroy()
driver.wait(9)
collectgarbage()
assert(next(callbacks) == nil and kept.target == nil)
heard("")
assert(not pcall(D.AnchorX, rect, 1, 1) and not pcall(D.Scale, nil, v(1, 1, 1), 1))
units.logged()
