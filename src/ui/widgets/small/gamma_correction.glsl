// From linear light to what a screen expects.
#pragma shader UI/Gamma Correction
#include "engine/render/image/blit.glsl"

#ifdef FRAGMENT
void main()
{
    vec4 source = Source();
    result = vec4(pow(max(source.rgb, 0.0), vec3(1.0 / 2.2)), source.a);
}
#endif
