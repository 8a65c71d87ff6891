-- A skinned figure as it is drawn: two poses, half a fade, mirrored, its head turned, its bones replaced, baked.
--! options --lua @DRIVE@/animation/lua --size 320x180
local dummy = require("dummy")
dummy.Load("stage"):Instantiate()
local function colorAt(x, y)
    local r, g, b = driver.pixel(160 + 10 * x, 50 + 10 * y)
    return r > 200 and "red" or g > 200 and "green" or b > 200 and "blue" or "-"
end
-- What shows where the left arm is level or raised, and the right one raised, half raised or level.
local function arms(wanted)
    local found = table.concat({ colorAt(-4, 4), colorAt(-1, 7), colorAt(1, 7), colorAt(3.1, 6.1), colorAt(4, 4) }, " ")
    if found ~= wanted then error(found, 2) end
end

local object, actions = dummy.New()
driver.wait(2)
arms("red - - - green")
actions:PlayAnimationWithBlend("@raise", 0.5, 0)
driver.wait(15)
arms("red - - green -")
driver.wait(16)
arms("red - green - -")

-- The bake stays as it was, also where its bones have long gone elsewhere.
local skin = object:FindChild("skin"):GetComponent("SkinnedMeshRenderer")
local statue = GameObject.CreatePrimitive(Primitive.Cube)
local baked = statue:GetComponent("MeshRenderer")
skin:BakeMesh(baked.sharedMesh)
baked.sharedMaterial = skin.sharedMaterial
object.position = _Vector3Ctor_(100, 0, 0)
driver.wait()
arms("red - green - -")
statue:Destroy()

-- A second one, at the same time in another pose, mirrored.
local other = dummy.New()
other:GetComponent("ActionComponent").enabled = false
other:GetComponent("Animator"):Play("left")
driver.wait()
arms("- red - - green")
object.position = _Vector3Ctor_(0, 0, 0)
driver.wait()
arms("red red green - green")
other:Destroy()

-- The head turns by 60 of the 90 degrees to the host, and the nose then reaches 3.46 to the right.
actions:PlayAnimation("idle")
driver.wait()
assert(colorAt(2, 10.5) == "-")
local host = GameObject.New("HostPlayer")
host.position = _Vector3Ctor_(10, 5, 0)
driver.wait(120)
assert(colorAt(3.2, 10.5) == "blue" and colorAt(3.7, 10.5) == "-")

-- One bone for three bind poses: the left arm follows it, far from the object's own place; the rest is as modelled.
local holder = GameObject.New("holder")
local bone = GameObject.New("bone")
bone.parent = holder
bone.position, bone.eulerAngles = _Vector3Ctor_(-1, 4, 0), _Vector3Ctor_(0, 0, -90)
GameUtil.RedirectBones(holder, skin, { "nowhere" })
assert(#skin.bones == 3)
GameUtil.RedirectBones(holder, skin, { "nowhere", "bone" })
assert(#skin.bones == 1)
driver.wait()
arms("- red - - green")
object.position = _Vector3Ctor_(100, 0, 0)
driver.wait()
arms("- red - - -")
holder:Destroy()
driver.wait()
arms("- - - - -")
assert(select(2, pcall(GameUtil.RedirectBones, object, skin, "bone")) == "RedirectBones: param 3 must be table")
assert(select(2, pcall(GameUtil.RedirectBones, object, 1, {})):find("Lua traceback:", 1, true))
