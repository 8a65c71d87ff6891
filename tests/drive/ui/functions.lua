-- The functions of GameUtil for controls and hierarchies.
local units, panels = require("units"), require("panels")
local heard, note, raises = units.heard, units.note, units.raises
local panel = panels.panel("Top")

local left = panels.panel("left", panel)
local deep = panels.panel("Deep_Icon", left)
local icon, image = panels.box(panel, "right_icon", 100, 100, 100, 100, "Image")
assert(GameUtil.FindChildBFS(panel, "top", true) == panel)
assert(select("#", GameUtil.FindChildBFS(panel, "top", false)) == 0)
assert(GameUtil.FindChildBFSByPostfix(panel, "_ICON", true) == icon, "the shallower one")
assert(GameUtil.FindChildBFSByPostfix(panel, "p_Icon", false) == deep, "below names that are too short")
raises("FindChildBFS: param 3 must be bool", GameUtil.FindChildBFSByPostfix, panel, "x")
raises("Lua traceback:", GameUtil.FindChildBFS, nil, "x", true)

left:SetActive(false)
GameUtil.SetGameObjectLayerWithItsChildren(panel, 20)
assert(panel.layer == 20 and icon.layer == 20 and left.layer == 0 and deep.layer == 0)
GameUtil.RawImageSetColor(image, 0.25, 0.5, 0.75, 1)
assert(image.color.r == 0.25 and image.color.b == 0.75)
assert(GameUtil.GetIsOverUI(image.rectTransform, 148, 52) and not GameUtil.GetIsOverUI(image.rectTransform, 152, 52))
assert(GameUtil.MediaPlayerPlay("film") == false)
raises("Lua traceback:", GameUtil.FontRequestCharactersInTexture, nil, "abc", 20, 0)
GameUtil.FontRequestCharactersInTexture(select(2, panels.panel("label", panel, "Text")).font, "abc你好", 20, 3)

local _, dropdown = panels.control(panel, "quality", 300, 100, "Dropdown")
GameUtil.SetDropdownOptions(dropdown, { "low", 2 })
raises("Lua traceback:", GameUtil.SetDropdownOptions, dropdown, { "high", true })
raises("SetDropdownOptions: param 2 must be table", GameUtil.SetDropdownOptions, dropdown)
assert(table.concat(dropdown.options, ",") == "low,2")

-- A released scroll callback stays silent, also when another function has got its place in the registry.
local _, view = panels.scrollView(panel, "list", 500, 500)
local function scrollTo(y)
    view.normalizedPosition = { x = 0, y = y }
    driver.wait(2)
end
driver.wait()
raises("LuaOnScrolling: second param must be function", GameUtil.OnScrolling, view)
local number = GameUtil.OnScrolling(view, function(position) note("scroll")(position.y) end)
scrollTo(0.5)
GameUtil.UnRefLuaCallback(number)
panel:AddOzmicEventListener(dropdown.onValueChanged, note("chosen"))
GameUtil.UnRefLuaCallback(number)
scrollTo(0.25)
dropdown.value = 1
heard("scroll:0.5 chosen:1")

-- Releasing one after its view has gone, or once more, does nothing to the callbacks that came later.
local closed, closedView = panels.scrollView(panel, "closed", 800, 500)
local late = GameUtil.OnScrolling(closedView, print)
closed:DestroyImmediate()
driver.wait()
collectgarbage()
local new = GameUtil.OnScrolling(view, note("new"))
local heardNew = 0
GameUtil.UnRefLuaCallback(new)
GameUtil.OnScrolling(view, function() heardNew = heardNew + 1 end)
for _, stale in ipairs({ number, late, new, 0, -1 }) do GameUtil.UnRefLuaCallback(stale) end
scrollTo(0.75)
assert(heardNew == 1)
heard("")
units.logged()
GameUtil.OnScrolling(view, function() error("torn") end)
scrollTo(0)
units.logged("torn")
