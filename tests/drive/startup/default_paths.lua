-- Without settings all lies in the folder that the system gives the client.
--! options --set AssetsPath= --set LuaPath=
assert(EntryPoint.AssetsPath == os.getenv("XDG_DATA_HOME") .. "/game_client/files", EntryPoint.AssetsPath)
assert(EntryPoint.LuaPath == EntryPoint.AssetsPath)
