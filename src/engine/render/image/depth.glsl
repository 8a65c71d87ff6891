// The camera's depth: for image effects, and for what is drawn after commands at CameraEvent::AfterDepth.
#ifdef FRAGMENT
uniform highp sampler2D _CameraDepthTexture;
uniform vec4 _CameraDepthRange;   // near plane, far plane, 1 for an orthographic camera

// As it is stored: 0 on the near plane, 1 on the far one and for the sky.
float StoredDepth(vec2 place) { return textureLod(_CameraDepthTexture, place, 0.0).r; }

// The distance along the view, as a share of the far plane's.
float Depth01(vec2 place)
{
    float stored = StoredDepth(place), near = _CameraDepthRange.x, far = _CameraDepthRange.y;
    return _CameraDepthRange.z > 0.0 ? mix(near / far, 1.0, stored) : near / mix(far, near, stored);
}
#endif
