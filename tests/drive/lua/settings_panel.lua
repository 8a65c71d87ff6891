-- The panel of tests/drive/controls/content at 1280 x 720, where a unit is a pixel, and a hand that works it.
local panel = {}
driver.log()
driver.resize(1280, 720)
panel.object = GameUtil.SyncLoad("ui/settings.prefab.z3kext"):Instantiate()
driver.wait()

function panel.get(path, class)
    return panel.object.transform:Find(path).gameObject:GetComponent(class)
end

function panel.touch(phase, x, y)
    driver.touch(1, phase, x, y)
    driver.wait()
end

function panel.tap(x, y)
    panel.touch("began", x, y)
    panel.touch("ended", x, y)
end

function panel.press(key)
    driver.key(key, true)
    driver.key(key, false)
    driver.wait(2)
end

-- Events are noted as "name" or "name=value"; `expect` compares those since its last call.
local heard = {}
function panel.listen(name, event)
    event:AddListener(function(value) heard[#heard + 1] = value == nil and name or name .. "=" .. tostring(value) end)
end

function panel.expect(events)
    local found = table.concat(heard, " ")
    heard = {}
    if found ~= events then
        error('expected "' .. events .. '", heard "' .. found .. '"', 2)
    end
end

function panel.isGreen(x, y)
    local r, g = driver.pixel(x, y)
    return r < 20 and g > 200
end

function panel.finish()
    for _, line in ipairs(driver.log()) do
        assert(line.kind == "Message", line.text)
    end
end

return panel
