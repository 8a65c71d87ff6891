-- Web requests of scripts: each is answered once, in a later frame, with what came or with what went wrong.
local folder = EntryPoint.AssetsPath .. "/web"
local write = require("write_file")
local function read(path)
    local file = io.open(path)
    return file and file:read("*a")
end
local url = require("http_server")(folder)
local nobody = "http://127.0.0.1:1/"

local heard = {}
local function hear(...) heard[#heard + 1] = { n = select("#", ...), ... } end
local function answer(isAsked)
    assert(isAsked == true and #heard == 0)
    driver.wait(function() return heard[1] end)
    return unpack(table.remove(heard), 1, 4)
end
local function logged(text)
    for _, entry in ipairs(driver.log()) do
        if entry.text:find(text, 1, true) then return entry.kind end
    end
end

-- Downloads: a file is there as a whole or as it was.
local file = folder .. "/file.txt"
write(file, "old")
for _, address in ipairs({ url .. "/missing", url .. "/cut", nobody }) do
    local ok, from, to, reason = answer(GameUtil.downLoadUrl(address, file, hear))
    assert(ok == false and from == address and to == file and #reason > 0)
    assert(read(file) == "old" and logged(address .. "  download error:True  " .. reason) == "Message")
end
write(folder .. "/binary", "a\0b\r\n")
local ok, _, _, body = answer(GameUtil.downLoadUrl(url .. "/binary", file, hear))
assert(ok and body.string == "a\0b\r\n" and read(file) == body.string)
local reason
ok, _, _, reason = answer(GameUtil.downLoadUrl(url .. "/binary", folder, hear))
assert(ok == false and logged("download exception:" .. reason) == "Message")
assert(not io.popen("ls -a '" .. folder .. "'/.."):read("*a"):find("web.", 1, true), "nothing is left of it")

-- Posts. The server answers with what it was sent.
local function echo(isAsked)
    local ok, _, name, body = answer(isAsked)
    assert(ok and name == "7")
    return type(body) == "string" and body or body.string
end
local function expect(sent, ...)
    for _, text in ipairs({ ... }) do assert(sent:find(text, 1, true), sent) end
end
local there = url .. "/echo"
expect(echo(GameUtil.httpPost(there, 7, "a\0b", hear, { ["X-A"] = 1, [2] = "two" })), "POST /echo", "X-A: 1\n", "2: two\n",
       "Content-Type: application/x-www-form-urlencoded\n", "\n\na\0b")
expect(echo(GameUtil.httpPost(there, 7, body, hear, "no headers")), "\n\na\0b\r\n")
expect(echo(GameUtil.httpPostForm(there, 7, { ["a b"] = "1&2" }, hear)), "\n\na+b=1%262")
expect(echo(GameUtil.httpPostForm(there, 7, { a = 1, [2] = "two", b = body }, hear)),
       "multipart/form-data", 'name="a"\r\n\r\n1\r\n', 'name="2"\r\n\r\ntwo\r\n', 'name="b"; filename="b.dat"', "\r\n\r\na\0b\r\n")
write(folder .. "/icon", "\137PNG\r\n\26\n and more")
local _, _, _, icon = answer(GameUtil.downLoadUrl(url .. "/icon", file, hear))
expect(echo(GameUtil.upLoadFile(there, 7, icon, hear)), 'name="Name"\r\n\r\nuploadfile\r\n',
       'name="post"; filename="post.png"\r\nContent-Type: image/png\r\n\r\n')

for _, ask in ipairs({ GameUtil.httpPost, GameUtil.httpPostForm, GameUtil.upLoadFile }) do
    local ok, from, name, reason = answer(ask(nobody, "id", ask == GameUtil.httpPostForm and {} or body, hear))
    assert(ok == false and from == nobody and name == "id" and #reason > 0)
    assert((logged(nobody .. "  httpPost error:True  " .. reason) ~= nil) == (ask ~= GameUtil.upLoadFile))
end

assert(GameUtil.RoleListPost(there, hear))
driver.wait(function() return heard[1] end)
local list = table.remove(heard)
assert(list.n == 2 and list[1] == true and list[2].string:find("GET /echo", 1, true))

-- What can't be a request is told at once: a wrong address and a header of two lines as the result, a wrong argument as an
-- error.
assert(GameUtil.downLoadUrl("nowhere at all") == false and logged("nowhere at all") == "Warning")
assert(GameUtil.httpPost(there, 7, "", hear, { a = "b\r\nc: d" }) == false)
for text, call in pairs({
    ["downLoadUrl: #1 param must be string"] = { "downLoadUrl" },
    ["downLoadUrl: #2 param must be string"] = { "downLoadUrl", there, {} },
    ["downLoadUrl: #3 param must be function"] = { "downLoadUrl", there, file },
    ["upLoadFile: #2 param must be string"] = { "upLoadFile", there },
    ["upLoadFile: #3 param must be ByteArray"] = { "upLoadFile", there, file, "text" },
    ["upLoadFile: #4 param must be function"] = { "upLoadFile", there, file, body },
    ["HttpPost:#1 #2 must be a string"] = { "httpPost", there, {}, 3 },
    ["HttpPost: #3 param must be ByteArray"] = { "httpPost", there, 7 },
    ["httpPost: #4 param must be function"] = { "httpPost", there, 7, "text" },
    ["HttpPostForm: #3 param must be table"] = { "httpPostForm", there, 7 },
    ["HttpPost: #3 param's item must be ByteArray or string"] = { "httpPostForm", there, 7, { {} } },
    ["HttpPost:#1 must be a string"] = { "RoleListPost" },
    ["httpPost: #2 param must be function"] = { "RoleListPost", there },
}) do
    local ok, message = pcall(GameUtil[call[1]], unpack(call, 2))
    assert(not ok and message == text, message)
end

-- A callback that fails is logged, and the next one is heard all the same.
driver.log()
GameUtil.RoleListPost(there, function() error("no list") end)
answer(GameUtil.RoleListPost(there, hear))
driver.wait(function() return logged("no list") == "Error" end)

-- What stalls holds up neither the frames nor the end.
GameUtil.downLoadUrl(url .. "/stalls", file, hear)
GameUtil.httpPost(url .. "/silent", 7, "", hear)
driver.wait(10)
assert(#heard == 0)
