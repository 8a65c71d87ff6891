-- Distances, blends and the argument errors of the world's functions.
local V = _Vector3Ctor_
assert(GameUtil.Distance(V(1, 1, 1), V(3, 4, 7)) == 7 and GameUtil.DistanceH(V(1, 1, 1), V(4, 9, 5)) == 5)
assert(GameUtil.Lerp(V(0, 0, 0), V(2, 4, 8), 0.25).z == 2 and GameUtil.Lerp(V(0, 0, 0), V(2, 4, 8), 2).y == 4)
assert(GameUtil.Lerpf(2, 4, 0.5) == 3 and GameUtil.Lerpf(2, 4, -1) == 2 and GameUtil.Lerpf("x", 4, 0.5) == 2)
assert(GameUtil.LerpAngle(350, 10, 0.5) == 360 and GameUtil.LerpAngle(10, 350, 0.5) == 0)
assert(GameUtil.ShaderPropertyToID("_Color") == GameUtil.ShaderPropertyToID("_Color"))
assert(GameUtil.ShaderPropertyToID("_Color") ~= GameUtil.ShaderPropertyToID("_Glow"))

for _, case in ipairs({
    { "GetSupportPlaneHeight", 1 }, { "GetNavMeshHeight", 1 }, { "CheckLinePointAvailable", 2, V(0, 0, 0) },
    { "CheckArcPointAvailable", 3, V(0, 0, 0), V(1, 0, 0), 5 },
}) do
    local _, text = pcall(GameUtil[case[1]], unpack(case, 3))
    assert(text:find(("%s: param %d must be vector3"):format(case[1], case[2])), text)
end
