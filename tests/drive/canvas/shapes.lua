-- The images that are no plain rectangles, out of a template: what they show, and where they are hit. Each is 160 wide.
driver.log()
driver.resize(1000, 200)
local panel = GameUtil.SyncLoad("ui/shapes.prefab.z3kext"):Instantiate()
driver.wait()

local middles = { strips = 100, outline = 300, triangle = 500, sweep = 700, chart = 900 }
-- The object; x and y from its middle; the colour there; whether a pointer hits it.
local cases = {
    { "strips", -76, -76, "255 0 0", true },
    { "strips", -76, -68, "0 255 0", true },   -- tiles of 16
    { "strips", -76, -60, "0 100 0", true },
    { "strips", -76, -52, "0 255 0", true },
    { "strips", -20, -76, "0 255 0", true },   -- stretched
    { "strips", 20, -76, "0 100 0", true },
    { "strips", 0, 0, "0 0 0", true },
    { "strips", 76, 76, "0 0 0", true },   -- the corner between two hidden sides
    { "outline", 50, 0, "255 255 0", true },
    { "outline", 60, 60, "0 0 0", true },   -- cut off, but opaque in the texture
    { "outline", 0, 0, "0 0 0", false },
    { "triangle", -68, -68, "0 0 255", true },
    { "triangle", -76, 76, "255 0 0", false },
    { "sweep", 50, 50, "255 255 0", true },
    { "sweep", -50, 50, "0 0 0", true },
    { "chart", 0, 70, "255 255 255", true },
    { "chart", 0, -50, "0 0 0", true },
}
for _, case in ipairs(cases) do
    local x, y = middles[case[1]] + case[2], 100 + case[3]
    local where = table.concat(case, " ", 1, 3)
    local color = table.concat({ driver.pixel(x, y) }, " ", 1, 3)
    assert(color == case[4], where .. ": " .. color)
    assert((#EventSystem.current:RaycastAll({ x = x, y = y }) == 1) == case[5], where)
end

panel:FindDirect("chart"):GetComponent("RadarChart"):DrawPolygon("1, 1, 1, 0.5")
driver.wait()
assert(driver.pixel(900, 50) == 255 and driver.pixel(900, 170) == 0)
for _, line in ipairs(driver.log()) do
    assert(line.kind == "Message", line.text)
end
