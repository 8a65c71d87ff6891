// The blurs of image effects; include it after blit.glsl.
#ifdef FRAGMENT
// A Gaussian blur along one direction that reaches four steps, given in the source's pixels, to either side.
vec4 Blurred(vec2 pixels)
{
    vec2 near = pixels * _MainTex_TexelSize.xy * 1.3846, far = pixels * _MainTex_TexelSize.xy * 3.2308;
    return SourceAt(imageUv) * 0.2270 + (SourceAt(imageUv - near) + SourceAt(imageUv + near)) * 0.3162 +
           (SourceAt(imageUv - far) + SourceAt(imageUv + far)) * 0.0703;
}

// The mean of four samples, so many of the source's pixels away on both axes. 1 suits a destination of half the size.
vec4 Boxed(float pixels)
{
    vec4 way = _MainTex_TexelSize.xyxy * vec4(-pixels, -pixels, pixels, pixels);
    return 0.25 * (SourceAt(imageUv + way.xy) + SourceAt(imageUv + way.zy) + SourceAt(imageUv + way.xw) +
                   SourceAt(imageUv + way.zw));
}

// Smears along the way to `center`, by `share` of that way, in 1 to 16 samples.
vec4 Smeared(vec2 center, float share, int samples)
{
    samples = clamp(samples, 1, 16);
    float part = 1.0 / float(samples);
    vec2 pixel = imageUv * _MainTex_TexelSize.zw;
    vec2 stride = (clamp(mix(imageUv, center, share), 0.0, 1.0) * _MainTex_TexelSize.zw - pixel) * part;
    vec4 sum = Source();
    for (int i = 1; i < samples; ++i)
        sum += texelFetch(_MainTex, ivec2(pixel += stride), 0);
    return sum * part;
}
#endif
