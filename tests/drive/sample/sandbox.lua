-- The key B opens the sandbox, whose skills hit its monsters, and leads back to the world.
--! options --lua @SAMPLE@/packages/lua
local u, panels = require("units"), require("panels")
driver.step(1 / 30)
driver.wait(function() return require("shown.walker").host end)
local host = require("shown.walker").host.object
local stand = host.position

for _ = 1, 2 do
    panels.type("b")
    local actors = SkillPlayerMgr.get_Instance()
    local player = actors:GetPlayer()
    driver.wait()
    local monsters = actors:GetMonsters()
    assert(#monsters == 3)
    local before = monsters[3]:GetPos()
    panels.tap(1740, 170)
    driver.wait(8)
    panels.type("1")
    local eye = Scene.FindWithTag("MainCamera")
    for _ = 1, 45 do
        driver.wait()
        assert(eye.position.y > 5, "the leap shakes the camera where it is")
    end
    assert(player.m_curSkillData.id == 2 and (monsters[3]:GetPos() - before).z > 0.5)

    panels.tap(1520, 125)
    driver.wait(75)
    assert(Scene.Find("Summoned") and Scene.Find("frost").parent.parent.name == "monster")

    before = player:GetPos()
    panels.press(240, 230)
    panels.move(240, 100)
    driver.wait(15)
    panels.release(240, 100)
    assert((player:GetPos() - before).z < -1.5)

    panels.type("b")
    assert(actors:GetPlayer() == nil and Scene.FindWithTag("MainCamera").name == "Main Camera")
end

-- The floor ends 30 units from its middle, and so do his walks.
driver.step(1 / 10)
panels.type("b")
local player = SkillPlayerMgr.get_Instance():GetPlayer()
local middle = player:GetPos()
for key in ("wdsa"):gmatch(".") do
    player.m_player.parent.position = middle + _Vector3Ctor_(0, 0, 10)   -- clear of the wall
    driver.key(key, true)
    driver.wait(110)
    driver.key(key, false)
    driver.wait()
    local way = player:GetPos() - middle
    local farthest = math.max(math.abs(way.x), math.abs(way.z))
    assert(farthest > 29 and farthest < 30, key)
end
panels.type("b")
u.at(host, stand.x, stand.y, stand.z)
u.logged()
