// What every shader begins with, after the #defines of its stage, pass and keywords: the camera and the scene, then the
// stage's part. `View` is the ViewBlock of program.h.
precision highp float;
precision highp int;
layout(std140) uniform View {
    mat4 viewProjection;
    vec4 cameraPosition;
    vec4 cameraForward;
    vec4 fogColor;
    vec4 fogValues;
    vec4 ambient[3];
    vec4 ambientProbe[9];
    vec4 lightDirections[4];
    vec4 lightColors[4];
    vec4 time;
};

#ifdef ENABLE_CUSTOMLIGHT
uniform float _Horizontal;   // degrees from +z towards +x
uniform float _Vertical;     // degrees above the horizon

vec3 ToMainLight()
{
    float around = radians(_Horizontal), up = radians(_Vertical);
    return vec3(sin(around) * cos(up), sin(up), cos(around) * cos(up));
}
#else
// Zero when there is no light.
vec3 ToMainLight() { return -lightDirections[0].xyz; }
#endif

#ifdef VERTEX
#ifdef SKINNED
// A shader finds `position` and `normal` bent by the bones already: its own main runs after this one.
layout(location = 0) in vec3 restPosition;
layout(location = 1) in vec3 restNormal;
layout(location = 6) in vec4 boneIndices;   // divided by 255
layout(location = 7) in vec4 boneWeights;
layout(std140) uniform Skin {
    vec4 boneRows[768];   // three a bone
};
vec3 position;
vec3 normal;
void ShaderMain();

void main()
{
    ivec4 first = ivec4(boneIndices * 255.0 + 0.5) * 3;
    mat3x4 rows;
    for (int i = 0; i < 3; ++i) {
        rows[i] = boneRows[first.x + i] * boneWeights.x + boneRows[first.y + i] * boneWeights.y +
                  boneRows[first.z + i] * boneWeights.z + boneRows[first.w + i] * boneWeights.w;
    }
    position = vec4(restPosition, 1.0) * rows;
    normal = vec4(restNormal, 0.0) * rows;
    normal *= inversesqrt(max(dot(normal, normal), 1e-12));
    ShaderMain();
}
#define main ShaderMain
#else
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
#endif
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 uv;
layout(location = 4) in vec4 uv2;
layout(location = 5) in vec4 uv3;
// The rows of the object's matrix.
layout(location = 8) in vec4 objectX;
layout(location = 9) in vec4 objectY;
layout(location = 10) in vec4 objectZ;
// What a shader declares as `instanced` is a part of these.
layout(location = 13) in vec4 instanceValues0;
layout(location = 14) in vec4 instanceValues1;
layout(location = 15) in vec4 instanceValues2;

#ifdef LIGHTMAP
layout(location = 11) in vec4 lightmapPlacement;
layout(location = 12) in vec2 meshLightmapUv;   // uv2, or uv where the mesh has none
out vec2 lightmapUv;
#endif

#ifdef FOG
out float fogDistance;
#endif

#ifdef ENABLE_USEFOG
uniform float _fogStartDistance, _fogEndDistance, _fogStartHeight, _fogEndHeight;
out vec2 fogLayerPlace;   // by distance and by height: 0 at the start, 1 at the end
#endif

vec3 ToWorld(vec3 point)
{
    vec4 p = vec4(point, 1.0);
    return vec3(dot(objectX, p), dot(objectY, p), dot(objectZ, p));
}

// Right for uneven scales too.
vec3 NormalToWorld(vec3 n)
{
    vec3 x = cross(objectY.xyz, objectZ.xyz);
    vec3 world = vec3(dot(x, n), dot(cross(objectZ.xyz, objectX.xyz), n), dot(cross(objectX.xyz, objectY.xyz), n));
    return normalize(world * sign(dot(x, objectX.xyz)));
}

// Sets gl_Position, and what Fogged and BakedLight need.
void Place(vec3 world)
{
    gl_Position = viewProjection * vec4(world, 1.0);
#ifdef FOG
    fogDistance = dot(world - cameraPosition.xyz, cameraForward.xyz);
#endif
#ifdef ENABLE_USEFOG
    vec2 start = vec2(_fogStartDistance, _fogStartHeight), end = vec2(_fogEndDistance, _fogEndHeight);
    fogLayerPlace = (vec2(dot(world - cameraPosition.xyz, cameraForward.xyz), world.y) - start) / max(end - start, 0.01);
#endif
#ifdef LIGHTMAP
    lightmapUv = meshLightmapUv * lightmapPlacement.xy + lightmapPlacement.zw;
#endif
}

vec3 AmbientOn(vec3 n)
{
    if (ambientProbe[0].w == 0.0)
        return mix(ambient[1].rgb, n.y > 0.0 ? ambient[0].rgb : ambient[2].rgb, abs(n.y));
    vec4 sum = ambientProbe[0] + ambientProbe[1] * n.y + ambientProbe[2] * n.z + ambientProbe[3] * n.x +
               ambientProbe[4] * (n.x * n.y) + ambientProbe[5] * (n.y * n.z) +
               ambientProbe[6] * (3.0 * n.z * n.z - 1.0) + ambientProbe[7] * (n.x * n.z) +
               ambientProbe[8] * (n.x * n.x - n.y * n.y);
    return max(sum.rgb, 0.0);
}

#ifdef ENABLE_CUSTOMLIGHT
uniform vec4 _CustomColor, _CustomShadow;

// In place of the scene's lights: one colour towards the light, another away from it. Grey is neutral.
vec3 LightOn(vec3 worldNormal)
{
    return 2.0 * mix(_CustomShadow.rgb, _CustomColor.rgb, dot(worldNormal, ToMainLight()) * 0.5 + 0.5);
}
#else
// What falls on a surface there: ambient light, and the directional lights.
vec3 LightOn(vec3 worldNormal)
{
    vec3 light = AmbientOn(worldNormal);
    for (int i = 0; i < 4; ++i)
        light += max(dot(worldNormal, -lightDirections[i].xyz), 0.0) * lightColors[i].rgb;
    return light;
}
#endif
#endif

#ifdef FRAGMENT
out vec4 result;

#ifdef LIGHTMAP
uniform sampler2D sceneLightmap;
in vec2 lightmapUv;

// In place of LightOn.
vec3 BakedLight() { return 2.0 * texture(sceneLightmap, lightmapUv).rgb; }
#endif

#ifdef REFLECTION
uniform samplerCube sceneReflection;

// What the scene shows in a direction of the world.
vec3 Reflected(vec3 direction) { return texture(sceneReflection, direction).rgb; }
#endif

#if defined(FOG) || defined(ENABLE_USEFOG)
uniform float _DstBlend;

// What is added to the picture fades to nothing: the fog is there already.
vec3 BehindFog(vec3 color, vec3 fog, float clear) { return mix(_DstBlend == 1.0 ? vec3(0.0) : fog, color, clear); }
#endif

#ifdef FOG
in float fogDistance;
#endif

#ifdef ENABLE_USEFOG
uniform vec4 _fogColor;
in vec2 fogLayerPlace;
#endif

vec4 Fogged(vec4 color)
{
#ifdef ENABLE_USEFOG
    vec2 place = clamp(fogLayerPlace, 0.0, 1.0);
    color.rgb = BehindFog(color.rgb, _fogColor.rgb, 1.0 - place.x * (1.0 - place.y));
#endif
#ifdef FOG
    float way = fogValues.y * fogDistance;
    float clear = fogValues.x == 1.0 ? (fogValues.w - fogDistance) / max(fogValues.w - fogValues.z, 0.0001)
                : fogValues.x == 2.0 ? exp(-way)
                                     : exp(-way * way);
    color.rgb = BehindFog(color.rgb, fogColor.rgb, clamp(clear, 0.0, 1.0));
#endif
    return color;
}
#endif
