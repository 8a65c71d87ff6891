// A lit figure whose bones come out of a texture, see baked_animation.h. A vertex has its weights as its colour, its bone
// rows in channel 2 and its own colour in channel 1. Without a bone texture the mesh is an ordinary stiff one.
#pragma shader Crowd
#pragma tag RenderType Opaque
#pragma keywords FOG ENABLE_CUSTOMLIGHT ENABLE_USEFOG _ALPHAPREMULTIPLY_ON
#pragma value _Color 1 1 1 1
#pragma texture _MainTex
#pragma texture _boneTexture
#pragma value _boneTextureWidth 0
#pragma value _boneTextureHeight 0
#pragma value _boneTextureBlockWidth 0
#pragma value _boneTextureBlockHeight 0
#pragma instanced MainColor 1 1 1 1
#pragma instanced frameIndex 0
#pragma instanced preFrameIndex -1
#pragma instanced transitionProgress 1
#pragma instanced hitPower -1

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
uniform highp sampler2D _boneTexture;
uniform float _boneTextureWidth, _boneTextureBlockWidth, _boneTextureBlockHeight;
out vec2 textureUv;
out vec4 shade;
out float flash;

const float flashSeconds = 0.3;

mat3x4 BoneRows(ivec2 block, float bone)
{
    ivec2 at = block + ivec2(0, int(bone + 0.5));
    return mat3x4(texelFetch(_boneTexture, at, 0), texelFetch(_boneTexture, at + ivec2(1, 0), 0),
                  texelFetch(_boneTexture, at + ivec2(2, 0), 0));
}

// Of this vertex, in a whole frame.
mat3x4 PoseAt(float frame, vec4 weights)
{
    float blocksInRow = floor((_boneTextureWidth + 0.5) / _boneTextureBlockWidth);
    float row = floor((frame + 0.5) / blocksInRow);
    ivec2 block = ivec2((frame - row * blocksInRow) * _boneTextureBlockWidth, row * _boneTextureBlockHeight);
    // A loop, so that the fetches for bones without weight are really left out.
    int bones = weights.w > 0.0 ? 4 : weights.z > 0.0 ? 3 : weights.y > 0.0 ? 2 : 1;
    mat3x4 rows = mat3x4(0.0);
    for (int i = 0; i < bones; ++i)
        rows += BoneRows(block, uv3[i]) * weights[i];
    return rows;
}

mat3x4 Pose()
{
    vec4 weights = color / max(dot(color, vec4(1.0)), 0.001);
    float between = fract(frameIndex);
    float kept = preFrameIndex < 0.0 ? 1.0 : transitionProgress;
    vec3 frames = vec3(floor(frameIndex), ceil(frameIndex), preFrameIndex);
    vec3 shares = vec3((1.0 - between) * kept, between * kept, 1.0 - kept);
    mat3x4 rows = mat3x4(0.0);
    for (int i = 0; i < (kept < 1.0 ? 3 : 2); ++i)
        rows += PoseAt(frames[i], weights) * shares[i];
    return rows;
}

void main()
{
    bool hasBones = _boneTextureBlockWidth > 0.0;
    mat3x4 rows = hasBones ? Pose() : mat3x4(1.0);
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    shade = (hasBones ? uv2 : color) * _Color * MainColor;
    shade.rgb *= LightOn(NormalToWorld(vec4(normal, 0.0) * rows));
    float age = time.x - hitPower;
    flash = hitPower < 0.0 || age < 0.0 ? 0.0 : max(1.0 - age / flashSeconds, 0.0);
    Place(ToWorld(vec4(position, 1.0) * rows));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 shade;
in float flash;

void main()
{
    vec4 surface = texture(_MainTex, textureUv) * shade;
    result = Fogged(vec4(mix(surface.rgb, vec3(1.0), flash), surface.a));
#ifdef _ALPHAPREMULTIPLY_ON
    result.rgb *= result.a;
#endif
}
#endif
