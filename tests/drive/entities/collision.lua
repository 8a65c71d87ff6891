-- Unit colliders: who is listed, and who pushes the host back.
local u = require("units")
local util, v, Collider = GameUtil, u.v, CustomColliderComponent

local host = u.new(0, 0, 0, true)
local own = u.collider(host, 1, 0.5)
local unit = u.new(2, 7, 0)
local other = u.collider(unit, 2, 1, 2)

-- Returns where a step from the origin ends, and whether the host posted it.
local function step(x)
    host.position = v(0, 0, 0)
    local before = #u.posts
    function TickGame() own:HostHeroTryMoveToInQ7(v(x, 0, 0), false, true) end
    driver.wait()
    function TickGame() end
    return host.position.x .. (#u.posts > before and " posted" or "")
end
assert(step(0.75) == "0.5 posted")
other:SetColliderState(false)
assert(step(0.75) == "0.75")
other:SetColliderState(true)
util.SetECObjectCampMask(unit, 1)
assert(step(0.75) == "0.75", "its own camp")
util.SetECObjectIsBuilding(unit, true)
assert(step(0.75) == "0.5 posted")
other:HostHeroTryMoveToInQ7(v(1, 0, 0))
assert(step(0.75) == "0.75", "overlapped before")
other:HostHeroTryMoveToInQ7(v(2, 0, 0))
assert(not own:NeedStopMove(v(2, 0, 0)) and not own:HitOthers(v(2, 0, 0)), "the legacy list is empty")

-- Ids: 0 and a taken one are refused. A hidden unit leaves the list, and a stale copy can't take the live one with it.
local copy = u.new(30, 0, 0)
local stale = u.collider(copy, 2, 1, 2)
Collider.AddNPC(u.id(0), stale)
assert(not stale.IsValid and stale.UUID == u.id(0) and other.UUID == u.id(2))
unit:SetActive(false)
assert(not other.IsValid and step(0.75) == "0.75")
Collider.AddNPC(u.id(2), stale)
copy:SetActive(false)
unit:SetActive(true)
copy:SetActive(true)
copy:SetActive(false)
assert(other.IsValid and not stale.IsValid and step(0.75) == "0.5 posted")
Collider.AddNPC(u.id(3), other)
unit:DestroyImmediate()
assert(step(0.75) == "0.75")
u.logged()
u.raises("8 bytes", Collider.RemoveNPC, "short")

-- The legacy list.
Collider.RemoveNPC(u.id(1))
Collider.USE_Q7_COLLIDER = false
Collider.AddNPC(u.id(1), own)
util.SetECObjectIsPlayer(host, true)
unit = u.new(2, 0, 0)
other = u.collider(unit, 2, 1)
host.position = v(0, 0, 0)
assert(Collider.HitNPC(v(0.6, 9, 0), own) and not Collider.HitNPC(v(0.5, 0, 0), own), "touching is no overlap")
assert(Collider.HitHost(v(1, 0, 0), other) and not Collider.HitHost(v(1, 0, 0), own))
assert(own:NeedStopMove(v(1, 0, 0)))
util.SetECObjectIsPlayer(unit, true)
assert(not own:NeedStopMove(v(1, 0, 0)))
own:TryMoveTo(v(1, 0, 0))
u.at(host, 0.5, 0, 0)
other:TryMoveTo(v(1, 0, 0))
u.at(host, -0.5, 0, 0)
u.at(unit, 1, 0, 0)
u.collider(u.new(-1.5, 0, 0), 3, 1)
host.position = v(0, 0, 3)
own:TryMoveTo(v(0, 0, 0))
u.at(host, 0, 0, 3)   -- the gap is too narrow
assert(not Collider.HitNPC(v(0, 0, 0), nil))
u.logged("主角进行碰撞检测")

-- What was listed under the other setting stays, and is reported once it is destroyed.
Collider.USE_Q7_COLLIDER = true
unit:DestroyImmediate()
assert(not own:HitOthers(v(2, 0, 0)))
u.logged("其ID为2")

-- A unit that ends without ever having been active, or with its parent in this very frame, gives its id back.
unit = u.new(30, 0, 0)
unit:SetActive(false)
u.collider(unit, 9, 1)
unit:Destroy()
driver.wait()
step(0.75)
unit = u.new(30, 0, 0)
unit.parent = GameObject.New("camp")
assert(u.collider(unit, 9, 1).IsValid)
unit.parent:Destroy()
local heir = u.collider(u.new(30, 0, 0), 9, 1)
driver.wait()
assert(unit.isnil and heir.IsValid)
u.logged()
