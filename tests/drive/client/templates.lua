-- Scripts copy a loaded template, and use it where its top object is wanted.
local stored = Resources.Load("qgui/prefab/main_bg")
local top = stored.gameObject
assert(stored:GetComponent("Transform") == top:GetComponent("Transform"))
assert(not Scene.Find(top.name), "the template itself is not in the scene")
assert(stored.name == "main_bg" and stored.transform == top.transform)

local copy = stored:Instantiate()
assert(copy ~= top and Scene.Find(copy.name) == copy)
for _, search in ipairs{ "GetComponentsInChildren", "GetComponentsInParent" } do
    assert(#stored[search](stored, "Transform") == #copy[search](copy, "Transform"), "as a copy answers")
end
assert(stored:GetComponentInParent("Transform") == top.transform)
top:SetActive(false)
assert(#stored:GetComponentsInChildren("Transform") == 0 and not stored:GetComponentInParent("Transform"))
top:SetActive(true)
local placed = stored:InstantiateEx(_Vector3Ctor_(1, 2, 3), Quaternion.identity)
assert(placed.position.y == 2)
local child = stored:InstantiateWithParent(copy:GetComponent("Transform"))
assert(child:GetComponent("Transform").parent == copy:GetComponent("Transform"))

-- As an argument that must be a scene object.
assert(#GameObject.GetRenderersInChildren(stored) == #top:GetRenderersInChildren())
local holder = copy:AddComponent("RelatedModelComponent")
holder.modelList = { stored }
assert(holder.modelList[1] == top)

local stone = GameUtil.SyncLoad("maps/valley/stone.mat.z3kext")
local other = stone:Instantiate()
other.renderQueue = 2345
assert(other ~= stone and other.shader == stone.shader and stone.renderQueue == 2000)

-- Its own objects stay apart from the scene.
local function refused(action, ...)
    local ok, text = pcall(action, ...)
    assert(not ok and text:find("main_bg belongs to a loaded asset", 1, true), text)
end
local function count() return #driver.roots() + #top:GetComponentsInChildren("Transform") end
local before = count()
refused(function() stored.transform.parent = copy.transform end)
refused(function() copy.parent = top end)
refused(stored.InstantiateWithParent, stored, top.transform)
assert(count() == before)

-- Without its top object it would be of no use: it is loaded anew.
for _, destroy in ipairs{ "Destroy", "DestroyImmediate" } do
    local object = Resources.Load("qgui/prefab/main_bg").gameObject
    object[destroy](object)
    driver.wait()
    assert(Resources.Load("qgui/prefab/main_bg"):Instantiate())
end
