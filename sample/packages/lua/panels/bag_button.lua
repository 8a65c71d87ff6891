-- The button that opens the bag. The bag is a panel of the toolkit, which the world's touches don't know of: an
-- invisible graphic of the canvas covers it.
local Bag = require("panels.bag")
local panel = require("panel")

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

function BagButton:tick()
    if self.isOpen then panel.Cover(self.cover, self.bag.object) end
end

return BagButton
