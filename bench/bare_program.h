#pragma once

#include <GLES3/gl3.h>

namespace bench {

/// For baselines that draw without the engine: a program of a vertex and a fragment shader.
inline GLuint LinkProgram(const char* const (&texts)[2])
{
    GLuint program = glCreateProgram();
    for (int i = 0; i < 2; ++i) {
        GLuint shader = glCreateShader(i == 0 ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
        glShaderSource(shader, 1, &texts[i], nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    return program;
}

}   // namespace bench
