-- An error that nobody catches is the script's end.
local function fail() error("this one is wanted") end
fail()
