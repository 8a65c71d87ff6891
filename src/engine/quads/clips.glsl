// Soft and masked clipping, for shaders of user interfaces. The vertex text calls PlaceInClips, the fragment text
// multiplies its alpha by ClipCoverage. A shader without this is only cut to the upright rectangle of its clips.
// Whoever draws sets the keywords and uniforms among the globals, see SoftClips.
#pragma keywords SOFT_CLIP MASK_CLIP

#ifdef VERTEX
#ifdef SOFT_CLIP
uniform mat4 softClipsA;   // from the world to x and y of two clips, -1 to 1 inside them
uniform mat4 softClipsB;
out vec4 inSoftClipsA;
out vec4 inSoftClipsB;
#endif
#ifdef MASK_CLIP
uniform mat4 maskClips;
out vec4 inMaskClips;
#endif

void PlaceInClips(vec3 world)
{
#ifdef SOFT_CLIP
    inSoftClipsA = softClipsA * vec4(world, 1.0);
    inSoftClipsB = softClipsB * vec4(world, 1.0);
#endif
#ifdef MASK_CLIP
    inMaskClips = maskClips * vec4(world, 1.0);
#endif
}
#endif

#ifdef FRAGMENT
#ifdef SOFT_CLIP
uniform vec4 clipSharpnessA;   // half a clip's size over its softness
uniform vec4 clipSharpnessB;
in vec4 inSoftClipsA;
in vec4 inSoftClipsB;
#endif
#ifdef MASK_CLIP
uniform sampler2D clipMaskA;
uniform sampler2D clipMaskB;
in vec4 inMaskClips;
#endif

float ClipCoverage()
{
    float coverage = 1.0;
#ifdef SOFT_CLIP
    vec4 fade = clamp(min((1.0 - abs(inSoftClipsA)) * clipSharpnessA, (1.0 - abs(inSoftClipsB)) * clipSharpnessB), 0.0, 1.0);
    coverage = min(min(fade.x, fade.y), min(fade.z, fade.w));
#endif
#ifdef MASK_CLIP
    vec4 inside = step(abs(inMaskClips), vec4(1.0));
    vec4 at = inMaskClips * 0.5 + 0.5;
    coverage *= texture(clipMaskA, at.xy).a * texture(clipMaskB, at.zw).a * inside.x * inside.y * inside.z * inside.w;
#endif
    return coverage;
}
#endif
