-- Progress bars, sliders and scroll bars. Each track is 400 wide, from x 300 to 700.
local units, ui = require("units"), require("touchables")
local heard = units.heard
local panel = ui.panel("panel")
local function newBar(class, y)
    local object, back = ui.widget(panel, class, 500, y, 400, 40, "UIWidget")
    local _, front = ui.widget(object, "front", 0, 0, 400, 40)
    local bar = object:AddComponent(class)
    bar.foregroundWidget = front
    back:AddCollider()
    return bar, front, object
end
local function spans(widget, left, right)
    local middle = 500 + widget.transform.localPosition.x
    assert(middle - widget.width / 2 == left and middle + widget.width / 2 == right, middle .. ", " .. widget.width)
end
local bar, fill, barObject = newBar("UIProgressBar", 100)
local slider, _, sliderObject = newBar("UISlider", 300)
local scroll, handle = newBar("UIScrollBar", 500)
local thumb = ui.control(sliderObject, "thumb", 0, 0)
slider.thumb, scroll.barSize = thumb.transform, 0.25
ui.route(panel, "onScroll")
spans(fill, 300, 300)

bar.MinValue, bar.MaxValue = 0, 200
for _, value in ipairs({ 50, 50, 0 / 0, 900, 901 }) do bar.value = value end
heard("onScroll:UIProgressBar:50 onScroll:UIProgressBar:200")
bar:AutoProgress(true, 0, 100, 0.3125)
driver.wait(5)
heard("onScroll:UIProgressBar:0 onScroll:UIProgressBar:40 onScroll:UIProgressBar:80 onScroll:UIProgressBar:100")
spans(fill, 300, 500)
assert(driver.pixel(495, 100) == 255 and driver.pixel(505, 100) < 255)

-- A copy of a half-full bar has the whole track.
local copy = barObject:InstantiateWithParent(panel.transform):GetComponent("UIProgressBar")
copy.value = 200
spans(copy.foregroundWidget, 300, 700)
bar.fillDirection = 1
bar:ForceUpdate()
spans(fill, 500, 700)

-- A new size of the foreground is that of the whole track, around the same middle.
fill.width = 600
bar:ForceUpdate()
spans(fill, 500, 800)

-- The track makes the value jump; the thumb is held where it was taken.
ui.press(600, 300)
ui.move(900, 600)
ui.release(900, 600)
heard("onScroll:UISlider:0.75 onScroll:UISlider:1")
units.near(thumb.transform.localPosition, 200, 0, 0, 0.1)
ui.press(730, 340)
ui.move(530, 340)
ui.release(530, 340)
heard("onScroll:UISlider:0.5")

spans(handle, 300, 400)
ui.press(320, 500)
ui.move(470, 500)
ui.release(470, 500)
heard("onScroll:UIScrollBar:0.5")
spans(handle, 450, 550)
ui.tap(690, 500)
heard("onScroll:UIScrollBar:1")
spans(handle, 600, 700)
units.logged()
