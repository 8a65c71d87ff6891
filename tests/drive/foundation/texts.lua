-- Texts as scripts want them.
assert(StringUtil.ConverString("a\\nb\\\\n\n") == "a\nb\\\n\n")
for text, number in pairs{ ["12"] = 12, [" -7 "] = -7, ["12a"] = 0, [""] = 0, ["99999999999"] = 0 } do
    assert(StringUtil.StringToInt(text) == number, text)
end
assert(StringUtil.StringToInt(nil) == 0)
assert(StringUtil.HasEmoji("好😀") and not StringUtil.HasEmoji("你好"))
assert(StringUtil.RemoveEmoji("你😀好😀😀!") == "你好!")

-- For other programs: UTF-16, little-endian, without a mark at the beginning.
assert(GameUtil.Utf8ToUnicode("A你") == "A\0\96\79")
assert(GameUtil.UnicodeToUtf8("A\0\96\79") == "A你")
assert(GameUtil.Utf8ToUnicode("") == "")
assert(GameUtil.Utf8ToUnicode(nil) == nil)
