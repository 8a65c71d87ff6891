-- A main camera at z -10 that shows the world on black, 100 pixels a unit, with the origin in the picture's middle.
local view = { eye = GameObject.New("Main Camera") }
driver.resize(800, 400)
view.eye.tag = "MainCamera"
view.eye.position = { x = 0, y = 0, z = -10 }
view.lens = view.eye:AddComponent("Camera")
view.lens.orthographic, view.lens.orthographicSize, view.lens.clear = true, 2, 2

-- Looks straight down instead: z runs up the picture.
function view.fromAbove()
    view.eye.position = { x = 0, y = 20, z = 0 }
    view.eye.eulerAngles = { x = 90, y = 0, z = 0 }
end

-- Red, green and blue so many units from the middle.
function view.at(x, y)
    local r, g, b = driver.pixel(math.floor(400 + 100 * x), math.floor(200 + 100 * y))
    return r, g, b
end

function view.shows(x, y, color, tolerance)
    local found = { view.at(x, y) }
    for i = 1, 3 do
        if math.abs(found[i] - color[i]) > (tolerance or 3) then
            error(("at %g, %g: %s expected, found %s"):format(x, y, table.concat(color, " "), table.concat(found, " ")), 2)
        end
    end
end

view.black = { 0, 0, 0 }

return view
