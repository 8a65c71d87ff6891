// A replacement that draws every kind of surface flat in `_COLORMASK_Color`.
#pragma shader Hidden/RenderMask
#pragma tag RenderType *
#pragma pass _SrcBlend 1 _DstBlend 0 _ZWrite 1

#ifdef VERTEX
void main() { Place(ToWorld(position)); }
#endif

#ifdef FRAGMENT
uniform vec4 _COLORMASK_Color;

void main() { result = _COLORMASK_Color; }
#endif
