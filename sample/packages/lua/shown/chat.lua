-- A chat window of the widget toolkit. What the player types goes the whole way of a message, but for the server, and
-- also stands in a bubble over the host, with "[0]" to "[3]" as emoji. chat_hooks.lua tells the items.
local hooks = require("chat_hooks")
local panel = require("panel")
local walker = require("shown.walker")

local chat = {}

local V = _Vector3Ctor_
local greeting = "[8fd3ff]Welcome to the valley![-] [fire] 欢迎你来到这个美丽的山谷，请点一下：[item 1]"
local mostLines, lineWidth, bubbleSeconds = 100, 468, 5
local window, cover, list, joystick, screenWidth, screenHeight
local lines = {}
local bubble, words
local bubbleTime = 0

local function stackLines()
    local y = 0
    for _, line in ipairs(lines) do
        line.transform.localPosition = V(0, y, 0)
        y = y - line.height
    end
end

-- Adds a line of display text.
function chat.Show(text)
    if #lines == mostLines then table.remove(lines, 1).gameObject:Destroy() end
    local object = GameObject.New("line")
    object.layer = list.layer
    object.transform:SetParent(list.transform, false)
    local line = object:AddComponent("KGUIHTML")
    line.defaultFont, line.maxLineWidth, line.depth = words.font, lineWidth, 1
    line.autoScroll = AutoScrollType.AUTO_BOTTOM
    line:ForceHtmlText("<font size=24>" .. ECChatUtility.GenerateRichText(text))
    table.insert(lines, line)
    stackLines()
end

local function showBubble(text)
    words.text = ECChatUtility.GeneratePlainText((text:gsub("%[(%d)%]", "\1%1"))):gsub("\1(%d)", "[%1]")
    local rectangle = words:GetComponent("RectTransform")
    rectangle.sizeDelta = { x = math.min(words.preferredWidth + 1, 420), y = 0 }
    rectangle.sizeDelta = { x = rectangle.sizeDelta.x, y = words.preferredHeight }
    bubble.sizeDelta = { x = rectangle.sizeDelta.x + 40, y = rectangle.sizeDelta.y + 20 }
    bubbleTime = bubbleSeconds
end

-- The window's message table.
function chat:onSubmit(_, input)
    local sent, data = ECChatUtility.InputToClient(ECChatUtility.PreProcessChatInput(input.value))
    input.value = ""
    if sent == "" then return end
    local text = ECChatUtility.ServerToText(sent, data or Octets.Octets())
    chat.Show("[9be58c]You:[-] " .. text)
    showBubble(text)
end

function chat.Start()
    ECChatUtility.SetMsgTable(hooks, chat)
    window = panel.Template("chat"):InstantiateWithParent(GUIRoot.GetUIRootObj().transform)
    list = window:FindChild("lines")
    local router = window:GetComponent("GUIMsgHandler")
    router:SetMsgTable(chat, chat)
    router:Touch(window)

    local canvas = GUIRoot.GetQGUIRootObj()
    -- The world's touches know nothing of the toolkit: an invisible graphic of the canvas covers the window.
    cover = panel.Template("chat_cover"):InstantiateWithParent(canvas.transform)
    cover.transform.siblingIndex = 0
    bubble = panel.Template("bubble"):InstantiateWithParent(canvas.transform):GetComponent("RectTransform")
    bubble.transform.siblingIndex = 0
    words = panel.Find(bubble.gameObject, "words", "InlineText")
    bubble.gameObject:SetActive(false)
    joystick = panel.Find(canvas, "Joystick", "VirtualJoystick")
    chat.Show(ECChatUtility.ServerToText(greeting, Octets.Octets()))
end

-- Below the portrait.
local function placeWindow()
    screenWidth, screenHeight = Screen.width, Screen.height
    local top = GUIRoot.GetUIRoot().activeHeight / 2
    window.transform.localPosition = V(28 - top * screenWidth / screenHeight, top - 190, 0)
    -- Letters are made for the screen's pixels, so words have other widths now.
    for _, line in ipairs(lines) do line:ForceUpdate() end
    stackLines()
end

-- Returns whether the host's head is in front of the camera.
local function placeBubble()
    local camera = GameUtil.GetMainCamera().camera
    local place = camera.transform:InverseTransformPoint(walker.host.object.position + V(0, 2.5, 0))
    local height = 2 * place.z * math.tan(math.rad(camera.fieldOfView / 2))
    if height <= 0 then return false end
    local anchor = { x = 0.5 + place.x / height * screenHeight / screenWidth, y = 0.5 + place.y / height }
    bubble.anchorMin, bubble.anchorMax = anchor, anchor
    return true
end

function chat.LateTick(dt)
    local isResized = Screen.width ~= screenWidth or Screen.height ~= screenHeight
    if isResized and window.activeInHierarchy then placeWindow() end
    panel.Cover(cover, window)
    joystick.enabled = not panel.IsTyping()
    if bubbleTime > 0 then
        bubbleTime = bubbleTime - dt
        bubble.gameObject:SetActive(bubbleTime > 0 and walker.host ~= nil and placeBubble())
    end
end

return chat
