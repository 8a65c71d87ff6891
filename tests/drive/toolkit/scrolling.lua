-- Scroll views, their spring, the two lists, and the snaps.
local t, units = require("touchables"), require("units")
local v = units.v
local function near(a, b, what) assert(math.abs(a - b) < 0.6, ("%s: %g expected, found %g"):format(what or "value", b, a)) end
local top = t.panel("top")

-- A window of 200 x 300 around (x, 500), which scrolls up and down.
local function newView(x)
    local object, panel = t.panel("view", top)
    object.localPosition = v(x, 500, 0)
    panel.clipping, panel.clipRegion = 2, { x = 0, y = 0, z = 200, w = 300 }
    local view = object:AddComponent("UIScrollView")
    view.movement, view.momentumAmount = 1, 0
    return object, view, panel
end
local function scrolled(object) return object.localPosition.y - 500 end

-- A list of 20 rows of 100, from the window's top.
local window, view, panel = newView(300)
local listObject = t.widget(window, "list", -50, 150, 0, 0, "UIWidget")
t.widget(listObject, "old", 0, 0, 10, 10)
local row = t.control(listObject, "Row", 0, 0, "UIScrollDragArea")
t.widget(row, "icon", 0, 0, 20, 20)
local list = listObject:AddComponent("UIList")
list.template, list.columns, list.itemCount = row, 1, 20
local _, bar = t.widget(top, "bar", 450, 500, 20, 300)
bar = bar.gameObject:AddComponent("UIScrollBar")
view.verticalScrollBar = bar
window:AddComponent("SpringPanel").enabled = false
local reports = {}
local _, messages = t.route(top)
function messages:onSpringFinish(name, object, type, position) reports[#reports + 1] = name .. object.name .. type end
assert(#list.children == 20 and list.children[20].name == "item_20" and listObject:FindChild("_hidden") and not list.enabled)
near(list.children[3].localPosition.y, -250)

local function drag(from, to)
    t.press(300, from)
    t.move(300, (from + to) / 2)
    t.move(300, to)
    t.release(300, to)
end
drag(400, 640)
near(scrolled(window), 240, "dragged")
near(panel.clipOffset.y, -240, "the window stays")
near(bar.value * 1700, 240, "bar")
near(bar.barSize * 100, 15)

view:ResetPosition()
drag(600, 400)
assert(scrolled(window) < 0)
driver.wait(10)
near(scrolled(window), 0, "sprung back")
assert(table.concat(reports):gsub("viewview", ""):find("^01+2$"), table.concat(reports))

view.momentumAmount = 1
drag(400, 600)
driver.wait(20)
assert(scrolled(window) > 300 and scrolled(window) < 600, "it glides on")
view.momentumAmount = 0

bar.value = 1
near(scrolled(window), 1700, "by the bar")
driver.mouse(0, false, 300, 500)
driver.wheel(2)
driver.wait()
near(scrolled(window), 1580, "by the wheel")
near(view:CalcPosByDragDistance(0, 170).y, 670)
list:DragToMakeVisible(4, 100)
driver.wait(3)
near(scrolled(window), 400, "row 5 at the top")

-- Copies stay; a negative count takes only them.
local second = list.children[2]
list.itemCount, list.columns, list.padding, list.direction, list.renameControl = 2, 2, { x = 2, y = 2 }, 1, true
list:Resize()
list.itemCount, list.repositionNow = 3, true
driver.wait()
assert(list.children[2] == second and list.children[3]:FindChild("icon_3") and list.children[3].name == "Row_3")
near(second.localPosition.x, 156)
near(list.children[3].localPosition.y, 156)
list.itemCount = -5
list:Reposition()
assert(#list.children == 0 and listObject.childCount == 2)

-- A strip culls rows that are out of view, wherever it is scrolled to.
local stripWindow, stripView = newView(700)
local strip = t.widget(stripWindow, "strip", 0, 150, 0, 0, "UIWidget"):AddComponent("UIBetterGrid")
strip.cullContent = true
local function newRow()
    local object, widget = t.control(top, "row", 0, 0)
    widget.pivot = 1
    return object.transform
end
for _ = 1, 12 do strip:AddChild(newRow(), true) end
local function shown()
    local text = ""
    for i, each in ipairs(strip:GetChildList()) do text = text .. (each.gameObject.activeSelf and "x" or ".") end
    return text
end
assert(shown() == "xxxx........", shown())
strip:AutoScrollDown()
driver.wait(2)
near(scrolled(stripWindow), 900, "at the bottom")
assert(shown():find("^%.+xxxx?$"), shown())
strip:InsertChild(newRow(), 2)
near(strip:GetChild(2).localPosition.y, 100)
local first = strip:GetChild(0)
strip:RemoveAt(0)
near(strip:GetChild(1).localPosition.y, -100)
assert(not pcall(strip.AddChild, strip, GameObject.New("bare").transform, true) and not pcall(strip.InsertChild, strip, newRow(), 99))
driver.wait()
assert(first.isnil and strip:GetChildListCount() == 12)

-- Snaps and the anchor follow the screen.
local scaled = t.widget(top, "scaled", 0, 0, 100, 50)
scaled:AddComponent("UIScaledSnap").container = stripWindow
local cover, coverWidget = t.widget(top, "cover", 0, 0, 10, 10, "UIWidget")
cover:AddComponent("UIResizedSnap").container = top
local corner = t.widget(top, "corner", 0, 0, 200, 100)
local anchor = corner:AddComponent("UIBoundsAnchor")
anchor.side, anchor.boundsPivot, anchor.pixelOffset = 4, 2, { x = -10, y = -10 }
driver.wait()
assert(scaled.localScale.x == 2 and scaled.localScale.y == 6 and coverWidget.width == 1920 and not anchor.enabled)
near(scaled.localPosition.y, 500)
driver.resize(1200, 540)
driver.wait(2)
assert(coverWidget.width == 2400 and driver.pixel(1188, 528) == 255 and driver.pixel(1192, 528) == 0 and driver.pixel(1088, 528) == 0)

local cache = top:AddComponent("UIGmoCache")
cache.parent, cache.prefab = listObject, row
cache.count = 5
cache.count = 2
assert(listObject.childCount == 7 and cache:GetByIndex(1).activeSelf and not cache:GetByIndex(3))
