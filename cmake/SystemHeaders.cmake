# CMake's own precompiled headers hold paths of the checkout, so that ccache would miss in every other one.
# ccache takes the checksum beside the file for its content.
string(TOUPPER "${CMAKE_BUILD_TYPE}" kind)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${kind}}")
set(precompile ${CMAKE_CXX_COMPILER} ${flags} -x c++-header ../../pch/std.h)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/pch)
add_custom_command(
    OUTPUT pch/std.pch pch/std.pch.sum
    COMMAND ${precompile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp
            -MD -MT pch/std.pch -MF pch/std.pch.d -o pch/std.pch
    COMMAND ${precompile} -E -dD -o - | sha256sum > pch/std.pch.sum
    DEPENDS ${CMAKE_SOURCE_DIR}/pch/std.h
    DEPFILE pch/std.pch.d
    WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
    COMMENT "Precompiling the system headers"
    VERBATIM)
add_custom_target(system_headers DEPENDS pch/std.pch)

option(PRECOMPILED "Off: proves that every source includes what it uses" ON)

function(use_system_headers target)
    if(PRECOMPILED)
        target_compile_options(${target} PRIVATE "SHELL:-include-pch pch/std.pch")
        add_dependencies(${target} system_headers)
    endif()
endfunction()
