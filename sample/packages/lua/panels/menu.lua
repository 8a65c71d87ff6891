-- The menu button, and the window that it slides in. Each of the window's tabs shows the panel of its name.
local Glass = require("glass")
local panel = require("panel")

local Menu = {}

local slideTime = 0.25   -- seconds
local margin = 32        -- between the open window and the screen's edge
local textColors = { [true] = Color.Color(0.2, 0.12, 0.03, 1), [false] = Color.Color(1, 1, 1, 1) }

function Menu:Created()
    self.window = self.object:FindChild("window")
    self.closedPlace = self.window:GetComponent("RectTransform").anchoredPosition
    self.pages = {}   -- by tab; each is made when it is first shown
end

-- The owner may listen with `menu.onSlide = function(isOpen, seconds)`.
function Menu:SetOpen(isOpen)
    self.isOpen = isOpen
    self.object:FindChild("open"):SetActive(not isOpen)
    self.object:FindChild("close"):SetActive(isOpen)
    self.window:SetActive(true)
    self.glass = self.glass or Glass.New(panel.Find(self.window, "glass", "RawImage"))
    if isOpen then self.glass:Capture() end
    if not next(self.pages) then self:onBoolValueChanged("hero", true) end

    if self.slide then self.slide:Kill(false) end
    local place = _Vector2Ctor_(isOpen and -margin or self.closedPlace.x, self.closedPlace.y)
    self.slide = DOSwingUtils.AnchorPos(self.window:GetComponent("RectTransform"), place, slideTime, function()
        self.window:SetActive(isOpen)
    end)
    if self.onSlide then self.onSlide(isOpen, slideTime) end
end

function Menu:tick()
    if self.glass then self.glass:Tick() end
end

function Menu:onClick(name)
    if name == "menu button" then self:SetOpen(not self.isOpen) end
end

function Menu:onBoolValueChanged(tab, isOn)
    self.pages[tab] = self.pages[tab] or panel.Open(tab, self.window:FindChild("pages"))
    self.pages[tab].object:SetActive(isOn)
    panel.Find(self.window, "tabs/" .. tab .. "/text", "Text").color = textColors[isOn]
end

return Menu
