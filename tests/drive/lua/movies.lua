-- The test movies of tests/media for driver scripts. Each lasts three seconds.
local ears = require("ears")
local movies = {}

function movies.path(name) return ears.folder .. "/movies/" .. name end
function movies.wait(seconds) driver.wait(math.floor(seconds * 20 + 0.5)) end

-- Clockwise from the upper left corner in second 0; each second moves them on by one corner.
local colors = { { 255, 0, 0 }, { 0, 255, 0 }, { 0, 0, 255 }, { 255, 255, 255 } }
local corners = { { 0.02, 0.98 }, { 0.98, 0.98 }, { 0.98, 0.02 }, { 0.02, 0.02 } }

-- Checks that the picture of that second fills the screen.
function movies.shows(second)
    for i, corner in ipairs(corners) do
        local found = { driver.pixel(corner[1] * Screen.width, corner[2] * Screen.height) }
        for channel, expected in ipairs(colors[(i - 1 + second) % 4 + 1]) do
            if math.abs(found[channel] - expected) > 16 then
                error(("second %d expected, found %s in corner %d"):format(second, table.concat(found, " "), i), 2)
            end
        end
    end
end

return movies
