-- An error that nobody catches is the script's end.
--! exit 1
local function fail() error("this one is wanted") end
fail()
