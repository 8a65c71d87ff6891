-- Random fingers and hostile values on every kind of control, with handlers that destroy, hide and restart things:
-- errors are fine, but the client lives, and no place stops being a number.
local t, fuzz = require("touchables"), require("fuzz")
local pick = fuzz.pick

local members = {
    UIScrollView = "movement contentPivot momentumAmount scrollWheelFactor verticalScrollBar horizontalScrollBar "
        .. "ResetPosition SetDragAmount SetDragDistance DragToMakeVisible RestrictWithinBounds UpdateScrollbars",
    UIScrollDragArea = "scrollView",
    SpringPanel = "target strength",
    UIPanel = "clipping clipRegion clipOffset clipSoftness ConstrainTargetToBounds SetAnchor",
    UITable = "columns padding direction keepWithinPanel Reposition",
    UIList = "columns padding template itemCount keepWithinPanel Resize Reposition DragToMakeVisible",
    UIBetterGrid = "cullContent AddChild InsertChild Remove RemoveAt RemoveAll Reposition AutoScrollDown DragToMakeVisible",
    UIResizedSnap = "container runOnlyOnce Reposition",
    UIScaledSnap = "container runOnlyOnce Reposition",
    UIBoundsAnchor = "container runOnlyOnce side boundsPivot pixelOffset relativeOffset",
    UIGmoCache = "parent prefab count GetByIndex",
    UIScrollBar = "value MinValue MaxValue barSize foregroundWidget thumb fillDirection AutoProgress",
    UIToggleEx = "value group activeSprite optionCanBeNone",
    UIPopupList = "items selectIndex value Show Close",
    UIInput = "value label isSelected Submit",
    UIButton = "isEnabled duration tweenTarget",
    UIJoystick = "handle dir radius fadeOutDelay ResetJoystick UpdateJoyStickPos",
    UIPlayTween = "tweenTarget Play",
    TweenPosition = "from to duration delay style progressPerSecond Play Sample",
    QGUITweenScale = "to duration updateTable CustomBegin",
    UILabel = "text fontSize overflowMethod pivot width spacingX SetRect SetAnchor MakePixelPerfect",
    HUDText2 = "Add Clear",
}
local classes = {}
for class, text in pairs(members) do
    classes[#classes + 1], members[class] = class, { "enabled" }
    for name in text:gmatch("%S+") do table.insert(members[class], name) end
end
table.sort(classes)

local objects, parts
local function number() return pick({ 0, 1, 2, 3, -1, 0.5, 9, -300, 3e38, -3e38, 1 / 0, 0 / 0 }) end
local kinds = {
    number,
    number,
    function() return fuzz.random(2) == 1 end,
    function() return { x = number(), y = number(), z = number(), w = number() } end,
    function() return pick(objects) end,
    function() return pick(objects).transform end,
    function() return pick(parts).component end,
    function() return pick({ "", "text", { "a", "b" } }) end,
}
local function value() return pick(kinds)() end

local function useMember()
    local part = pick(parts)
    local component, name = part.component, pick(members[part.class])
    for _ = 1, 12 do   -- until the kinds fit
        local isMethod = type(component[name]) == "function"
        local use = isMethod and component[name] or function(_, first) component[name] = first end
        if pcall(function() use(component, value(), value(), value(), value(), value()) end) then return end
    end
end
local function meddle()
    local object, deed = pick(objects), fuzz.random(30)
    if deed == 1 then
        object:Destroy()
    elseif deed <= 3 then
        object:SetActive(not object.activeSelf)
    elseif deed == 4 then
        object.transform:SetParent(pick(objects).transform, false)
    else
        useMember()
    end
end

for _ = 1, fuzz.rounds(30) do
    local top = t.panel("top")
    objects, parts = {}, {}
    for i = 1, 12 do
        local parent = i > 2 and pick(objects)
        objects[i] = t.control(parent or top, "o" .. i, parent and fuzz.random(80) - 40 or 500, parent and 30 or 500)
        for _ = 1, 3 do
            local class = pick(classes)
            parts[#parts + 1] = { class = class, component = objects[i]:AddComponent(class) }
        end
    end
    local _, messages = t.route(top)
    local budget = 0
    setmetatable(messages, { __index = function()
        budget = budget - 1
        return budget > 0 and function() pcall(meddle) end or nil
    end })
    OnJoystickPress = function() return messages.any and pcall(meddle) end
    for _ = 1, 40 do
        budget = 20
        for _ = 1, 8 do pcall(meddle) end
        t[pick({ "press", "move", "move", "release" })](420 + fuzz.random(160), 450 + fuzz.random(200), fuzz.random(2))
        for _, object in ipairs(objects) do
            local p = not object.isnil and object.localPosition
            assert(not p or (p.x - p.x == 0 and p.y - p.y == 0 and p.z - p.z == 0), p and object.name .. " has no place")
        end
    end
    budget = 0
    for _, object in ipairs(objects) do
        if not object.isnil then object:Destroy() end
    end
    top:Destroy()
    driver.log()
end
