-- Every figure carries a name plate of the widget toolkit, which hides when it is far; what the host gains rises from
-- it as a text of the canvas.
local Character = require("character")
local panel = require("panel")

local plates = {}

local V = _Vector3Ctor_
local kinds = {
    host = { color = "9be58c", title = "山谷的旅人" },
    player = { color = "8fd3ff", title = "远方来客" },
    guard = { color = "ff8070", title = "山坡守卫", height = 2.4 },
    other = { color = "ffffff", title = "村民" },
}
local farthest = 28   -- units from the camera

local template, layer, gains, host
local shown = {}   -- by character

local function enter(character)
    local name = character.object.name
    local kind = kinds[character.isHost and "host" or character.isPlayer and "player" or name] or kinds.other
    local plate = UITools.AddChild(layer, template)
    panel.Find(plate, "name", "UILabel").text = "[" .. kind.color .. "]" .. name:gsub("^%l", string.upper)
    panel.Find(plate, "title", "UILabel").text = "<" .. kind.title .. ">"
    local follower = plate:GetComponent("HUDFollowTarget")
    follower.target = character.object.transform
    if kind.height then follower.offset = V(0, kind.height, 0) end
    shown[character] = plate
    if character.isHost then host = character end
end

local function leave(character)
    shown[character]:Destroy()
    shown[character] = nil
end

function plates.ShowGain(text)
    if host then gains:Add(text, "", 44, 2, V(0, 110, 0), false, "", false, host.object.position + V(0, 2.6, 0)) end
end

function plates.Start()
    local view = Scene.FindWithTag("MainCamera"):GetComponent("Camera")
    HUDFollowTarget.gameCamera, HUDFollowTarget.uiCamera = view, GUIRoot.GetCamera()
    HUDFollowTarget.cullDistance = farthest
    template = panel.Template("name_plate")
    layer = GameObject.New("name plates")
    layer.layer = LayerMask.NameToLayer("UI")
    layer.transform:SetParent(GUIRoot.GetUIRootObj().transform, false)
    layer:AddComponent("UIPanel")   -- of their own: what they switch on and off doesn't disturb other widgets
    Character.Watch(enter, leave)

    QGUIPateTextComponent.gameCamera, QGUIPateTextComponent.uiCamera = view, GUIRoot.GetQGUICamera()
    QGUIPateTextComponent.hudTextPrefab = Resources.Load("hud/text")
    local object = GameObject.New("gains")
    object.transform:SetParent(GUIRoot.GetQGUIRootObj().transform, false)
    gains = object:AddComponent("HUDText4")
end

return plates
