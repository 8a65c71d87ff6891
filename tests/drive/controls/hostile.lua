-- Random touches, keys, settings and changes of the hierarchy on a panel with every control, also from inside its
-- events: whatever is refused, the client goes on, and no rectangle leaves the numbers.
local fuzz = require("fuzz")
local template = GameUtil.SyncLoad("ui/settings.prefab.z3kext")
driver.resize(1280, 720)

local function pick(list) return list[fuzz.random(#list)] end
local function words(text)
    local list = {}
    for word in text:gmatch("%S+") do list[#list + 1] = word end
    return list
end

local classes = words([[RectTransform Canvas CanvasScaler CanvasGroup RectMask GraphicRaycaster EventSystem Image RawImage
    Text Button Toggle Slider ScrollBar ScrollView InputField Dropdown HorizontalLayoutGroup VerticalLayoutGroup
    GridLayoutGroup ContentSizeFitter LayoutElement AutoSize ToggleExt ToggleGroupExt DropdownExt ButtonEx
    LinearLayoutGroup Empty4Raycast MeshImage AdvanceImage PolygonImage RadarChart]])
local settings = words([[enabled anchorMin anchorMax pivot sizeDelta anchoredPosition offsetMin overrideSorting
    sortingOrder pixelPerfect referenceResolution alpha type fillMethod fillOrigin fillAmount text fontSize fontStyle
    lineSpacing alignment bestFit minSize maxSize interactable isOn value minValue maxValue size direction
    normalizedPosition elasticity movementType options spacing cellSize constraintCount startAxis controlWidth
    controlHeight horizontalFit verticalFit preferredWidth flexibleHeight is_set_size offset_height sides rotation]])
local links = words([[graphic targetGraphic handle fill content viewport verticalBar label caption template itemText group
    openMark parentAutoSize layoutGrop]])
local methods = words("Show Hide Focus Select SetNativeSize RebuildNow UpdateSize SetAllTogglesOff DestroyImmediate")
local events = words("onClick onValueChanged onEndEdit onShowDropList onDown onUp onEnter onExit")
local numbers = { 0, 1, 2, 3, -1, 0.5, 40, 300, 1e9, -1e9, 1e38, 1 / 0, 0 / 0 }
local keys = words("Return Escape Up Down Left Right Backspace")

local function anyValue()
    return pick({ pick(numbers), pick(numbers), { x = pick(numbers), y = pick(numbers) }, fuzz.random(2) == 1,
        fuzz.damaged("<b>英雄</b> <size=30>hero</size>\n"), { "a", "b", "c" } })
end

local objects, components
local function collect(object)
    objects[#objects + 1] = object
    for _, class in ipairs(classes) do components[#components + 1] = object:GetComponent(class) end
    for i = 0, object.transform.childCount - 1 do collect(object.transform:GetChild(i).gameObject) end
end

local function onSome(names, act)
    local component = pick(components)
    for _ = 1, 10 do pcall(act, component, pick(names)) end
end
local changes = {
    function() onSome(settings, function(component, name) component[name] = anyValue() end) end,
    function() onSome(links, function(component, name) component[name] = pick(components) end) end,
    function() local component = pick(components) component[pick(methods)](component) end,
    function() components[#components + 1] = pick(objects):AddComponent(pick(classes)) end,
    function() pick(objects):SetActive(fuzz.random(3) > 1) end,
    function() pick(objects).transform:SetParent(pick(objects).transform, fuzz.random(2) == 1) end,
    function() objects[fuzz.random(#objects * 4)]:DestroyImmediate() end,
    function() Canvas.ForceUpdate() end,
}
local depth = 0
local function change()
    depth = depth + 1
    if depth < 4 then pcall(pick(changes)) end
    depth = depth - 1
end

for _ = 1, fuzz.rounds(10) do
    objects, components = {}, {}
    collect(template:Instantiate())
    for _, component in ipairs(components) do
        for _, name in ipairs(events) do pcall(function() component[name]:AddListener(change) end) end
    end
    for _ = 1, 80 do
        driver.touch(fuzz.random(2), pick({ "began", "moved", "ended" }), fuzz.random(450), 300 + fuzz.random(420))
        driver.key(pick(keys), fuzz.random(2) == 1)
        driver.text(fuzz.bytes(1))
        change()
        change()
        driver.wait()
    end
    driver.pixel(0, 0)
    for _, object in ipairs(objects) do
        local isAlive, place = pcall(function() return object.transform.localPosition end)
        assert(not isAlive or (place.x == place.x and place.y == place.y), "not a number")
    end
    for _, object in ipairs(objects) do pcall(function() object:DestroyImmediate() end) end
    driver.log()
end
