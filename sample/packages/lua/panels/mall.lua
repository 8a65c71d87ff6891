-- The goods of configs/malldata.xml in a grid that scrolls. A tap buys one.
local hero = require("hero")
local panel = require("panel")

local Mall = {}

local icons = {   -- by the template id of what is sold
    [501] = "potion_red", [502] = "potion_blue", [503] = "potion_green", [504] = "scroll", [505] = "key",
    [506] = "gem", [507] = "sword", [508] = "shield", [509] = "signet",
}
local healing = { [501] = 200 }

local function namesOf(item) return item.Name:match("(.*)|(.*)") end   -- English, Chinese

function Mall:Created()
    local catalogue = ECMall.ECMall()
    catalogue:Init()
    local template, grid = panel.Template("good"), self.object:FindChild("goods").transform
    local atlas = GameUtil.SyncLoad("surfaces/hud.atlas.z3kext")
    self.items = {}   -- by the name of their cell
    for _, page in ipairs(catalogue:GetCatalogList()) do
        for _, entry in ipairs(page.ItemList) do
            local item, cell = catalogue:GetItem(entry.ID), template:InstantiateWithParent(grid)
            cell.name = "good " .. item.ID
            self.items[cell.name] = item
            panel.Find(cell, "icon", "Image").sprite = atlas:GetSprite(icons[item.TemplID])
            panel.Find(cell, "name", "Text").text = ("%s\n<color=#a8bad6>%s</color>"):format(namesOf(item))
            panel.Find(cell, "price", "Text").text = tostring(item.CurrentPrice)
            cell:FindChild("hot"):SetActive(item.IsHot)
        end
    end
    self:ShowGold()
end

-- What the hero can't pay for can't be tapped.
function Mall:ShowGold()
    panel.Find(self.object, "gold", "Text").text = tostring(hero.gold)
    for name, item in pairs(self.items) do
        panel.Find(self.object, name, "Button").interactable = item.CurrentPrice <= hero.gold
    end
end

function Mall:onClick(name)
    local item = self.items[name]
    if not item then return end   -- the scroll bar
    hero.gold = hero.gold - item.CurrentPrice
    hero.health = math.min(hero.health + (healing[item.TemplID] or 0), hero.fullHealth)
    panel.Find(self.object, "receipt", "Text").text = ("Bought: %s  %s"):format(namesOf(item))
    self:ShowGold()
end

return Mall
