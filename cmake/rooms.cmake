# One library for each room of the house. They are object libraries, because sources register themselves; a program
# that holds the whole house links ${ROOMS}.
set(ROOMS)

function(room name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
    if(NOT sources)
        file(WRITE ${CMAKE_BINARY_DIR}/${name}_empty.cpp "")
        set(sources ${CMAKE_BINARY_DIR}/${name}_empty.cpp)
    endif()
    add_library(${name} OBJECT ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${ARGN})
    if(name STREQUAL "base")
        target_precompile_headers(base PRIVATE ${COMMON_HEADERS})
    else()
        target_link_libraries(${name} PUBLIC base)
        target_precompile_headers(${name} REUSE_FROM base)
    endif()
    if(name MATCHES "kit|screens" AND NOT EMSCRIPTEN)
        build_quickly(${name})
    endif()
    set(ROOMS ${ROOMS} ${name} PARENT_SCOPE)
endfunction()

# Half the time to compile, for a tenth more to run: for what waits for players and not for the processor.
function(build_quickly target)
    target_compile_options(${target} PRIVATE $<$<CONFIG:Release>:-O1>)
endfunction()

# What nearly every file includes is read once and for all, which halves the time of a clean build. Files still name
# all they use: the debug build goes without. Written with <>, the list is the same in every work tree, and so the
# compiler cache serves them all.
set(COMMON_HEADERS
    <algorithm> <cmath> <functional> <map> <memory> <optional> <string> <unordered_map> <vector>
    <base/catalogue.h> <base/colour.h> <base/geometry.h> <base/numbers.h> <base/random.h> <base/signal.h>
    <base/text.h> <base/translate.h> <base/values.h>)
add_compile_definitions(_REENTRANT)   # SDL asks for it, and precompiled headers serve only those who define the same

file(GLOB base_headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/base/*.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${base_headers})
set(sums)
foreach(header ${base_headers})
    file(SHA256 ${header} sum)
    string(APPEND sums ${sum})
endforeach()
foreach(target base test_main)
    foreach(compilers gch pch)
        file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.${compilers}.sum ${sums})
    endforeach()
endforeach()
