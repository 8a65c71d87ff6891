// For the pictures of a BillBoardHudComponent. The mesh is a quad in x and y that lies left of its origin, with texture
// coordinates from 0 to 1. `_MainTex` has five cells side by side: `_Index` 1 is the left one.
#pragma shader HUD/Pictures
#pragma queue 4001
#pragma instanced _Index 1
#pragma instanced _Alpha 1
#pragma instanced _Scale 1
#pragma texture _MainTex
#include "ui/hud/instanced/over_world.glsl"

#ifdef VERTEX
out vec2 inSheet;
flat out float alpha;

void main()
{
    inSheet = vec2((ceil(_Index) - 1.0 + uv.x) / 5.0, uv.y);
    alpha = _Alpha;
    PlaceFacing(position.xy * _Scale);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 inSheet;
flat in float alpha;

void main()
{
    result = texture(_MainTex, inSheet);
    result.a *= alpha;
}
#endif
