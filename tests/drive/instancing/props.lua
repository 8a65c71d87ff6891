-- Props that are drawn together: one that has grown since its creation.
local u, view, paint = require("units"), require("flat_view"), require("paint")
local v, red = u.v, { 255, 0, 0 }
local function rock(parent, x)
    local made = GameObject.CreatePrimitive(3)
    paint(made, "Unlit", 1, 0, 0)
    made.parent, made.position = parent, v(x, 0, 0)
    return made
end

-- Grown from nothing to 6 units, in part with its parent. Only its edge is in the picture.
local root = GameObject.New("root")
local boulder = rock(root, 0)
boulder.localScale = v(0, 0, 0)
boulder:AddComponent("NormalInstancing")
boulder.localScale, root.localScale = v(2, 2, 2), v(3, 3, 3)
boulder.position = v(6.5, 0, 0)
driver.wait(3)
view.shows(3.95, 0, red)
u.logged()
