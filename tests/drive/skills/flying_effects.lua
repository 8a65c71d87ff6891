-- Effects along Bézier curves, beams, lines, and the slide of the fallen.
local u, view = require("units"), require("flat_view")
view.lens.orthographicSize = 20
local function seen(x, y) return table.concat({ view.at(x / 10, y / 10) }, " ") end
local v, note, heard, dt = u.v, u.note, u.heard, u.dt
local zero, nan = v(0, 0, 0), 0 / 0
-- Destroys an object in a way that leaves it known to scripts.
local function lose(object)
    local parent = GameObject.New("parent")
    object.parent = parent
    parent:DestroyImmediate()
end
local fx, caster, target = GameObject.New("fx"), GameObject.New("caster"), GameObject.New("target")

-- Three reference points weigh 4, 6, 4. The caster faces +x, so its right is -z.
caster.position, caster.eulerAngles, target.position = v(1, 0, 0), v(0, 90, 0), v(8, 0, 0)
GameUtil.PlayFlyFx(fx, caster, target, zero, { v(0, 4, 0), v(2, 0, 0), v(0, 0, 3) }, 0.5, 2, note("there"))
for frame = 0, 4 do
    heard("")
    if frame < 3 then target.position = v(8, 0, frame) elseif frame == 3 then lose(target) end
    driver.wait()
    local t = (frame / 4) ^ 2
    local a, b, c, d = 4 * t * (1 - t) ^ 3, 6 * t ^ 2 * (1 - t) ^ 2, 4 * t ^ 3 * (1 - t), t ^ 4
    u.at(fx, a + b + 4 * c + 8 * d, 4 * a, -2 * b + math.min(frame, 2) * d)
end
heard("there")
assert(not fx:GetComponent("SkillFlyFx") and fx.forward.x > 0.5)

-- Without a life time it is there at once; the end function may start the next.
for _, lifeTime in ipairs({ 0, -1, nan }) do
    GameUtil.PlayFlyFx(fx, caster, nil, v(0, 0, 2), {}, lifeTime, 1, function()
        u.at(fx, 3, 0, 0)
        GameUtil.PlayFlyFx(fx, caster, nil, v(0, 1, 0), { v(nan, 0, 0) }, 0.25, -1, note("second"))
    end)
    driver.wait(6)
    u.at(fx, 1, 1, 0)
    heard("second")
end
for i, word in ipairs({ "table", "table", "float", "float", "function" }) do
    local arguments = { fx, caster, 1, zero, {}, 1, 1, print }
    arguments[i + 3] = true
    u.raises(("PlayFlyFx: param %d must be %s"):format(i + 1, word), GameUtil.PlayFlyFx, unpack(arguments))
end
u.raises("Lua traceback:", GameUtil.PlayFlyFx, fx, nil)
GameUtil.PlayFlyFx(target)
assert(not fx:GetComponent("SkillFlyFx"))

-- A beam from a hand to a target, tinted by the first band that holds their distance.
local beamObject, rod, hand = GameObject.New("beam"), GameObject.CreatePrimitive(Primitive.Cube), GameObject.New("hand")
local paint = GameUtil.SyncLoad("flight/paint.mat.z3kext")
rod.parent, rod.localPosition, rod:GetComponent("MeshRenderer").sharedMaterial = beamObject, v(0, 0, 0.5), paint
hand.parent = caster
hand.localPosition, hand.localEulerAngles = v(0, 2, -1), zero
target = GameObject.New("target")
local function aim(onStop) GameUtil.SetBeamFxData(beamObject, caster, target, "hand", "none", v(0, 0, 1), v(0, 2, 0), onStop) end
aim(function() note("stopped")() aim(note("again")) end)
local beam = beamObject:GetComponent("SkillBeamFx")
beam:AddNormalStateLimitItem(5, -3, Color.Color(1, 0, 0, 1))
beam:AddNormalStateLimitItem(5, 10, Color.Color(0, 0, 1, 1))
local function shows(distance, colour)
    target.position = v(distance, 0, 0)
    driver.wait()
    assert(seen(distance - 0.3, 2) == colour and seen(distance + 0.3, 2) == "0 0 0" and seen(0.7, 2) == "0 0 0", seen(2, 2))
end
shows(4.99, "255 0 0")
shows(7, "0 0 255")
beam:ChangeStateAndColor(2, Color.Color(0, 1, 0, 1))
shows(3, "0 255 0")
beam:ChangeStateAndColor(0, Color.Color(1, 1, 1, 1))
shows(8, "0 255 0")
shows(3, "255 0 0")
assert(paint:GetColor("_Color").g == 1, "the shared material stays as it is")
beam:SetStIsPointNode(true):SetEdIsPointNode(true):ChangeEndGo(fx)
driver.wait()
u.at(beamObject, 0, 2, 0)
u.near(beamObject.localScale, 1, 1, math.sqrt(2))
beam:Stop()
beam:Stop()
shows(6, "255 0 0")
heard("stopped")
beamObject:GetComponent("SkillBeamFx"):Stop()
heard("again")
lose(target)
aim()
assert(not beamObject.activeSelf)
driver.wait()
beamObject:GetComponent("SkillBeamFx"):ChangeStateAndColor(1, Color.Color(0, 0, 1, 1))
assert(rod:GetComponent("MeshRenderer").material:GetColor("_Color").b == 1, "it is tinted also while it is hidden")

-- A line is shifted as a whole, and ends by its life time or by Stop.
local line = fx:AddComponent("SkillLineFx")
line:Play(caster, nil, 0, zero, note("never"))
assert(not fx.activeSelf)
line:Play(caster, hand, 0, v(0, 0, 2), note("replaced"))
driver.wait(3)
u.at(fx, 3, 0, 0)
u.near(fx.transform:TransformPoint(v(0, 0, 1)), 2, 2, 0)
line:Play(caster, caster, 0.625, v(nan, 0, 0), note("over"))
driver.wait()
heard("")
driver.wait(3)
heard("over")
assert(line.isnil)
u.at(fx, 3, 0, 0)

-- The effects of skill acts take their object with them, unless they were stopped.
local flying, lasting = GameObject.New("flying"), GameObject.New("lasting")
flying:AddComponent("FlyEffect"):Init(caster, nil, v(0, 4, -1), {}, 0.5, 1)
lasting:AddComponent("LineEffect"):Init(caster.transform, hand.transform, 0.5, zero)
lasting:GetComponent("LineEffect"):Stop()
driver.wait(3)
u.at(flying, 0, 2, 0)
driver.wait()
assert(flying.isnil and lasting.localScale.z > 2)

-- End functions that are replaced, or whose object goes first, are released without a call.
do
    local kept, object, other = setmetatable({}, { __mode = "k" }), GameObject.New("dropped"), GameObject.New("other")
    local function dropped()
        local onEnd = u.note("dropped")
        kept[onEnd] = true
        return onEnd
    end
    local line = object:AddComponent("SkillLineFx")
    for _ = 1, 2 do
        GameUtil.PlayFlyFx(object, other, nil, zero, {}, 9, 1, dropped())
        GameUtil.SetBeamFxData(object, other, other, "", "", zero, zero, dropped())
        line:Play(other, other, 9, zero, dropped())
    end
    object:Destroy()
    driver.wait(2)
    collectgarbage()
    assert(not next(kept))
end

-- The slide: 4 units from 10 a second, slowing by 12.5. The body is held there.
local body = GameUtil.SyncLoad("flight/body.prefab.z3kext"):Instantiate()
GameUtil.AddDieFlyEffect(body, v(4, 9, 0), "no such clip")
driver.wait()
u.at(body, 0, 0, 0)
GameUtil.AddDieFlyEffect(body, v(4, 9, 0), "clip")
assert(body:FindChild("model"):GetComponent("Animation"):IsPlaying("clip"))
for _, x in ipairs({ 1.25, 2.3047, 3.1641, 3.8281, 4 }) do
    driver.wait()
    u.at(body, x, 0, 0)
end
driver.wait(20)
body.position = v(4, 5, 0)
driver.wait()
u.at(body, 4, 0.1, 0)
GameUtil.AddDieFlyEffect(body, body.position, "clip")
GameUtil.AddDieFlyEffect(body, v(nan, 0, 0), "clip")
driver.wait(2)
u.at(body, 4, 0.1, 0)
u.raises("AddDieFlyEffect: param 3 must be string", GameUtil.AddDieFlyEffect, body, zero)
heard("")
u.logged()
