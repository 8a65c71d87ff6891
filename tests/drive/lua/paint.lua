-- Gives an object's renderer a material of its own, with a shader and a colour, and returns that material.
return function(object, shader, r, g, b, a)
    local material = object:GetComponent("Renderer").material
    material.shader, material.color = shader, Color.Color(r, g, b, a or 1)
    return material
end
