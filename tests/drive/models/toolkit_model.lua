-- Models and effects that toolkit widgets carry, and a model that a panel clips.
local u, touchables, paint = require("units"), require("touchables"), require("paint")
local root, panel = touchables.panel("bag")
touchables.widget(root, "back", 960, 540, 1920, 1080)   -- white
UIModel.set_cameraDepth(3.5)
local object, widget = touchables.widget(root, "hero", 960, 540, 540, 540, "UIModel")   -- 1 x 1 in the world
local model, glow = GameObject.CreatePrimitive(Primitive.Cube), GameObject.New("glow")
paint(model, "Unlit", 1, 0, 0)
model.layer, widget.modelGameObject, widget.fx, widget.mOffsetY, widget.mOffsetZ = 19, model, glow, 1, 3
local camera = widget.modelCamera
driver.wait()
assert(select(2, driver.pixel(960, 540)) == 0 and select(2, driver.pixel(960, 780)) == 255)
assert(camera.gameObject.parent == UIModel.get_root2attachCamera() and not widget.IsLayerChanglable)

panel.clipping = 2
for _, case in ipairs({
    -- the clip's left and right; the viewport's, and the model's x
    { 0, 1920, 690, 1230, 100 }, { 960, 1920, 960, 1230, 99.25 }, { 0, 960, 690, 960, 100.75 }, { 0, 694 }, { 0, 300 },
    { 0, 1920, 690, 1230, 100 },
}) do
    panel.clipRegion = _Vector4Ctor_((case[1] + case[2]) / 2, 540, case[2] - case[1], 1080)
    driver.wait()
    assert(camera.enabled == (case[3] ~= nil))
    if case[3] then
        local box = camera.viewport
        u.near(u.v(box.x * 1920, (box.x + box.width) * 1920, box.height), case[3], case[4], 0.5, 0.1)
        u.at(model, case[5], 0, -47)
        u.at(glow, case[5], 0, -47)
    end
end

object:SetActive(false)
assert(not camera.enabled and not model.activeSelf)
object:SetActive(true)
assert(camera.enabled and model.activeSelf)

-- A copy has a camera of its own, and takes only that one with it.
local objects = driver.objects("GameObject")
widget.modelGameObject = nil
for _ = 1, 1000 do object:InstantiateWithParent(root.transform):Destroy() end
driver.wait(2)
assert(driver.objects("GameObject") == objects and not camera.isnil)

-- An effect goes with its anchored widget.
local _, carrier = touchables.widget(root, "carrier", 0, 0, 10, 10, "UIParticle")
carrier.modelGameObject = glow
carrier:SetAnchor(object, 0, 0, 0, 0)
object.transform.localPosition = u.v(1500, 540, 0)
driver.wait()
u.at(glow, 1, 0, 0)
u.logged()
