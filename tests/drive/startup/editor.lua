-- The editor brings its own preload module and its own start.
--! options --lua @DRIVE@/startup/lua --set IsQHVEditor=true
assert(driver.started() and package.loaded.EditorPreload)
assert(called[#called]:find("StartQHVEditor", 1, true), called[#called])
