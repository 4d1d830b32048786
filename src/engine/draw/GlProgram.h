#pragma once

#include <string>
#include <string_view>

// Compiles and links the two stages of a shader; what is wrong with it goes to the log.
unsigned MakeProgram(const std::string& vertexCode, const std::string& fragmentCode, std::string_view name);
// A program that fills the whole picture when it draws three corners. Its fragments have their place in `uv`.
unsigned MakeScreenProgram(const std::string& fragmentCode, std::string_view name);
