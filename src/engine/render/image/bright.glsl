// The bright-pass of all blooms.
#ifdef FRAGMENT
float Brightness(vec3 color) { return max(color.r, max(color.g, color.b)); }

// The share of a brightness that lies above a threshold. `curve`: the threshold, the same less the knee, twice the knee,
// a quarter over the knee.
float BrightShare(float brightness, vec4 curve)
{
    float soft = clamp(brightness - curve.y, 0.0, curve.z);
    return max(soft * soft * curve.w, brightness - curve.x) / max(brightness, 0.0001);
}

// What a colour has above a threshold, without a knee.
vec3 BrightPart(vec3 color, float threshold) { return color * BrightShare(Brightness(color), vec4(threshold, 0, 0, 0)); }
#endif
