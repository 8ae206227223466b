# Tests and measures are found by pattern. One test program a room, so that a room is tested without what lies above;
# each runs as several processes, so that they fill the machine.
find_package(GTest REQUIRED)
enable_testing()

set(PROCESSES 8)
set_source_files_properties(tests/main.cpp tests/bench/main.cpp tests/pages/main.cpp tests/hello/main.cpp PROPERTIES
    COMPILE_DEFINITIONS SOURCE_FOLDER="${CMAKE_SOURCE_DIR}")

function(sources_of folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
    set(sources ${found} PARENT_SCOPE)
endfunction()

function(prepare target)
    target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(${target} PUBLIC ${ARGN})
    build_quickly(${target})
endfunction()

add_library(test_main OBJECT tests/main.cpp)
prepare(test_main base GTest::gtest)
target_precompile_headers(test_main PRIVATE <gtest/gtest.h> ${COMMON_HEADERS})

function(room_tests name)
    sources_of(${name})
    if(NOT sources)
        return()
    endif()
    if(name STREQUAL "platform")                       # its pages are looked at by the suite, too
        file(GLOB pages CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/pages/platform/*.cpp)
        list(APPEND sources ${pages} ${CMAKE_SOURCE_DIR}/tests/pages/pages.cpp)
    elseif(name STREQUAL "screens")                    # and so are those of the game
        file(GLOB pages CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/pages/*.cpp)
        list(REMOVE_ITEM pages ${CMAKE_SOURCE_DIR}/tests/pages/main.cpp)
        list(APPEND sources ${pages})
    endif()
    add_executable(test_${name} ${sources})
    prepare(test_${name} test_main ${ARGN})
    target_precompile_headers(test_${name} REUSE_FROM test_main)

    math(EXPR last "${PROCESSES} - 1")
    foreach(part RANGE ${last})
        add_test(NAME ${name}_${part} COMMAND test_${name} --gtest_brief=1)
        set_tests_properties(${name}_${part} PROPERTIES
            ENVIRONMENT "GTEST_TOTAL_SHARDS=${PROCESSES};GTEST_SHARD_INDEX=${part}")
    endforeach()
endfunction()

sources_of(late_game)
add_library(late_game OBJECT ${sources})
prepare(late_game rules)
target_precompile_headers(late_game REUSE_FROM base)

# What players install, made and played.
add_test(NAME package COMMAND ${CMAKE_SOURCE_DIR}/tests/package/play)

room_tests(house base)
room_tests(base base)
room_tests(rules late_game rules base)
room_tests(minds minds base)
room_tests(platform platform base)
room_tests(later later platform rules base)
room_tests(kit late_game kit platform rules base)
room_tests(screens late_game ${ROOMS})

sources_of(bench)
add_executable(bench ${sources})
prepare(bench late_game ${ROOMS})
target_precompile_headers(bench REUSE_FROM base)

# Pages to look at; see tests/pages/pages.h.
sources_of(pages)
add_executable(pages ${sources})
prepare(pages late_game ${ROOMS})
target_precompile_headers(pages REUSE_FROM base)

# The least program that uses the platform.
sources_of(hello)
add_executable(hello ${sources})
prepare(hello platform base)
target_precompile_headers(hello REUSE_FROM base)
