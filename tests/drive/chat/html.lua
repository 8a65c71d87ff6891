-- KGUIHTML on a black screen, where a unit is a pixel and the text begins at 100, 1000: its pictures, links and objects.
local panels, units = require("panels"), require("units")
driver.step(1 / 60)
local backdrop = GameObject.New("backdrop"):AddComponent("Camera")
backdrop.clear, backdrop.layerMask = 2, 0

local object = GameObject.New("text")
object.layer = GUIRoot.GetUIRootObj().layer
object.transform:SetParent(GUIRoot.GetUIRootObj().transform, false)
object.transform.localPosition = _Vector3Ctor_(-860, 460, 0)
local html = object:AddComponent("KGUIHTML")
html.defaultFont, html.maxLineWidth = GameObject.New("font"):AddComponent("Text").font, 200
local lamp = '<img src="chat/pictures.uiatlas.z3kext:lamp'

local function show(text)
    html.html = "<font size=40>" .. text
    driver.wait(2)
end
-- How many pixels of each pure colour lie in a box, given from the text's upper left corner.
local function count(left, top, width, height)
    local found = { red = 0, green = 0, blue = 0, white = 0, hover = 0 }
    local names = { ["255 0 0"] = "red", ["0 255 0"] = "green", ["0 0 255"] = "blue", ["255 255 255"] = "white",
        ["255 68 68"] = "hover" }
    for y = top, top + height - 1 do
        for x = left, left + width - 1 do
            local name = names[("%d %d %d"):format(driver.pixel(100 + x, 999 - y))]
            if name then found[name] = found[name] + 1 end
        end
    end
    return found
end
local function colors(text)
    show(text)
    return count(-4, -4, html.width + 8, html.height + 8)
end

-- Looks.
local plain = colors("国H")
local plainWidth, lineHeight = html.width, html.height
assert(plain.white > 300 and plain.red == 0)
assert(colors("<font color=red>国H").red == plain.white)
assert(colors("<b>国H").white > plain.white and html.width > plainWidth)
assert(colors("<u>国H").white >= plain.white + plainWidth * 0.9, "underline")
assert(colors("<font color=lime><s>&nbsp;&nbsp;").green >= html.width - 1, "strike")
local shadow = colors("<effect name=shadow amount=3 color=blue>国H").blue
assert(shadow > 100 and colors("<effect amount=3 color=blue>国H").blue > shadow)
assert(colors(lamp .. '1">').blue == 24 * 20)
assert(colors(lamp .. '" fps=4>').green == 24 * 20)
driver.wait(20)
assert(count(0, 0, 24, 20).blue == 24 * 20, "the next frame")

for overflow = 0, 3 do
    html.labelOverflow = overflow
    show("<font size=" .. 21 + overflow .. " spacing-x=2>AV\\[u]g")
    local printed = object:FindChild("label"):GetComponent("UILabel").printedSize
    assert(printed.x == html.width and printed.y == html.height, "as measured, with overflow " .. overflow)
end
html.labelOverflow = 0

-- Links: the first line has room for one of its ideographs.
local clicks = {}
ECChatUtility.SetMsgTable({ OnClickHTML = function(_, link, param) table.insert(clicks, link.name .. " " .. param) end }, {})
local function tapped(x, y)
    clicks = {}
    panels.tap(100 + x, 1000 - y)
    return table.concat(clicks, ";")
end
show('国国国<a href="item#7" id=n>国国国</a><a href=pic>' .. lamp .. '1"></a><gameobj id=g boxcollider=true '
    .. 'command=OnClick width=30 height=30>')
assert(tapped(140, 30) == "n item" and tapped(20, lineHeight + 30) == "n item")
assert(tapped(92, 2 * lineHeight - 10) == "image pic")
assert(tapped(60, 30) == "" and tapped(92, lineHeight + 5) == "" and tapped(120, 2 * lineHeight - 10) == "")
object:FindChild("image"):AddComponent("ECTextItemComponent").param = "own"
assert(tapped(92, 2 * lineHeight - 10) == "image pic;image own")
driver.mouse(0, false, 240, 970)
driver.wait(3)
assert(count(120, 0, 80, lineHeight).hover > 100 and count(0, lineHeight, 40, lineHeight).hover > 100)
assert(count(0, 0, 120, lineHeight).hover == 0)
driver.mouse(0, false, 0, 0)

-- An object stays while its id does; nothing else piles up, not even under its name.
local kept = object:FindChild("g")
local function objectsAfter(changes)
    for i = 1, changes do html:ForceHtmlText("<gameobj id=g><gameobj><a href=x id=g><s>" .. i % 10 .. lamp .. '1">') end
    driver.wait(2)
    return driver.objects("GameObject")
end
assert(objectsAfter(10) == objectsAfter(1000) and not kept.isnil)
local label = object:FindChild("fill")
html.html = html.html
driver.wait(2)
assert(not label.isnil, "the same text isn't drawn again")
html.forceUpdateNow = true
driver.wait(2)
assert(label.isnil)
local copy = object:Instantiate()
driver.wait(2)
assert(copy:GetComponent("KGUIHTML").height == html.height and copy.transform.childCount == object.transform.childCount)
copy:Destroy()
show("")
assert(kept.isnil)

-- All labels of a link light up together, and each has its own colour back.
show("<a href=x><font color=red>国</font><font color=lime>国")
local function link() return count(0, 0, 80, lineHeight) end
local red, green = link().red, link().green
for _, isPressed in ipairs({ false, true }) do
    driver.mouse(0, isPressed, 120, 970)
    driver.wait(3)
    assert(red > 100 and green > 100 and link().red + link().green == 0)
    driver.mouse(0, false, 0, 0)
    driver.wait(3)
    assert(link().red == red and link().green == green)
end

-- The labels of a link share one list: with one each, a long link would take seconds and gigabytes.
show("<a href=x>a<br>b<br>c")
local first, third = object.transform:GetChild(0):GetComponent("UIButtonColorExt"), object.transform:GetChild(2)
third.gameObject:DestroyImmediate()
first:OnHover(false)
assert(#object.transform:GetChild(1):GetComponent("UIButtonColorExt").tweenTargets == 2)

GameUtil.UnloadUnusedAssets()
driver.wait(5)
local again = colors("国H" .. lamp .. '1">')
assert(again.white == plain.white and again.blue == 24 * 20)
units.logged()

-- What is missing or absurd is told, and the rest is shown.
assert(colors('<font face=none>国H</font><img src="none:x"><img src=nocolon>').white == plain.white)
local logged = {}
for _, line in ipairs(driver.log()) do logged[line.text] = true end
assert(logged["could't load resource none"] and logged["Could not load font: none"])
assert(logged["[WARN]Could not load html image atlas from none:x"])
show('a<font size=0>b<font size=-5 spacing-x=-2000000000>c<font size=2000000000><s><u>d\255<img src="#TIME">')
assert(count(0, 0, 30, lineHeight).white > 50 and object:FindChild("time"):GetComponent("UILabel").text:find("^%d%d:"))
