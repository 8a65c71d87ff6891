-- A finger draws on an image, and nowhere else.
local u, panels = require("units"), require("panels")
driver.resize(960, 540)

local function newBoard(image)
    local board = GameObject.New("board")
    board.position = u.v(0, -500, 0)
    local camera = board:AddComponent("Camera")
    camera.orthographic, camera.orthographicSize, camera.farPlane = true, 0.5, 2
    camera.clear, camera.background = 2, Color.Color(1, 1, 1, 1)
    local pen = board:AddComponent("DrawLine")
    pen.img = image
    driver.wait()
    return board, pen
end
local function pixel(x, y) return table.concat({ driver.pixel(x, y) }, " ", 1, 3) end
local function strokes(board) return board:GetComponentsInChildren("LineRenderer") end

local overlay = GameObject.New("overlay")
overlay:AddComponent("RectTransform")
overlay:AddComponent("Canvas")
overlay:AddComponent("CanvasScaler")

-- The image covers the pixels 200 to 600 and 100 to 400, on a canvas of half scale with a camera, and on one without.
for _, canvas in ipairs({ GUIRoot.GetQGUIRootObj(), overlay }) do
    local object, image = panels.box(canvas, "paper", 800, 500, 800, 600, "RawImage")
    driver.wait()
    local outside = pixel(100, 200)
    local board, pen = newBoard(image)
    panels.press(100, 200)
    panels.move(300, 200)
    driver.wait(3)
    panels.move(300, 350)
    panels.release(300, 350)
    assert(#strokes(board)[1].positions == 3, "a finger that rests adds no points")
    assert(pixel(250, 200) == "255 0 0" and pixel(300, 300) == "255 0 0", pixel(250, 200))
    assert(pixel(250, 210) == "255 255 255" and pixel(595, 395) == "255 255 255")
    assert(pixel(195, 200) == outside and pixel(605, 395) == outside)

    panels.tap(500, 300)
    assert(#strokes(board) == 2 and #strokes(board)[2].positions == 1)

    panels.press(400, 150)
    pen:Clear()
    panels.move(500, 150)
    panels.release(500, 150)
    assert(#strokes(board) == 0 and pixel(250, 200) == "255 255 255")
    object:DestroyImmediate()
    board:DestroyImmediate()
end

-- Without an image it draws on the screen, here with a template of the script's.
local board, pen = newBoard(nil)
local template = GameObject.New("pencil")
local line = template:AddComponent("LineRenderer")
line.color, line.startWidth, line.endWidth = Color.Color(0, 0, 1, 1), 0.05, 0.05
pen.linePrefab = template
panels.press(100, 100)
panels.move(800, 100)
panels.release(800, 100)
assert(pixel(700, 100) == "0 0 255" and strokes(board)[1].name == "pencil")
u.logged()
