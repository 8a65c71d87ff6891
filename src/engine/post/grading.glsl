// The picture through a colour table, by a share.
#pragma shader Hidden/Post/Grading
#pragma texture _LutTex
#include "engine/render/image/blit.glsl"
#include "engine/render/image/lookup.glsl"

#ifdef FRAGMENT
uniform sampler2D _LutTex;
uniform float _Contribution;

void main()
{
    vec4 source = Source();
    result = vec4(mix(source.rgb, LookUp(_LutTex, source.rgb), _Contribution), source.a);
}
#endif
