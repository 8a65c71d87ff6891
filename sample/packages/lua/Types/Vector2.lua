-- Vectors are plain tables with a shared metatable. The host makes them through the global constructors.
local Vector2 = {}
Vector2.__index = Vector2

function _Vector2Ctor_(x, y)
    return setmetatable({ x = x or 0, y = y or 0 }, Vector2)
end

function Vector2.__add(a, b) return _Vector2Ctor_(a.x + b.x, a.y + b.y) end
function Vector2.__sub(a, b) return _Vector2Ctor_(a.x - b.x, a.y - b.y) end
function Vector2.__mul(a, s) return _Vector2Ctor_(a.x * s, a.y * s) end
function Vector2.__tostring(v) return string.format("(%.1f, %.1f)", v.x, v.y) end

return _Vector2Ctor_
