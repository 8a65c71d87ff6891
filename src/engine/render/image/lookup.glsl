// Colour tables: a strip of n slices of n x n pixels. Red runs across a slice, green up, blue from slice to slice.
#ifdef FRAGMENT
vec3 LookUp(sampler2D table, vec3 color)
{
    float size = float(textureSize(table, 0).y);
    vec3 cell = clamp(color, 0.0, 1.0) * (size - 1.0);
    float slice = min(floor(cell.b), size - 2.0);
    vec2 place = vec2((slice * size + cell.r + 0.5) / (size * size), (cell.g + 0.5) / size);
    return mix(textureLod(table, place, 0.0).rgb, textureLod(table, place + vec2(1.0 / size, 0.0), 0.0).rgb,
               cell.b - slice);
}
#endif
