// Trees and grass: a texture times a colour and each plant's tint, cut out under `_Cutoff`. They sway in the wind of a
// WindSetting and bend away from `_Obstacle`, the more the higher a vertex is above the plant's origin.
// `_Sway` and `_Yield` are a material's share of the two. The keyword _ALPHATEST_OFF makes solid plants cheaper.
#pragma shader Foliage
#pragma tag RenderType TransparentCutout
#pragma keywords FOG ENABLE_CUSTOMLIGHT ENABLE_USEFOG _ALPHATEST_OFF
#pragma value _Color 1 1 1 1
#pragma value _Cutoff 0.5
#pragma value _Sway 1
#pragma value _Yield 1
#pragma texture _MainTex
#pragma instanced OverlayColor 1 1 1 1

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
uniform float _Sway, _Yield;
uniform vec4 _ST_WindVector;
uniform vec4 _ST_WindGlobal;   // the phase, radians a unit of the way, the amplitude, radians a second
uniform vec4 _Obstacle;        // w is 1 where there is one
out vec2 textureUv;
out vec4 shade;

const float obstacleReach = 1.2;

void main()
{
    vec3 foot = ToWorld(vec3(0.0));
    vec3 world = ToWorld(position);
    float height = max(world.y - foot.y, 0.0);

    // Gusts run through the wood along the wind.
    float phase = _ST_WindGlobal.x + time.x * _ST_WindGlobal.w - dot(foot, _ST_WindVector.xyz) * _ST_WindGlobal.y;
    float gust = 0.3 + 0.5 * sin(phase) + 0.2 * sin(2.3 * phase + foot.x + foot.z);
    world += _ST_WindVector.xyz * (gust * _ST_WindGlobal.z * _Sway * height);

    vec3 away = foot - _Obstacle.xyz;
    float push = max(1.0 - length(away) / obstacleReach, 0.0) * _Obstacle.w * _Yield * min(height, 1.0);
    world.xz += away.xz * (push / max(length(away.xz), 0.05));
    world.y -= 0.4 * push;

    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    shade = color * _Color * OverlayColor;
    shade.rgb *= LightOn(NormalToWorld(normal));
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform float _Cutoff;
in vec2 textureUv;
in vec4 shade;

void main()
{
    vec4 surface = texture(_MainTex, textureUv) * shade;
#ifndef _ALPHATEST_OFF
    if (surface.a < _Cutoff)
        discard;
#endif
    result = Fogged(vec4(surface.rgb, 1.0));
}
#endif
