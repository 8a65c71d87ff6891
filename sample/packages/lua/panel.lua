-- A panel is the template surfaces/NAME.prefab.json with the module panels/NAME.lua, which is its message table.
-- docs/interface.md tells how to make one.
local panel = {}

-- The instance that the module's functions get as `self` has the panel's `object`, and all that the module has.
-- `Created` is called first; controls that it sets send no events, and those that it adds will.
function panel.Open(name, parent)
    local module = require("panels." .. name)
    local object = panel.Template(name):InstantiateWithParent((parent or GUIRoot.GetQGUIRootObj()).transform)
    local self = setmetatable({ object = object }, { __index = module })
    if self.Created then self:Created() end
    local router = object:GetComponent("QGUIMsgHandler")
    router:SetMsgTable(module, self)
    router:Touch(object)
    return self
end

function panel.Template(name)
    return GameUtil.SyncLoad("surfaces/" .. name .. ".prefab.z3kext") or error("no template " .. name)
end

-- A component of the first object of that name, or at that path, below another.
function panel.Find(object, path, class)
    return assert(object:FindChild(path), path):GetComponent(class)
end

-- Hides the panels of both systems that are shown now. Returns the function that brings them back.
function panel.HideAll()
    local hidden = { GUIRoot.GetUIRootObj() }
    local root = GUIRoot.GetQGUIRootObj().transform
    for i = 0, root.childCount - 1 do
        local child = root:GetChild(i).gameObject
        if child.activeSelf then table.insert(hidden, child) end
    end
    for _, object in ipairs(hidden) do object:SetActive(false) end
    return function()
        for _, object in ipairs(hidden) do
            if not object.isnil then object:SetActive(true) end
        end
    end
end

-- Lays an object of the canvas over one of the toolkit. Each system fits its units to the screen in its own way; their
-- cameras show the same part of the world.
function panel.Cover(cover, object)
    local scale = GUIRoot.GetUIRootObj().transform.localScale.x / GUIRoot.GetQGUIRootObj().transform.localScale.x
    cover.transform.localScale = _Vector3Ctor_(scale, scale, 1)
    cover.position = object.position
end

-- Whether the keys belong to an input field.
function panel.IsTyping()
    if UICamera.selectedObject and UICamera.selectedObject:GetComponent("UIInput") then return true end
    local selected = EventSystem.current and EventSystem.current.selectedObject
    local field = selected and selected:GetComponent("InputField")
    return field ~= nil and field.isFocused
end

return panel
