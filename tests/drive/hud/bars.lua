-- HP bars: what each value shows, batches and removal, and the component's life.
local units, view = require("units"), require("flat_view")
local v = units.v
local holder = Resources.Load("hud/hp_bars"):Instantiate()
local bars = holder:GetComponent("BillboardLogic")
local green, red, empty, frame, black = { 77, 217, 64 }, { 230, 51, 38 }, { 41, 41, 41 }, { 13, 13, 13 }, view.black
local second, third = { 250, 133, 28 }, { 168, 71, 201 }   -- of a red stack

-- Its bar stands at x, y.
local function unit(x, y)
    local object = GameObject.New("unit")
    object.position = v(x, y - 2.5, 0)
    return object
end

-- At size 4 a bar reaches 3 to each side; these are near the middles of the tenths.
local hero = unit(0, 0)
local function tenths(...)
    driver.wait()
    local runs, tenth = { ... }, 0
    for i = 1, #runs, 2 do
        for _ = 1, runs[i] do
            view.shows(-2.6 + 0.58 * tenth, 0, runs[i + 1])
            tenth = tenth + 1
        end
    end
    assert(tenth == 10)
end
for _, case in ipairs({
    -- style, hp, shield, bars
    { 0, 0.7, 0, 1, shows = { 7, green, 3, empty } },
    { 1, 0.3, 0, 0, shows = { 3, red, 7, empty } },
    { 1, 1, 0, 1, shows = { 10, red } },
    { 1, 7, 0, 1, shows = { 10, red } },
    { 1, 0, 0, 3, shows = { 10, empty } },
    { 1, -0.2, 0, 3, shows = { 10, empty } },
    { 1, 0 / 0, 0 / 0, 3, shows = { 10, empty } },
    { 1, 0.55, 0, 4, shows = { 2, third, 8, second } },
    { 1, 0.5, 0, 4, shows = { 10, second } },
    { 1, 0.4, 0, 4, shows = { 6, second, 4, red } },
    { 0, 0.5, 0.2, 1, shows = { 5, green, 2, { 201, 209, 217 }, 3, empty } },
    { 0, 1, 0.2, 1, shows = { 8, green, 2, { 211, 241, 226 } } },
}) do
    bars:Add(case[1], case[2], case[3], 4, 0, hero, case[4])
    tenths(unpack(case.shows))
    bars:Remove(hero)
end

-- Frame and size; it follows its object, hidden by nothing, and faces the camera from any side.
bars:Add(0, 1, 0, 4, 0, hero, 1)
bars:ChangeHp(hero, 0.2, 0)
tenths(2, green, 8, empty)
view.shows(2.95, 0, frame)
view.shows(0, 0.28, frame)
view.shows(3.02, 0, black)
view.shows(0, 0.34, black)
local wall = GameObject.CreatePrimitive(Primitive.Cube)
wall.position = v(-2.6, 0, -5)
hero.eulerAngles = v(30, 120, 10)
tenths(2, green, 8, empty)
wall:Destroy()
view.eye.position, view.eye.eulerAngles = v(10, 10, 0), v(45, -90, 0)
tenths(2, green, 8, empty)
view.eye.position, view.eye.eulerAngles = v(0, 0, -10), v(0, 0, 0)
bars:Remove(hero)
bars:Add(0, 1, 0, 0, 1, hero, 1)
hero.position, hero.localScale = v(1, -2.5, 0), v(2, 2, 2)
driver.wait()
view.shows(2.4, 1, green)
view.shows(2.52, 1, black)
units.near(bars.offset, 0, 3.5, 0)

-- Two bars of one object go together. That of a destroyed object stays, also when one before it is removed.
bars:Add(0, 1, 0, 0, 0, hero, 1)
local fallen, last = unit(-2, 1), unit(-2, -1)
bars:Add(1, 1, 0, 1, 0, fallen, 1)
bars:Add(0, 1, 0, 1, 0, last, 1)
driver.wait()
local group = GameObject.New("group")
fallen.transform.parent = group.transform
group:Destroy()
driver.wait()
bars:Remove(hero)
bars:ChangeHp(fallen, 0, 0)
driver.wait()
for _, place in ipairs({ { 1, 1, black }, { 1, 0, black }, { -2, 1, red }, { -2, -1, green } }) do view.shows(unpack(place)) end
bars:Remove(fallen)
driver.wait()
view.shows(-2, 1, black)
view.shows(-2, -1, green)

-- The 1024th, and one that takes the room which a removal has left in the first batch.
local away = unit(50, 0)
for _ = 2, 1022 do bars:Add(0, 1, 0, 1, 0, away, 1) end
local others = { unit(0, -1), unit(2, -1), unit(2, 1) }
bars:Add(0, 1, 0, 1, 0, others[1], 1)
bars:Add(1, 1, 0, 1, 0, others[2], 1)
bars:Remove(last)
bars:Add(1, 1, 0, 1, 0, others[3], 1)
driver.wait()
for _, place in ipairs({ { -2, -1, black }, { 0, -1, green }, { 2, -1, red }, { 2, 1, red } }) do view.shows(unpack(place)) end

local material = bars.meshRenderer.sharedMaterial
material.instancing = false
driver.wait()
view.shows(2, 1, black)
material.instancing = true

-- Released, it takes no bar until InitData; switched off and on, it begins anew.
local function showsNewBar()
    bars:Add(0, 1, 0, 1, 0, last, 1)
    driver.wait()
    view.shows(2, 1, black)
    return view.at(-2, -1) > 0
end
bars:ReleaseData()
assert(not bars.mesh and not bars.meshFilter)
bars:SetMesh(nil)
assert(not showsNewBar())
bars:InitData()
assert(showsNewBar())
bars:Add(1, 1, 0, 1, 0, others[3], 1)
holder:SetActive(false)
holder:SetActive(true)
assert(showsNewBar())

bars:UpdateOffset()
units.near(bars.imageOffset, 2.5, 0, -2.5)
GameUtil.GetMainCamera().camMain.targetYaw = 30
bars:UpdateOffset()
units.near(bars.imageOffset, -2.5, 0, 2.5)

-- A Billboard keeps its tilt and takes the yaw, or looks straight at the camera.
local sign = GameObject.New("sign")
sign.position, sign.eulerAngles = v(10, 5, -10), v(20, 0, 0)
local billboard = sign:AddComponent("Billboard")
driver.wait()
units.near(sign.eulerAngles, 20, 270, 0, 0.01)
billboard.RotationY = false
driver.wait()
units.near(sign.forward, -10 / 125 ^ 0.5, -5 / 125 ^ 0.5, 0)
