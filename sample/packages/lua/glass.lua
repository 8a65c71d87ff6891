-- Frosted glass for windows: a raw image that shows the part of a blurred capture of the world that lies behind it.
local Glass = {}
Glass.__index = Glass

function Glass.New(image)
    -- This camera draws nothing itself: it begins with the main camera's picture.
    local object = GameObject.New("glass camera")
    local camera = object:AddComponent("Camera")
    camera.depth, camera.clear, camera.layerMask, camera.enabled = 0.5, 3, 0, false
    return setmetatable({ image = image, camera = camera, blur = object:AddComponent("ImageEffectUIBlur") }, Glass)
end

-- Of this frame's picture.
function Glass:Capture()
    self.camera.enabled = true
    self.image.texture = self.blur.tempRtLowB   -- reading it asks for the capture; nil the first time
end

function Glass:Tick()
    if self.camera.enabled and not self.blur.EnableUIBlur then
        self.camera.enabled, self.image.texture = false, self.blur.TempRtLowB
    end
    self.image.enabled = self.image.texture ~= nil
    if not self.image.gameObject.activeInHierarchy then return end

    -- The canvas's camera sees from -1 to 1 upwards.
    local corners, aspect = self.image:GetComponent("RectTransform").worldCorners, Screen.width / Screen.height
    local from, size = corners[1], corners[3] - corners[1]
    self.image.uvRect = _RectCtor_((from.x / aspect + 1) / 2, (from.y + 1) / 2, size.x / aspect / 2, size.y / 2)
end

return Glass
