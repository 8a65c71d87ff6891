-- A screen shot is a PNG file with the screen's pixels, and LoadTexture reads it back.
local units, panels = require("units"), require("panels")
local raises = units.raises
local panel = panels.panel("panel")
GameUtil.RawImageSetColor(select(2, panels.box(panel, "left", 480, 540, 960, 1080, "Image")), 1, 0, 0, 1)
GameUtil.RawImageSetColor(select(2, panels.box(panel, "upper right", 1440, 810, 960, 540, "Image")), 0, 0, 1, 1)
GameUtil.RawImageSetColor(select(2, panels.box(panel, "lower right", 1440, 270, 960, 540, "Image")), 0, 1, 0, 1)
driver.resize(320, 180)
driver.wait()
local path = GameUtil.GetAssetsPath() .. "/shot one.png"

local function load(file)
    local answer
    assert(GameUtil.LoadTexture(file, function(...) answer = { ... } end) and not answer)
    driver.wait(function() return answer end)
    assert(answer[2] == "file://" .. file)
    return answer[1], answer[3]
end

local function shoot(left, top, width, height, limit)
    local calls = 0
    assert(GameUtil.ScreenShot(left, top, width, height, limit, path, function(ok, file)
        assert(ok == true and file == path)
        calls = calls + 1
    end))
    driver.wait(2)
    local ok, bytes = load(path)
    local file = assert(io.open(path, "rb"))
    local content = file:read("*a")
    file:close()
    assert(calls == 1 and ok and bytes.string == content)
    local function number(at) return content:byte(at + 2) * 256 + content:byte(at + 3) end
    require("write_file")(path .. ".alpha", ("\255"):rep(number(17) * number(21)))
    return assert(GameUtil.GenAlphaTexFromJPG(bytes, select(2, load(path .. ".alpha"))))
end

local function expect(picture, x, y, red, green, blue)
    local color = picture:GetPixel(x, y)
    units.near(units.v(color.r, color.g, color.b), red, green, blue, 0.01)
end

local whole = shoot(0, 0, 320, 180, 0)
assert(whole.width == 320 and whole.height == 180)
for _, point in ipairs({ { 0, 0 }, { 159, 179 }, { 160, 89 }, { 160, 90 }, { 319, 179 } }) do
    local red, green, blue = driver.pixel(unpack(point))
    assert(red + green + blue == 255)
    expect(whole, point[1], point[2], red / 255, green / 255, blue / 255)
end

-- "top" counts from below; past the edge it is black.
local part = shoot(150, 80, 200, 110, 200)
assert(part.width == 200 and part.height == 110)
expect(part, 9, 0, 1, 0, 0)
expect(part, 10, 9, 0, 1, 0)
expect(part, 10, 10, 0, 0, 1)
expect(part, 170, 50, 0, 0, 0)
expect(part, 50, 100, 0, 0, 0)

-- At 0.4 column 63 lies at 157.5 of the part: half way between its last red and its first green pixel.
local small = shoot(2, 0, 300, 101, 120)
assert(small.width == 120 and small.height == 41)
expect(small, 62, 0, 1, 0, 0)
expect(small, 63, 0, 0.5, 0.5, 0)
expect(small, 119, 40, 0, 0, 1)
units.logged()

local wrong = { { 0, 0, 321, 180 }, { 0, 0, 320, 181 }, { -1, 0, 10, 10 }, { 10, 0, 10, 10 }, { 0, 10, 10, 10 } }
for _, area in ipairs(wrong) do
    raises("ScreenShot: size params must valid number", GameUtil.ScreenShot,
        area[1], area[2], area[3], area[4], 0, path, print)
end
raises("ScreenShot: #6 param must be string", GameUtil.ScreenShot, 0, 0, 10, 10, 0, {}, print)
raises("ScreenShot: #7 param must be function", GameUtil.ScreenShot, 0, 0, 10, 10, 0, path)
raises("LoadTexture: #2 param must be function", GameUtil.LoadTexture, path)

-- A file that can't be written is logged, and the callback is let go uncalled.
local held = setmetatable({}, { __mode = "v" })
local function shootInVain(callback)
    held[1] = callback
    GameUtil.ScreenShot(0, 0, 10, 10, 0, path .. "/no folder/shot.png", callback)
end
shootInVain(units.note("written"))
driver.wait(2)
collectgarbage()
units.heard("")
units.logged("no folder")
assert(held[1] == nil)
local ok, bytes = load(path .. ".missing")
assert(ok == false and bytes == nil and driver.log()[1].text:find("^download error:True  ."))
