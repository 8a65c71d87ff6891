-- The joystick lies at the path where the client's moves and cameras look for it. It reads fingers, the mouse and
-- W A S D by itself, and reports to these two globals.
local walker = require("shown.walker")

function GUIJoystickPress(isPressed) walker.Steer(isPressed) end
function GUIJoystickValueChange(x, y) walker.SetPace(math.sqrt(x * x + y * y)) end

return {}
