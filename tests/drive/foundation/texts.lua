-- Texts as scripts want them.
assert(StringUtil.ConverString("a\\nb\\\\n\n") == "a\nb\\\n\n")
for text, number in pairs{ ["12"] = 12, [" -7 "] = -7, ["12a"] = 0, [""] = 0, ["99999999999"] = 0 } do
    assert(StringUtil.StringToInt(text) == number, text)
end
assert(StringUtil.StringToInt(nil) == 0)
assert(StringUtil.HasEmoji("好😀") and not StringUtil.HasEmoji("你好"))
assert(StringUtil.RemoveEmoji("你😀好😀😀!") == "你好!")
