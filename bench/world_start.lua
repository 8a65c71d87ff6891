-- Ends the client as soon as the sample's world stands.
package.loaded["shown.board"] = {}   -- a movie, whose libraries valgrind may not know
driver.wait(function() return Scene.Find("walker") end, 100)
driver.quit(0)
