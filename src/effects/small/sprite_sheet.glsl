// One cell of a sheet, blended and without light. Rows count from the bottom; sizes are shares of the texture.
#pragma shader Lumen Crest/SpriteSheet
#include "engine/render/shaders/transparent.glsl"
#pragma keywords FOG
#pragma value _Cull 0
#pragma value _Color 1 1 1 1
#pragma value _IndexX 0
#pragma value _IndexY 0
#pragma value _CellWidth 1
#pragma value _CellHeight 1
#pragma texture _MainTex

#ifdef VERTEX
uniform vec4 _Color;
uniform float _IndexX, _IndexY, _CellWidth, _CellHeight;
out vec2 textureUv;
out vec4 shade;

void main()
{
    textureUv = (uv.xy + vec2(_IndexX, _IndexY)) * vec2(_CellWidth, _CellHeight);
    shade = color * _Color;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 shade;

void main()
{
    result = Fogged(texture(_MainTex, textureUv) * shade);
}
#endif
