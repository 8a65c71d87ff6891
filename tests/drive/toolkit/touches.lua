-- The event camera's messages as a toolkit router reports them, and their timings.
local units, ui = require("units"), require("touchables")
local heard = units.heard
local panel = ui.panel("panel")
local a = ui.control(panel, "a", 100, 100)
ui.control(panel, "b", 300, 100)
ui.route(panel, "onClick", "onDoubleClick", "onPress", "onLongPress", "onKey", "onDragStart", "onDrag", "onDragOver",
         "onDragOut", "onDragEnd")
local down, up = "onPress:a:true ", "onPress:a:false"
driver.step(0.01)
local function pause() driver.wait(50) end

-- Frames from the press to the last one in which the finger is held.
for frames, long in pairs({ [19] = "", [21] = "onLongPress:a:false ", [49] = "onLongPress:a:false ",
                            [51] = "onLongPress:a:false onLongPress:a:true ",
                            [200] = "onLongPress:a:false onLongPress:a:true " }) do
    ui.press(100, 100)
    driver.wait(frames)
    ui.release(100, 100)
    heard(down .. long .. up .. " onClick:a")
    pause()
end
for frames, double in pairs({ [34] = " onDoubleClick:a", [36] = "" }) do
    ui.tap(100, 100)
    driver.wait(frames - 2)
    ui.tap(100, 100)
    heard(down .. up .. " onClick:a " .. down .. up .. " onClick:a" .. double)
    pause()
end

-- Nine pixels are still a click, also off the edge; ten begin a drag. Off its widget a touch is no long press.
ui.press(145, 100)
ui.move(154, 100)
driver.wait(25)
ui.release(154, 100)
heard(down .. "onLongPress:a:false " .. up .. " onClick:a")
pause()
ui.press(100, 100)
ui.move(104, 100)
ui.move(110, 100)
ui.move(300, 120)
pause()
ui.move(500, 120)
ui.release(500, 120)
heard(down .. "onDragStart:a onDrag:a:10:0 onDrag:a:190:20 onDragOut:a:<a> onDragOver:b:<a> onDrag:a:200:0 "
      .. "onDragOut:b:<a> onDragEnd:a " .. up)

-- Keys go to what was pressed last, until a press on nothing.
ui.type("Escape")
ui.tap(900, 900)
ui.type("Escape")
heard("onKey:a:27")

-- Two fingers; a cancelled one and one that vanishes give no click.
ui.press(100, 100, 1)
ui.press(300, 100, 2)
assert(UICamera.IsPressed(a) and UICamera.currentCamera == GUIRoot.GetCamera())
driver.touch(1, "canceled", 100, 100)
ui.release(300, 100, 2)
heard(down .. "onPress:b:true " .. up .. " onPress:b:false onClick:b")
ui.press(100, 100)
ui.tap(900, 900)
heard(down .. up)

-- The mouse highlights and clicks.
driver.mouse(0, true, 100, 100)
driver.wait()
driver.mouse(0, false, 100, 100)
driver.wait()
heard(down .. up .. " onClick:a")
assert(UICamera.IsHighlighted(a) and not UICamera.IsPressed(a))
units.logged()
