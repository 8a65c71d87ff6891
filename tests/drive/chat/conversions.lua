-- The chat's conversions, with hooks that are absent, decline, fail, or convert a text themselves.
local units, fuzz = require("units"), require("fuzz")
local chat = ECChatUtility

local function converts(name, cases)
    for _, case in ipairs(cases) do
        local found = chat[name](case[1], case.with)
        assert(found == (case[2] or case[1]), ("%s(%q) is %q"):format(name, case[1], found))
    end
end
local function raises(text, ...)
    local ok, message = pcall(...)
    assert(not ok and message:find(text, 1, true), message)
end
local octets = Octets.fromString

-- Without hooks.
converts("PreProcessChatInput", { { "a[ff00AA]b[-]c", "abc" }, { "\\[ff00AA]x[12345]" }, { "a\0\255", "a\0\239\191\189" } })
converts("GenerateRichText", {
    { "[ff0000]red[-] & {item:1:x\\}}\\[\\", "<font color=#ff0000>red</font> & (None:item,1,x\\})[\\" },
    { "[ff0000]a[00ff00]b[-]c", "<font color=#ff0000>a<font color=#00ff00>b</font>c</font>" },
    { "[ff0000]a[00ff00]b[-][-]{a:b" },
})
converts("GeneratePlainText", { { "[ff0000]x[b]{item:1:Sword}[-]", "[ff0000]xSword[-]" }, { "[-]\\[a][ab\\", "\\[a][ab\\" } })
converts("ClearItemByType", { { "x[a 1]y[b 2]z", "xy[b 2]z", with = "a" } })
local sent, data = chat.InputToClient("[item 1]")
assert(sent == "[item 1]" and data == nil)
raises("bad param #1 (must not be null)", chat.GenerateRichText, {})
raises("Lua traceback:", chat.ServerToText, "text", GameObject.New("no octets"))
raises("SetMsgTable #2 must be a table", chat.SetMsgTable, 1, {})
raises("SetMsgTable #3 must be a table", chat.SetMsgTable, {})

-- Hooks may be inherited.
local hooks, instance = {}, {}
chat.SetMsgTable(setmetatable({}, { __index = hooks }), instance)
function hooks:ChatItemFormatter(whole, kind, first, second, isInput)
    assert(self == instance and whole:find("^%[.*%]$"))
    if kind == "fail" then error("no such item") end
    local given = kind == "obj" and GameObject.New("no octets") or octets(first)
    return ("<%s|%s|%s|%s>"):format(kind, first, second, tostring(isInput)), given, kind ~= "no"
end
converts("ClearItem", {
    { "[item 123][i,5,abc][a 1 2 3]", "<item|123||true><i|5|abc|true><a|1|2|true>" },
    { "[ab12][ item ][FF0000]", "<ab|12||true><item|||true><FF|0000||true>" },
    { "[a 1 2 3 4][ab12345][abcdef][]\\[item 1]" },
})
sent, data = chat.InputToClient("[a 1][no 2][obj 3][fail 4]")
assert(sent == "<a|1||true>[no 2]<obj|3||true>[fail 4]", sent)
assert(data:getBytes() == "12", "a declined item's data counts")
units.logged("no such item")

function hooks:S2CItem_ParseData(given) return given == data and { "x", {} } or "no table" end
assert(chat.ServerToText("[a 1]", data) == "<a|1||false>")
raises("S2CItem_ParseData: #1 must be table", chat.ServerToText, "", octets(""))

local seen = {}
function hooks:HtmlEscape(unit)
    seen[#seen + 1] = unit
    if unit == "!" then error("can't escape") end
    return unit == "<" and "&lt;" or unit ~= "?" and unit or {}
end
function hooks:FormatHtmlText(kind, param, text) return kind .. param .. chat.GenerateRichText(text) end
converts("GenerateRichText", { { "<😀!?{a:1:[00ff00]<}", "&lt;😀a1<font color=#00ff00>&lt;</font>" } })
assert(#seen == 6 and #seen[2] == 3, "each unit, in order, also half a character")

function hooks:HtmlEscape(unit)
    chat.SetMsgTable({ HtmlEscape = function(_, later) return later:upper() end }, {})
    collectgarbage()
    return unit
end
converts("GenerateRichText", { { "abc", "aBC" } })

-- Hostile and random texts.
chat.SetMsgTable({}, {})
for _, piece in ipairs({ "[ff0000]", "[", "{a:", "{a::", "[a ", "\\" }) do
    local text = piece:rep(100000) .. "end[-][-]"
    for _, name in ipairs({ "PreProcessChatInput", "ClearItem", "GenerateRichText" }) do
        assert(chat[name](text):find("end"), name .. piece)
    end
    assert(chat.GeneratePlainText(piece:rep(100000) .. "end"):find("end"), piece)
end
function hooks:HtmlEscape(unit) return unit end
function hooks:S2CItem_ParseData() return {} end
chat.SetMsgTable(hooks, instance)
for _ = 1, fuzz.rounds(500) do
    local text = fuzz.damaged("[ff0000]中{item:1:x\\}}[a 1,2 3][-]\\😀")
    for _, name in ipairs({ "PreProcessChatInput", "InputToClient", "GenerateRichText", "GeneratePlainText" }) do
        assert(chat[name](text))
    end
    assert(chat.ServerToText(text, data) and chat.ClearItemByType(text, "a"))
end
