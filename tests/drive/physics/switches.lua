-- The two switches of an entity's physics only check their arguments.
local entity, plain = GameObject.New("entity"), GameObject.New("plain")
GameUtil.AddECObjectComponent({}, entity)
for _, name in ipairs({ "SetUsePhysic", "SetPhysicLock" }) do
    local function fails(...) return select(2, pcall(GameUtil[name], ...)) end
    assert(fails(entity, true) == nil)
    assert(fails(1, true):find(name .. ": param 1 must be gameobject", 1, true))
    assert(fails(entity, 1):find(name .. ": param 2 must be boolean", 1, true))
    assert(fails(plain, true):find("stack traceback"))
end
