# CMake's own precompiled headers hold paths of the checkout, so that ccache would miss in every other one.
# ccache takes the checksum beside the file for its content.
option(PRECOMPILED "Off: proves that every source includes what it uses" ON)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/pch)

# Tests and the floors that only steer the engine take longer to optimise than that ever saves in a check.
function(optimisation_for name result)
    set(${result} "" PARENT_SCOPE)
    if(NOT CMAKE_BUILD_TYPE STREQUAL play AND name MATCHES "^client|_tests$")
        set(${result} -O0 PARENT_SCOPE)
    endif()
endfunction()

# NAME is a file of pch/; with "_tests" behind it, GoogleTest and names for what it prints are added.
function(precompile name)
    string(TOUPPER "${CMAKE_BUILD_TYPE}" kind)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${kind}}")
    optimisation_for(${name} optimisation)
    string(REGEX REPLACE "_tests$" "" file ${name})
    if(NOT file STREQUAL name)
        list(APPEND flags -include gtest/gtest.h -include ../../tests/support/EnumNames.h)
    endif()
    set(compile ${CMAKE_CXX_COMPILER} ${flags} ${optimisation} -I../../src -isystem generated
        -x c++-header ../../pch/${file}.h)
    add_custom_command(
        OUTPUT pch/${name}.pch pch/${name}.pch.sum
        COMMAND ${compile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp
                -MD -MT pch/${name}.pch -MF pch/${name}.pch.d -o pch/${name}.pch
        COMMAND ${compile} -E -dD -o - | sha256sum > pch/${name}.pch.sum
        DEPENDS ${CMAKE_SOURCE_DIR}/pch/${file}.h
        DEPFILE pch/${name}.pch.d
        WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
        COMMENT "Precompiling ${name}"
        VERBATIM)
    add_custom_target(${name}_headers DEPENDS pch/${name}.pch)
    if(NOT file STREQUAL std)
        add_dependencies(${name}_headers match_protocol_messages)
    endif()
endfunction()

function(use_precompiled target name)
    optimisation_for(${name} optimisation)
    target_compile_options(${target} PRIVATE ${optimisation})
    if(NOT PRECOMPILED)
        return()
    endif()
    if(NOT TARGET ${name}_headers)
        precompile(${name})
    endif()
    target_compile_options(${target} PRIVATE "SHELL:-include-pch pch/${name}.pch")
    add_dependencies(${target} ${name}_headers)
    get_target_property(sources ${target} SOURCES)
    set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/pch/${name}.pch.sum)
endfunction()
