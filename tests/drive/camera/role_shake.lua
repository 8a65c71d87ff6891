-- A model jolts, and its name plate's anchor stays. Frames last 1/8 s.
local u = require("units")
local v = u.v
local function child(name, parent, position)
    local object = GameObject.New(name)
    object.transform:SetParent(parent.transform, false)
    object.localPosition = position
    return object
end
local root = GameObject.New("root")
root.position, root.eulerAngles, root.localScale = v(10, 0, 0), v(0, 90, 0), v(2, 2, 2)
local model = child("model", root, v(0, 0, 0))
local hud = child("hud", model, v(0, 1, 0))

-- One turn in four frames, in the world's axes and units.
GameUtil.PlayRoleShake(model, 0.5, 0.5, 4, 1)
for _, step in ipairs({ { 14, 0, 1.5 }, { 10, 3, 1.481 }, { 8, 0, 1.4268 }, { 10, -1, 1.3457 }, { 10, 0, 1 } }) do
    driver.wait()
    u.at(model, step[1], 0, step[2])
    u.near(model.localScale, step[3], step[3], step[3])
    u.at(hud, 10, 2, 0)
end
local shaker = model:GetComponent("RoleShaker")
assert(not shaker.enabled)
GameUtil.AddRoleShake(model)
assert(driver.objects("RoleShaker") == 1)

-- The anchor follows the root's size.
root.localScale = v(4, 4, 4)
GameUtil.PlayRoleShake(model, 0.5, 0.5, 4, 1)
driver.wait()
u.at(hud, 10, 4, 0)
driver.wait(4)

-- Without a parent, without an anchor, below a parent without a size.
driver.log()
local lone, bare = GameObject.New("lone"), child("bare", root, v(0, 0, 0))
GameUtil.PlayRoleShake(lone, 1, 1, 1, 1)
GameUtil.AddRoleShake(bare)
root.localScale = v(0, 0, 0)
local tiny = child("tiny", root, v(0, 0, 0))
local tinyHud = child("hud", tiny, v(0, 1, 0))
GameUtil.PlayRoleShake(tiny, 1, 1, 1, 1)
driver.wait()
local log = driver.log()
assert(#log == 2 and log[1].text == "必须要有父物体" and log[2].text == "没有hud挂点,bare")
assert(not lone:GetComponent("RoleShaker"))
u.at(lone, 0, 0, 0)
u.near(bare.localScale, 1, 1, 1)
u.at(tinyHud, 10, 0, 0)
root:Destroy()
driver.wait()
GameUtil.PlayRoleShake(bare, 1, 1, 1, 1)
u.raises("Lua traceback:", GameUtil.AddRoleShake, 5)
