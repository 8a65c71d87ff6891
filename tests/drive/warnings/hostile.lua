-- Warnings and their tweens, given odd values.
local hostile = require("hostile")
require("flat_view").fromAbove()
GameObject.CreatePrimitive(Primitive.Plane)
local function new(name) return GameUtil.SyncLoad("arts/" .. name .. ".prefab.z3kext"):Instantiate() end
local function cube(name, parent)
    local object = GameObject.CreatePrimitive(Primitive.Cube)
    object.name, object.parent = name, parent
    return object
end
local fan, box, mesh, meshes = new("fan"), new("box"), cube("mesh"), GameObject.New("meshes")
local root = cube("root", meshes)
cube("base", root)
cube("head", root)
local control = meshes:AddComponent("FxAreaWarningCtl")
control.shapeType = 0
local function projected(object)
    return { object:GetComponent("FXTweenProjectorMan"), "SetFxRadius nnnnb", "SetFxSize nnnnnb", "SetTweenScale nnn",
             "PlayTweenScale nnn", "PlayTweenColor_2 ccn", "PlayTween", "FadeColorAlpha nn", "SetRotate n", "SetPosition vn",
             "InitFx b", "duration= n", "height= n", "playStyle= i" }
end
local function tween(class, field)
    return { mesh:AddComponent(class), "from= v", "to= v", field, "PlayForward", "ResetToBeginning" }
end

hostile.run(600, { fan, box, mesh, meshes }, {
    projected(fan), projected(box), tween("FXTweenGameObjectScale", "duration= n"),
    tween("FXTweenRotation", "quaternionLerp= b"),
    { control, "SetPosOffset v", "SetFaceOffset n", "SetCircleRadius n", "SetBoxBaseSize nn", "SetBoxHeadHeightOffset n" },
    { mesh:AddComponent("SectorArea"), "myMeshType= i", "radius= n", "angleDegree= n", "segments= n", "width= n",
      "CreateMesh" },
    { mesh:AddComponent("UnitAreawarningComponent"), "FadeColorAlpha nn", "SetRotate n", "SetRadius n" },
    { meshes:AddComponent("MonsterWarningArea"), "Init inn", "Show b" },
})
driver.pixel(0, 0)
