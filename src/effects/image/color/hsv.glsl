// Hue, saturation and value, each from 0 to 1.
#ifdef FRAGMENT
vec3 ToHsv(vec3 color)
{
    float value = max(color.r, max(color.g, color.b));
    float chroma = value - min(color.r, min(color.g, color.b));
    vec3 sectors = (color.gbr - color.brg) / max(chroma, 1e-6) + vec3(0.0, 2.0, 4.0);
    float hue = value == color.r ? sectors.x : value == color.g ? sectors.y : sectors.z;
    return vec3(fract(hue / 6.0), chroma / max(value, 1e-6), value);
}

vec3 FromHsv(vec3 hsv)
{
    vec3 pure = clamp(abs(fract(hsv.x + vec3(0.0, 2.0, 1.0) / 3.0) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    return max(hsv.z, 0.0) * mix(vec3(1.0), pure, clamp(hsv.y, 0.0, 1.0));
}
#endif
