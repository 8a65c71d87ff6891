function _Vector2Ctor_(x, y) return { x = x, y = y } end
