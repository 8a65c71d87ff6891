-- Textures that scripts make, and meshes that they join.
local function make(width, height, format) return Texture2D.Texture2D(width, height, format or TextureFormat.RGBA32, false, false) end
local function red(color) return math.floor(color.r * 255 + 0.5) end

local picture = make(4, 2)
assert(picture.width == 4 and picture.format == TextureFormat.RGBA32 and picture.mipmapCount == 1)
picture:SetPixel(1, 0, Color.Color(1, 0, 0))
picture:SetPixels(2, 0, 2, 1, { Color.Color(0.5, 0, 0), Color.Color() }, 0)
picture:Apply(true, false)
assert(red(picture:GetPixel(1, 0)) == 255 and picture:GetPixel(3, 0).a == 0)
assert(#picture:GetPixels() == 8 and red(picture:GetPixels(2, 0, 1, 1)[1]) == 128)
assert(math.abs(picture:GetPixelBilinear(0.5, 0.25).r - 0.75) < 0.01)

local floats = make(3, 2, TextureFormat.RGBAFloat)
floats:SetPixel(2, 1, Color.Color(2.5, -1, 0))
assert(floats:GetPixels()[6].r == 2.5 and floats:GetPixels(1, 0, 2, 2)[4].g == -1, "floats are not cut")

-- Side by side in one picture.
local atlas, small = make(1, 1), make(2, 2)
small:SetPixel(0, 0, Color.Color(1, 0, 0))
local places = atlas:PackTextures({ small, picture }, 0, 64)
assert(#places == 2 and atlas.width == 4 and places[1].width == 0.5 and places[2].width == 1)
assert(red(atlas:GetPixel(places[1].x * 4, places[1].y * 4)) == 255)
assert(#atlas:PackTextures({ small, picture }, 0, 2) == 0 and atlas.width == 4)

-- The screen.
local camera = GameObject.New("camera"):AddComponent("Camera")
camera.clear, camera.background = 2, Color.Color(1, 0, 0)   -- all of it red
driver.wait()
picture:ReadPixels({ x = 10, y = 10, width = 100, height = 1 }, 3, 1)
assert(red(picture:GetPixel(3, 1)) == 255 and picture:GetPixel(2, 1).a == 0)

-- Mip levels follow the picture until one is written, and again after Apply says so.
local levels = Texture2D.Texture2D(4, 2, TextureFormat.RGBA32, true, false)
levels:SetPixels(0, 0, 2, 1, { Color.Color(1, 0, 0), Color.Color(1, 0, 0) }, 0)
assert(#levels:GetPixels(1) == 2 and red(levels:GetPixels(1)[1]) == 128 and red(levels:GetPixels(2)[1]) == 64)
levels:SetPixels(1, 0, 1, 1, { Color.Color(0.2, 0, 0) }, 1)
levels:Apply(false, false)
assert(red(levels:GetPixels(1, 0, 1, 1, 1)[1]) == 51 and red(levels:GetPixel(1, 0)) == 255)
assert(not pcall(levels.GetPixels, levels, 3) and not pcall(levels.SetPixels, levels, 2, 0, 1, 1, { Color.Color() }, 1))
levels:Compress(true)
assert(levels.format == TextureFormat.RGBA4444 and red(levels:GetPixels(1)[2]) == 51 and levels:GetPixel(3, 1).a == 0)
levels:Apply(true, false)
assert(red(levels:GetPixels(1)[2]) == 0)

-- Another size, another content; and what isn't there can't be read.
assert(picture:ResizeEx(8, 8, TextureFormat.Alpha8, true) and picture.mipmapCount == 4 and #picture:GetPixels() == 64)
picture.width = 1000
for _, call in ipairs({ "GetPixel", "SetPixel", "GetPixels", "GetPixelBilinear" }) do
    assert(not pcall(picture[call], picture, 900, 7), call)
end
assert(not pcall(make, 0, 1) and not pcall(make, 1e9, 1e9) and not pcall(make, 1, 1, 99))

local root = GameObject.New("root")
local boxes = { GameObject.CreatePrimitive(Primitive.Cube), nil, GameObject.CreatePrimitive(Primitive.Cube) }
StaticBatching.CombineEx(boxes, root)
root.position = _Vector3Ctor_(0, 0, 5)   -- into sight, and what was joined goes with it
driver.wait()
assert(select(2, driver.pixel(Screen.width / 2, Screen.height / 2)) > 0)
assert(not pcall(StaticBatching.CombineEx, boxes, nil))
