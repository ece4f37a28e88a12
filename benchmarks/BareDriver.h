#pragma once

#include <GLES3/gl3.h>

#include <vector>

// Bare driver calls for the floors that draw.

/// Puts back what bare calls change, because the engine remembers what it told the driver.
class DriverState {
public:
    DriverState() {
        glGetIntegerv(GL_CURRENT_PROGRAM, &mProgram);
        glGetIntegerv(GL_VERTEX_ARRAY_BINDING, &mVertices);
    }
    ~DriverState() {
        glUseProgram(GLuint(mProgram));
        glBindVertexArray(GLuint(mVertices));
    }

private:
    GLint mProgram = 0, mVertices = 0;
};

inline GLuint LinkProgram(const char* vertexCode, const char* fragmentCode) {
    const GLuint program = glCreateProgram();
    for (const auto& [kind, code] : {std::pair(GL_VERTEX_SHADER, vertexCode), {GL_FRAGMENT_SHADER, fragmentCode}}) {
        const GLuint stage = glCreateShader(GLenum(kind));
        glShaderSource(stage, 1, &code, nullptr);
        glCompileShader(stage);
        glAttachShader(program, stage);
    }
    glLinkProgram(program);
    return program;
}

template <class T>
void FillBuffer(GLenum target, GLuint buffer, const std::vector<T>& list) {
    glBindBuffer(target, buffer);
    glBufferData(target, GLsizeiptr(list.size() * sizeof(T)), list.data(), GL_STATIC_DRAW);
}
