-- The editor brings its own preload module and its own start.
assert(driver.started() and package.loaded.EditorPreload)
assert(called[#called]:find("StartQHVEditor", 1, true), called[#called])
