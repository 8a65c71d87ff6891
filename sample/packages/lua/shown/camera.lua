-- The client's follow camera drives the scene's: a drag turns it, a pinch or the wheel zooms, and hills, bridges and
-- walls pull it in. A house in its way turns transparent.
local camera = {}

local zoomPerNotch = 1.5   -- units
local view, follow

local function layer(name) return 2 ^ LayerMask.NameToLayer(name) end

function camera.Follow(object)
    view = Scene.FindWithTag("MainCamera")
    local rig = GameUtil.GetMainCamera()
    rig.camera = view:GetComponent("Camera")
    rig.cameraPush = view:GetComponent("ECCameraPush") or view:AddComponent("ECCameraPush")

    -- The search for obstacles starts at the target: from the feet it would find the ground.
    local waist = GameObject.New("waist").transform
    waist:SetParent(object.transform, false)
    waist.localPosition = _Vector3Ctor_(0, 1, 0)

    follow = rig.camMain
    follow.target = waist
    follow.targetOffset = _Vector3Ctor_(0, 1, 0)
    follow.minFollowistance, follow.maxFollowDistance = 3, 20
    follow.defaultFollowDistance = 11
    follow.targetYaw, follow.targetPitch = 270, 14   -- looking north
    follow.fov = rig.camera.fieldOfView
    follow:ForcePosition()
    -- Only now: obstacles are looked for towards where the rig stood before.
    follow.raycastLayer = layer("Terrain") + layer("Building")
    view.position, view.rotation = follow.transform.position, follow.transform.rotation
    view:AddComponent("CameraCoverCheck").layerMask = layer("SmallBuilding")
end

function camera.Tick()
    local isOverPanel = EventSystem.current and EventSystem.current:IsPointerOverUi()
    if follow and not isOverPanel then GameUtil.GetMainCamera().CurCam:OnSetTouchDeltaZoom(Input.wheel * zoomPerNotch) end
end

-- The point of the ground that is seen at a pixel; nil for the sky.
function camera.GroundAt(pixel)
    local scale = math.tan(math.rad(view:GetComponent("Camera").fieldOfView / 2)) / (Screen.height / 2)
    local x, y = (pixel.x - Screen.width / 2) * scale, (pixel.y - Screen.height / 2) * scale
    local direction = view.forward + view.right * x + view.up * y
    local _, hit = Physics.RayCastByVec(view.position, direction, 200, layer("Terrain"))
    return hit and hit.point
end

return camera
