-- Scripts give a copy of a material a texture and a colour of their own, and see them drawn.
GameObject.New("camera"):AddComponent("Camera")
local cube = GameObject.CreatePrimitive(Primitive.Cube)
cube.position = _Vector3Ctor_(0, 0, 3)
local renderer = cube:GetComponent("MeshRenderer")
local source = renderer.sharedMaterial

local function seen()
    driver.wait()
    local r, g, b = driver.pixel(640, 360)
    return (r > 0 and "r" or "") .. (g > 0 and "g" or "") .. (b > 0 and "b" or "")
end

local yellow = Texture2D.Texture2D(1, 1, TextureFormat.RGBA32, false, false)
yellow:SetPixel(0, 0, Color.Color(1, 1, 0))
local material = source:Instantiate()
renderer.material = material
assert(seen() == "rgb")
material.mainTexture = yellow
assert(seen() == "rg" and material:GetTexture("_MainTex") == yellow)
material:SetColor("_Color", Color.Color(0, 1, 1))
assert(seen() == "g" and material.color.r == 0)
material:SetTexture("_MainTex", nil)
assert(seen() == "gb")
assert(source.color.r == 1 and not source.mainTexture, "the source stays as it was")

material:SetFloat("_Own", 0.5)
material:EnableKeyword("OWN")
assert(material:GetFloat("_Own") == 0.5 and material:IsKeywordEnabled("OWN"))
assert(material:HasProperty("_Color") and not material:HasProperty("_Own"))
