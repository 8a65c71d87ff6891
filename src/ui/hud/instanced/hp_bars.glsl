// For BillboardLogic. The mesh is a quad in x and y of a bar's size, with texture coordinates from 0 to 1.
// In a frame, the top bar of the stack is filled over the colour of the one below; the shield lies pale beside the fill.
#pragma shader HUD/HP Bars
#pragma queue 4000
#pragma instanced _Index 0
#pragma instanced _Hp 1
#pragma instanced _HpFloor 1
#pragma instanced _HpBarNum 1
#pragma instanced _Shield 0
#pragma instanced _Scale 1
#pragma value _Color0 0.3 0.85 0.25 1         // of the lowest bar, by `_Index`
#pragma value _Color1 0.9 0.2 0.15 1
#pragma value _Color2 0.25 0.55 0.95 1
#pragma value _Color3 0.95 0.8 0.2 1
#pragma value _OddBarColor 1 0.6 0.1 0.8      // over that, in the bars above by turns
#pragma value _EvenBarColor 0.6 0.3 0.95 0.8
#pragma value _EmptyColor 0.2 0.2 0.2 0.8
#pragma value _ShieldColor 0.92 0.96 1 0.85
#pragma value _FrameColor 0.05 0.05 0.05 1
#pragma value _Frame 0.016 0.15               // its thickness, as shares of the width and the height
#include "ui/hud/instanced/over_world.glsl"

#ifdef VERTEX
uniform vec4 _Color0, _Color1, _Color2, _Color3, _OddBarColor, _EvenBarColor, _EmptyColor;
uniform vec2 _Frame;
out vec2 inside;       // from 0 to 1 within the frame
flat out vec3 edges;   // where the fill ends, and where the shield begins and ends
flat out vec4 topColor, lowerColor;

// The lowest bar is 0.
vec4 ColorOfBar(float bar)
{
    vec4 style = _Index < 0.5 ? _Color0 : _Index < 1.5 ? _Color1 : _Index < 2.5 ? _Color2 : _Color3;
    vec4 tint = mod(bar, 2.0) > 0.5 ? _OddBarColor : _EvenBarColor;
    return bar < 0.0 ? _EmptyColor : bar < 1.0 ? style : vec4(mix(style.rgb, tint.rgb, tint.a), style.a);
}

void main()
{
    float top = round(clamp(_HpFloor, 0.0, 1.0) * _HpBarNum);
    float fill = _Hp > 0.0 && _Hp < 1.0 ? (_Hp - _HpFloor) * _HpBarNum : 0.0;
    if (fill < 1e-4 && top > 0.0) {
        top -= 1.0;
        fill = 1.0;
    }
    float shield = clamp(_Shield, 0.0, 1.0);
    float shieldEnd = min(fill + shield, 1.0);
    edges = vec3(fill, shieldEnd - shield, shieldEnd);
    topColor = ColorOfBar(top);
    lowerColor = ColorOfBar(top - 1.0);
    inside = (uv.xy - _Frame) / (1.0 - 2.0 * _Frame);
    PlaceFacing(position.xy * MatrixScale() * _Scale);
}
#endif

#ifdef FRAGMENT
uniform vec4 _ShieldColor, _FrameColor;
in vec2 inside;
flat in vec3 edges;
flat in vec4 topColor, lowerColor;

void main()
{
    vec4 bar = inside.x < edges.x ? topColor : lowerColor;
    if (inside.x >= edges.y && inside.x < edges.z)
        bar = mix(bar, vec4(_ShieldColor.rgb, 1.0), _ShieldColor.a);
    // Blended over a pixel: far away the frame is thinner than one.
    vec2 within = clamp(min(inside, 1.0 - inside) / fwidth(inside) + 0.5, 0.0, 1.0);
    result = mix(_FrameColor, bar, within.x * within.y);
}
#endif
