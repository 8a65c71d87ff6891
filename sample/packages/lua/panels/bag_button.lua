-- The button that opens the bag. The bag is a panel of the toolkit, which the world's touches don't know of: an
-- invisible graphic of the canvas covers it.
local Bag = require("panels.bag")

local BagButton = {}

function BagButton:Created()
    self.cover = self.object:FindChild("bag cover")
end

-- The owner may listen with `button.onOpen = function()`.
function BagButton:SetOpen(isOpen)
    self.isOpen = isOpen
    self.bag = self.bag or Bag.New(function() self:SetOpen(false) end)
    self.bag.object:SetActive(isOpen)
    self.cover:SetActive(isOpen)
    self:tick()
    if isOpen and self.onOpen then self.onOpen() end
end

function BagButton:onClick(name)
    if name == "bag button" then self:SetOpen(not self.isOpen) end
end

-- Each system fits its units to the screen in its own way; their cameras show the same part of the world.
function BagButton:tick()
    if not self.isOpen then return end
    local scale = GUIRoot.GetUIRootObj().transform.localScale.x / GUIRoot.GetQGUIRootObj().transform.localScale.x
    self.cover.transform.localScale = _Vector3Ctor_(scale, scale, 1)
    self.cover.position = self.bag.object.position
end

return BagButton
