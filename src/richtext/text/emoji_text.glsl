// Canvas text whose quads with second coordinates show that part of a sheet instead of a glyph (InlineText).
#pragma shader EmojiText
#include "engine/render/shaders/transparent.glsl"
#pragma value _Color 1 1 1 1
#pragma value _Cull 0
#pragma texture _MainTex
#pragma texture _EmojiTex

#ifdef VERTEX
uniform vec4 _Color;
out vec2 glyphUv;
out vec2 emojiUv;
out vec4 shade;

void main()
{
    glyphUv = uv.xy;
    emojiUv = uv2.xy;
    shade = color * _Color;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform sampler2D _EmojiTex;
in vec2 glyphUv;
in vec2 emojiUv;
in vec4 shade;

void main()
{
    vec4 glyph = vec4(shade.rgb, texture(_MainTex, glyphUv).a);
    vec4 emoji = texture(_EmojiTex, emojiUv);
    result = emojiUv == vec2(0.0) ? glyph : emoji;
    result.a *= shade.a;
}
#endif
