function _RectCtor_(x, y, width, height) return { x = x, y = y, width = width, height = height } end
