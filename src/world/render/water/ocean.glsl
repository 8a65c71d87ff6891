// The sea of an Ocean, which sets the global values. The mesh is a grid from 0 to 1; its object's place doesn't count.
//
// The three textures lie flat over the world: a scale of 0.1 repeats one every 10 units. The normal maps hold slopes along
// x and z in red and green, 0.5 for none. `_Reflection` is the share of the scene's reflection seen at a flat angle.
#pragma shader Ocean
// After the projectors, which can't follow its vertices.
#pragma queue 2501
#pragma tag RenderType Water
#pragma keywords FOG REFLECTION ENABLE_USEFOG
#pragma value _Cull 0
#pragma value _Reflection 0.8
#pragma value ot_DeepWaterColorUnlit 0.05 0.3 0.45 1
#pragma value ot_DeepWaterIntensityZenith 1
#pragma value ot_DeepWaterIntensityHorizon 0.5
#pragma value ot_DeepWaterIntensityDark 0.1
#pragma value _Ripples 0.5
#pragma value _Glint 1 0.95 0.8 1
// The share of the waves' greatest height from which foam begins.
#pragma value _FoamFrom 0.7
#pragma texture ot_NormalMap0
#pragma texture ot_NormalMap1
#pragma texture ot_FoamMap

uniform vec4 ot_LightDir;
uniform sampler2D ot_NormalMap0;
uniform sampler2D ot_NormalMap1;

#ifdef VERTEX
uniform mat4 ot_Proj;
uniform mat4 ot_InvView;
uniform vec4 ot_ViewCorner0;
uniform vec4 ot_ViewCorner1;
uniform vec4 ot_ViewCorner2;
uniform vec4 ot_ViewCorner3;
uniform float ot_OceanPosition;
uniform vec4 ot_WaveScales;
uniform vec4 ot_WaveExponents;
uniform vec4 ot_WaveOffsets;
uniform vec4 ot_WaveDirection01;
uniform vec4 ot_WaveDirection23;
uniform vec4 ot_WaveConstants;
uniform vec4 ot_WaveDerivativeConstants;
uniform float _FoamFrom;
out vec3 world;
out vec3 slopeAndFoam;

// Divided by its depth, so that mixing these is even in the projector's picture.
vec4 AsProjected(vec4 corner)
{
    vec4 point = vec4(corner.xyz, 1.0);
    return point / (ot_Proj * point).w;
}

void main()
{
    vec4 seen = mix(mix(AsProjected(ot_ViewCorner0), AsProjected(ot_ViewCorner1), position.x),
                    mix(AsProjected(ot_ViewCorner3), AsProjected(ot_ViewCorner2), position.x), position.y);
    world = (ot_InvView * vec4(seen.xyz / seen.w, 1.0)).xyz;

    // The same sum is in Ocean::GetHeightAt.
    vec4 alongX = vec4(ot_WaveDirection01.xz, ot_WaveDirection23.xz);
    vec4 alongZ = vec4(ot_WaveDirection01.yw, ot_WaveDirection23.yw);
    vec4 phase = (alongX * world.x + alongZ * world.z + ot_WaveOffsets) * ot_WaveConstants;
    vec4 rise = max(0.5 * sin(phase) + 0.5, 1e-5);
    vec4 steepness = pow(rise, ot_WaveExponents - 1.0);
    vec4 scales = ot_WaveScales * abs(sign(ot_WaveConstants));
    float height = dot(scales, steepness * rise);
    world.y = ot_OceanPosition + height;

    // Far away the grid is too coarse for a wave: its shading fades there, or it would flicker.
    float distance = length(world - cameraPosition.xyz);
    vec4 shown = clamp(1.5 - distance * abs(ot_WaveConstants) / 70.0, 0.0, 1.0);
    vec4 slopes = ot_WaveDerivativeConstants * steepness * cos(phase) * shown;
    float crest = dot(scales * shown, steepness * rise) / max(dot(scales, vec4(1.0)), 1e-5);
    slopeAndFoam = vec3(dot(slopes, alongX), dot(slopes, alongZ), (crest - _FoamFrom) / max(1.0 - _FoamFrom, 0.01));
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform sampler2D ot_FoamMap;
uniform vec4 ot_NormalMap0_ST;
uniform vec4 ot_NormalMap1_ST;
uniform vec4 ot_FoamMap_ST;
uniform vec4 ot_DeepWaterColor;
uniform vec4 _Glint;
uniform float _Ripples;
uniform float _Reflection;
in vec3 world;
in vec3 slopeAndFoam;

// A texture that isn't set has one white pixel.
vec2 Ripple(sampler2D map, vec4 placement)
{
    return (texture(map, world.xz * placement.xy + placement.zw).xy - 0.5) * float(textureSize(map, 0).x > 1);
}

void main()
{
    vec2 ripples = Ripple(ot_NormalMap0, ot_NormalMap0_ST) + Ripple(ot_NormalMap1, ot_NormalMap1_ST);
    vec2 slope = slopeAndFoam.xy + ripples * _Ripples;
    vec3 up = normalize(vec3(-slope.x, 1.0, -slope.y));
    vec3 view = normalize(world - cameraPosition.xyz);
    vec3 mirrored = reflect(view, up);
    mirrored.y = abs(mirrored.y);

    // Slopes toward the sun are brighter than level water.
    vec3 water = ot_DeepWaterColor.rgb * (1.0 + dot(up, ot_LightDir.xyz) - ot_LightDir.y);
#ifdef REFLECTION
    float grazing = 1.0 - abs(dot(view, up));
    grazing *= grazing;
    water = mix(water, Reflected(mirrored), mix(0.05, 1.0, grazing * grazing) * min(_Reflection, 1.0));
#endif
    water += _Glint.rgb * pow(max(dot(mirrored, ot_LightDir.xyz), 0.0), 200.0);

    float foam = texture(ot_FoamMap, world.xz * ot_FoamMap_ST.xy + ot_FoamMap_ST.zw).r;
    float daylight = clamp(0.6 + ot_LightDir.y, 0.2, 1.0);
    result = Fogged(vec4(mix(water, vec3(daylight), clamp(2.0 * slopeAndFoam.z, 0.0, 1.0) * foam), 1.0));
}
#endif
