function _Vector3Ctor_(x, y, z) return { x = x, y = y, z = z } end
function _Vector4Ctor_(x, y, z, w) return { x = x, y = y, z = z, w = w } end
