-- Markers draw gizmos, which only --gizmos paints.
--! case painted: --gizmos --set UserName=painted
--! case not painted:
local u, view = require("units"), require("flat_view")
local v = u.v
local isPainted = Scene.Find("Boot"):GetComponent("EntryPoint").UserName == "painted"

local object
local function marker(class, fields)
    if object then object:DestroyImmediate() end
    object = GameObject.New("marker")
    object.position = v(1, 5, 0)
    local component = object:AddComponent(class)
    for name, value in pairs(fields) do component[name] = value end
    return component
end
local function rgb(color) return ("%d%d%d"):format(color.r, color.g, color.b) end

-- How many lines, their colour, and both ends of the last one.
local route, white = { v(0, 0, 0), v(1, 0, 0), v(1, 0, 1) }, Color.Color(1, 1, 1, 1)
local square = { { x = 0, y = 0 }, { x = 1, y = 0 }, { x = 1, y = 1 }, { x = 0, y = 1 } }
for i, case in ipairs({
    { "GizmosCube", { m_Size = v(2, 4, 6) }, 12, "010", { 0, 7, 3 }, { 2, 7, 3 } },
    { "GizmosArea", { m_Size = v(2, 4, 6), m_Color = white }, 12, "111", { 0, 7, 3 }, { 2, 7, 3 } },
    { "GizmosArea", { m_Shape = 0, m_Radius = 2, m_Theta = 2 }, 4, "001", { 3, 5, 0 }, { 2.9203, 5, -0.5588 } },
    { "GizmosPatrol", { m_posList = route }, 0 },
    { "GizmosPatrol", { m_posList = { route[1] }, m_type = 3 }, 0 },
    { "GizmosPatrol", { m_posList = route, m_type = 2, m_Color = white }, 2, "100", { 1, 0, 0 }, { 1, 0, 1 } },
    { "GizmosPatrol", { m_posList = route, m_type = 3 }, 3, "100", { 1, 0, 1 }, { 0, 0, 0 } },
    { "SelectorGizmos", {}, 0 },
    { "SelectorGizmos", { polygon = MyPolygon.MyPolygon(square) }, 4, "010", { 0, 0, 1 }, { 0, 0, 0 } },
    { "ObstructCube", { m_Size = v(2, 4, 2) }, 0 },
}) do
    marker(case[1], case[2])
    local lines = driver.gizmos()
    assert(#lines == case[3], i)
    if #lines > 0 then
        assert(rgb(lines[#lines].color) == case[4], i)
        u.near(lines[#lines].from, unpack(case[5]))
        u.near(lines[#lines].to, unpack(case[6]))
    end
end
u.near(object:GetComponent("ObstructCube").m_Position, 1, 3, 0)
u.near(object.localScale, 2, 4, 2)

local area = marker("GizmosArea", { m_Shape = 0, m_Theta = 0 })
u.near(area:GetPosition(), 0, 0, 0)
object.eulerAngles, object.localScale = v(0, 90, 0), v(3, 3, 3)
local lines = driver.gizmos()
assert(math.abs(#lines - 62832) < 200 and math.abs(area.m_Theta - 1e-4) < 1e-9)
u.near(lines[1].from, 1, 5, -3)
u.near(area:GetPosition(), 1, 5, 0)

local selector = marker("SelectorGizmos", {})
selector:SetData(square)
for i, case in ipairs({ { 0.5, 0.5, true }, { 0.5, 1.5 }, { 0.5, 1, true }, { 0.5, 0 }, { 1.5, 0.5 }, { -1, 0.5 } }) do
    assert(selector.polygon:PointInPolygon({ x = case[1], y = case[2] }) == (case[3] or false), i)
    assert(selector.polygon:PositionInPolygon(v(case[1], 9, case[2])) == (case[3] or false), i)
end
assert(not MyPolygon.MyPolygon({}):PointInPolygon(square[1]))

assert(marker("OrganEdit", { name = "trap" }).name == "trap" and object.name == "marker")
assert(object:Instantiate():GetComponent("OrganEdit").name == "trap")

-- A box behind a wall: the line of its right side runs through the middles of pixels.
local wall = GameObject.CreatePrimitive(Primitive.Cube)
wall.position, wall.localScale = v(0, 0, -5), v(9, 9, 1)
require("paint")(wall, "Unlit", 0, 0, 1)
marker("GizmosCube", { m_Size = v(2.01, 2, 2) })
object.position = v(0, 0, 0)
driver.wait()
view.shows(1, 0, isPainted and { 0, 255, 0 } or { 0, 0, 255 })
view.shows(0.95, 0, { 0, 0, 255 })
object:SetActive(false)
driver.wait()
view.shows(1, 0, { 0, 0, 255 })
u.logged()
