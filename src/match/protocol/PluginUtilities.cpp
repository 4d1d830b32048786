#include "match/protocol/PluginUtilities.h"

#include <dlfcn.h>

#include "base/Log.h"

namespace PluginUtilities {

Library LoadDynamicLibrary(const std::string& libraryName) {
    // Without a name the loader would answer the program itself.
    return libraryName.empty() ? nullptr : dlopen(libraryName.c_str(), RTLD_NOW | RTLD_LOCAL);
}

void FreeDynamicLibrary(Library library) {
    if (library)
        Log::Info(std::string("Free Library: ") + (dlclose(library) == 0 ? "True" : "False"));
}

void* FindFunction(Library library, const std::string& name) {
    return library ? dlsym(library, name.c_str()) : nullptr;
}

}  // namespace PluginUtilities
