// Pictures, glyphs and plain quads in one draw call: uv3.x says which a vertex belongs to (QuadSource). The keywords
// that begin with NO_ spare a draw call the texture that it doesn't need. With SHIFTS, uv3.x is greater by four times the
// number of a shift that is added to the vertex (QuadBatch::Move).
//
// A variant defines FINISHED, includes this, then names itself and writes `Finished`, which gets each pixel's colour.
#pragma shader Quads
#include "engine/render/shaders/transparent.glsl"
#pragma keywords NO_PICTURE NO_GLYPHS ALPHA_TEXTURE SHIFTS
#pragma value _Color 1 1 1 1
#pragma value _Cull 0
#pragma texture _MainTex
#pragma texture _AlphaTex
#pragma texture _GlyphTex
#include "engine/quads/clips.glsl"

#ifdef VERTEX
uniform vec4 _Color;
out vec2 textureUv;
out vec4 shade;
flat out float source;
#ifdef SHIFTS
layout(std140) uniform Shifts {
    vec4 shifts[1024];
};
#endif

void main()
{
    textureUv = uv.xy;
    shade = color * _Color;
#ifdef SHIFTS
    source = float(int(uv3.x) & 3);
    vec3 world = ToWorld(position + shifts[int(uv3.x) >> 2].xyz);
#else
    source = uv3.x;
    vec3 world = ToWorld(position);
#endif
    Place(world);
    PlaceInClips(world);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform sampler2D _AlphaTex;
uniform sampler2D _GlyphTex;
in vec2 textureUv;
in vec4 shade;
flat in float source;
vec4 Finished(vec4 color);

void main()
{
    result = shade;
    result.a *= ClipCoverage();
#ifndef NO_PICTURE
    vec4 picture = texture(_MainTex, textureUv);
#ifdef ALPHA_TEXTURE
    vec4 alpha = texture(_AlphaTex, textureUv);
    picture.a = alpha.r * alpha.a;
#endif
    result *= source == 0.0 ? picture : vec4(1.0);
#endif
#ifndef NO_GLYPHS
    float ink = texture(_GlyphTex, textureUv).a;
    result.a *= source == 1.0 ? ink : 1.0;
#endif
#ifdef FINISHED
    result = Finished(result);
#endif
}
#endif
