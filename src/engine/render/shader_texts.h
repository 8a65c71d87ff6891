#pragma once

#include "engine/render/shader.h"

namespace engine {

// What every shader begins with, after the #defines of its keywords: the camera and the scene, then the stage's part.
extern const char* const viewText;
extern const char* const commonVertexText;
extern const char* const commonFragmentText;

/// Makes "Lit", "Unlit" and "Colored" known.
void AddShaders();

}   // namespace engine
