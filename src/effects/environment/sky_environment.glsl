// For SceneSettings::sky: the sky that QXV2Env describes, out of its globals. While that is off, the scene's sky colour
// shows. The sun stands where the first light comes from, the moon opposite.
#pragma shader Lumen Crest/Sky
#pragma tag RenderType Background
#pragma keywords ENABLE_ATMOSPHERICSCATTERING ENABLE_USESUN ENABLE_USEMOON ENABLE_USECLOUD ENABLE_USEMOVE

#ifdef VERTEX
uniform float _Rotation, _CloudSpeed;
out vec3 direction;
out vec2 turned;      // its x and z, as the clouds see them
flat out float drift;

void main()
{
    vec3 world = ToWorld(position);
    direction = world - cameraPosition.xyz;
    float c = cos(radians(_Rotation)), s = sin(radians(_Rotation));
    turned = mat2(c, s, -s, c) * direction.xz;
#ifdef ENABLE_USEMOVE
    drift = mod(0.2 * _CloudSpeed * time.x, 64.0);
#else
    drift = 0.0;
#endif
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform vec4 _GroundColor, _HorizonColor01, _HorizonColor02, _HorizonColor03, _SkyColor;
uniform vec4 _SunColor, _MoonColor, _CloudLight;
uniform float _AtmosphereThickness, _SunIntensity, _SunSize, _MoonIntensity, _MoonSize;
uniform sampler2D _MoonTex;
in vec3 direction;
in vec2 turned;
flat in float drift;

// At a thickness of 0.5 the five colours are evenly spread over the height, from -1 to 1.
vec3 Atmosphere(float height)
{
    float way = abs(height);
    way = 2.0 * way / max(way + 2.0 * _AtmosphereThickness * (1.0 - way), 1e-4);
    vec3 middle = height > 0.0 ? _HorizonColor03.rgb : _HorizonColor01.rgb;
    vec3 end = height > 0.0 ? _SkyColor.rgb : _GroundColor.rgb;
    return mix(middle, way < 1.0 ? _HorizonColor02.rgb : end, abs(way - 1.0));
}

// A disc, and a halo that ends at four times its width.
vec3 Sun(vec3 view)
{
    float radii = 2.0 * distance(view, -lightDirections[0].xyz) / max(_SunSize, 1e-4);
    float halo = max(1.0 - 0.25 * radii, 0.0);
    return _SunColor.rgb * _SunIntensity * (clamp(8.0 - 8.0 * radii, 0.0, 1.0) + 0.1 * halo * halo);
}

vec3 WithMoon(vec3 sky, vec3 view)
{
    vec3 middle = lightDirections[0].xyz;
    vec3 right = abs(middle.y) < 0.999 ? vec3(middle.z, 0.0, -middle.x) : vec3(1.0, 0.0, 0.0);
    right *= inversesqrt(max(dot(right, right), 1e-8));
    vec2 place = vec2(dot(view, right), dot(view, cross(middle, right))) / max(0.05 * _MoonSize, 1e-4);
    vec4 moon = textureLod(_MoonTex, place * 0.5 + 0.5, 0.0) * _MoonColor;
    float disc = dot(view, middle) > 0.0 ? clamp(16.0 - 16.0 * length(place), 0.0, 1.0) : 0.0;
    return mix(sky, moon.rgb * _MoonIntensity, disc * moon.a);
}

// Smooth, 0 to 1; it repeats after 64.
float Noise(vec2 point)
{
    vec2 cell = floor(point), f = point - cell;
    vec4 corners = fract((cell.xyxy + vec4(0.0, 0.0, 1.0, 1.0)) / 64.0) * 64.0 + vec4(26.0, 161.0, 26.0, 161.0);
    corners *= corners;
    vec4 values = fract(corners.xzxz * corners.yyww / 9513.5664);
    f = f * f * (3.0 - 2.0 * f);
    vec2 columns = mix(values.xy, values.zw, f.y);
    return mix(columns.x, columns.y, f.x);
}

// A layer overhead that thins out towards the horizon.
vec3 WithClouds(vec3 sky, vec2 around, float height)
{
    vec2 point = 2.0 * around / (max(height, 0.0) + 0.2) + vec2(drift, 0.0);
    float density = 0.7 * Noise(point) + 0.3 * Noise(3.0 * point);
    float cover = smoothstep(0.5, 0.75, density) * clamp(8.0 * height, 0.0, 1.0) * _CloudLight.a;
    return mix(sky, _CloudLight.rgb * (2.3 - 0.5 * density), cover);
}

void main()
{
#ifndef ENABLE_ATMOSPHERICSCATTERING
    discard;
#endif
    float toUnit = inversesqrt(dot(direction, direction));
    vec3 view = direction * toUnit;
    vec3 sky = Atmosphere(view.y);
#ifdef ENABLE_USESUN
    sky += Sun(view);
#endif
#ifdef ENABLE_USEMOON
    sky = WithMoon(sky, view);
#endif
#ifdef ENABLE_USECLOUD
    sky = WithClouds(sky, turned * toUnit, view.y);
#endif
    result = vec4(sky, 1.0);
}
#endif
