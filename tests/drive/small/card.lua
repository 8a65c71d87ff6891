-- A scratch card of 200 x 200 pixels in the picture's middle: a red picture under a grey cover.
local u, view, paint = require("units"), require("flat_view"), require("paint")
view.fromAbove()
local function filled(size, ...)
    local texture = Texture2D.Texture2D(size, size, TextureFormat.RGBA32, false, false)
    for i = 0, size * size - 1 do texture:SetPixel(i % size, math.floor(i / size), Color.Color(...)) end
    return texture
end
local function newCard(shader, brush)
    local object = GameObject.CreatePrimitive(Primitive.Plane)
    object.localScale = u.v(0.2, 1, 0.2)
    paint(object, shader, 1, 1, 1).mainTexture = filled(1, 1, 0, 0, 1)
    local card = object:AddComponent("GuaGuaLe")
    card.cam, card.brushTexture = view.lens, brush
    driver.wait()
    return card
end
local function swipe(...)
    for i, point in ipairs({ ... }) do
        driver.touch(1, i == 1 and "began" or "moved", point[1], point[2])
        driver.wait()
    end
    driver.touch(1, "ended", 0, 0)
    driver.wait()
end
local shader, cover, picture = "Custom/GuaGuaLe/Mask_GuaGuaLe", { 191, 191, 191 }, { 255, 0, 0 }

local card = newCard(shader, filled(32, 1, 1, 1, 1))
view.shows(0, 0, cover)
assert(card.removedRate == 0)

-- A quick swipe from outside to outside leaves no gap, also at the edges.
card.pixelStep = 0
swipe({ 250, 200 }, { 360, 200 }, { 440, 200 }, { 550, 200 })
for x = -0.95, 0.96, 0.1 do view.shows(x, 0, picture) end
view.shows(0, 0.3, cover)
assert(math.abs(card.removedRate - 0.25) < 0.02)

-- Two taps are no stroke; the brush is cut at the corners.
card:MaskAll()
swipe({ 302, 102 })
swipe({ 498, 298 })
view.shows(-0.9, -0.9, picture)
view.shows(0.9, 0.9, picture)
view.shows(0.9, -0.9, cover)
view.shows(0, 0, cover)
card:ShowAll()
driver.wait()
view.shows(0, 0, picture)
assert(card.removedRate == 1)
card.gameObject:Destroy()

-- A soft brush takes its share each time.
card = newCard(shader, filled(8, 1, 1, 1, 0.5))
swipe({ 400, 200 })
swipe({ 400, 200 })
view.shows(0, 0, { 239, 48, 48 })
u.logged()

for _, broken in ipairs({ newCard("Unlit", filled(8, 1, 1, 1, 1)), newCard(shader) }) do
    broken:PaintAt(u.v(400, 200, 0), u.v(1, 0, 0), true)
    assert(broken.removedRate == 0)
end
u.logged("Missing brushTextures ")
