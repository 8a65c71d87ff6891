-- Texts for other programs: UTF-16, little-endian, without a mark at the beginning.
assert(GameUtil.Utf8ToUnicode("A你") == "A\0\96\79")
assert(GameUtil.UnicodeToUtf8("A\0\96\79") == "A你")
assert(GameUtil.Utf8ToUnicode("") == "")
assert(GameUtil.Utf8ToUnicode(nil) == nil)
driver.quit(0)
