-- Scroll views, lists and snaps under several fingers, late changes and handlers that pull things away.
local t, units = require("touchables"), require("units")
local v = units.v
local function near(a, b) if not (math.abs(a - b) < 0.6) then error(("%g expected, found %g"):format(b, a), 2) end end

-- Each case gets a window of 200 x 300 around (300, 500) with ten rows of 100, which scrolls up and down.
local top, window, view, list
local function scrolled() return window.localPosition.y - 500 end
local function setUp()
    local panel
    top = t.panel("top")
    window, panel = t.panel("view", top)
    window.localPosition = v(300, 500, 0)
    panel.clipping, panel.clipRegion = 2, { x = 0, y = 0, z = 200, w = 300 }
    view = window:AddComponent("UIScrollView")
    view.movement, view.momentumAmount = 1, 0
    local object = t.widget(window, "list", -50, 150, 0, 0, "UIWidget")
    list = object:AddComponent("UIList")
    list.template, list.columns, list.itemCount = t.control(object, "Row", 0, 0, "UIScrollDragArea"), 1, 10
    driver.wait()
end
local function newStrip(pivot)
    list.gameObject:SetActive(false)
    local strip = t.widget(window, "strip", 0, 100, 0, 0, "UIWidget"):AddComponent("UIBetterGrid")
    for _ = 1, 10 do
        local object, widget = t.control(top, "row", 0, 0)
        widget.pivot = pivot
        strip:AddChild(object.transform, true)
    end
    return strip
end

local function case(name, run)
    print(name)
    setUp()
    run()
    units.logged()
    if not top.isnil then top:Destroy() end
    driver.wait(4)
end

for where, y in pairs({ ["another row"] = 600, ["the same row"] = 380 }) do
    case("a second finger on " .. where .. " neither moves nor ends the drag", function()
        t.press(300, 360)
        t.move(300, 400)
        t.press(300, y + 40, 2)
        t.move(300, 420)
        near(scrolled(), 60)
        t.move(300, y, 2)
        t.release(300, y, 2)
        t.move(300, 440)
        near(scrolled(), 80)
        t.release(300, 440)
    end)
end

case("the held row goes: the view springs back and takes the next drag", function()
    t.press(300, 600)
    t.move(300, 400)
    list.itemCount = 0
    list:Resize()
    list.itemCount = 10
    list:Resize()
    t.release(300, 400)
    driver.wait(10)
    near(scrolled(), 0)
    t.press(300, 400)
    t.move(300, 450)
    t.release(300, 450)
    near(scrolled(), 50)
end)

case("closed while it is held past an end, it opens inside its window", function()
    t.press(300, 600)
    t.move(300, 400)
    top:SetActive(false)
    t.release(300, 400)
    top:SetActive(true)
    driver.wait(10)
    near(scrolled(), 0)
end)

case("destroyed while it is held past an end", function()
    local springs = driver.objects("SpringPanel")
    t.press(300, 600)
    t.move(300, 400)
    top:Destroy()
    t.release(300, 400)
    assert(driver.objects("SpringPanel") == springs)
end)

case("a hidden view is measured as it will show", function()
    top:SetActive(false)
    view:SetDragAmount(0, 1, false)
    near(scrolled(), 700)
end)

case("a script's jump under the finger is no speed", function()
    view.momentumAmount = 1
    list.transform.localPosition = v(-50, 150.1, 0)   -- its end is never hit exactly
    t.press(300, 600)
    t.move(300, 590)
    view:SetDragAmount(0, 1, false)
    t.move(300, 610)
    t.release(300, 610)
    driver.wait(20)
    assert(scrolled() > 10 and scrolled() < 100, scrolled())
end)

case("a spring ends the glide", function()
    view.momentumAmount = 1
    t.press(300, 400)
    t.move(300, 600)
    t.release(300, 600)
    SpringPanel.Begin(window, v(300, 600, 0), 100)
    driver.wait(20)
    near(scrolled(), 100)
end)

case("a spring arrives where its steps are smaller than a float's", function()
    window.localPosition = v(300, 1e6, 0)
    local spring = SpringPanel.Begin(window, v(300, 1e6 + 2, 0), 1)
    driver.wait(60)
    assert(not spring.enabled and window.localPosition.y == 1e6 + 2)
end)

case("a bar that comes after the start shows and moves the view", function()
    local bar = t.widget(top, "bar", 450, 500, 20, 300):AddComponent("UIScrollBar")
    view.verticalScrollBar = bar
    driver.wait()
    near(bar.barSize * 100, 30)
    bar.value = 1
    near(scrolled(), 700)
end)

case("the copy of a list that has switched itself off can be laid out", function()
    list.itemCount = 0
    list:Resize()
    local copy = UITools.AddChild(window, list.gameObject):GetComponent("UIList")
    copy.itemCount = 2
    copy:Resize()
    driver.wait()
    near(copy.children[2].localPosition.y, -150)
end)

case("rows that are culled from now on still count as content", function()
    newStrip(1).cullContent = true
    view:SetDragAmount(0, 0.1, false)
    view:SetDragAmount(0, 1, false)
    near(scrolled(), 750)
end)

case("a row that reaches into the window is shown, whatever its pivot", function()
    local strip = newStrip(4)
    strip.cullContent = true
    strip:Reposition()
    view:SetDragDistance(0, 10, false)
    assert(strip:GetChild(3).gameObject.activeSelf and not strip:GetChild(4).gameObject.activeSelf)
end)

case("a panel that doesn't clip stands for a screen around its own origin", function()
    local cover, widget = t.widget(top, "cover", 7, 7, 10, 10, "UIWidget")
    cover:AddComponent("UIResizedSnap").container = top
    driver.wait()
    units.near(cover.localPosition, 0, 0, 0)
    assert(widget.width == 1920 and widget.height == 1080)
end)

case("a cache doesn't copy what holds its copies", function()
    local cache = top:AddComponent("UIGmoCache")
    cache.parent, cache.prefab = list.gameObject, window
    units.raises("UIGmoCache.parent", function() cache.count = 3 end)
end)

case("a table follows a child whose scale is tweened", function()
    local object = t.widget(top, "table", 900, 900, 0, 0, "UIWidget")
    local first, second = t.widget(object, "first", 0, 0, 100, 40), t.widget(object, "second", 0, 0, 60, 80)
    object:AddComponent("UITable").padding = { x = 2, y = 2 }
    driver.wait()
    units.near(first.localPosition, 52, -42, 0)
    QGUITweenScale.Begin(first, 0.5, v(2, 2, 1)).updateTable = true
    driver.wait(6)
    near(second.localPosition.x, 236)
end)
