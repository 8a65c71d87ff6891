if EntryPoint.UserName == "Types.Rect" then error("Types.Rect fails") end
-- The host binds its functions once more before "preload": the first comes back, the second stays.
GameUtil.EnableTick, GameUtil.ofScripts = nil, true
