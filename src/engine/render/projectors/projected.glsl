// For the shaders of projectors: where in the box a point lies.
#pragma value _ZWrite 0

#ifdef VERTEX
uniform mat4 worldToProjector;

// x (right), y (up) and z (forward) run from 0 to 1 in the box.
vec3 InProjector(vec3 world) { return (worldToProjector * vec4(world, 1.0)).xyz; }
#endif

#ifdef FRAGMENT
bool IsInProjector(vec3 place) { return all(lessThanEqual(abs(place - 0.5), vec3(0.5))); }
#endif
