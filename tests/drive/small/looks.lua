-- The small components that change the picture: blur, gamma, grey, the mask, and clipped effects.
local u, panels, paint = require("units"), require("panels"), require("paint")
local view = require("flat_view")
driver.resize(960, 540)   -- a unit of the canvas is half a pixel
local function shows(x, y, ...)
    driver.wait()
    local r, g, b = driver.pixel(x, y)
    u.near(u.v(r, g, b), ...)
end
local root = panels.panel("sheet")

-- The world is white left of its middle.
local wall = GameObject.CreatePrimitive(Primitive.Cube)
wall.position, wall.localScale = u.v(-5, 0, 0), u.v(10, 10, 1)
paint(wall, "Unlit", 1, 1, 1)
local screen, image = panels.panel("blurred", root, "RawImage")
image.color = Color.Color(1, 1, 1, 0)
local blur = view.eye:AddComponent("UIGaussianBlurLayer")
blur.rImg = image
local function edgeWidth(spread, iterations)
    blur.BlurSpreadSize, blur.BlurIterations, blur.enabled = spread, iterations, true
    driver.wait(2)   -- nobody looks
    assert(not blur.enabled and image.texture and image.color.a == 1)
    local width = 0
    for x = 400, 560, 2 do
        local red = driver.pixel(x, 270)
        if red > 12 and red < 240 then width = width + 2 end
    end
    return width
end
local narrow = edgeWidth(3, 1)
assert(narrow > 4 and edgeWidth(9, 1) > narrow * 1.5 and edgeWidth(3, 3) > narrow * 1.5)

-- The snapshot is a render texture, as the character panel wants one.
local touchables = require("touchables")
local portrait, widget = touchables.panel("Charactor")
for _, name in ipairs({ "SubPanel_Char", "Img_Char" }) do portrait, widget = touchables.widget(portrait, name, 0, 0, 9, 9) end
GameObject.New("shower"):AddComponent("RTT").pic = image.texture
driver.wait()
assert(widget.mainTexture == image.texture)

paint(wall, "Unlit", 0.25, 0.5, 1)
shows(100, 270, 255, 255, 255, 4)
screen:Destroy()
shows(100, 270, 64, 128, 255, 2)
view.eye:AddComponent("UIGammaCorrection")
shows(100, 270, 136, 186, 255, 2)
wall:Destroy()

local function spriteOf(...)
    local texture = Texture2D.Texture2D(2, 2, TextureFormat.RGBA32, false, false)
    for i = 0, 3 do texture:SetPixel(i % 2, math.floor(i / 2), Color.Color(...)) end
    return Sprite.Create(texture, _RectCtor_(0, 0, 2, 2))
end
local icon, grey = panels.control(root, "icon", 200, 200, "GrayImage")
icon:GetComponent("Image").sprite = spriteOf(1, 0, 0, 1)
shows(100, 100, 76, 76, 76, 2)
grey:SetParameter(0.5, 1, 0, 1, 1)
shows(100, 100, 166, 0, 38, 2)
grey:ReSetParameter()
shows(100, 100, 255, 0, 0, 2)
local split = spriteOf(1, 0, 0, 1)
split.alphaTexture = spriteOf(0.5, 0.5, 0.5, 1).texture
icon:GetComponent("Image").sprite = split
grey:ResetMaterial()
shows(100, 100, 38, 38, 38, 2)

-- The mask of 160 x 160 units is 90 x 90 pixels.
local _, sheet = panels.box(root, "masked", 1400, 540, 600, 600, "Image")
local _, mask = panels.box(root, "mask", 1400, 540, 160, 160, "MyMask")
mask.uiCamera, mask.sharedMat = GUIRoot.GetQGUICamera(), grey.DefaultGrayMaterial:Instantiate()
mask.sharedMat.shader, sheet.material = "UI/Pixel Mask", mask.sharedMat
for _, way in ipairs({ { 1, 0 }, { -1, 0 }, { 0, 1 }, { 0, -1 } }) do
    shows(700 + 42 * way[1], 270 + 42 * way[2], 255, 255, 255)
    shows(700 + 48 * way[1], 270 + 48 * way[2], 0, 0, 0)
end

-- Meshes in a scroll area of 100 x 100 pixels, also those that come later or are copies.
local area, clip = panels.box(root, "area", 600, 540, 200, 200, "UIEffectClip")
clip.m_rectTrans, clip.m_content = area:GetComponent("RectTransform"), area.transform
driver.wait()
local sparks = GameObject.New("sparks")
sparks.transform:SetParent(area.transform, false)
sparks:AddComponent("ParticleSystem")
if not sparks:GetComponent("ParticleRenderer") then sparks:AddComponent("ParticleRenderer") end
sparks:GetComponent("ParticleRenderer").sharedMaterial = mask.sharedMat:Instantiate()
paint(sparks, "Hidden/Copy", 1, 1, 1)
for _, shader in ipairs({ "Unlit", "Colored", "Unlit/Color" }) do
    local cube = GameObject.CreatePrimitive(Primitive.Cube)
    cube.layer, cube.localScale = 5, u.v(400, 400, 1)
    cube.transform:SetParent(area.transform, false)
    paint(cube, shader, 0, 1, 0)
    driver.wait()
    local copy = cube:InstantiateWithParent(area.transform)
    shows(347, 317, 0, 255, 0)
    for _, outside in ipairs({ { 353, 270 }, { 247, 270 }, { 300, 323 }, { 300, 217 } }) do
        shows(outside[1], outside[2], 0, 0, 0)
    end
    assert(copy:GetComponent("Renderer").sharedMaterial.shader == shader .. "_camp")
    cube:Destroy()
    copy:Destroy()
    driver.wait(2)
end

-- Live particles, and a shader that places its vertices itself.
local cube, smoke = GameObject.CreatePrimitive(Primitive.Cube), sparks:GetComponent("ParticleSystem")
cube.layer, cube.localScale = 5, u.v(400, 400, 1)
cube.transform:SetParent(area.transform, false)
paint(cube, "Velmorant/Surface", 0, 1, 0)
cube:SetActive(false)   -- a row that is shown later
driver.wait()
cube:SetActive(true)
shows(347, 270, 0, 255, 0)
shows(353, 270, 0, 0, 0)
-- The area moves with its window.
clip.m_rectTrans.anchoredPosition = { x = 500, y = 540 }
shows(203, 270, 0, 255, 0)
shows(303, 270, 0, 0, 0)
clip.m_rectTrans.anchoredPosition = { x = 600, y = 540 }
cube:Destroy()
sparks.layer, smoke.speed, smoke.size = 5, { x = 0, y = 0 }, { x = 400, y = 400 }
smoke.scalingMode = 0   -- in the units of the canvas
sparks:GetComponent("ParticleRenderer").sharedMaterial = mask.sharedMat:Instantiate()
paint(sparks, "Sprites/Default", 0, 0, 1)
smoke:Clear()
smoke:Emit(1)
driver.wait()
shows(347, 270, 0, 0, 255)
shows(353, 270, 0, 0, 0)

local complaints = {}
for _, line in ipairs(driver.log()) do
    if line.kind ~= "Message" and not line.text:find("After Update") then complaints[#complaints + 1] = line.text end
end
assert(select(2, table.concat(complaints):gsub("当前sparks没有对应裁剪材质", "")) == 1, table.concat(complaints, "\n"))
