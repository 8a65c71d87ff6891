-- A web server on this machine, for as long as the client runs:
--
--     local url = require("http_server")(folder)
--
-- Below `url` lie the files of the folder, and "/echo", "/cut", "/stalls" and others, which answer as
-- tests/engine/web/loopback_http_server.h tells.
local servers = {}
return function(folder)
    local server = io.popen(("'%s' '%s'"):format(os.getenv("HTTP_SERVER"), folder or ""))
    servers[#servers + 1] = server
    return server:read("*l")
end
