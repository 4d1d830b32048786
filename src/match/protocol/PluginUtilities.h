#pragma once

#include <string>

// Native libraries that are loaded at run time. Nothing is loaded for a name from outside the client.
namespace PluginUtilities {

using Library = void*;

// None when it can't be loaded.
Library LoadDynamicLibrary(const std::string& libraryName);
void FreeDynamicLibrary(Library library);

void* FindFunction(Library library, const std::string& name);

// `Function` is the function's type, such as `int()`. None when the library lacks it.
template <class Function>
Function* LoadFunctionAsDelegate(Library library, const std::string& name) {
    return reinterpret_cast<Function*>(FindFunction(library, name));
}

}  // namespace PluginUtilities
