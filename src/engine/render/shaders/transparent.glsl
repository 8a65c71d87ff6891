// For a shader that is blended by its alpha, after the opaque ones, and hides nothing.
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma value _SrcBlend 5
#pragma value _DstBlend 10
#pragma value _ZWrite 0
