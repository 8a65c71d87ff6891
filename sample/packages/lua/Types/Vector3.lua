local Vector3 = {}
Vector3.__index = Vector3

function _Vector3Ctor_(x, y, z)
    return setmetatable({ x = x or 0, y = y or 0, z = z or 0 }, Vector3)
end

function Vector3.__add(a, b) return _Vector3Ctor_(a.x + b.x, a.y + b.y, a.z + b.z) end
function Vector3.__sub(a, b) return _Vector3Ctor_(a.x - b.x, a.y - b.y, a.z - b.z) end
function Vector3.__mul(a, s) return _Vector3Ctor_(a.x * s, a.y * s, a.z * s) end
function Vector3.__tostring(v) return string.format("(%.1f, %.1f, %.1f)", v.x, v.y, v.z) end
function Vector3:Length() return math.sqrt(self.x * self.x + self.y * self.y + self.z * self.z) end

return _Vector3Ctor_
