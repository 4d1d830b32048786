# The same results everywhere: no fused multiply-add, no instructions of the machine at hand.
string(JOIN " " CMAKE_CXX_FLAGS
    -std=c++20 -pthread -ffp-contract=off -fno-omit-frame-pointer
    # Line numbers for stack texts; more would triple what the linker has to copy.
    -g1
    # Paths as seen from the project's root, in every checkout.
    -ffile-prefix-map=../../= -fdebug-compilation-dir=.
    -Wall -Wextra -Werror -Wimplicit-fallthrough -Wnon-virtual-dtor -Wsuggest-override
    -Wno-missing-field-initializers -Wno-missing-designated-field-initializers)
set(CMAKE_CXX_FLAGS_PLAY "-O2 -DNDEBUG")
set(CMAKE_CXX_FLAGS_QUICK "${CMAKE_CXX_FLAGS_PLAY}")
set(CMAKE_CXX_FLAGS_CHECK "-O1 -finline-hint-functions -fsanitize=address,undefined -fno-sanitize-recover=undefined -D_GLIBCXX_ASSERTIONS")
# Several programs are linked at once, and the linker's threads would only be in each other's way.
set(CMAKE_EXE_LINKER_FLAGS "-fuse-ld=mold -Wl,--threads=1")
# Else each start of a test program has to write millions of addresses.
set(CMAKE_EXE_LINKER_FLAGS_CHECK -no-pie)
# Reads the line numbers for stack texts. It comes with the compiler's own libraries.
set(CMAKE_CXX_STANDARD_LIBRARIES -lbacktrace)

# Thin archives name their objects instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

# Of functions that several objects hold, such as those of strings, the linker keeps the first. Libraries come before the
# program's own objects, and the lowest before the others, because these are optimised in every build.
set(CMAKE_CXX_LINK_EXECUTABLE
    "<CMAKE_CXX_COMPILER> <FLAGS> <CMAKE_CXX_LINK_FLAGS> <LINK_FLAGS> <LINK_LIBRARIES> <OBJECTS> -o <TARGET>")

# Linking is what fills the memory, which several builds may share: a large test program takes 1.3 GB.
cmake_host_system_information(RESULT megabytes QUERY TOTAL_PHYSICAL_MEMORY)
math(EXPR links "${megabytes} / 3500")
if(links GREATER 6)
    set(links 6)
elseif(links LESS 1)
    set(links 1)
endif()
set_property(GLOBAL PROPERTY JOB_POOLS link=${links})
set(CMAKE_JOB_POOL_LINK link)

# In a folder with a space in its name, ccache leaves full paths in the lists of what a source includes. Another checkout
# that took these over would notice changes in that folder, and none in its own.
set(own_cache)
if(CMAKE_SOURCE_DIR MATCHES " ")
    set(own_cache "CCACHE_NAMESPACE=${CMAKE_SOURCE_DIR}")
endif()

# With these settings a second checkout at another path finds what the first one has compiled. ccache knows what a source
# includes from the compiler's list (CCACHE_DEPEND), which spares it a run of the preprocessor. It keeps no object when a
# header has changed meanwhile, so its checks of dates must stay.
set(CMAKE_CXX_COMPILER_LAUNCHER env ${own_cache}
    CCACHE_DEPEND=1 CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
    CCACHE_SLOPPINESS=pch_defines,time_macros
    ccache)
