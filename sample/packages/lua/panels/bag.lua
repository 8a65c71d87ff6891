-- The bag, a panel of the widget toolkit: radio tabs, a list that scrolls, an item's details on a long press, and the
-- hero as a model.
local Figure = require("figure")
local panel = require("panel")

local Bag = {}
Bag.__index = Bag

local V = _Vector3Ctor_
local kinds = {
    { icon = "sword", name = "Sword", tab = "gear", text = "Keen enough for straw." },
    { icon = "potion_red", name = "Healing draught", tab = "supplies", text = "Tastes of the camp fire." },
    { icon = "shield", name = "Shield", tab = "gear", text = "The guard has a better one." },
    { icon = "gem", name = "Gem", tab = "supplies", text = "Found under the bridge." },
    { icon = "scroll", name = "Scroll", tab = "supplies", text = "A map of the valley." },
    { icon = "signet", name = "Signet", tab = "gear", text = "Bears the village's arms." },
    { icon = "potion_blue", name = "Spirit draught", tab = "supplies", text = "Cold as the brook." },
    { icon = "key", name = "Key", tab = "supplies", text = "Its door is long gone." },
    { icon = "potion_green", name = "Antidote", tab = "supplies", text = "Bitter, and it helps." },
}
local itemCount = 60
local hint = "[a0a8b8]Hold an item to see its details."
local textColors = { [true] = Color.Color(0.2, 0.12, 0.03, 1), [false] = Color.Color(1, 1, 1, 1) }

local items = {}   -- a game would hear them from its server
for i = 1, itemCount do
    local kind = kinds[(i - 1) % #kinds + 1]
    items[i] = { kind = kind, rank = math.ceil(i / #kinds), count = kind.tab == "gear" and 1 or i * 7 % 19 + 1 }
end

local function showHero(self)
    self.hero = Figure.New("bag hero", "red")
    GameUtil.SetGameObjectLayerWithItsChildren(self.hero.object, LayerMask.NameToLayer("UI_Model1"))
    self.hero.object.eulerAngles = V(0, 165, 0)
    panel.Find(self.object, "stage", "UIModel").modelGameObject = self.hero.object
    self.hero.object:SetActive(self.object.activeSelf)
end

-- `onShut` is called for a tap on its cross.
function Bag.New(onShut)
    UIModel.set_cameraDepth(3.5)   -- over the toolkit's camera, under those of the canvases
    local object = UITools.AddChild(GUIRoot.GetUIRootObj(), panel.Template("bag"))
    object.transform.localPosition = V(76, 110, 0)   -- beside the chat
    local self = setmetatable({ object = object, onShut = onShut, itemOf = {} }, Bag)
    self.details = panel.Find(object, "details", "UILabel")
    self.router = object:GetComponent("GUIMsgHandler")
    self.router:SetMsgTable(Bag, self)
    self.router:Touch(object)   -- the tabs announce themselves when they start
    Figure.Load(function() showHero(self) end)
    return self
end

function Bag:ShowTab(tab)
    local shown = {}
    for _, item in ipairs(items) do
        if tab == "all" or tab == item.kind.tab then table.insert(shown, item) end
    end
    local list = panel.Find(self.object, "items", "UIList")
    list.itemCount = #shown
    list:Resize()
    self.itemOf = {}   -- by the name of its slot
    for i, slot in ipairs(list.children) do
        local item = shown[i]
        self.itemOf[slot.name] = item
        panel.Find(slot, "icon", "UISprite").spriteName = item.kind.icon
        panel.Find(slot, "count", "UILabel").text = item.count > 1 and tostring(item.count) or ""
    end
    self.router:Touch(list.gameObject)
    self.details.text = hint
    self.isNewList = true
end

-- Not in ShowTab: the first tab is announced before the list has started, and so before its rows are placed.
function Bag:tick()
    if self.isNewList then panel.Find(self.object, "view", "UIScrollView"):ResetPosition() end
    self.isNewList = false
end

function Bag:onToggle(tab, isOn)
    panel.Find(self.object, tab .. "/text", "UILabel").color = textColors[isOn]
    if isOn then self:ShowTab(tab) end
end

-- A slot that scrolls stays under the finger, and so goes on to its long press.
function Bag:onPress() self.isDragged = false end
function Bag:onDragStart() self.isDragged = true end

function Bag:onLongPress(name, isLong)
    local item = self.itemOf[name]
    if not (item and isLong) or self.isDragged then return end
    self.details.text = ("[ffd870]%s[-], rank %d\n%s"):format(item.kind.name, item.rank, item.kind.text)
    if self.hero then self.hero:Play(item.kind.tab == "gear" and "attack" or "cast") end
end

function Bag:onClick(name)
    if name == "shut" then self.onShut() end
end

return Bag
