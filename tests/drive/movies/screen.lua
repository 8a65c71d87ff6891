-- A movie on the canvas, and over the whole screen.
local units, ears, panels, movies = require("units"), require("ears"), require("panels"), require("movies")
driver.resize(640, 360)
local wall, player = panels.panel("wall", nil, "RawImage", "Button", "QGUIPlaySound", "VideoPlayer")
wall:GetComponent("QGUIPlaySound").audioName = "wall"
PlayUISound = units.note "clicked"
player:Open(movies.path "corners.webm", true)
movies.wait(2.5)
player:Pause()
movies.shows(2)

GameUtil.PlayMovie(movies.path "corners.mp4")
movies.wait(0.5)
movies.shows(0)
ears.sides(400, 1, 0, 0.06)
movies.wait(1)
movies.shows(1)
movies.wait(1.6)
assert(driver.objects("FullScreenMovie") == 0)

-- The touch or click that cancels it reaches nobody else; the next one does.
local function click()
    driver.mouse(0, true, 100, 100)
    driver.wait()
    driver.mouse(0, false, 100, 100)
    driver.wait()
end
for _, press in ipairs{ function() panels.tap(100, 100) end, click } do
    GameUtil.PlayMovie(movies.path "corners.ogv")
    GameUtil.PlayMovie(movies.path "corners.mp4")
    movies.wait(0.5)
    press()
    movies.shows(2)
    ears.silence()
    units.heard ""
    press()
    units.heard "clicked:wall"
end

GameUtil.PlayMovie("")
GameUtil.PlayMovie({})
units.logged()
GameUtil.PlayMovie("movies/missing.mp4")
units.logged "movies/missing.mp4"
GameUtil.PlayMovie("movies/board.mp4")   -- the sample's, in the read-only folder
movies.wait(0.5)
assert(driver.objects("FullScreenMovie") == 1)
units.logged()
