-- A picture of 200 x 200 with the world's origin in its middle, 10 pixels a unit, and a camera to put image effects on.
local studio = { V = _Vector3Ctor_ }

function studio.color(r, g, b, a) return Color.Color(r, g, b, a or 1) end

driver.resize(200, 200)
studio.eye = GameObject.New("eye")
studio.eye.position, studio.eye.tag = studio.V(0, 0, -20), "MainCamera"
studio.camera = studio.eye:AddComponent("Camera")
local camera = studio.camera
camera.orthographic, camera.orthographicSize, camera.clear, camera.farPlane = true, 10, 2, 100
camera.background = studio.color(0, 0, 0)

function studio.set(object, fields)
    for name, value in pairs(fields or {}) do object[name] = value end
    return object
end

function studio.record(class, fields) return studio.set(_G[class][class](), fields) end

-- A flat, evenly coloured square.
function studio.square(x, y, z, size, r, g, b)
    local object = GameObject.CreatePrimitive(Primitive.Cube)
    object.position, object.transform.localScale = studio.V(x, y, z), studio.V(size, size, 0.001)
    local material = object:GetComponent("MeshRenderer").material
    material.shader, material.color = "Unlit", studio.color(r, g, b)
    return object, material
end

-- Adds an effect to the camera, lets it start, and switches it on with these fields.
function studio.add(class, fields)
    local effect = studio.eye:AddComponent(class)
    driver.wait()
    effect.enabled = true
    return studio.set(effect, fields)
end

-- The pixel and the depth of a point, while the camera is a perspective one.
function studio.place(x, y, z)
    local seen = studio.eye.transform:InverseTransformPoint(studio.V(x, y, z))
    local scale = 100 / math.tan(math.rad(camera.fieldOfView / 2)) / seen.z
    return math.floor(100 + seen.x * scale), math.floor(100 + seen.y * scale), seen.z
end

function studio.remove(...)
    for _, object in ipairs({ ... }) do object:Destroy() end
    driver.wait()
end

-- Red, green and blue of a pixel of the next frame.
function studio.pixel(x, y)
    driver.wait()
    local r, g, b = driver.pixel(x, y)
    return r, g, b
end

-- Checks a pixel of the next frame, to 2 of 255 unless `tolerance` is given.
function studio.shows(x, y, r, g, b, tolerance)
    local found = { studio.pixel(x, y) }
    for i, expected in ipairs({ r, g, b }) do
        if not (math.abs(found[i] - expected) <= (tolerance or 2)) then
            error(("%d %d %d expected at %d, %d, found %s"):format(r, g, b, x, y, table.concat(found, " ")), 2)
        end
    end
end

-- Checks that the red of a pixel of the next frame lies in a range, and returns it.
function studio.red(x, y, least, most)
    local r = studio.pixel(x, y)
    if r < least or r > most then error(("red of %d to %d expected at %d, %d, found %d"):format(least, most, x, y, r), 2) end
    return r
end

-- A colour table of so many slices, out of a function from red, green and blue to the same.
function studio.table(size, map)
    local texture, colors = Texture2D.Texture2D(size * size, size, TextureFormat.RGB24, false, true), {}
    for y = 0, size - 1 do
        for x = 0, size * size - 1 do
            colors[#colors + 1] = studio.color(map(x % size / (size - 1), y / (size - 1), math.floor(x / size) / (size - 1)))
        end
    end
    texture:SetPixels(0, 0, size * size, size, colors, 0)
    return texture
end

-- A table that makes everything this colour.
function studio.flat(r, g, b) return studio.table(2, function() return r, g, b end) end

-- Checks that the next frame leaves nothing in the log; or that it leaves this text.
function studio.logged(text)
    driver.wait()
    for _, line in ipairs(driver.log()) do
        if text and line.text:find(text, 1, true) then return end
        if line.kind ~= "Message" then error("logged: " .. line.text, 2) end
    end
    if text then error("not logged: " .. text, 2) end
end

driver.log()
return studio
