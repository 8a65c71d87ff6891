-- Recovery empties the client's asset folder, and no other.
local folder = EntryPoint.AssetsPath
local function list()
    return (io.popen("ls '" .. folder .. "'"):read("*a"):gsub("\n", " "))
end
for _, name in ipairs{ "localfow.sv", "a.SV", "b.txt", "logs/old/1.txt", "logs/2.sv", "other/b.txt" } do
    require("write_file")(folder .. "/" .. name, "x")
end

local outside = folder .. "-outside"
os.execute(("mkdir -p '%s' && touch '%s/kept' && ln -s '%s' '%s/link'"):format(outside, outside, outside, folder))

-- A folder that was somebody's before the client was pointed at it.
EntryPoint.AssetsPath = folder .. "/other"
driver.log()
driver.message("Boot", "RecoveryClient", "")
driver.wait(2)
assert(driver.log()[1].text:find("held other files", 1, true))
assert(io.open(folder .. "/other/b.txt"))

EntryPoint.AssetsPath = folder
driver.message("Boot", "RecoveryClient", "")
driver.wait(2)
local box = Scene.Find("panel_updatemessagebox"):GetComponent("UIPanelUpdateMessageBox")
assert(box.Txt_Message.text == "recovery complete")
box:OnOK()
local ok, text = pcall(driver.wait, 2)
assert(not ok and text:find("the client has quit", 1, true), text)
assert(list() == "client_folder.sv localfow.sv ", list())
assert(io.open(outside .. "/kept"), "a link goes, but not what it leads to")
driver.quit(0)
