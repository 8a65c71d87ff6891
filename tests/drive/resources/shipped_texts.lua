-- Texts that are shipped with the application; a tester's own lie below the asset folder and come first.
local read = StreamingAssetHelper.ReadFileText
assert(read("config/platform.xml"):find("<platform ", 1, true))
assert(read("config/none.xml") == "")
assert(StreamingAssetHelper.MakePath("config/a b.xml") == "assets:///config/a b.xml")

require("write_file")(EntryPoint.AssetsPath .. "/streamingassets/config/platform.xml", "mine")
assert(read("config/platform.xml") == "mine")
StreamingAssetHelper.SetDebugBaseDir("/nowhere")
assert(read("config/platform.xml"):find("<platform ", 1, true))
