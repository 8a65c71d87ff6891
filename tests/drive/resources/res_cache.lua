-- Parked objects: hidden, handed back oldest first, and destroyed when there are too many or nobody wants them.
local function park(path, name, asset)
    local object = GameObject.New(name)
    GameUtil.AddResCache(path, object, asset)
    return object
end
assert(select("#", GameUtil.FindResCache("a")) == 2 and GameUtil.FindResCache("a") == nil)
assert(select(2, pcall(GameUtil.AddResCache, "a", 7)):find("Lua traceback:"))
assert(not pcall(park, "a", "x", 7) and GameUtil.GetResCacheCount() == 0)

local wall = GameUtil.SyncLoad("models/wall.prefab.z3kext")
local first, second = park("a", "first", wall), park("a", "second")
Scene.Load("world")
assert(not first.activeInHierarchy and first.parent.name == "ResCacheRoot")
local object, asset = GameUtil.FindResCache("a")
assert(object == first and asset == wall and first.parent.name == "ResCacheRoot")

-- A full cache makes room within the path; a new path always has some.
GameUtil.SetMaxResCacheCount(2)
local third, fourth, other = park("a", "third"), park("a", "fourth"), park("b", "other")
driver.wait()
assert(second.isnil and not third.isnil and GameUtil.GetResCacheCount() == 3)

-- Idle ones go, as many as asked; one that is gone already doesn't count.
GameUtil.SetMaxResCacheTime(1)
driver.wait(50)
assert(GameUtil.UpdateResCache(0) == 0)
local young = park("c", "young")
third:DestroyImmediate()
driver.wait(20)
assert(GameUtil.UpdateResCache(1) == 1 and GameUtil.GetResCacheCount() == 2 and not GameUtil.FindResCache("a"))
assert(GameUtil.UpdateResCache(0) == 1)
driver.wait()
assert(fourth.isnil and other.isnil and not young.isnil)

GameUtil.RemoveAllResCache()
driver.wait()
assert(young.isnil and not first.isnil and GameUtil.GetResCacheCount() == 0)
