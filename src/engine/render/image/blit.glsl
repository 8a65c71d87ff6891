// What a shader for Blit begins with: the whole vertex text, the source, and the place in it. It writes the fragment text.
//
// With OWN_VERTEX defined it writes the vertex `main` too, which calls PlaceImage; `position.z` is the corner's number,
// clockwise from 0 at the upper left. `#pragma pass _AlphaOnly 1` declares a pass that leaves the colour as it is.
#pragma texture _MainTex
precision highp sampler2D;
uniform vec4 _MainTex_TexelSize;   // 1 / width, 1 / height, width, height

#ifdef VERTEX
out vec2 imageUv;

void PlaceImage()
{
    imageUv = uv.xy;
    gl_Position = vec4(position.xy * 2.0 - 1.0, 0.0, 1.0);
}

#ifndef OWN_VERTEX
void main() { PlaceImage(); }
#endif
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 imageUv;

// Filtered.
vec4 SourceAt(vec2 place) { return textureLod(_MainTex, place, 0.0); }

// The source's pixel here, unfiltered: the cheapest, for a destination of the source's size.
vec4 Source() { return texelFetch(_MainTex, ivec2(imageUv * _MainTex_TexelSize.zw), 0); }

float Luminance(vec3 color) { return dot(color, vec3(0.299, 0.587, 0.114)); }
#endif
