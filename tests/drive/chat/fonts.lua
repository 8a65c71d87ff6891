-- Which font a text gets: that of a face's template, or the first "default" font that the device has seen.
local units = require("units")
local path = "chat/face.prefab.z3kext"
local template = GameUtil.SyncLoad(path)
local own = template:GetComponent("CustomFont").font
local builtIn = Resources.Load("fonts/default")
assert(own and own ~= builtIn)

local function fontOf(html) return html.gameObject:FindChild("label"):GetComponent("UILabel").trueTypeFont end
local html = UITools.AddChild(GUIRoot.GetUIRootObj(), GameObject.New("text")):AddComponent("KGUIHTML")
html.defaultFont = builtIn
driver.log()
html:ForceHtmlText(('<font face="%s">a'):format(path))
assert(fontOf(html) == own)

local stored = UITools.AddChild(GUIRoot.GetUIRootObj(), template):GetComponent("KGUIHTML")
driver.wait()
assert(fontOf(stored) == builtIn, "a stored text is drawn in its first frame")

GameObject.New("set-up"):AddComponent("KGUIHTMLTest")
stored:ForceUpdate()
assert(fontOf(stored) == own, "on a new device")
units.logged()
