-- Which of several colliders takes a touch.
local units, ui = require("units"), require("touchables")
local top = ui.panel("top")
local lower, lowerPanel = ui.panel("lower", top)
local upper, upperPanel = ui.panel("upper", top)
lowerPanel.depth, upperPanel.depth = 1, 2
local _, deep = ui.control(lower, "deep", 100, 100)
local _, high = ui.control(lower, "high", 100, 100)
local _, row = ui.control(upper, "row", 100, 100)
deep.depth, high.depth = 1, 5
local router = ui.route(top, "onClick")
local function takes(name, x, y)
    driver.wait(3)
    ui.tap(x or 100, y or 100)
    units.heard(name and "onClick:" .. name or "")
end

takes("row")
takes("row", 149, 149)
takes(nil, 151, 100)

-- The clipped part of a row takes none.
upperPanel.clipping, upperPanel.clipRegion = 2, { x = 0, y = 100, z = 200, w = 200 }
takes("row", 95)
takes("high", 105)
upperPanel.clipping, upperPanel.alpha = 0, 0
takes("high")
upperPanel.alpha, row.enabled = 1, false
takes("high")
high.alpha = 0
takes("deep")
high.alpha = 1

-- A box without a widget lies on top, or where its highest widget does.
local bare, bareWidget = ui.control(lower, "bare", 100, 100)
bareWidget:Destroy()
router:Touch(top)
takes("bare")
local _, inside = ui.widget(bare, "inside", 0, 0, 10, 10)
inside.depth = 3
takes("high")
inside.depth = 6
takes("bare")

-- More boxes at one place than any first buffer holds.
for i = 1, 100 do select(2, ui.control(lower, "pile" .. i, 500, 500)).depth = i * 37 % 101 end
router:Touch(top)
takes("pile30", 500, 500)
units.logged()
