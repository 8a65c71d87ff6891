// For the digits of a BillBoardHudComponent. The mesh is a quad in x and y that is four slots wide, with texture
// coordinates from 0 to 1. The filled slots stand in its middle.
// `_MainTex` has eleven columns, 0 to 9 and the symbol, and five rows: `_Index` 1 is the top one.
#pragma shader HUD/Numbers
#pragma queue 4002
#pragma instanced _Thousandnum -3   // a digit, -2 for the symbol, or -3 for nothing
#pragma instanced _Hundrednum -3
#pragma instanced _Tennum -3
#pragma instanced _Num 0
#pragma instanced _Alpha 1
#pragma instanced _Index 1
#pragma instanced _Scale 1
#pragma texture _MainTex
#include "ui/hud/instanced/over_world.glsl"

#ifdef VERTEX
out vec2 place;   // in slots from the left, and in rows from the sheet's bottom
flat out vec4 slots;
flat out float alpha;

void main()
{
    slots = vec4(_Thousandnum, _Hundrednum, _Tennum, _Num);
    alpha = _Alpha;
    // The empty ones are those at the left: the quad shrinks to the others.
    float filled = dot(step(-2.5, slots), vec4(1.0));
    place = vec2(4.0 - filled + uv.x * filled, 5.0 - ceil(_Index) + uv.y);
    PlaceFacing(position.xy * vec2(filled / 4.0, 1.0) * _Scale);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 place;
flat in vec4 slots;
flat in float alpha;

void main()
{
    const vec2 cell = 1.0 / vec2(11.0, 5.0);
    int slot = clamp(int(place.x), 0, 3);
    float column = slots[slot] < 0.0 ? 10.0 : slots[slot];
    // The jump from one slot's cell to the next must not choose the mip level.
    vec2 inSheet = vec2(column + place.x - float(slot), place.y) * cell;
    result = textureGrad(_MainTex, inSheet, dFdx(place) * cell, dFdy(place) * cell);
    result.a *= alpha * step(-2.5, slots[slot]);
}
#endif
