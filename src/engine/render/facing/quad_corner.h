#pragma once

#include "engine/maths/color.h"

namespace engine {

/// A vertex in the world. Four make a quad, clockwise as the camera sees them.
struct QuadCorner
{
    Vector3 position;
    Color32 color;
    Vector2 uv;
};

/// The camera that quads are turned to. Its directions have the length 1.
struct Viewer
{
    Vector3 position;
    Vector3 right = Vector3::Right();
    Vector3 up = Vector3::Up();
    Vector3 forward = Vector3::Forward();
    bool orthographic = false;
};

}   // namespace engine
