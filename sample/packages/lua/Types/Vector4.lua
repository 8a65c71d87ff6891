function _Vector4Ctor_(x, y, z, w)
    return { x = x or 0, y = y or 0, z = z or 0, w = w or 0 }
end

return _Vector4Ctor_
