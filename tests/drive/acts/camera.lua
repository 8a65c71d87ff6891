-- The camera act and the image-effect act, on a preview actor.
local acts, u = require("acts"), require("units")
local v = u.v
local actor = acts.actor(100, 0, 0)
local function play(kind, record) acts.play(actor, 4, kind, record) end

play("CameraAnimation", '{"ShakeType":2}')
driver.wait()
u.logged("there is no main camera")

local view = require("flat_view")
local holder = GameObject.New("holder")
holder.position = v(0, 0, -10)
view.eye.transform:SetParent(holder.transform, false)

-- Each begins by putting the camera where its parent is.
play("CameraAnimation", '{"ShakeType":2,"ShakeTime":0.5,"IncreaseTime":0.25,"ReductionTime":0.25,"Reduction":1,"ShakeAmount":3}')
driver.wait(4)
u.at(view.eye, 0, 0, -7)
driver.wait(6)
u.at(view.eye, 0, 0, -10)

play("CameraAnimation", '{"ShakeType":1,"ShakeTime":1,"Reduction":0.25,"ShakeAmount":0.5}')
local shaken = 0
for _ = 1, 10 do
    driver.wait()
    local away = GameUtil.Distance(view.eye.position, holder.position)
    assert(away <= 0.5 - 0.25 * math.min(shaken, 2) + 1e-4)
    shaken = shaken + (away > 0 and 1 or 0)
end
assert(shaken == 2)

play("CameraAnimation", '{"ShakeType":0,"CameraAnimation":"drift"}')
driver.wait(8)
acts.near(holder.position.x, 1, u.dt + 1e-3)
holder:GetComponent("Animation"):Stop()
holder.position = v(0, 0, -10)

-- ECCameraShake plays a clip, too, at its speed.
local other = GameObject.New("other")
other:AddComponent("ECCameraShake"):Play(0, 1, 0, 1, Resources.Load("skill_assets/drift"), 2)
driver.wait(4)
u.at(other, 1, 0, 0)
driver.wait()
u.at(other, 0, 0, 0)

-- The corners take a vignette's colour and lose it again; a blur smears a cube's edge outward.
for type = 1, 2 do
    play("ImageEffect", '{"ImageEffectType":' .. type .. ',"Para":[0.5,50,1,0,0,1,0]}')
    driver.wait(4)
    assert(view.at(3.9, 1.9) > 150 and view.at(0, 0) < 30)
    driver.wait(8)
    view.shows(3.9, 1.9, view.black)
end
local cube = GameObject.CreatePrimitive(3)
cube.position = v(2, 0, 0)
require("paint")(cube, "Unlit", 1, 1, 1)
driver.wait()
view.shows(2.7, 0, view.black)
play("ImageEffect", '{"ImageEffectType":0,"Para":[1,0.2,0.4]}')
driver.wait(4)
assert(view.at(2.7, 0) > 30)
u.logged()

-- Without a parent the camera shakes where it is.
view.eye:DestroyImmediate()
local eye = GameObject.New("eye")
eye.tag, eye.position = "MainCamera", v(1, 2, 3)
eye:AddComponent("Camera")
for _ = 1, 2 do   -- the second begins during the first
    play("CameraAnimation", '{"ShakeType":1,"ShakeTime":0.5,"ShakeAmount":0.5}')
    driver.wait(2)
end
driver.wait(6)
u.at(eye, 1, 2, 3)
u.logged("the main camera has no parent")
