-- Writes a file, and makes the folder for it.
return function(path, text)
    local file = io.open(path, "wb")
    if not file then
        os.execute("mkdir -p '" .. path:match("(.*)/") .. "'")
        file = assert(io.open(path, "wb"))
    end
    file:write(text)
    file:close()
end
