// Linked into every program of the check build, so that it behaves the same however it is started.

extern "C" {

const char* __asan_default_options();
const char* __lsan_default_suppressions();
const char* __ubsan_default_options();

// Tests allocate so much that remembering more of each would take a tenth of their time, and so would giving free
// memory back to the system. ASAN_OPTIONS=malloc_context_size=30 tells more of where memory was taken.
const char* __asan_default_options() {
    return "malloc_context_size=6:quarantine_size_mb=64:allocator_release_to_os_interval_ms=-1";
}

// Fontconfig, D-Bus and Mesa keep their tables until the process ends.
const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus-1\nleak:libGLX_mesa\n";
}

const char* __ubsan_default_options() {
    return "print_stacktrace=1";
}

// A leak inside an unloaded graphics driver would be reported without a name.
int dlclose(void*) {
    return 0;
}
}
