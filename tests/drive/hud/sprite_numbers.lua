-- HUDNumber: the sprites of a content, their places, their way, and the pool.
local u, view = require("units"), require("hud_view")
local object = UITools.AddChild(view.toolkit, GameUtil.SyncLoad("hud/number.prefab.z3kext"))
local hud = object:GetComponent("HUDNumber")
local function sprite(i) return object.transform:GetChild(i - 1):GetComponent("UISprite") end

for _, case in ipairs({
    { "Exp120", "ExpTitle Exp1 Exp2 Exp0" }, { "Money5", "MoneyTitle Money5" }, { "-HP7", "Reduce- Reduce7" },
    { "+HP31", "AttackAdd+ AttackAdd3 AttackAdd1" }, { "damage9万", "Attack9 Attack万" }, { "crit8", "CritTitle Crit8" },
    { "damage", "" }, { "exp1", "" },
}) do
    hud:Add(case[1], 0)
    driver.wait()
    local names = {}
    for i = 1, object.transform.childCount do
        if sprite(i).gameObject.activeSelf then table.insert(names, sprite(i).spriteName) end
    end
    assert(table.concat(names, " ") == case[2], case[1])
    hud:Clear()
end
assert(object.transform.childCount == 4, "a shorter number keeps the spare sprites")
assert(table.remove(driver.log()).text == "Content formate is wrong")

-- 80, 22 and 40 wide. It stays for 1 s, then rises by 40 and fades within 3 s.
hud:Add("Exp12", 1)
driver.wait(8)
for i, x in ipairs({ -31, 20, 51 }) do
    u.near(sprite(i).transform.localPosition, x, 0, 0)
    assert(select(i, driver.pixel(480 + math.floor(x / 2), 270)) == 255)
end

-- This one begins to move later, so the first is pushed above it.
hud:Add("Exp", 0.25)
driver.wait(2)
u.near(sprite(1).transform.localPosition, -31, 2, 0)
driver.wait(14)
u.near(u.v(sprite(1).alpha, sprite(1).transform.localPosition.y, 0), 0.5, 29.63, 0, 0.01)
driver.wait(9)
assert(not sprite(1).gameObject.activeSelf and hud.isVisible)
driver.wait(2)
assert(not hud.isVisible)
u.logged()
