-- A debug mesh: what its builders add, what the picture shows of it, and its labels.
local u, view = require("units"), require("flat_view")
local v = u.v
local red, green, blue = Color.Color(1, 0, 0, 1), Color.Color(0, 1, 0, 1), Color.Color(0, 0, 1, 1)
local function material(shader)
    local cube = GameObject.CreatePrimitive(Primitive.Cube)
    local made = require("paint")(cube, shader, 1, 1, 1)
    cube:SetActive(false)
    return made
end

local mesh = DbgRenderMesh.DbgRenderMesh()
mesh:Rebuild()
mesh:DestroyGameObject()

local four = { v(0, 0, 0), v(1, 0, 0), v(2, 0, 0), v(3, 0, 0) }
local five = { v(0, 0, 0), v(0, 1, 0), v(1, 2, 0), v(2, 1, 0), v(2, 0, 0) }
local flat = { 0, 0, 0, 0, 1, 0, 1, 1, 0 }
for i, case in ipairs({
    { 2, "AddQuad", five[1], five[2], five[4], five[5], false, red },
    { 4, "AddQuad", five[1], five[2], five[4], five[5], true, red },
    { 3, "AddConvexPolygon", five, red },
    { 0, "AddConvexPolygon", { five[1], five[2] }, red },
    { 12, "AddPath", four, 4, 1, red, green },
    { 4, "AddPath", flat, 2, 1, red, green },
    { 0, "AddPath", four, 1, 1, red, green },
    { 0, "AddPath", {}, 2, 1, red, green },
    { 0, "AddPath", { 0, 0, 0 }, 2, 1, red, green },
    { 2, "AddMesh", five, { 0, 1, 2, 2, 3, 4 }, red },
    { 1, "AddMesh", flat, { 0, 1, 2 }, red },
    { "5 points expected, found 4", "AddPath", four, 5, 1, red, green },
    { "4 points expected, found 3", "AddPath", flat, 4, 1, red, green },
    { "no vertex 5", "AddMesh", five, { 0, 1, 2, 2, 3, 5 }, red },
    { "no vertex -1", "AddMesh", flat, { 0, 1, -1 }, red },
    { "three indices", "AddMesh", five, { 0, 1, 2, 3 }, red },
}) do
    mesh:Clear()
    local function add() mesh[case[2]](mesh, unpack(case, 3)) end
    if type(case[1]) == "string" then u.raises(case[1], add) else add() end
    assert(mesh:GetTriangleCount() == (tonumber(case[1]) or 0), i)
end

-- Upper row: a quad that faces the camera, one that faces away, the same two-sided and half clear, one that runs from
-- red to blue. Lower row: a path.
local object = mesh:CreateGameObject("first", nil)
assert(mesh:CreateGameObject("drawn", material("Custom/SFX/AlphaBlend")) == object and object.name == "drawn")
local function quad(left, right, ...) mesh:AddQuad(v(left, 0, 0), v(left, 1, 0), v(right, 1, 0), v(right, 0, 0), ...) end
quad(-3, -2, false, green)
quad(-1, -2, false, green)
quad(0, -1, true, Color.Color(0, 1, 0, 0.5))
mesh:AddVerticalQuad(v(1, 0, 0), v(3, 0, 0), 1, red, blue)
mesh:AddPath({ 0, -2, 0, 1, -2, 0, 2, -2, 0, 3, -2, 0 }, 4, 1, red, blue)
mesh:Rebuild()
driver.wait()
for _, pixel in ipairs({
    { -2.5, 0.5, { 0, 255, 0 } }, { -1.5, 0.5, view.black }, { -0.5, 0.5, { 0, 128, 0 } }, { 1.5, 0.5, { 191, 0, 64 } },
    { 0.5, -1.5, { 255, 0, 0 } }, { 1.5, -1.5, { 0, 0, 255 } }, { 2.5, -1.5, { 255, 0, 0 } }, { 2.5, -0.5, view.black },
}) do view.shows(unpack(pixel)) end

mesh:CreateGameObject("drawn", material("Sprites/Default"))
driver.wait()
view.shows(-1.5, 0.5, { 0, 255, 0 })

u.near(mesh:GetBoundingBoxCenter(0, 2), -2.5, 0.5, 0)
u.near(mesh:GetBoundingBoxTop(2, 4), -1.5, 1, 0)
u.raises("no triangles", mesh.GetBoundingBoxCenter, mesh, 0, 1000)

mesh:LabelCenter("no template")
u.logged("Error")
local labels, template = GameObject.New("labels"), GameObject.New("label")
template.transform:SetParent(labels.transform, false)
template:SetActive(false)
mesh:SetLabelTemplate(template:AddComponent("Text"))
mesh:LabelCenter("middle")
mesh:AddTriangle(v(0, 4, 0), v(0, 4, 0), v(0, 4, 0))
mesh:LabelBoundingBoxTop("top")
local texts = labels:GetComponentsInChildren("Text")
assert(#texts == 2 and texts[1].text == "middle" and texts[2].text == "top")
u.at(texts[1].transform, 0, -0.5, 0)
u.at(texts[2].transform, 0, 4, 0)

mesh:Clear()
driver.wait()
assert(labels.transform.childCount == 1)
view.shows(-2.5, 0.5, { 0, 255, 0 })   -- until the next Rebuild
mesh:Rebuild()
driver.wait()
view.shows(-2.5, 0.5, view.black)

mesh:DestroyGameObject()
driver.wait()
assert(object.isnil)
u.logged()
