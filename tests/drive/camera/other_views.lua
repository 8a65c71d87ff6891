-- The third view, the boss view, the world map's view, and the flight to a boss.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

-- The third view starts from the follow controller's pose, looking along -x; its right is +z.
local third = rig.camThirdView
rig.camMode = 1
third:OnSetTouchDeltaX(10)
driver.wait()
at(eye, 6, 1.5, 0)
driver.log()
third:SetArea(v(10, 0, -1.2), v(0, 5, 20))
assert(driver.log()[1].text == "边界范围设置错误")
third.enable, third.lookTrans, third.targetOffset = true, GameObject.New("focus").transform, v(0, 1, 0)
third:OnSetTouchDeltaY(5)
driver.wait()
at(eye, 6.5, 1.5, -1)
at(third.LookTarget, -33.5, 0.5, -1)
driver.wait()
at(eye, 6.75, 1.5, -1.2)

-- From outside the area: freely inwards, onto the bound outwards.
third:SetPosition(v(30, 2, 0))
third.xSpeed, third.zSpeed = 0, -20
driver.wait()
at(eye, 29, 2, 0)
third.zSpeed = 1
driver.wait()
at(eye, 10, 2, 0)
third:OnSetTouchDeltaZoom(10)
at(third.transform, 10, 2, 0)
third:OnSetTouchDeltaZoom(-50)
at(third.transform, 40, 2, 0)
assert(third.cameraDis == 70)

-- The boss view.
local view, boss = rig.camBoss, GameObject.New("boss")
boss.position = v(0, 5, 10)
view.player, view.target, view.targetHeightOffset = host.transform, boss.transform, 9
view:RegisterOnTargetDestroy(units.note("lost"))
rig.camMode = 2
driver.wait()
at(eye, 0, 2, -2)
near(eye.forward, 0, math.sqrt(0.5), math.sqrt(0.5))
close(lens.fieldOfView, 49.5)
boss.position, view.targetHeightOffset = v(20, -12, -10), 2
driver.wait()   -- half way
at(eye, -2, 2, 0)
units.faces(eye, 90)
view:OnLateTick(0, v(1, 0, 0))
at(view.transform, -2, 2, -1)
units.faces(view.transform, 90)
for _ = 1, 2 do
    boss:Destroy()
    driver.wait(3)
    units.heard("lost")
    boss = GameObject.New("boss")
    view.target = boss.transform
end

-- The world map: an inch is 96 pixels.
local map = rig.camBigWorldFreeView
map.maxFollowDistance = 1
assert(map.maxFollowDistance == 2 and map.defaultFollowDistance == 2)
map.maxFollowDistance, map.defaultFollowDistance = 10, 3
map.minFollowistance = 12
assert(map.minFollowistance == 10 and map.defaultFollowDistance == 10)
map.MinPosition, map.MaxPosition, map.targetYaw, map.targetPitch = { x = -1, y = -1 }, { x = 1, y = 1 }, 225, 60
rig.camMode = 3
driver.wait()
local root2 = math.sqrt(2)
at(eye, -5 / root2, 5 * math.sqrt(3) + 1.5, -5 / root2)
map:OnSetTouchDeltaX(96)
at(map.target, -1, 0, 4 / root2)
map:OnSetTouchDeltaY(96)
at(map.target, -1 - root2, 0, 1)
driver.wait()
near(map.CurrentTargetPosition, -1 - root2, 0, 1)
map.target.gameObject:Destroy()
driver.wait()
assert(map.LookTarget.gameObject.name == "BigWorldFreeViewLookTarget")

-- The flight: half of the rest a frame, from 12 to 4 units before the boss; it has arrived within 0.45 of them.
rig.camMode = 0
driver.step(0.125)
local function fly(callback)
    local motion = GameObject.New("flight"):AddComponent("BossCamMotion")
    motion:RegisterOnMotionEnd(callback)
    driver.wait(2)
    motion:StartMotion(boss.transform, v(0, 1, 0), 12, 4, 4, 1, 2, 0)
    return motion
end
local motion = fly(units.note("arrived"))
driver.wait()
at(eye, 0, 1, 8)
units.faces(eye, 180)
driver.wait(3 + 7)
units.heard("")
driver.wait()
units.heard("arrived")
driver.wait(15)
assert(not follow.enable)
driver.wait()
assert(follow.enable and motion.isnil)
at(eye, 6, 1.5, 0)
units.heard("")

-- Its callback may start the next flight, here from above; and a flight that is destroyed gives the rig back.
motion = fly(function() motion:StartMotion(boss.transform, v(0, 0, 0), 20, 4, 0, 0, 0, -90) end)
driver.wait(40)
at(eye, 0, 20, 0)
local second = fly(nil)
motion:Destroy()
driver.wait()
assert(not follow.enable, "the second one has it now")
second.gameObject:Destroy()
driver.wait()
assert(follow.enable)

-- So does one whose object was never active, and one whose delays are no numbers.
local asleep = GameObject.New("asleep")
asleep:SetActive(false)
asleep:AddComponent("BossCamMotion"):StartMotion(boss.transform, v(0, 0, 0), 4, 4, 1, 0, 0, 0)
assert(not follow.enable)
asleep:Destroy()
driver.wait(2)
assert(follow.enable)
fly(units.note("arrived")):StartMotion(boss.transform, v(0, 0, 0), 4, 4, 1, 0 / 0, 0, 0)
driver.wait(2)
units.heard("arrived")
assert(follow.enable)
units.logged()
