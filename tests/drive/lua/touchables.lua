-- Toolkit widgets that take touches, and a router that notes their events. Places are pixels from the lower left of a
-- screen of 1920 x 1080; frames last 1/8 s.
local units, panels = require("units"), require("panels")
local touchables = { press = panels.press, move = panels.move, release = panels.release, tap = panels.tap,
                     type = panels.type }

local function child(parent, name, x, y)
    local object = GameObject.New(name)
    object.layer = parent.layer
    object.transform:SetParent(parent.transform, false)
    object.transform.localPosition = units.v(x, y, 0)
    return object
end

-- A panel whose origin is the screen's lower left corner, or that of its parent.
function touchables.panel(name, parent)
    local object = parent and child(parent, name, 0, 0) or child(GUIRoot.GetUIRootObj(), name, -960, -540)
    return object, object:AddComponent("UIPanel")
end

-- A white widget, or one of this class. Returns the object and the widget.
function touchables.widget(parent, name, x, y, width, height, class)
    local object = child(parent, name, x, y)
    local widget = object:AddComponent(class or "UITexture")
    widget.width, widget.height = width, height
    return object, widget
end

-- One of 100 x 100 with a collider; with a class, that component is returned in place of the widget.
function touchables.control(parent, name, x, y, class)
    local object, widget = touchables.widget(parent, name, x, y, 100, 100)
    widget:AddCollider()
    return object, class and object:AddComponent(class) or widget
end

-- Hooks the object with a new router, which notes these events as "onPress:name:true". Returns it and its table.
function touchables.route(object, ...)
    local router, messages = object:AddComponent("GUIMsgHandler"), {}
    for _, event in ipairs({ ... }) do
        messages[event] = function(_, ...)
            local words = { ... }
            for i, word in ipairs(words) do
                if type(word) == "userdata" then words[i] = "<" .. word.name .. ">" end
                if type(word) == "number" then words[i] = math.floor(word * 100 + 0.5) / 100 end
            end
            units.note(event)(unpack(words))
        end
    end
    router:SetMsgTable(messages, messages)
    router:Touch(object)
    driver.wait()
    return router, messages
end

return touchables
