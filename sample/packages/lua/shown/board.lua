-- A board by the road that shows a movie while the walker is near.
local assets = require("assets")
local walker = require("shown.walker")

local board = {}

local reach = 12   -- units
local object, movie
local isNear = false

function board.Start()
    assets.Load("models/board/board.prefab", function(template)
        object = template:Instantiate()
        movie = object:FindChild("screen"):GetComponent("PlayMovieMgr")
        movie:Init("movies/board.mp4")
        movie:SetLoop(true)
    end)
end

function board.Tick()
    if not movie or movie.isnil or not walker.host then return end
    local wasNear = isNear
    isNear = GameUtil.Distance(walker.host.object.position, object.position) < reach
    if isNear and not wasNear then movie:RecoverPlay() end
    if wasNear and not isNear then movie:Pause() end
end

return board
