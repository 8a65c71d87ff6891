-- Damage numbers: slots and pictures beside their sheets, motion and age, batches, and the errors of their functions.
local units, view = require("units"), require("flat_view")
local v = units.v
local hud = Resources.Load("hud/numbers"):Instantiate()
local digits, pictures = Resources.Load("hud/digits.png"), Resources.Load("hud/pictures.png")
local unit = GameObject.New("unit")
driver.step(0.1)
driver.timescale(0)   -- they live in real time
GameUtil.GetMainCamera().camMain.target = GameObject.New("host").transform

-- At the scale 0.8 and from the age of 0.3 s on, a texel of the sheets is a pixel.
local function pop(text, attackType, image, velocity, lifeTime)
    GameUtil.SetUHudText(unit, text, "", 0, lifeTime or 5, "", false, velocity or v(0, 0, 0), false, nil, nil, nil, hud,
                         attackType, 0.8, image)
end

-- The cell of a sheet, `width` by 80 texels, stands with its left edge at x and its middle at the height 0.
local function showsCell(x, sheet, width, column, row, alpha)
    for i = 2, width - 3, 3 do
        for j = 2, 78, 5 do
            local texel = sheet:GetPixel(column * width + i, sheet.height - 80 * row + j)
            local share = 255 * texel.a * alpha
            view.shows(x + (i + 0.5) / 100, (j + 0.5) / 100 - 0.4, { texel.r * share, texel.g * share, texel.b * share }, 6)
        end
    end
end
local function isBlack(from, to)
    for x = from, to, 0.04 do view.shows(x, 0.1, view.black) end
end

local alphaAtHalf = 0.55
for _, case in ipairs({
    { "7", 1, "7" }, { " +42 ", 2, "42" }, { "305", 3, "305" }, { "1689", 4, "1689" }, { "0", 1, "0" },
    { "7", 5, "+7" }, { "42", 5, "+42" }, { "305", 5, "+305" }, { "1234", 5, "1234" },
    { "10005", 1, "5" }, { "-42", 1, "42" }, { "-2147483648", 1, "3648" }, { "7", 0, "" }, { "7", 6, "" },
}) do
    local text, attackType, slots = unpack(case)
    GameUtil.InitUHudData(hud)
    pop(text, attackType)
    driver.wait(5)
    local left = -0.24 * #slots
    for i = 1, #slots do
        showsCell(left + 0.48 * (i - 1), digits, 48, tonumber(slots:sub(i, i):match("%d")) or 10, attackType, alphaAtHalf)
    end
    isBlack(-2, left - 0.01)
    isBlack(-left, 2)
end

-- A picture's place is half the size, 0.8, times a share that grows with the slots; it ends 0.16 left of that.
for image, case in ipairs({ { "1111", 0.8 }, { "111", 0.56 }, { "11", 0.4 }, { "1", 0.12 }, { "1111", 0.8 } }) do
    GameUtil.InitUHudData(hud)
    local place = -0.8 * case[2]
    local wholePixel = math.floor(place * 100 + 0.5) / 100
    unit.position = v(wholePixel - place, 0, 0)
    pop(case[1], 0, image)
    driver.wait(5)
    showsCell(wholePixel - 0.96, pictures, 80, image - 1, 1, alphaAtHalf)
    isBlack(wholePixel - 0.16, 2)
end
unit.position = v(0, 0, 0)

-- From behind, the side stays until it is asked for anew.
view.eye.position, view.eye.eulerAngles = v(0, 0, 10), v(0, 180, 0)
driver.wait(6)
showsCell(0.64 - 0.96, pictures, 80, 4, 1, 0.1)
GameUtil.UpdateUHudOffset(hud)
driver.wait()
showsCell(-0.64 - 0.96, pictures, 80, 4, 1, 0.1)
view.eye.position, view.eye.eulerAngles = v(0, 0, -10), v(0, 0, 0)

-- It moves by its curves from where its object was, and goes in the first frame after its life time.
local function eased(from, to, age)
    local u = age / 1.8
    return from + (to - from) * (3 * u ^ 2 - 2 * u ^ 3)
end
local x, y = 0, 0
for frame = 1, 5 do x, y = x + 0.4 * eased(0.5, 0.05, frame / 10), y + 0.6 * eased(0.4, 0.3, frame / 10) end
GameUtil.InitUHudData(hud)
unit.position = v(-x, -y, 0)
pop("8", 1, 0, v(4, 6, 0 / 0), 0.55)
pop("8", 1, 1, v(0, 0 / 0, 0))
unit.position = v(50, 0, 0)
driver.wait(5)
showsCell(-0.24, digits, 48, 8, 1, alphaAtHalf)
driver.wait()
isBlack(-2, 2)

-- The 1024th, also after others have gone from the middle.
GameUtil.InitUHudData(hud)
for i = 1, 1022 do pop("1", 1, 1, nil, i % 2 == 0 and 0.2 or 5) end
unit.position = v(2, 0, 0)
pop("2", 2)
unit.position = v(0, 0, 0)
GameUtil.UpdateUHudOffset(hud)
pop("3333", 3, 2)
driver.wait(5)
showsCell(1.76, digits, 48, 2, 2, alphaAtHalf)
showsCell(0, digits, 48, 3, 3, alphaAtHalf)
view.shows(-1.2, 0, { 62, 106, 140 })

hud:SetActive(false)
pop("4", 1)
hud:SetActive(true)
driver.wait(5)
isBlack(-2, 3)
pop("4", 1)
driver.wait(5)
showsCell(-0.24, digits, 48, 4, 1, alphaAtHalf)

for _, text in ipairs({ "", "1.5", "miss", "2147483648" }) do units.raises("an integer expected", pop, text, 1) end
for position, word in ipairs({ "gameobject", "string", "string", "int", "float", "string", "boolean", "Vector3", "bool" }) do
    local arguments = { unit, "1", "", 0, 1, "", false, v(0, 0, 0), false, 0, 0, 0, hud }
    arguments[position] = print
    units.raises(("SetHudText: param %d must be %s"):format(position, word), GameUtil.SetUHudText, unpack(arguments))
end
units.raises("Lua traceback:", GameUtil.SetUHudText, unit, "1", "", 0, 1, "", false, v(0, 0, 0), false)
units.raises("Lua traceback:", GameUtil.InitUHudData, unit)
units.raises("Lua traceback:", GameUtil.UpdateUHudOffset, unit)
