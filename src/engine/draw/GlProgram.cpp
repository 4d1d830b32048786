/*
 * Compiles the two stages of a shader and links them into a program. A stage that fails is logged
 * and attached all the same, so callers get a program back in that case, too.
 */
#include "engine/draw/GlProgram.h"

#include <epoxy/gl.h>

#include "base/Log.h"

static void Attach(GLuint program, GLenum stage, const std::string& code, std::string_view name) {
    GLuint shader = glCreateShader(stage);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char message[1000] = "";
        glGetShaderInfoLog(shader, sizeof(message), nullptr, message);
        Log::Error("The shader " + std::string(name) + " does not work here: " + message);
    }
    glAttachShader(program, shader);
    // Only marks the shader; OpenGL keeps it for as long as it is attached to the program.
    glDeleteShader(shader);
}

unsigned MakeProgram(const std::string& vertexCode, const std::string& fragmentCode, std::string_view name) {
    GLuint program = glCreateProgram();
    Attach(program, GL_VERTEX_SHADER, vertexCode, name);
    Attach(program, GL_FRAGMENT_SHADER, fragmentCode, name);
    glLinkProgram(program);
    return program;
}

unsigned MakeScreenProgram(const std::string& fragmentCode, std::string_view name) {
    // Needs no vertex data: the indices 0, 1 and 2 give the corners (-1,-1), (3,-1) and (-1,3),
    // and the visible part of this triangle has `uv` from 0 to 1.
    constexpr const char* WholeScreen = R"(#version 140
out vec2 uv;
void main() {
    uv = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    gl_Position = vec4(uv * 2.0 - 1.0, 0, 1);
}
)";
    return MakeProgram(WholeScreen, fragmentCode, name);
}
