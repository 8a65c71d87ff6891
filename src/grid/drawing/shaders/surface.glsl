// The surface of a cell or territory: a colour times a texture, without light.
#pragma shader Velmorant/Surface
#pragma queue 2100
#pragma value _Color 1 1 1 1
#pragma texture _MainTex
#include "grid/drawing/shaders/on_ground.glsl"

#ifdef VERTEX
out vec2 textureUv;

void main()
{
    textureUv = uv.xy;
    gl_Position = OnGround(ToWorld(position), GridUp());
}
#endif

#ifdef FRAGMENT
uniform vec4 _Color;
uniform sampler2D _MainTex;
in vec2 textureUv;

void main()
{
    result = _Color * texture(_MainTex, textureUv);
}
#endif
