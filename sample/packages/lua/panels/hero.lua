-- The hero as a model that a drag turns, the attributes as a radar chart, and the name to edit.
local Figure = require("figure")
local hero = require("hero")
local panel = require("panel")

local Hero = {}

function Hero:Created()
    self.field = panel.Find(self.object, "name field", "InputField")
    self.field.text = hero.name
    local parts = {}
    for i, attribute in ipairs(hero.attributes) do
        local name, value = unpack(attribute)
        panel.Find(self.object, "value " .. i, "Text").text = ("%s\n<color=#ffde8f>%d</color>"):format(name, value)
        -- The labels go round clockwise from the top, the chart's corners the other way.
        parts[(1 - i) % #hero.attributes + 1] = value / 100
    end
    panel.Find(self.object, "chart", "RadarChart"):DrawPolygon(table.concat(parts, ","))
    Figure.Load(function()
        self.figure = Figure.New("hero's likeness", "red")
        self.figure.object.eulerAngles = _Vector3Ctor_(0, 0, 0)
        panel.Find(self.object, "figure", "QGUIModel").model = self.figure.object.transform
    end)
end

function Hero:onEditEnd(_, text)
    hero.name = text:match("%S.*") or hero.name
    self.field.text = hero.name
end

return Hero
