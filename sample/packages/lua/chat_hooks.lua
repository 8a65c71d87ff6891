-- What the chat's items mean. A player types "[item 1]" for a link to an item, and "[fire]" for a flame.
local hooks = {}

local items = {
    ["1"] = { name = "Ember Blade", about = "A sword that never cools. Attack +12." },
    ["2"] = { name = "Valley Map", about = "It shows every bridge but one." },
}
local entities = { [" "] = "&nbsp;", ["<"] = "&lt;", [">"] = "&gt;", ["&"] = "&amp;", ['"'] = "&quot;" }

-- An item is sent as it was typed, with its number as data, and shown as a text item.
function hooks:ChatItemFormatter(whole, kind, id, _, isInput)
    if kind == "fire" then return isInput and whole or "{picture:flame:}", nil, true end
    if kind ~= "item" or not items[id] then return nil, nil, false end
    if isInput then return whole, Octets.fromString(id .. ";"), true end
    return ("{item:%s:%s}"):format(id, items[id].name), nil, true
end

function hooks:S2CItem_ParseData(data)
    local ids = {}
    for id in data:getBytes():gmatch("[^;]+") do table.insert(ids, id) end
    return ids
end

-- Anybody can type a text item, so only what is known here gets into a tag.
function hooks:FormatHtmlText(kind, param, text)
    if kind == "picture" and param == "flame" then return '<img src="surfaces/chat.uiatlas.z3kext:flame" fps=8>' end
    if kind ~= "item" or not items[param] then return (text:gsub(".", entities)) end
    return ('<a href="%s" id="item link"><font color=#ffb347><u>%s</u></font></a>'):format(param, items[param].name)
end

function hooks:HtmlEscape(unit)
    return entities[unit] or unit
end

function hooks:OnClickHTML(_, id)
    if items[id] then self.Show(("[ffb347]%s:[-] %s"):format(items[id].name, items[id].about)) end
end

return hooks
