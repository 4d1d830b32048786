# A first build reads headers most of its time. So the builds "play" and "check" compile sources in groups, which read them
# once. "quick" compiles each alone, and so proves that it includes what it uses.

# More in a group save little, and leave other cores idle at the end.
set(GROUP_SIZE 8)

# Sources and folders in no group:
set(COMPILED_ALONE
    # Each defines a class of its own in place of one of a later floor.
    tests/services/core/Accounts.cpp tests/services/core/ServicesManager.cpp
    # The headers of X define None, True and more.
    src/engine/device/DisplayFaults.cpp src/engine/device/ScreenSaver.cpp tests/engine/device/ScreenSaver.cpp
    # Counts allocations by an "operator new" of its own.
    bench/engine/Frame.cpp
    # Their sources are much alike, and give their parts the same names.
    tools/make_sounds tools/paint_cards tools/paint_interface)

if(NOT CMAKE_BUILD_TYPE STREQUAL quick)
    list(PREPEND CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compile-group)
endif()

# Puts groups in place of the sources in LIST. All of a group lie in one folder, so that a new file leaves others alone.
function(in_groups target list)
    if(CMAKE_BUILD_TYPE STREQUAL quick)
        return()
    endif()
    set(files)
    set(folders)
    foreach(source IN LISTS ${list})
        file(RELATIVE_PATH source ${CMAKE_SOURCE_DIR} ${source})
        cmake_path(GET source PARENT_PATH folder)
        # In a group each test stands in a namespace (tools/compile-group). These must not, because content and the linker
        # know what they define by its full name.
        set(is_known_by_name)
        if(source MATCHES "^(tests|bench)/")
            file(STRINGS ${CMAKE_SOURCE_DIR}/${source} is_known_by_name REGEX "DESCRIBED\\(|RTLD_NEXT" LIMIT_COUNT 1)
        endif()
        if(source IN_LIST COMPILED_ALONE OR folder IN_LIST COMPILED_ALONE OR is_known_by_name)
            list(APPEND files ${source})
            continue()
        endif()
        list(APPEND folders ${folder})
        list(APPEND "sources_of_${folder}" ${source})
    endforeach()
    list(REMOVE_DUPLICATES folders)

    foreach(folder IN LISTS folders)
        list(LENGTH "sources_of_${folder}" count)
        math(EXPR groups "(${count} + ${GROUP_SIZE} - 1) / ${GROUP_SIZE}")
        foreach(group RANGE 1 ${groups})
            math(EXPR begin "(${group} - 1) * ${count} / ${groups}")
            math(EXPR length "${group} * ${count} / ${groups} - ${begin}")
            list(SUBLIST "sources_of_${folder}" ${begin} ${length} sources)
            if(length EQUAL 1)
                list(APPEND files ${sources})
                continue()
            endif()
            list(TRANSFORM sources REPLACE "(.+)" "#include \"\\1\"\n")
            list(JOIN sources "" content)
            set(file ${CMAKE_BINARY_DIR}/groups/${target}/${folder}/${group}.cpp)
            file(CONFIGURE OUTPUT ${file} CONTENT "${content}" @ONLY)
            list(APPEND files ${file})
        endforeach()
    endforeach()
    set(${list} ${files} PARENT_SCOPE)
endfunction()
