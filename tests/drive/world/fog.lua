-- The fog of war as scripts see it: placed, shown, and without a picture or a file.
local u, view = require("units"), require("flat_view")
view.fromAbove()
local fog = GameObject.New("fog"):AddComponent("FOWInit")
fog.blurPixel = 9
fog:SetRenderPos(100, 200)
local system = Scene.Find("FOWSystem"):GetComponent("FOWSystem")
u.near(system.mOrigin, -156, 20, -56)
fog:SetRenderSize(256)
u.near(system.mOrigin, -28, 20, 72)
driver.wait()
assert(fog.blurPixel == 1)

local render = Scene.Find("fowRoot").transform:GetChild(0).gameObject
fog:SetRenderPos(0, 0)
u.at(render, 100, 20, 200)
u.near(render.localScale, 5.12, 5.12, 1)
render.position = u.v(0, 0, 0)
fog:AddCharactor(view.eye, u.id(7), 35)
driver.wait(3)
view.shows(0, 0, view.black)
fog:RemoveRevealer(u.id(7))
fog:SaveFogOfWarTex()
fog:SetFogOfWarTex()
assert(not io.open(GameUtil.GetAssetsPath() .. "/localfow.sv"))

system.enableRender = false
driver.wait()
assert(not render.activeSelf)
fog:Release()
fog:RemoveRevealer(u.id(7))
driver.wait()
assert(render.isnil and system.isnil and not Scene.Find("fowRoot"))
u.logged()
