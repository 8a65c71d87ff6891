-- The preview actor, its registry, its camera and its mover.
local acts, u = require("acts"), require("units")
local same, near, v = acts.same, acts.near, u.v

local players = PlayerMgr.get_GetInstance()
same(players:AddPlayerEntity("hero") .. players:AddPlayerEntity("hero"), "12")
local first = players:GetPlayerEntityById(1).m_player
players:DeletaPlayerEntityById(1)
players:DeletaPlayerEntityById(1)
assert(not first.activeSelf and players:GetPlayerEntityById(1) == nil)
u.logged()

-- Without a template there is an empty model, on which all operations do nothing.
local nobody = players:GetPlayerEntityById(players:AddPlayerEntity("nobody"))
u.logged("skill_assets/nobody")
assert(nobody == players:GetPlayerEntityById(3) and nobody.m_player.name == "nobody")
nobody:PlayAnimation("@wave")
assert(nobody:GetClipByName("@wave") == nil and nobody:GetActionNameByAnimationName("wave") == nil)

local actor = players:GetPlayerEntityById(2)
same(table.concat(actor:GetAllBindPoint(), " "), "pa_follow pa_head pa_position weaponbone_r")
assert(actor:GetPlayerBindPoint("weaponbone_r") and not actor:GetPlayerBindPoint("weaponbone_l"))
assert(actor:GetClipByName("@wave") and not actor:GetClipByName("@Wave"))
same(actor:GetActionNameByAnimationName("bow"), "@bow")
actor:SetPosition(v(0 / 0, 0, 0))
u.at(actor.m_player, 0, 0, 0)

local mover = actor.m_player:AddComponent("PlayerMove")
driver.wait()
mover:Play(2, 0.5, 0.25, false)
driver.wait()
u.at(actor.m_player, 0, 0, 0)
driver.wait(9)
u.at(actor.m_player, 0, 0, -2)
mover:Play(2, 0, 0, true)
driver.wait(2)
u.at(actor.m_player, 0, 0, -2)

local camera = GameObject.New("camera")
local follow = camera:AddComponent("PlayerCamController")
follow._target, follow._maxPitch, follow._maxFollowDistance = actor.m_player.transform, 30, 4
driver.wait()
follow.cameraController.targetPitch, follow.cameraController.defaultFollowDistance = 80, 20
driver.wait(30)
near(camera.eulerAngles.x, 30, 0.01)
u.at(camera, 4 * math.cos(math.rad(30)), 1.5 + 2, -2)
u.logged()

-- The editor's scene calls its quit action, which is the only way to this test's exit code.
--! exit 7
camera:AddComponent("SkillEditorScene")
driver.wait()
SkillEditorScene.set_QuitAction(function() os.exit(7) end)
