-- Each line of a wrapped link reaches the script once; the shared emoji table is read once.
local panels = require("panels")
local table1, table2 = GameUtil.SyncLoad("chat/emoji.bytes.z3kext"), GameUtil.SyncLoad("chat/other.bytes.z3kext")

-- Five ideographs a line, of which the link begins with the fourth; its upper left corner lies at 100, 600.
local object, text = panels.box(GUIRoot.GetQGUIRootObj(), "bubble", 200, 500, 200, 200, "InlineText")
text.emojiContent, text.fontSize, text.text = table1, 40, "国国国[8#4000000000#3#-4#5_6#国国国国]国"
local clicks = {}
text:RegisterHrefClickEvent(function(...) clicks[#clicks + 1] = table.concat({ ... }, " ") end)
text.OnHrefClick:AddListener(function(name) clicks[#clicks + 1] = name end)
driver.wait(2)
assert(text.preferredWidth == 320, text.preferredWidth)

local function tapped(x, y)
    clicks = {}
    panels.tap(x, y)
    return table.concat(clicks, ";")
end
local expected = "国国国国;8 4000000000 3 -4 5_6 国国国国"
local second = 580 - text.preferredHeight / 2
assert(tapped(260, 580) == expected, clicks[2])
assert(tapped(140, second) == expected)
assert(tapped(140, 580) == "" and tapped(200, second) == "" and tapped(260, second) == "", "beside the link")

text.emojiContent, text.overrideEmojiContent = table2, table2
assert(text:GetOverrideEmojikey("wink") == "[0]", "none is loaded yet")
text:SetVerticesDirty()
driver.wait()
assert(text:TotalCountOfEmoji() == 2 and text:EmojiKey(3) == "[1]" and text:EmojiKey(2) == "")
assert(text:GetOverrideEmojikey("wink") == "[w]" and not pcall(text.GetOverrideEmojikey, text, "smile"))

text:RegisterHrefClickEvent(function() object:Destroy() end)
text.OnHrefClick:AddListener(function() text.text = "" end)
assert(tapped(260, 580) == "国国国国" and object.isnil)
